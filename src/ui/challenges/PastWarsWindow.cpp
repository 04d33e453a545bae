#include "ui/challenges/PastWarsWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/PastWarsManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/LevelTables.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/battle/XScene.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using PathDF::Common, PathDF::XCommon;

WINDOW(PastWars, "PastWarsWin", UILayer::PopWin, CacheTime::Max)

namespace {

const Listed card{ChallengeCard{
    .View = ChallengeView::PastWars,
    .Tries = [] { return Text("FightPastChallenge_11") + std::to_string(PastWarsManager::Ins().CountLeft()); },
    .Open = [] { UIManager::Ins().ShowWindow<PastWarsPresenter>(); }}};
const Listed way{CityEntry{.System = PlayerSystemUnlock::FightPastChallenge,
                           .Open = [] { EnterChallenge(ChallengeView::PastWars); }}};

}

void PastWarsPresenter::OnCreated() {
    for (const char* part : {"btn_mask", "com_sure/btn_close"})
        OnTap(view->plan->get(part), [this] { view->plan->visible = false; });
    OnTap(view->sheet->get("btn_done"), [this] { Fight(); });
    const auto firstLevel = [this]() -> eng::ui::Node* {
        auto* war = view->wars->item(0);
        auto* levels = war ? war->find<eng::ui::List>("card/list") : nullptr;
        return levels ? levels->item(0) : nullptr;
    };
    NamePart("GetLevelBtnGuide", firstLevel);
    Expose("OnLevelBtnClickGuide", [firstLevel] {
        if (auto* level = firstLevel()) level->fireClick();
    });
    NamePart("GetSkillGuide", [this] { return &view->sheet->get("list_skill"); });
    NamePart("GetRewardGuide", [this] { return &view->sheet->get("list_reward"); });
    for (const char* shown : {"OnSkillClickGuide", "OnRewardClickGuide"}) Expose(shown, [] {});
}

void PastWarsPresenter::OnOpened() {
    view->plan->visible = false;
    Refresh();
    view->wars->show(std::max(PastWarsManager::Ins().CurId - 1, 0), false, true);
}

void PastWarsPresenter::Refresh() {
    std::vector<const FightPastChallengeCfg*> wars;
    constexpr int never = 9999;
    int next = never;  // the chapter that opens the next one
    for (const auto& war : TableManager::Ins().Rows<FightPastChallengeCfg>())
        if (PastWarsManager::Ins().IsOpen(war))
            wars.push_back(&war);
        else
            next = std::min(next, war.LockLv);
    if (next < never) wars.push_back(nullptr);
    view->wars->setItems(wars, [this, next](eng::ui::Component& row, const FightPastChallengeCfg* war) {
        row.set("isEnd", !war);
        if (!war) return row.set("end/n5", eng::fill(Text("FightPastChallenge_04"), next));
        row.set("card/title", fmt::format("{}.{}", war->ID, Text(war->Name)));
        std::vector<int> levels(std::size_t(war->LevelDiff));
        row.get<eng::ui::List>("card/list").setItems(levels, [this, war](eng::ui::Component& button, int, int level) {
            FillLevel(button, *war, level);
        });
    });
}

void PastWarsPresenter::FillLevel(eng::ui::Component& button, const FightPastChallengeCfg& war, int level) {
    const std::size_t place = std::size_t(level);
    const auto* boss = TableManager::Ins().Row<XMonsterCfg>(war.BossShow.at(place));
    button.set({{"state", PastWarsManager::Ins().GetLevelState(war, level)},
                {"icon", Common + war.LevelBg.at(place)},
                {"icon_tag", Common + war.LevelIcon.at(place)},
                {"title", Text(war.LevelName.at(place))}});
    if (boss) button.set("icon_boss", XCommon + boss->HeadIcon);
    button.touchable = PastWarsManager::Ins().GetLevelState(war, level) != PastWarDefine::Received;
    OnTap(button, [this, &war, level] { TapLevel(war, level); });
}

void PastWarsPresenter::TapLevel(const FightPastChallengeCfg& war, int level) {
    auto& wars = PastWarsManager::Ins();
    switch (wars.GetLevelState(war, level)) {
    case PastWarDefine::Received: break;
    case PastWarDefine::Lock: SimTools::Refuse("FightPastChallenge_03"); break;
    case PastWarDefine::UnReceive:
        wars.ReceiveReward(war, level);
        SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
        Refresh();
        break;
    case PastWarDefine::Cur: ShowPlan(war, level); break;
    }
}

void PastWarsPresenter::ShowPlan(const FightPastChallengeCfg& war, int level) {
    PastWarsManager::Ins().StartCombat(war.ID, level);
    const std::size_t place = std::size_t(level);
    view->sheet->set("title", Text(war.LevelName.at(place)));
    view->sheet->get<eng::ui::List>("list_skill")
        .setItems(war.LevelBuff.at(place), [](eng::ui::Component& row, int id, int i) {
            row.get("bg").visible = i % 2 == 1;
            if (const auto* card = TableManager::Ins().Row<SkillListCfg>(id))
                row.set({{"icon", Common + card->SkillIcon},
                         {"title", Text(card->SkillName)},
                         {"des", DAded::XCommonTools::CardText(*card)}});
        });
    view->sheet->get<eng::ui::List>("list_reward")
        .setItems(RewardTools::GetAllRewardShowListByDrop(war.Reward.at(place)), FillGift);
    OpenSheet(*view->plan);
}

void PastWarsPresenter::Fight() {
    if (!CheckFormation()) {
        view->plan->visible = false;
        return Close();
    }
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleStartDrag);
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::PastWars);
}

}
