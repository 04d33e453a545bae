#pragma once

#include "framework/SceneManager.h"
#include "meta/common/GameConfig.h"

#include <map>

namespace ZavUroz {

// What the city can open by itself for somebody who comes back to it: the challenge that he has just played, say. Each
// window registers for its request, CommonConfig::OpenSimState.
struct CityRequests {
    static CityRequests& Ins() { return eng::ins<CityRequests>(); }
    std::map<OpenSimState, std::function<void()>> Open;
};

// The city: where the game begins, and where every battle leads back to.
class SimScene : public BaseScene {
public:
    SimScene();

    eng::Task<> ShowTypeLoading(std::string previousScene) override;
    eng::Task<> OnLoading() override;
    void CloseTypeLoading() override;
    void OnLoadComplete() override;

private:
    eng::Task<> ServeRequest();
    static eng::Task<> SpareBattery();

    bool isOpen_{};
    bool isBarred_{};  // the account is closed: what covers the city stays
};

}
