#include "ui/battle/SkillSelectionWindow.h"

#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/sdk/TASDK.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/common/TimeManager.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/DataManager.h"
#include "ui/battle/XCommonTools.h"

#include <fmt/format.h>

namespace DAded {

// The first card takes taps when the window does.
WINDOW(SkillSelection, "X_SkillSelectionWin", UILayer::PopWin, CacheTime::Max, {.standstill = true, .deafFor = .5f})
EXAMPLE(SkillSelection, Fought().cards.CalSelectableSkills(Fought(), SkillSelectionManager::Offer::LevelUp),
        eng::Answer<SkillSelectionPresenter::Choice>{})

namespace {

constexpr double afterCard = .5, afterOther = .6;  // seconds: a tap then was meant for something else
constexpr int beforeCards = 200, betweenCards = 150, toSeeOne = 500;  // ms
constexpr int usualCards = 3;

enum class Star { ToCome, Earned, OtherToCome, OtherEarned, New, OtherNew };

struct Stars {
    int now{1}, most{2};
    bool isUsual{true};
};
Stars StarsOf(const SkillListCfg& card) {
    const auto number = [&](std::size_t place, int other) {
        return card.SkillStar.size() > place ? eng::parseInt(card.SkillStar[place]) : other;
    };
    return {number(0, 1), number(1, 2), card.SkillStar.size() < 3 || card.SkillStar[2] == "star_yellow"};
}

void FillStars(eng::ui::List& list, const Stars& stars) {
    list.setCount(std::max(stars.now, stars.most), [stars](eng::ui::Component& star, int place) {
        const int number = place + 1;
        star.set("c1", number < stars.now    ? (stars.isUsual ? Star::Earned : Star::OtherEarned)
                       : number == stars.now ? (stars.isUsual ? Star::New : Star::OtherNew)
                                             : (stars.isUsual ? Star::ToCome : Star::OtherToCome));
        auto& flash = star.transition("flash_red");
        number == stars.now ? flash.play(-1) : flash.stop();
    });
}

// Green, blue or violet: "skill_bg_02" to "skill_bg_04". A row that names none has the green one.
int FaceOf(const SkillListCfg& card) {
    const std::string_view name = card.SkillStar.size() > 3 ? std::string_view(card.SkillStar[3]) : "";
    return std::clamp(eng::parseInt(name.substr(name.rfind('_') + 1), 2) - 1, 1, 3);
}

bool HasCountDown(const BaseBattle& battle) {
    return battle.BattleData.BattleType == CombatType::PastWars || battle.BattleData.BattleType == CombatType::Arena;
}

// Nobody chooses by a tap that was meant for a pest, or for a card of the last offer.
eng::Task<> TakeTapsIn(int ms, eng::ui::Component& card) {
    co_await eng::delay(ms, eng::Clock::Real);
    card.touchable = true;
}

}

void FillCard(eng::ui::Component& item, const SelectableSkill& each) {
    const SkillListCfg& card = *each.card;
    const int clovers = std::clamp(card.SkillQuality - 1, 1, 3);
    item.set({{"text_title", LanguageManager::Ins().GetString(card.SkillName)},
              {"text_skilldec", XCommonTools::CardText(card)},
              {"loader_icon/icon", PathDF::Common + card.SkillIcon},
              {"quality", FaceOf(card)},
              {"select", false}});
    item.get<eng::ui::List>("rarity/list_clover").setCount(clovers);
    FillStars(item.get<eng::ui::List>("list_stars"), StarsOf(card));
}

eng::Task<SkillSelectionPresenter::Choice> SkillSelectionPresenter::ChooseCards(BaseBattle&, Offer offer) {
    const eng::Answer<Choice> answer;
    auto& windows = UIManager::Ins();
    if (auto* open = windows.GetWindow<SkillSelectionPresenter>(); open && open->IsLoadDone())
        open->Ask(std::move(offer), answer);
    else
        windows.ShowWindow<SkillSelectionPresenter>(std::move(offer), answer);
    co_return co_await answer.get();
}

void SkillSelectionPresenter::OnCreated() {
    OnTap(*view->refresh, [this] { return ClickRefresh(); });
    OnTap(*view->all, [this] { return ClickSelectAll(); });
    // All cards, once the last one has turned over: the player may take any.
    NamePart("GetGuideSkillItem", [this]() -> eng::ui::Node* {
        const int count = view->cards->itemCount();
        const auto* last = count ? view->cards->item(count - 1) : nullptr;
        return last && last->touchable && last->scaleX >= 1 ? &*view->cards : nullptr;
    });
    Expose("GetGuideSkillClick", [this] {
        if (view->cards->itemCount()) view->cards->item(0)->fireClick();
    });
}

void SkillSelectionPresenter::OnOpened(Offer offer, eng::Answer<Choice> answer) {
    for (auto* button : {&*view->refresh, &*view->all}) button->get("n5").visible = CheckCombatAd();
    view->content->transition("open").play();
    SoundManager::Ins().PlayEft(SoundNameDefine::LevelUp);
    Ask(std::move(offer), std::move(answer));
}

void SkillSelectionPresenter::Ask(Offer offer, eng::Answer<Choice> answer) {
    answer_ = std::move(answer);
    wasRefreshed_ = false;
    auto* battle = BattleManager::Ins().Battle();
    if (battle) {
        const int level = battle->player.Lv - battle->cards.owed + 1;
        const bool isGift = level <= 1;  // or paid for: everybody begins with the first level
        view->content->set({{"bought", isGift}, {"medal/text_level", level}});
    }
    isLesson_ = battle && GuideManager::Ins().X_CheckAndDoGuide(GameConfig::Guide::Guide107);
    if (isLesson_)
        if (auto first = battle->cards.CalSelectableSkills(*battle, SkillSelectionManager::Offer::Guide);
            !first.empty())
            offer = std::move(first);
    SetSelectableSkill(std::move(offer));
}

void SkillSelectionPresenter::SetSelectableSkill(Offer offer) {
    offer_ = std::move(offer);
    const auto* battle = BattleManager::Ins().Battle();
    selectCount_ = battle ? CardsToChoose(*battle, offer_) : 1;
    marked_.clear();
    counted_ = 0;
    ShowProgress();
    view->cards->setItems(offer_, [this](eng::ui::Component& item, const SelectableSkill& each, int place) {
        FillCard(item, each);
        OnTap(item, [this, place] { ClickSkill(place); });
    });
    // More cards than usual stand closer together.
    view->cards->scaleX = view->cards->scaleY =
        std::min(1.f, float(usualCards) / float(std::max<std::size_t>(offer_.size(), 1)));
    SetTimes();
    reveal_.cancel();
    reveal_.start(PlayListTransition());
}

void SkillSelectionPresenter::ShowProgress() {
    auto& texts = LanguageManager::Ins();
    view->content->set("info_title", texts.GetString("Fight_Main_02"));
    view->progress->text.clear();
    if (selectCount_ < 2) return;
    view->content->set("info_title", eng::fill(texts.GetString("Battle_Choose_Cards"), selectCount_));
    view->progress->text = fmt::format("{} :[color=#33ff00]{}[/color]/{}", texts.GetString("FIGHT_DAY_Select_Skill"),
                                       marked_.size(), selectCount_);
}

void SkillSelectionPresenter::SetTimes() {
    const auto* battle = BattleManager::Ins().Battle();
    const bool isLesson = GuideManager::Ins().IsLeading();  // whoever teaches stands in front of them
    view->content->get("info_title").visible = !isLesson;   // and says it himself
    view->refresh->visible = !isLesson && !wasRefreshed_;
    const bool areAllFree = selectCount_ == std::ssize(offer_);
    view->all->visible = !isLesson && !areAllFree && battle && battle->cards.ResidueGetAllTimes > 0;
}

eng::Task<> SkillSelectionPresenter::PlayListTransition() {
    auto& list = *view->cards;
    for (int i = 0; i < list.itemCount(); i++) {
        list.item(i)->alpha = 0;
        list.item(i)->touchable = false;
        reveal_.start(TakeTapsIn(toSeeOne + i * betweenCards, *list.item(i)));
    }
    if (!IsLoadDone()) co_await eng::delay(beforeCards, eng::Clock::Real);
    for (int i = 0; i < list.itemCount(); i++) {
        auto& card = *list.item(i);
        card.alpha = 1;
        card.scaleX = card.scaleY = .5f;
        eng::scaleTo(card, {1, 1}, .2f).clock(eng::Clock::Real).ease(eng::Ease::BackOut);
        SoundManager::Ins().PlayBeside(SoundNameDefine::TurnAnim);
        co_await eng::delay(betweenCards, eng::Clock::Real);
    }
}

// With three choices a level, cards are marked first; the last mark takes them all.
void SkillSelectionPresenter::ClickSkill(int place) {
    if (!answer_ || isVideoAsked_ || !view->cards->item(place)->touchable) return;
    if (std::erase(marked_, place) == 0) marked_.push_back(place);
    if (std::ssize(marked_) == selectCount_) {
        Choice cards;
        for (int marked : marked_) cards.push_back(offer_[std::size_t(marked)].card->ID);
        return Choose(std::move(cards));
    }
    for (int i = 0; i < view->cards->itemCount(); i++)
        view->cards->item(i)->set("select", std::ranges::count(marked_, i) > 0);
    ShowProgress();
}

void SkillSelectionPresenter::Choose(Choice cards) {
    if (!answer_) return;
    deafUntil_ = eng::ins<eng::Time>().realNow + afterCard;
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    // The designers follow what beginners choose in their lesson.
    if (const auto* battle = BattleManager::Ins().Battle(); battle && isLesson_ && cards.size() == 1) {
        TASDK::Ins().Track(ta::ChallengeLevelupChoose{.level_type = battle->Rules.LevelType,
                                                      .chapter_id = battle->BattleData.BattleId,
                                                      .level_wave = battle->ReportedWave(),
                                                      .refresh_result = All(),
                                                      .choose_result = cards[0],
                                                      .fight_level = battle->player.Lv});
    }
    std::exchange(answer_, std::nullopt)->give(std::move(cards));
}

eng::Task<> SkillSelectionPresenter::ClickRefresh() {
    return Watch(XCommonTools::EAdFor::Refresh, "ad_click_refresh_lv", "AD_WATCH_Refresh", &Self::Refresh);
}

eng::Task<> SkillSelectionPresenter::ClickSelectAll() {
    return Watch(XCommonTools::EAdFor::AllCards, "ad_click_get_all_lv", "AD_WATCH_GetAll", &Self::TakeAll);
}

// It pays as long as there is a choice.
eng::Task<> SkillSelectionPresenter::Watch(XCommonTools::EAdFor what, const char* button, const char* textKey,
                                           void (Self::*pay)()) {
    const double now = eng::ins<eng::Time>().realNow;
    if (!answer_ || isVideoAsked_ || now < deafUntil_) co_return;
    deafUntil_ = now + afterOther;
    TASDK::Ins().Track(ta::ButtonClick{.button_function = button});
    isVideoAsked_ = true;
    const eng::Defer over{[this] { isVideoAsked_ = false; }};
    co_await XCommonTools::GetAfterAd(what, textKey, [self = eng::Ref(this), pay] {
        if (self) (self.get()->*pay)();
    });
}

void SkillSelectionPresenter::Refresh() {
    auto* battle = BattleManager::Ins().Battle();
    if (!battle || !answer_) return;
    wasRefreshed_ = true;
    SetSelectableSkill(battle->cards.CalSelectableSkills(*battle));
    constexpr int free = 1, film = 3;  // as the row of the backpack reports it
    if (battle->BattleData.BattleType != CombatType::PVP)
        TASDK::Ins().Track(ta::ChallengeLevelupRefresh{.level_type = battle->Rules.LevelType,
                                                       .chapter_id = battle->BattleData.BattleId,
                                                       .level_wave = battle->ReportedWave(),
                                                       .refresh_type = CheckCombatAd() ? film : free,
                                                       .refresh_num = 1,  // there is no second one
                                                       .refresh_result = All()});
}

void SkillSelectionPresenter::TakeAll() {
    auto* battle = BattleManager::Ins().Battle();
    if (!battle || !answer_) return;
    battle->cards.ResidueGetAllTimes--;
    Choose(All());
}

SkillSelectionPresenter::Choice SkillSelectionPresenter::All() const {
    Choice cards;
    for (const auto& each : offer_) cards.push_back(each.card->ID);
    return cards;
}

void SkillSelectionPresenter::OnUpdate(float) {
    const auto* battle = BattleManager::Ins().Battle();
    if (!IsLoadDone()) return;
    if (!battle || battle->IsFinished() || (!answer_ && !battle->cards.owed)) return Close();
    if (answer_ && HasCountDown(*battle)) CountDown(eng::ins<eng::Time>().realDt);
}

void SkillSelectionPresenter::CountDown(float dt) {
    const float length = DataManager::GlobalCfgs(GlobalConfig::PastSelectCountDown).Float();
    if (!isVideoAsked_ && TimeManager::Ins().IsAppFocus) counted_ += dt;
    view->progress->text =
        eng::fill(LanguageManager::Ins().GetString("Fight_Main_13"), int(std::max(length - counted_, 0.f)));
    if (counted_ < length) return;
    counted_ = 0;
    if (!offer_.empty()) ClickSkill(AutoSelect(offer_));
}

// Who still waits for a choice goes on without a card.
void SkillSelectionPresenter::OnClosed() {
    reveal_.cancel();
    if (answer_) std::exchange(answer_, std::nullopt)->give({});
}

}
