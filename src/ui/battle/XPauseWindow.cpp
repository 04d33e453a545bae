#include "ui/battle/XPauseWindow.h"

#include "battle/scene/BaseBattle.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/guide/GuideManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Bubble.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XPause, "X_PauseWin", UILayer::TopWin, CacheTime::Max, {.standstill = true})

namespace {

// Where cards come from in such a battle
const char* SourceOfCards(CombatType kind) {
    switch (kind) {
    case CombatType::Devils: return "X2_PAUSE_08";
    case CombatType::PVP:
    case CombatType::PPVE: return "X2_PAUSE_09";
    default: return "X2_PAUSE_07";
    }
}

}

void XPausePresenter::OnCreated() {
    OnTap(*view->goOn, [this] { Close(); });
    OnTap(*view->detail, [] { XCommonTools::ShowDetail(); });
    OnTap(*view->leave, [this] { OpenSheet(*view->question); });
    OnTap(*view->no, [this] { view->question->visible = false; });
    OnTap(*view->yes, [this] { Leave(); });
}

void XPausePresenter::OnOpened() {
    SoundManager::Ins().PauseBgm();
    view->question->visible = view->bubble->visible = false;
    // The first battle of all is a lesson, and nobody leaves a lesson.
    const auto& guide = GuideManager::Ins();
    view->leave->visible = !guide.CheckSystemGuide() || guide.CheckGuideCombatComplete();
    ShowCards();
    const auto* battle = BattleManager::Ins().Battle();
    const bool hasHeroes = battle && battle->fighters.Hero();  // also while the coins of a wave fly
    view->detail->visible = hasHeroes;
    view->content->set("row/packing", battle && !hasHeroes && battle->BattleState == EBattleState::CombineHero);
    view->question->set("ActMain/title_content", Text((battle ? battle->Rules : BattleRules{}).Leaving));
    view->paper->set("no_cards", Text(SourceOfCards(battle ? battle->BattleData.BattleType : CombatType::Main)));
    const auto deeds = XCommonTools::GetStatisticsData(battle ? battle->result : BattleResult{});
    view->paper->set("statistics", deeds.heroes.empty());
    XCommonTools::ShowStatistics(*view->heroes, deeds);
    constexpr int mostHeroes = 5;  // at once; the others are scrolled to
    constexpr float rowHeight = 104;
    const auto rows = float(std::min(int(deeds.heroes.size()), mostHeroes));
    view->heroes->height = rows * (rowHeight + view->heroes->gap.y) - view->heroes->gap.y + 2 * view->heroes->pad.y;
}

void XPausePresenter::OnClosed() { SoundManager::Ins().UnPauseBgm(); }

// From the fourth row on they scroll.
void XPausePresenter::ShowCards() {
    constexpr int columns = 6, mostRows = 3;
    constexpr float rowHeight = 145;
    struct Taken {
        const SkillListCfg* card;
        int count;
    };
    std::vector<Taken> taken;
    if (const auto* battle = BattleManager::Ins().Battle())
        for (const auto& [id, count] : battle->cards.Taken())
            if (const auto* card = TableManager::Ins().Row<SkillListCfg>(id)) taken.push_back({card, count});
    view->paper->set("none", taken.empty());
    const int rows = std::clamp((int(taken.size()) + columns - 1) / columns, 1, mostRows);
    view->cards->height = float(rows) * rowHeight + float(rows - 1) * view->cards->gap.y;
    view->cards->setItems(taken, [this](eng::ui::Component& item, const Taken& each) {
        XCommonTools::FillCard(item.get<eng::ui::Component>("n0"), *each.card);
        item.set("count/num", fmt::format("x{}", each.count));
        item.get("count").visible = each.count > 1;
        OnTap(item.get("n0"), [this, &item, card = each.card] { Explain(item, XCommonTools::CardText(*card)); });
    });
}

void XPausePresenter::Explain(eng::ui::Node& card, const std::string& text) {
    auto& bubble = *view->bubble;
    bubble.set("title_desc", text);
    PlaceBubble(bubble, card.toRoot({card.width / 2, 0}));
    ShowUntilPress(*view, bubble);
}

void XPausePresenter::Leave() {
    auto* battle = BattleManager::Ins().Battle();
    if (!battle) return Close();
    if (battle->BattleData.BattleType != CombatType::PVP)  // its own report tells that he has left
        TASDK::Ins().Track(ta::LevelConfirmLeave{.chapter_id = battle->BattleData.BattleId,
                                                 .level_floor = battle->ReportedWave(),
                                                 .level_type = battle->Rules.LevelType});
    battle->GiveUp();
    Close();
}

}
