#include "battle/modes/DevilsBattle.h"

#include "data/TableManager.h"
#include "engine/events.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/activities/RankedBoss.h"
#include "meta/common/Numbers.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/ArenaManager.h"
#include "meta/modes/PastWarsManager.h"
#include "meta/settings/Define.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

namespace DAded {
namespace {
constexpr float raised = 2;                             // the wall, to leave room for the beds and what is bought
constexpr Vec2 firstRow{0, -1.8f}, apart{2.05f, 1.3f};  // the middle of the first row, seen from the wall
constexpr float aboveFinger = .5f;                      // who is carried can be seen
constexpr int between = 600;                            // ms from one deed of a helper to the next
constexpr int rooted = 4;                               // stars from which on nobody is dug up

// All pests of the night, so that their figures are ready
Ints PestsOfTheNight() {
    Ints pests;
    for (const auto& row : TableManager::Ins().Rows<ActiveDemonCfg>())
        for (int pest : row.MonsterID)
            if (!std::ranges::count(pests, pest)) pests.push_back(pest);
    return pests;
}

Floats StrengthOf(int group) {
    const auto groups = DataManager::GlobalCfgs(GlobalConfig::DevilsMonsterPowerUp).FloatRows();
    if (groups.empty()) return {};
    auto strength = groups[std::size_t(std::clamp(group, 1, int(groups.size())) - 1)];
    std::ranges::replace(strength, 0.f, 1.f);  // what is no number changes nothing
    return strength;
}

bool IsOfImps(const RankedBossManager& event) { return event.Kind.Type == EActivityType::ActiveDevil; }

int PriceOf(std::size_t goods, int bought) {
    const auto price = DataManager::GlobalCfgs(GlobalConfig::DevilsBuyPrice).Ints(goods);
    return price.size() < 2 ? 0 : price[0] + bought * price[1];
}
}

DevilsBattle::DevilsBattle(const FightPastChallengeCfg& war, std::size_t level, RankedBossManager& event)
    : BaseBattle({.BattleType = CombatType::Devils,
                  .BattleId = war.ID,
                  .MapId = war.FightBg.at(level),
                  .MonsterIds = PestsOfTheNight(),
                  .PowerUp = StrengthOf(event.Data.GroupLevel)},
                 {.LevelType = "Devils",
                  .StartCoins = GuideManager::Ins().IsDevilNew() ? GlobalConfig::DevilsStartMoneyGuide
                                                                 : GlobalConfig::DevilsStartMoney,
                  .LeftOutCards = GlobalConfig::DevilsMoveOutSkill,
                  .Starts = 3,
                  .HasChosenSpeed = false,
                  .Afterwards = IsOfImps(event) ? OpenSimState::Devil : OpenSimState::Mix}),
      event_(event) {
    map.raised = raised;
}

eng::Task<> DevilsBattle::Load() {
    co_await BaseBattle::Load();
    if (Fighter* wall = fighters.Wall())
        Strengthen(*this, *wall, DataManager::GlobalCfgs(GlobalConfig::DevilsHpFix).Int() / 10000.);
    LayBeds();
    for (const auto& demons : TableManager::Ins().Rows<ActiveDemonCfg>()) {
        const auto& rows = TableManager::Ins().Rows<XWaveCfg>();
        const auto row = std::ranges::find_if(
            rows, [&](const auto& wave) { return wave.WaveID == demons.WaveID && wave.Layer == demons.Layer; });
        if (row == rows.end())
            eng::log(eng::Level::Error, fmt::format("The night has no wave {}", demons.Layer));
        else
            waves.All.push_back({.row = &*row,
                                 .monsters = demons.MonsterID,
                                 .coins = demons.MonsterReward,
                                 .scores = demons.MonsterScore,
                                 .creatRate = row->CreatRate,
                                 .fromKills = demons.KillRange});
    }
    std::ranges::stable_sort(waves.All, {}, [](const Wave& wave) { return wave.row->Layer; });
}

void DevilsBattle::LayBeds() {
    const auto size = DataManager::GlobalCfgs(GlobalConfig::DevilsLandNum).Ints();
    if (size.size() < 2) return;
    const Vec2 first = map.WallPoint() + firstRow - Vec2{apart.x * float(size[0] - 1) / 2, 0};
    for (int y = 0; y < size[1]; y++)
        for (int x = 0; x < size[0]; x++) beds_.push_back({first + Vec2{apart.x * float(x), -apart.y * float(y)}});
}

eng::Task<> DevilsBattle::Play() {
    effects.Show({.kind = Cue::Music, .id = int(SoundNameDefine::BattleBackgroundMusic)});
    BeginWave();
    if (!GuideManager::Ins().IsDevilNew()) cards.owed += player.attributes.GetValue(AttrType::FreeSelectSkill);
    co_await Dusk();
    const auto isOver = [this] { return HasFallen() || now >= endsAt; };
    // The next wave waits for nothing but the number of those who have been chased away.
    for (std::size_t wave = 0; wave < waves.All.size() && !isOver(); wave++) {
        if (wave) GoOn();
        waves.Start(int(wave));
        co_await Fight([this, next = wave + 1, second = -1]() mutable {
            const bool isNewSecond = std::exchange(second, waves.Time) != waves.Time;
            return isNewSecond && next < waves.All.size() && result.kills >= waves.All[next].fromKills;
        });
    }
    co_await Settle(HasFallen() ? EBattleState::Lose : EBattleState::Win);
}

// Nobody comes, and the night grows no shorter, before the player knows what to do.
eng::Task<> DevilsBattle::Dusk() {
    const int length = DataManager::GlobalCfgs(GlobalConfig::DevilsLimitTime).Int() * 1000;
    auto& guide = GuideManager::Ins();
    waves.IsIdle = true;
    guide.CheckDevil();
    tasks_.start(AskForHelp());
    do {
        begunAt_ = now;
        endsAt = now + length;
        co_await eng::nextFrame();
    } while (guide.IsLeading());
    waves.IsIdle = false;
}

// The next wave begins under way: what heroes have lent the wall and each other for the last one they lend anew, and
// not once more. Neither the wall's wounds nor its shield change by that.
void DevilsBattle::GoOn() {
    Fighter& wall = *fighters.Wall();
    const int shield = wall.Value(AttrType::ShieldHP);
    RememberWounds(wall);
    CheckRemove(*this, wall, EBuffRemoveType::WaveEnd);
    for (Fighter* hero : fighters.All(Group::Heroes)) CheckRemove(*this, *hero, EBuffRemoveType::WaveEnd);
    TellHeroes(*this, {ConditionType::WaveStart}, true);
    TakeUpWounds(*this, wall);
    Set(*this, wall, AttrType::ShieldHP, shield);
}

// Where no player has his hands on the beds, somebody simple has.
eng::Task<> DevilsBattle::AskForHelp() {
    while (true) {
        co_await eng::delay(between);
        const auto& tend = BattlePrompts::Ins().Tend;
        if (InBattle() && !GuideManager::Ins().IsLeading()) tend ? tend(*this) : SomebodySimple().Tend(*this);
    }
}

// ---- What it is worth ----

double DevilsBattle::AttackFactor(const RoleEntity& role) const {
    const auto factors = DataManager::GlobalCfgs(GlobalConfig::DevilsPlantPowerUp).Floats();
    const int size = role.Hero ? role.Hero->GridNumb : 0;
    return size < 1 || size > std::ssize(factors) ? 1 : factors[std::size_t(size) - 1];
}

void DevilsBattle::Earn(Vec2 at, int coins) {
    if (coins < 1) return;
    ChangeSilverCoin(*this, coins);
    effects.FlyCoins(at, coins);
}

void DevilsBattle::OnKilled(Fighter& pest) {
    result.points += pest.score;
    Earn(pest.at, pest.coins);
}

void DevilsBattle::OnEnd(EBattleState state) {
    PutBack();
    if (state != EBattleState::Win && state != EBattleState::Lose) return;
    allPoints_ = event_.Data.TotalPoint + result.points;
    event_.EndBattle(result.points);
    if (IsOfImps(event_))
        eng::ins<eng::Events>().send(EventConfig::OnDevilsSettle,
                                     OnDevilsDamage{.Damage = eng::clampInt(double(result.points))});
}

ItemCounts DevilsBattle::DrawRewards() {
    auto rewards = RewardTools::CalRandomItems(ArenaManager::Ins().GetRewards(int((now - begunAt_) / 1000)));
    rewards.erase(ItemId::Exp);
    return rewards;
}

BattleSummary DevilsBattle::Summary() const {
    auto& texts = LanguageManager::Ins();
    const auto* round = OperationActivityManager::Ins().GetRound(event_.Kind.Type);
    const std::string own = event_.Kind.Texts;
    return {.isWon = true,
            .title = texts.GetString(round ? round->ActiveName : "Event_Devils"),
            .count = CommonTools::FormatNum(result.points),
            .line = fmt::format("{}: [color=#FFFF66]{}[/color]  {}: [color=#FFFF66]{}[/color]",
                                texts.GetString(own + "04"), CommonTools::FormatNum(allPoints_),
                                texts.GetString(own + "05"), CommonTools::FormatNum(event_.Data.MaxPoint)),
            .hasGoldBonus = false,
            .instead = texts.GetString("Devils_Short")};
}

// ---- Heroes and their beds ----

std::vector<const RoleEntity*> DevilsBattle::Heroes() const {
    std::vector<const RoleEntity*> heroes;
    for (const Bed& bed : beds_)
        if (bed.role) heroes.push_back(bed.role);
    return heroes;
}

const HeroData* DevilsBattle::Anybody() const {
    const auto& heroes = offers.HeroListLocation();
    return heroes.empty() ? nullptr : &heroes[std::size_t(eng::ins<eng::Random>().number(0, int(heroes.size())))];
}

bool DevilsBattle::Plant(Bed& bed, const HeroData& data, int star) {
    const BagItem item{.Type = EBagItemType::Hero, .Id = int(data.Uid), .Star = star};
    bed.role = &roles_.emplace_back(offers.MakeRole(*this, item));  // bonds count him already
    Fighter* hero = CreateHero(*this, *bed.role, bed.at);
    if (!hero) {
        bed.role = nullptr;
        return false;
    }
    bed.hero = hero->id;
    fighters.PlaceBodies();  // also when he comes late in a frame
    cards.Greet(*this, *hero);
    map.PutUpBars(*this);
    effects.Show({.kind = Cue::Flash, .who = hero->id});
    const auto& bond = bed.role->Hero->LinkSkilledID;
    if (bond.IsInUse && star >= bond.Star && CheckHeroNumWithStart(bond.Star, bed.role->Hero->ID, false) == bond.Heroes)
        effects.Show({.kind = Cue::BondFormed, .id = bond.Card, .who = hero->id});
    return true;
}

// Where he had a bond, the next of his kind takes it over, if there are still enough of them.
void DevilsBattle::Clear(Bed& bed) {
    const FighterId gone = std::exchange(bed.hero, {});
    bed.role = nullptr;
    if (Fighter* hero = fighters.Get(gone)) fighters.Release(*hero);
    for (BondsSkill& bond : bonds[int(ECamp::Player)]) {
        if (bond.by != gone) continue;
        bond.elapsed = now - bond.since;
        for (const Bed& other : beds_)
            if (Fighter* hero = other.role ? fighters.Get(other.hero) : nullptr) JoinBond(*this, *hero);
        break;
    }
    map.PutUpBars(*this);
}

void DevilsBattle::Stand(const Bed& bed) {
    Fighter* hero = fighters.Get(bed.hero);
    if (!hero) return;
    hero->at = bed.at;
    hero->mayCast = true;
}

int DevilsBattle::HeroPrice() const { return PriceOf(0, heroesBought_); }
int DevilsBattle::CardPrice() const { return PriceOf(1, cardsBought_); }

const char* DevilsBattle::BuyHero() {
    if (!InBattle()) return nullptr;
    const auto bed = std::ranges::find(beds_, nullptr, &Bed::role);
    if (bed == beds_.end()) return "Active_Devil_03";
    if (player.SilverCoin < HeroPrice()) return "Tips_item_error_1";
    const auto& formation = offers.HeroListLocation();
    const bool isLesson = GuideManager::Ins().IsDevilNew() && !formation.empty();  // he learns to merge two of a kind
    const auto* hero = isLesson ? &formation.front() : Anybody();
    if (!hero || !Plant(*bed, *hero, 1)) return "Hero_20";
    Pay(*this, HeroPrice());
    heroesBought_++;
    return nullptr;
}

const char* DevilsBattle::BuyCard() {
    if (!InBattle() || cards.owed) return nullptr;
    if (!Pay(*this, CardPrice())) return "Tips_item_error_1";
    cardsBought_++;
    cards.owed++;
    return nullptr;
}

DevilsBattle::Drop DevilsBattle::Try(const Bed& from, const Bed& to) const {
    if (&from == &to || !from.role) return Back;
    if (!to.role) return Moves;
    const bool isEqual = from.role->Hero == to.role->Hero && from.role->Item.Star == to.role->Item.Star;
    return isEqual && from.role->CanMix() ? Merges : Back;
}

std::pair<const DevilsBattle::Bed*, const DevilsBattle::Bed*> DevilsBattle::Pair() const {
    for (const Bed& from : beds_)
        for (const Bed& to : beds_)
            if (Try(from, to) == Merges) return {&from, &to};
    return {};
}

const char* DevilsBattle::Move(const Bed& from, const Bed& to) {
    Bed &left = Own(from), &taken = Own(to);
    switch (Try(from, to)) {
    case Moves:
        taken.role = std::exchange(left.role, nullptr);
        taken.hero = std::exchange(left.hero, {});
        Stand(taken);
        return nullptr;
    case Merges: {
        const auto* hero = Anybody();
        if (!hero) break;
        const int star = taken.role->Item.Star + 1;
        Clear(left);
        Clear(taken);
        Plant(taken, *hero, star);
        constexpr int merged = 76;  // EffectCfg
        effects.Show({.kind = Cue::Effect, .id = merged, .at = taken.at});
        return nullptr;
    }
    case Back: break;
    }
    Stand(from);
    const bool isEqual = &from != &to && from.role && to.role && from.role->Hero == to.role->Hero &&
                         from.role->Item.Star == to.role->Item.Star;
    return isEqual ? "Fight_Tips_01" : nullptr;
}

const char* DevilsBattle::Dig(const Bed& bed) {
    if (!bed.role) return nullptr;
    const int star = bed.role->Item.Star;
    if (star >= rooted) return "Active_Devil_06";
    const auto prices = DataManager::GlobalCfgs(GlobalConfig::DevilsShovelCoin).IntRows();
    const auto price = std::ranges::find_if(prices, [star](auto& row) { return row.size() > 1 && row[0] == star; });
    Clear(Own(bed));
    if (price != prices.end()) Earn(bed.at, price->at(1));
    constexpr int dust = 2;  // EffectCfg
    effects.Show({.kind = Cue::Effect, .id = dust, .at = bed.at});
    return nullptr;
}

// ---- The hand ----

const DevilsBattle::Bed* DevilsBattle::BedAt(Vec2 at) const {
    const auto bed = std::ranges::find_if(beds_, [at](const Bed& bed) {
        return std::abs(bed.at.x - at.x) < apart.x / 2 && std::abs(bed.at.y - at.y) < apart.y / 2;
    });
    return bed == beds_.end() ? nullptr : &*bed;
}

bool DevilsBattle::Lift(Vec2 at) {
    PutBack();
    const Bed* bed = BedAt(at);
    Fighter* hero = InBattle() && bed && bed->role ? fighters.Get(bed->hero) : nullptr;
    if (!hero) return false;
    hero->mayCast = false;
    hand_ = {.tool = Tool::Hero, .from = bed};
    Carry(at);
    return true;
}

void DevilsBattle::TakeShovel() {
    PutBack();
    if (InBattle()) hand_.tool = Tool::Shovel;
}

void DevilsBattle::Carry(Vec2 at) {
    if (hand_.tool == Tool::None) return;  // it was put back under his finger
    hand_.over = BedAt(at);
    Fighter* hero = hand_.from ? fighters.Get(hand_.from->hero) : nullptr;
    if (hero) hero->at = at + Vec2{0, aboveFinger};
}

const char* DevilsBattle::LetGo() {
    const Hand hand = std::exchange(hand_, {});
    if (hand.tool == Tool::Shovel) return hand.over && InBattle() ? Dig(*hand.over) : nullptr;
    if (hand.tool == Tool::Hero && hand.over && InBattle()) return Move(*hand.from, *hand.over);
    if (hand.from) Stand(*hand.from);
    return nullptr;
}

void DevilsBattle::PutBack() {
    const Bed* from = std::exchange(hand_, {}).from;
    if (!from) return;
    Stand(*from);
    fighters.PlaceBodies();  // whatever has called him back may have stopped time
}

namespace {
// The night lies where the old wars were last fought.
template <class Event> std::unique_ptr<BaseBattle> MakeNight(int) {
    const auto* war = TableManager::Ins().Row<FightPastChallengeCfg>(1);
    const auto level = std::size_t(PastWarsManager::Ins().CurIndex);
    return war && level < war->FightBg.size() ? std::make_unique<DevilsBattle>(*war, level, Event::Ins()) : nullptr;
}
const Listed imps{BattleKind{.type = CombatType::Devils, .make = MakeNight<ActiveDevilManager>}};
const Listed mixed{BattleKind{
    .type = CombatType::Devils, .level = int(EActivityType::ActiveMix), .make = MakeNight<ActiveMixManager>}};
}
}
