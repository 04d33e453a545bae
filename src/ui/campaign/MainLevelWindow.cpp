#include "ui/campaign/MainLevelWindow.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/device/input.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/Define.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/shop/Goods.h"
#include "ui/battle/XCommonTools.h"
#include "ui/battle/XScene.h"
#include "ui/city/CityWindow.h"
#include "ui/city/MainTagWindow.h"
#include "ui/common/Bubble.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using TaskDefine::TaskBoxState, PathDF::Common, PathDF::XCommon;

WINDOW(MainLevel, "MainLevelWin", UILayer::PopWin, CacheTime::Max)

namespace {

constexpr int ticketCost = 5;
constexpr int boxesOfChapter = 3;

LevelData& Campaign() { return SimDataManager::Ins().LevelDB; }

const XLevelCfg* LevelOf(const MapTitleCfg& chapter) {
    return chapter.leveltype.empty() ? nullptr : TableManager::Ins().Row<XLevelCfg>(chapter.leveltype[0]);
}

int Reached(const XLevelCfg& level) {
    const int current = Campaign().CurrentLevel;
    return level.ID < current ? CommonTools::WavesOf(level) : level.ID == current ? int(Campaign().MaxLayer) : 0;
}

int BoxId(int page, int place) { return page * boxesOfChapter + place + 1; }
bool IsTaken(int box) { return std::ranges::count(*Campaign().LevelBox, box) > 0; }

TaskBoxState StateOf(const XLevelCfg& level, int page, int place) {
    if (IsTaken(BoxId(page, place))) return TaskBoxState::Opened;
    const int current = Campaign().CurrentLevel;
    if (level.ID < current) return TaskBoxState::Available;
    const bool isReady = level.ID == current && Campaign().MaxLayer >= level.PassReward[std::size_t(place)][0];
    return isReady ? TaskBoxState::Available : TaskBoxState::Deficiency;
}

void FillChapter(eng::ui::Component& item, const MapTitleCfg& chapter, int page) {
    const auto* level = LevelOf(chapter);
    const auto* boss =
        level && !level->BossID.empty() ? TableManager::Ins().Row<XMonsterCfg>(level->BossID[0]) : nullptr;
    if (!boss) return;
    item.set({{"weather", page % item.pages("weather").count},
              {"locked", page >= CommonTools::GetCurChapter()},
              {"stage/loader_map", XCommon + chapter.Picture},
              {"stage/loader_boss", XCommon + boss->HeadIcon},
              {"stage/graph_boss/icon", XCommon + boss->MonsterModel},
              {"stage/says/text", Text(fmt::format("Campaign_Says_{}", chapter.ID))},
              {"stage/about/text", Text(level->LevelDes)},
              {"stage/name/text_boss", Text(boss->MonsterName)}});
}

}

void MainLevelPresenter::OnCreated() {
    for (const auto& chapter : TableManager::Ins().Rows<MapTitleCfg>())
        if (!chapter.leveltype.empty()) pages_.push_back(&chapter);
    view->chapters->itemSize = [list = &*view->chapters](int) { return eng::Vec2{list->width, list->height}; };
    OnTap(*view->left, [this] { Turn(page_ - 1); });
    OnTap(*view->right, [this] { Turn(page_ + 1); });
    OnTap(*view->challenge, [this] { OnChallengeBtnClick(); });
    OnTap(*view->close, [this] {
        Close();
        auto* tabs = UIManager::Ins().GetWindow<MainTagPresenter>();
        if (tabs && isActionTrigger_) tabs->ShowHeroHandAnim();
    });
    view->baskets.Take = [this](int place, eng::Vec3) { TakeBasket(place); };
}

void MainLevelPresenter::OnOpened(int chapter) {
    isActionTrigger_ = false;
    for (eng::ui::Node* part : std::initializer_list<eng::ui::Node*>{&*view->buffs, &*view->hint})
        part->visible = false;
    view->content->settle();  // a page is as large as the list
    pageSize_ = {view->chapters->width, view->chapters->height};
    const int current = CommonTools::GetCurChapter();
    std::vector<const MapTitleCfg*> shown;  // up to the one after the player's own
    for (const auto* each : pages_)
        if (each->ID <= current + 1) shown.push_back(each);
    view->chapters->setItems(shown, [this](eng::ui::Component& item, const MapTitleCfg* each, int page) {
        FillChapter(item, *each, page);
        const auto* level = LevelOf(*each);
        auto& buffs = item.get<eng::ui::List>("stage/list_buff");
        buffs.visible = level && !level->LevelBuff.empty();
        if (!buffs.visible) return;
        buffs.setItems(level->LevelBuff, [](eng::ui::Component& buff, int card) {
            if (const auto* row = TableManager::Ins().Row<SkillListCfg>(card))
                buff.set("icon", Common + row->SkillIcon);
        });
        OnTap(buffs, [this, level, &buffs] { ShowBuff(*level, buffs); });
    });
    view->challenge->set("lab/title", ticketCost);
    Turn(std::clamp((chapter ? chapter : current) - 1, 0, std::max(int(shown.size()) - 1, 0)));
}

void MainLevelPresenter::OnUpdate(float) {
    const bool isResized = pageSize_ != eng::Vec2{view->chapters->width, view->chapters->height};
    if (isResized && view->chapters->itemCount())
        OnOpened(page_ + 1);
    else
        UpdateScroll(false);
}

// Baskets were emptied here that the city still announces.
void MainLevelPresenter::OnClosed() {
    if (auto* city = UIManager::Ins().GetWindow<CityPresenter>()) city->RefreshAllBtn();
}

void MainLevelPresenter::Turn(int page) {
    page_ = page;
    view->chapters->show(page, false, true);
    UpdateScroll(true);
}

// A page is there once more than half of it can be seen.
void MainLevelPresenter::UpdateScroll(bool force) {
    const int count = view->chapters->itemCount();
    if (!count) {
        view->challenge->visible = false;  // there is nothing to play
        return;
    }
    const float width = std::max(view->chapters->width, 1.f);
    const int page = force ? page_ : std::clamp(eng::toInt(std::round(-view->chapters->shift.x / width)), 0, count - 1);
    if (page == page_ && !force) return;
    page_ = page;
    const auto& chapter = *pages_[std::size_t(page)];
    view->title->set("title", fmt::format("{}. {}", chapter.ID, Text(chapter.Title)));
    view->challenge->visible = CommonTools::GetCurChapter() > page;
    view->content->get("text_locked").visible = !view->challenge->visible;
    view->left->visible = page > 0;
    view->right->visible = page + 1 < count;
    UpdateProgress();
    UpdateSwitchBtn();
}

// A knob for each wave, and the baskets at theirs.
void MainLevelPresenter::UpdateProgress() {
    const auto* level = LevelOf(*pages_[std::size_t(page_)]);
    if (!level) return view->baskets.Show(BasketBar::Score{});  // a table has lost it: no basket of another page stays
    BasketBar::Score score{.Now = Reached(*level), .Most = CommonTools::WavesOf(*level)};
    for (int wave = 1; wave <= score.Most; wave++) score.Knobs.push_back(wave);
    for (int place = 0; place < std::min(boxesOfChapter, int(level->PassReward.size())); place++) {
        const auto& reward = level->PassReward[std::size_t(place)];
        score.Baskets.push_back({reward[0], StateOf(*level, page_, place), reward[1]});
    }
    view->paper->set("text_record", eng::fill(Text("Fight_Main_14"), score.Now));
    view->baskets.Show(score);
}

void MainLevelPresenter::TakeBasket(int place) {
    const int drop = LevelOf(*pages_[std::size_t(page_)])->PassReward[std::size_t(place)][1];
    if (!Goods::CanGiveDrop(drop)) return;  // it waits for its table
    Campaign().UpdateLevelBox(BoxId(page_, place));
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    ShowRewardStruct gift;
    gift.RewardDic = RewardTools::RollDrop(drop).items;
    gift.IsMerge = gift.IsAddRwd = true;
    SimTools::ShowReward(gift, Reason::MainBoxReceive);
    UpdateProgress();
}

// Baskets that wait on other pages light up the arrows.
void MainLevelPresenter::UpdateSwitchBtn() {
    const int current = Campaign().CurrentChapterLevel;
    const auto waits = [](int from, int to) {
        for (int box = from; box <= to; box++)
            if (!IsTaken(box)) return true;
        return false;
    };
    const bool isKnown = page_ < current;
    view->left->get("reddot").visible = isKnown && waits(1, page_ * boxesOfChapter);
    view->right->get("reddot").visible =
        isKnown && waits((page_ + 1) * boxesOfChapter + 1, (current - 1) * boxesOfChapter);
}

// ---- What is special here ----

void MainLevelPresenter::ShowBuff(const XLevelCfg& level, eng::ui::Node& place) {
    DAded::XCommonTools::ShowCards(view->buffs->get<eng::ui::List>("list_buff"), level.LevelBuff);
    PlaceBubble(*view->buffs, place.toRoot({place.width / 2, place.height}));
    ShowUntilPress(*view, *view->buffs);
}

// ---- Into battle ----

void MainLevelPresenter::OnChallengeBtnClick() {
    if (!HeroRoleManager::Ins().CouldSomebodyMoveIn()) {
        EnterMainLevelChallenge();
        return TASDK::Ins().Track(ta::ButtonClick{.button_function = "challenge_button"});
    }
    SimTools::Refuse("Hero_20");
    view->tasks.start(ShowAction());
}

eng::Task<> MainLevelPresenter::ShowAction() {
    constexpr double most = 5;  // seconds
    isActionTrigger_ = view->hint->visible = true;
    co_await eng::nextFrame();
    co_await eng::until([until = eng::ins<eng::Time>().realNow + most] {
        return eng::ins<eng::Input>().pressed || eng::ins<eng::Time>().realNow >= until;
    });
    view->hint->visible = false;
}

void MainLevelPresenter::EnterMainLevelChallenge() {
    const auto* level = LevelOf(*pages_[std::size_t(page_)]);
    if (!level) return;
    if (!SimDataManager::Ins().Spend(ItemId::Ticket, ticketCost, Reason::FightMainConsumeTicket))
        return void(SimTools::CheckResLackPop(ItemId::Ticket, SimTools::SubResCheck(ItemId::Ticket, ticketCost)));
    auto& profile = PlayerManager::Ins().PlayerData;
    profile.ChallengeTimes = profile.ChallengeTimes + 1;
    TASDK::Ins().Track(ta::TiliConsume{.tili_consume_num = ticketCost, .tili_comsume_way = 1});
    auto& events = eng::ins<eng::Events>();
    events.send(EventConfig::OnConsumeTicket, OnConsumeTicket{.TicketNum = ticketCost});
    events.send(EventConfig::OnTaskChallenge);
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleStartDrag);
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Main, level->ID);
}

}
