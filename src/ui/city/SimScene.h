#pragma once

#include "framework/SceneManager.h"

namespace ZavUroz {

// The city: where the game begins, and where every battle leads back to.
class SimScene : public Tessel::BaseScene {
public:
    SimScene();

    eng::Task<> ShowTypeLoading(std::string previousScene) override;
    eng::Task<> OnLoading() override;
    void CloseTypeLoading() override;
    void OnLoadComplete() override;

private:
    bool isOpen_{};
};

}
