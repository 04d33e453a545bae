#include "ui/battle/XReliveWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/DataManager.h"
#include "ui/battle/XCommonTools.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XRelive, "X_ReliveWin", UILayer::PopWin, CacheTime::Once, {.standstill = true, .deafFor = .9f})
EXAMPLE(XRelive, eng::Answer<bool>{})

namespace {

int Price() { return DataManager::GlobalCfgs(GlobalConfig::ReliveDimond).Int(); }

}

eng::Task<bool> XRelivePresenter::Ask(BaseBattle&) {
    const eng::Answer<bool> isPaid;
    UIManager::Ins().ShowWindow<XRelivePresenter>(isPaid);
    co_return co_await isPaid.get();
}

void XRelivePresenter::OnOpened(eng::Answer<bool> isPaid) {
    isPaid_ = std::move(isPaid);
    SoundManager::Ins().PlayEft(SoundNameDefine::BossWarning);
    const bool hasShop = CheckCombatAd();
    view->diamond->visible = view->ad->get("n7").visible = hasShop;
    view->ad->set("title", LanguageManager::Ins().GetString(hasShop ? "TICKET_AD" : "Common_Free"));
    view->diamond->set("title", Price());
    view->content->set("ActMain/title_top", fmt::format("[color=#C7CBFE,#7C93EF]{}[/color]",
                                                        LanguageManager::Ins().GetString("Fight_Rebirth_01")));
    // The first time it is a lesson, and free.
    const bool isLesson = GuideManager::Ins().X_CheckAndDoGuide(GameConfig::Guide::Guide113);
    view->guideFree->visible = isLesson;
    if (isLesson) view->diamond->visible = view->ad->visible = false;
    view->content->set("ActMain/gains/text_coins",
                       fmt::format("+{}", DataManager::GlobalCfgs(GlobalConfig::ResurrectSilverCoin).Int()));

    const auto* battle = BattleManager::Ins().Battle();
    const auto best = XCommonTools::GetStatisticsData(battle ? battle->result : BattleResult{}).heroes;
    for (std::size_t i = 0; i < 3; i++) {
        const std::string place = fmt::format("ActMain/stage/hero{}", i);
        const bool isThere = i < best.size();
        view->content->get(place).visible = isThere;
        if (isThere) view->content->set(place, XCommonTools::HeroFigure(best[i].id, i ? "f" : "hu"));
    }

    if (battle) ShowPests(battle->result);

    OnTap(*view->diamond, [this] { Dimond(); });
    OnTap(*view->guideFree, [this] {
        TASDK::Ins().Track(ta::ButtonClick{.button_function = "bug_diamond_rebrith"});
        Relive(EReliveType::Dimond);
    });
    OnTap(*view->ad, [this] { return Ad(); });
    OnTap(*view->close, [this] {
        if (!isVideoAsked_) Close();
    });
}

// Who has done it comes in through the gap.
void XRelivePresenter::ShowPests(const BattleResult& result) {
    const auto biters = XCommonTools::Biters(result);
    if (biters.empty()) return;
    for (std::size_t i = 0; i < 3; i++) {
        const std::string place = fmt::format("ActMain/stage/pest{}", i);
        view->content->get(place).visible = i < biters.size();
        if (i < biters.size()) view->content->set(place, PathDF::XCommon + biters[i]->HeadIcon);
    }
    view->content->set("ActMain/title_content",
                       LanguageManager::Ins().GetString("Fight_Rebirth_02") + "\n" + XCommonTools::WorstBiter(result));
}

void XRelivePresenter::Relive(EReliveType type) {
    if (const auto* battle = BattleManager::Ins().Battle())
        TASDK::Ins().Track(ta::FightRebrith{.rebrith_type = int(type),
                                            .rebrith_level = battle->BattleData.BattleId,
                                            .rebrith_wave = battle->ReportedWave(),
                                            .level_type = battle->Rules.LevelType});
    isPaid_.give(true);
    Close();
}

void XRelivePresenter::Dimond() {
    if (isVideoAsked_ || isPaid_.given()) return;
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "bug_diamond_rebrith"});
    if (!SimDataManager::Ins().Spend(ItemId::Diamond, Price(), Reason::FightRevive))
        return SimTools::Refuse("TIPS_PURCHASE_FAIL");
    Relive(EReliveType::Dimond);
}

eng::Task<> XRelivePresenter::Ad() {
    if (isPaid_.given()) co_return;
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_rebrith"});
    isVideoAsked_ = true;
    const eng::Defer over{[this] { isVideoAsked_ = false; }};
    co_await XCommonTools::GetAfterAd(XCommonTools::EAdFor::Relive, "AD_WATCH_Rebrith", [self = eng::Ref(this)] {
        if (self && !self->isPaid_.given()) self->Relive(EReliveType::Ad);
    });
}

void XRelivePresenter::OnClosed() {
    if (isPaid_.given()) SoundManager::Ins().PlayEft(SoundNameDefine::HeroCure);  // else the battle says so
    isPaid_.give(false);
}

}
