#pragma once

#include "battle/scene/CombatType.h"
#include "framework/SceneManager.h"

namespace DAded {

// A battle of some kind. For the campaign the level is the player's; other kinds know their own. When it is over, the
// city comes by itself.
class XScene : public BaseScene {
public:
    explicit XScene(CombatType, int level = 0);
    const CombatType Kind;
    const int Level;

    eng::Task<> ShowTypeLoading(std::string previousScene) override;
    void OnEnter() override;
    eng::Task<> OnLoading() override;
    void CloseTypeLoading() override;
    void OnLoadComplete() override;
    void Update() override;
    void OnExit() override;

private:
    eng::Sub loadingEnd_;  // a new player's first battle begins with the tutorial
    bool isOver_{};
};

}
