#include "battle/grid/WaveData.h"
#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/LocalDataManager.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/Define.h"
#include "meta/tables/DataManager.h"
#include "meta/tasks/Define.h"

#include <fmt/format.h>

// The course of a battle, and the steps that it is made of.
namespace DAded {
using Sound = SoundNameDefine;

namespace {
constexpr int coinsOfWave = 100;  // that are seen to fly

// The window that answers, or whoever plays when there is none.
template <class F> F Who(F BattlePrompts::*question) {
    const F& window = BattlePrompts::Ins().*question;
    return window ? window : SomebodySimple().*question;
}
}

void BaseBattle::Begin() {
    LoadWaveAskedFor(*this);
    tasks_.start(Play());
    tasks_.start(OfferCards());
}

eng::Task<> BaseBattle::Play() {
    for (auto mode = OpenBagMode::EnterBattle;;) {
        co_await Backpack(mode);
        PlaceHeroes();
        BeginWave();
        waves.Start(waves.CurrentWaveIndex);
        co_await Fight([this] { return waves.IsEnd(); });
        if (HasFallen()) {
            if (!co_await Relive()) co_return co_await Settle(EBattleState::Lose);
            mode = OpenBagMode::Revive;  // the same wave again
            continue;
        }
        OnWaveWon();
        if (waves.CurrentWaveIndex + 1 == std::ssize(waves.All)) {
            effects.FlyCoins({}, coinsOfWave);  // for the joy of it
            co_return co_await Settle(EBattleState::Win);
        }
        co_await EndWave();
        mode = OpenBagMode::WaveEnd;
    }
}

eng::Task<> BaseBattle::Backpack(OpenBagMode mode) {
    BattleState = EBattleState::CombineHero;
    eng::log(eng::Level::Log, "BeginCombineHero");
    ApplySpeed();
    bag.StartBag(*this, mode);
    if (const auto ask = Who(&BattlePrompts::Backpack)) co_await ask(*this, mode);
    bag.EndBag(*this);
    effects.Show({.kind = Cue::Music, .id = int(Sound::BattleBackgroundMusic)});
}

std::vector<Vec2> BaseBattle::HeroPlaces(int count, ECamp camp, bool isAssistant) {
    auto places = map.GenFloors(count, camp, isAssistant);
    const Vec2 lift{0, DataManager::GlobalCfgs(GlobalConfig::HeroYOffset).Float()};
    for (Vec2& place : places) place = place + lift;
    return places;
}

void BaseBattle::PlaceHeroes() {
    const auto roles = bag.GetInBagRoles(*this);
    const auto places = HeroPlaces(int(roles.size()));
    for (std::size_t i = 0; i < roles.size(); i++)
        if (Fighter* hero = CreateHero(*this, *roles[i], places[i])) cards.Greet(*this, *hero);
    fighters.PlaceBodies();  // a choice of cards may stop time at once
    if (!std::exchange(hadFreeCards_, true)) cards.owed += player.attributes.GetValue(AttrType::FreeSelectSkill);
}

void BaseBattle::BeginWave() {
    BattleState = EBattleState::Battle;
    result.bites.clear();
    auto& meter = eng::ins<DamageMeter>();
    meter = {.isShown = meter.isShown, .since = now};
    const int first = BattleData.BattleType == CombatType::PVP;  // a duel warms up for a round
    for (int i = 0; i < Rules.Starts && waves.CurrentWaveIndex == first; i++)
        TellHeroes(*this, {ConditionType::StartBattle}, true);
    TellHeroes(*this, {ConditionType::WaveStart}, true);
    if (Fighter* wall = fighters.Wall()) TakeUpWounds(*this, *wall);
    map.PutUpBars(*this);
    eng::log(eng::Level::Log, fmt::format("BeginWave {}", waves.CurrentWaveIndex + 1));
}

void BaseBattle::ApplySpeed() {
    float& speed = eng::ins<eng::Time>().scale;
    speed = 1;
    if (!InBattle()) return;
    if (Rules.HasChosenSpeed) speed = PlayerManager::Ins().PlayerData.GetCurTimeSpeed();
    if (eng::ins<FastForward>().isOn) speed = FastForward::speed;
}

eng::Task<> BaseBattle::Fight(std::function<bool()> isOver) {
    ApplySpeed();
    auto& store = LocalDataManager::Ins();
    store.SetEnabled(false);
    const eng::Defer on{[&store] { store.SetEnabled(true); }};
    const auto isDecided = [&] { return HasFallen() || HasFallen(ECamp::Opponent) || (endsAt && now >= endsAt); };
    co_await eng::until([&] { return isDecided() || (isOver && isOver()); });
    co_await eng::until([&] { return !cards.owed || isDecided(); });
}

// As soon as the fight allows it, one choice for each level; the offer of the next one already knows the last.
eng::Task<> BaseBattle::OfferCards() {
    while (true) {
        co_await eng::until([this] { return InBattle() && cards.owed > 0 && !isHeld && !HasFallen(); });
        co_await ChooseCards();
    }
}

eng::Task<> BaseBattle::ChooseCards() {
    const auto offer = cards.CalSelectableSkills(*this, cards.kind);
    const auto ask = Who(&BattlePrompts::ChooseCards);
    if (offer.empty()) eng::log(eng::Level::Error, "技能数量为0 (there is no card to choose)");
    if (!offer.empty() && ask)
        for (int card : co_await ask(*this, offer)) cards.SelectSkillList(*this, card);
    cards.owed--;
}

eng::Task<bool> BaseBattle::Relive() {
    const auto ask = Who(&BattlePrompts::Relive);
    if (relived_ >= Rules.Revives || !ask || !co_await ask(*this)) co_return false;
    relived_++;
    LocalDataManager::Ins().CheckSave();  // what it has cost is gone for good
    BattleState = EBattleState::CombineHero;
    if (Fighter* wall = fighters.Wall()) Rebuild(*this, *wall);
    ChangeSilverCoin(*this, DataManager::GlobalCfgs(GlobalConfig::ResurrectSilverCoin).Int());
    ClearField();
    co_return true;
}

eng::Task<> BaseBattle::EndWave(int coinsFly) {
    BattleState = EBattleState::CombineHero;
    Fighter* wall = fighters.Wall();
    if (wall) RememberWounds(*wall);
    for (auto& side : bonds)
        for (BondsSkill& bond : side) bond.elapsed = now - bond.released;
    waves.CurrentWaveIndex++;
    eng::log(eng::Level::Log, "EndWave");
    drops.CallBoxes();
    effects.FlyCoins({}, coinsOfWave);
    co_await eng::delay(coinsFly);

    TellHeroes(*this, {ConditionType::WaveEnd}, true);
    if (wall) CheckRemove(*this, *wall, EBuffRemoveType::WaveEnd);
    ChangeSilverCoin(*this, player.attributes.GetValue(AttrType::FixedInterest) +
                                DataManager::GlobalCfgs(Rules.WaveCoins).Int());
    ClearField();
    counts.killsOfWave = 0;  // a wave that is fought again goes on counting
}

void BaseBattle::ClearField() {
    shots.Clear();
    for (Group group : {Group::Heroes, Group::OpponentHeroes, Group::Monsters, Group::Bosses, Group::Summons})
        fighters.ReleaseAll(group);
    if (Fighter* wall = fighters.Wall())  // the next wave forms its bonds anew
        RemoveSkills(*this, *wall, [](const Skill& skill) { return skill.isBonding; });
}

// Once a battle: what is final stays.
void BaseBattle::End(EBattleState state) {
    if (IsFinished()) return;
    BattleState = state;
    ApplySpeed();
    eng::log(eng::Level::Log, fmt::format("EndBattle {}", eng::nameOf(state)));
    result.WinWaveCount = waves.CurrentWaveIndex + 1;
    shots.Clear();
    drops.CallAll();
    if (state == EBattleState::Win)
        for (const Group group : {Group::Monsters, Group::Summons})
            for (Fighter* each : fighters.All(group)) SetState(*this, *each, StateType::Death);
    eng::ins<eng::Events>().send(EventConfig::OnKillMonster, OnKillMonster{.Num = result.kills});
    fighters.ReleaseAll(Group::Heroes);
    effects.Show(
        {.kind = Cue::Music, .id = int(state == EBattleState::Win ? Sound::BattleVictory : Sound::BattleLost)});
    ReportTime();
    OnEnd(state);
}

void BaseBattle::ReportTime() const {
    TASDK::Ins().Track(ta::BossChallengeTime{.level_type = Rules.LevelType,
                                             .chapter_id = BattleData.BattleId,
                                             .chapter_result = BattleState == EBattleState::Win,
                                             .challenge_time = waves.All.empty() ? -1 : waves.All.back().time});
}

eng::Task<> BaseBattle::Settle(EBattleState state) {
    End(state);
    PayRewards();
    if (const auto ask = Who(&BattlePrompts::Settlement)) co_await ask(*this);
    isLeft_ = true;
}

void BaseBattle::Decide(EBattleState state) {
    if (IsFinished()) return;
    tasks_.cancel();
    tasks_.start(Settle(state));
}

eng::Task<> BaseBattle::TellStory(int story) {
    if (const auto ask = Who(&BattlePrompts::Story)) co_await ask(*this, story);
}

void BaseBattle::GiveUp() {
    ClearWaveData();
    Leave();
}

void BaseBattle::Leave() {
    End(EBattleState::End);
    tasks_.cancel();
    isLeft_ = true;
}

}
