#pragma once

#include "engine/events.h"
#include "framework/BaseManager.h"
#include "meta/guide/GuideMapAction.h"
#include "meta/guide/GuideScreen.h"
#include "meta/player/Define.h"

namespace MainGame {

// Leads new players by the hand. A tutorial is a chain of steps, rows of GuideConfig; each is recorded as soon as the
// player has done it. One step is shown at a time. A chain ends with its scene, and begins again by the checks below.
//
//   GuideManager::Ins().X_CheckAndDoGuide(GameConfig::Guide::Guide103);    // unless the player knows it already
class GuideManager : public BaseManager<GuideManager> {
public:
    void Init() override;
    void ExitScene(BaseScene*) override;

    std::unique_ptr<GuideScreen> Screen{std::make_unique<GuideScreen>()};

    bool DoGuide(int step);               // the chain that begins there. False: no such step, or another one is shown
    bool X_CheckAndDoGuide(int step);     // the same, unless it is done or tutorials are off
    bool CheckSystemGuide() const;        // tutorials are on
    int Shown() const { return shown_; }  // the step that is; 0: none
    bool CheckGuideIng(int step) const { return shown_ == step; }  // it is the one that is shown
    bool IsLeading() const { return chains_.busy(); }              // a chain is under way, also between two steps

    // In the city: the tutorial of the first feature that has opened and not been explained.
    void CheckSimGuide();
    bool CheckCondition();  // the same without looking where the player is

    // In a battle. The first one's tutorial begins anew until the player has launched a battle from the city, and that
    // of the devils until it is done.
    bool CheckGuideCombatComplete() const;
    bool IsVeteran() const;  // has fought before there was a tutorial
    void CheckClearGuide();
    bool CheckDevil();
    bool IsDevilNew() const;  // to this player

    // A new kind of monster stops an early battle and is introduced. The battle runs both in its own scope.
    eng::Task<> CheckMonsterGuide(int monster, std::function<bool()> isFighting);
    eng::Task<bool> CheckMonsterPictorialPop(int monster);  // true: the picture book has news, and its button says so
    int MonsterInGuide() const { return monster_; }         // 0: none

    // Where something stands now. Who does not have it leaves the answer to others.
    [[nodiscard]] eng::Sub OnPlace(GuidePlace, GuideAim::Place);

private:
    struct MonsterGuide {
        int monster{}, delayMs{}, step{};
    };

    eng::Task<> Lead(int step);
    eng::Task<bool> Show(const ZavUroz::GuideConfigCfg&);
    eng::Task<bool> DoMapGuide(const ZavUroz::GuideConfigCfg&);
    eng::Task<bool> DoUIGuide(const ZavUroz::GuideConfigCfg&);
    GuideAim::Place Finder(GuidePlace);
    void OnCompleteGuide(const ZavUroz::GuideConfigCfg&);
    bool CheckFeature(ZavUroz::PlayerSystemUnlock);

    std::optional<eng::Vec2> PlaceOf(GuidePlace);
    const GuideMapAction* GetMapAction(int step) const;

    struct Asked {
        std::optional<eng::Vec2>* answer;
    };
    using Question = eng::Event<Asked, GuidePlace>;
    std::vector<MonsterGuide> monsterGuides_;
    eng::Bus<GuidePlace> places_;
    int shown_{};       // step
    bool isBetween_{};  // two steps of a chain
    int monster_{};     // that is introduced, or will be in a moment
    eng::Scope chains_;
};

}
