#include "app/Forgetful.h"

#include "app/Visitor.h"
#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "engine/play/play.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"

#include <fmt/format.h>

namespace {

// Without the first step he would be somebody who has never needed lessons.
std::string ForgetLesson(eng::Random& random) {
    auto& known = MainGame::PlayerManager::Ins().PlayerData.ConditionGuideIds;
    const auto which = random.number(0, int(known->size()));
    if (known->empty() || (*known)[which] == ZavUroz::GameConfig::Guide::Guide101) return "";
    const int step = (*known)[which];
    known.Edit().erase(known->begin() + which);
    ZavUroz::FuncPushManager::Ins().NeedToCheck = true;  // the city looks again what it has to explain
    return fmt::format("forgets step {} of the tutorial", step);
}

// One more purse or bed on the shelf, and the coins for it
std::string FindOffer(eng::Random& random) {
    constexpr int offers[]{101, 202, 203}, most = 6;  // SpecialItemCfg
    auto* battle = DAded::BattleManager::Ins().Battle();
    if (!battle || battle->BattleState != DAded::EBattleState::CombineHero) return "";
    if (battle->grid.In(DAded::BagGrid::Place::Row).size() >= most) return "";
    const auto& row = *Tessel::TableManager::Ins().Row<ZavUroz::SpecialItemCfg>(offers[random.number(0, 3)]);
    battle->grid.Add(battle->offers.MakeRole(*battle, DAded::SpecialItem(row)));
    ChangeSilverCoin(*battle, row.BuyPrice);
    return fmt::format("finds {} on his shelf", row.ID);
}

// A lesson asks for something, and nothing lies over it, like a pause.
bool IsLed() {
    const auto* lesson = eng::ins<eng::ui::Ui>().root().find<eng::ui::Node>("Guide");
    const auto* top = TopWindow();
    return MainGame::GuideManager::Ins().Screen->Asked() && lesson && (!top || top->index() < lesson->index());
}

}

eng::Task<std::string> Forget(eng::Random& random) {
    constexpr int seldom = 8;  // touches
    if (random.number(0, seldom)) co_return "";
    auto& actions = eng::ins<eng::Play>().actions;
    const auto& guide = MainGame::GuideManager::Ins();
    if (IsLed()) {
        const int step = guide.Shown();
        co_await actions.run("follow", {});
        co_return fmt::format("obeys step {} of the tutorial", step);
    }
    if (const auto* battle = DAded::BattleManager::Ins().Battle(); battle && battle->InBattle()) {
        co_await actions.run("sweep", {});  // soon he packs again
        co_return "sweeps the lawn";
    }
    if (guide.IsLeading()) co_return "";
    co_return random.number(0, 2) ? FindOffer(random) : ForgetLesson(random);
}
