#include "battle/BattleConfig.h"
#include "battle/modes/MainBattle.h"
#include "data/TableManager.h"
#include "engine/tween.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/SimDataManager.h"

namespace DAded {
using namespace GameConfig::PotatoStory;

namespace {
constexpr int beat = 2000, shortBeat = 1000;  // ms of the game's clock
constexpr Vec2 speaker{0, 5};                 // where Grumble makes his speech
constexpr Vec2 fallsFrom{0, 16};              // above the wall
constexpr float jumpSeconds = .4f, fallSeconds = 1;

LevelData& Campaign() { return SimDataManager::Ins().LevelDB; }
}

// The level in which a storm has torn the wall, a pear falls on it and stays. Whoever comes here for the first time
// sees three moments of that story. All else is the campaign's: the level is fought and won like any other.
class PotatoStoryBattle : public MainBattle {
public:
    using MainBattle::MainBattle;
    eng::Task<> Load() override;
    void OnWaveWon() override;
    void OnLifeChanged(Fighter&, double) override;
    void OnEnd(EBattleState) override;

protected:
    eng::Task<> Play() override;

private:
    void GetPotato();
    void JoinPools();
    eng::Task<> CheckStartStory();
    eng::Task<> CheckWallHealth();
    eng::Task<> CheckBossHealth();
    eng::Task<> ShowBullet(Vec2 to);
    void CreateHeroPotato();

    bool MayTell() const;  // nothing else asks for the player's attention, and the wave is not decided
    bool IsWallHalf() const;
    bool IsBossBeaten() const;
    void Flag(Group, bool isFlagged);
    eng::Task<> Jump(Fighter&, Vec2 to);

    HeroUid potato_{};
    bool isGuest_{};     // nobody like him stands in the formation
    bool hasGivenUp_{};  // Grumble, in this battle
};

eng::Task<> PotatoStoryBattle::Load() {
    auto& campaign = Campaign();
    if (campaign.CurrentLevel > PotatoPlotLevel)
        for (const char* part : {StartStory, EndStory, CityStory}) campaign.SetPotatoState(part);
    co_await MainBattle::Load();
    GetPotato();
    if (campaign.CheckPotatoState(StartStory))
        JoinPools();
    else
        waves.All.at(0).creatRate = {Ints(StoryXWaveConfig.begin(), StoryXWaveConfig.end())};
}

void PotatoStoryBattle::GetPotato() {
    const auto isPotato = [](const HeroData* hero) {
        return hero && SimTools::GetCidTag(int(hero->Cid)) == SimTools::GetCidTag(PotatoHeroCID);
    };
    const auto formation = HeroRoleManager::Ins().GetAllHeroWithLocation();
    const auto own = std::ranges::find_if(formation, isPotato);
    isGuest_ = own == formation.end();
    potato_ = isGuest_ ? HeroSystemData::Ins().CreateHero(HeroCid{PotatoHeroCID}) : (*own)->Uid;
}

// From now on he is on offer, and his cards come more often.
void PotatoStoryBattle::JoinPools() {
    if (offers.storyHeroType) return;
    const auto& hero = *HeroSystemData::Ins().GetHero(potato_);
    offers.storyHeroType = hero.Config()->HeroType;
    cards.UpdateCorrectionByHeroData(hero, SkillRate);
    if (!isGuest_) return;
    cards.AddPoolByHeroData(hero);
    offers.UpdateRandomPool(hero);
}

// The second backpack knows him, whether he has fallen yet or not.
void PotatoStoryBattle::OnWaveWon() {
    MainBattle::OnWaveWon();
    JoinPools();
}

eng::Task<> PotatoStoryBattle::Play() {
    const auto& campaign = Campaign();
    if (!campaign.CheckPotatoState(StartStory)) {
        tasks_.start(CheckStartStory());
        tasks_.start(CheckWallHealth());
    }
    if (!campaign.CheckPotatoState(EndStory)) tasks_.start(CheckBossHealth());
    return MainBattle::Play();
}

bool PotatoStoryBattle::MayTell() const {
    const bool isPaused = eng::ins<eng::Time>().dt <= 0;
    return InBattle() && !isPaused && !isHeld && !waves.IsIdle && !cards.owed && !HasFallen() && !waves.IsEnd();
}

// Grumble explains what he is here for, and goes to fetch his friends.
eng::Task<> PotatoStoryBattle::CheckStartStory() {
    co_await eng::until([this] { return InBattle(); });
    waves.IsIdle = true;
    co_await eng::delay(beat);
    waves.IsIdle = false;
    Flag(Group::Heroes, true);
    co_await eng::delay(beat);
    Flag(Group::Heroes, false);
    isHeld = true;
    const auto bosses = fighters.All(Group::Bosses);
    const FighterId grumble = bosses.empty() ? FighterId{} : bosses.front()->id;
    if (Fighter* boss = fighters.Get(grumble)) fighters.Start(*boss, Jump(*boss, speaker));
    co_await eng::delay(beat);
    waves.IsIdle = true;
    co_await TellStory(StoryId1);
    isHeld = false;
    co_await eng::delay(beat);
    if (Fighter* boss = fighters.Get(grumble)) SetState(*this, *boss, StateType::Death);
    waves.IsIdle = false;
}

bool PotatoStoryBattle::IsWallHalf() const {
    const Fighter* wall = fighters.Wall();
    return wall && counts.wallHits > 0 && wall->Value(AttrType::HP) * 2 < wall->Value(AttrType::MaxHP);
}

// He falls where the wall is weakest, or at the latest in the last wave: he has to be there when Grumble gives up.
eng::Task<> PotatoStoryBattle::CheckWallHealth() {
    co_await eng::until([this] {
        const bool isLastWave = waves.CurrentWaveIndex + 1 == std::ssize(waves.All);
        return MayTell() && (IsWallHalf() || (isLastWave && IsBossBeaten()));
    });
    isHeld = true;
    co_await TellStory(StoryId5);
    const std::array everybody{Group::Heroes, Group::Monsters, Group::Bosses, Group::Summons};
    for (Group group : everybody) Flag(group, true);
    co_await eng::delay(shortBeat);
    for (Group group : everybody) Flag(group, false);
    co_await ShowBullet(fighters.Wall()->at);
    bag.CreatGridWithRole(*this, {.Type = EBagItemType::Hero, .Id = int(potato_), .IsBuy = true});
    co_await eng::delay(500);
    CreateHeroPotato();
    co_await eng::delay(beat);
    co_await TellStory(StoryId2);
    Campaign().SetPotatoState(StartStory);
    JoinPools();
    isHeld = false;
}

eng::Task<> PotatoStoryBattle::ShowBullet(Vec2 to) {
    effects.Show(
        {.kind = Cue::Effect, .id = StoryPotatoFallEffectId, .at = to + fallsFrom, .to = to, .number = fallSeconds});
    co_await eng::delay(int(fallSeconds * 1000));
    Fighter& wall = *fighters.Wall();
    const Skill* skill = AddSkill(*this, wall, StoryPotatoSkill);
    const Blow blow{.by = wall.id, .skill = skill ? skill->row : nullptr, .instance = skill ? skill->instance : 0};
    effects.ShowEffect(*this, StoryPotatoEffectId, to, skill ? &blow : nullptr);
    effects.Thud();
    co_await eng::delay(shortBeat);
}

// The newcomer has the last place, and the others close up.
void PotatoStoryBattle::CreateHeroPotato() {
    const auto roles = bag.GetInBagRoles(*this);
    const auto places = HeroPlaces(int(roles.size()));
    for (Fighter* hero : fighters.All(Group::Heroes)) {
        const auto role = std::ranges::find(roles, hero->role);
        if (role != roles.end()) hero->at = places[std::size_t(role - roles.begin())];
    }
    if (roles.empty() || roles.back()->Item.Id != int(potato_)) return;  // there was no room for him
    Fighter* hero = CreateHero(*this, *roles.back(), places.back());
    if (!hero) return;
    cards.Greet(*this, *hero);
    PlayClip(*hero, "born");
    effects.Show({.kind = Cue::Effect, .id = StoryPotatoBornEffectId, .at = hero->at});
}

// Kept alive until he has said his last words.
void PotatoStoryBattle::OnLifeChanged(Fighter& fighter, double) {
    if (fighter.type == EntityType::Boss && fighter.IsDead() && !hasGivenUp_ && !Campaign().CheckPotatoState(EndStory))
        Set(*this, fighter, AttrType::HP, 1);
}

// His last words count with the victory: whoever leaves before that hears them again.
void PotatoStoryBattle::OnEnd(EBattleState state) {
    if (state == EBattleState::Win && hasGivenUp_) Campaign().SetPotatoState(EndStory);
    MainBattle::OnEnd(state);
}

bool PotatoStoryBattle::IsBossBeaten() const {
    return std::ranges::any_of(fighters.All(Group::Bosses), [](const Fighter* boss) {
        return boss->isActive && boss->Value(AttrType::HP) <= StoryLastBossBloodHp * boss->Value(AttrType::MaxHP);
    });
}

// Grumble gives up, and his friends have left already.
eng::Task<> PotatoStoryBattle::CheckBossHealth() {
    co_await eng::until([this] { return MayTell() && IsBossBeaten() && Campaign().CheckPotatoState(StartStory); });
    isHeld = true;
    Set(*this, *fighters.Wall(), AttrType::Unbeatable, 1);  // a blow for which he has wound up still lands
    shots.Clear();
    for (Group group : {Group::Monsters, Group::Summons}) fighters.ReleaseAll(group);
    co_await TellStory(StoryId3);
    co_await eng::delay(shortBeat);
    hasGivenUp_ = true;
    for (Fighter* boss : fighters.All(Group::Bosses)) SetState(*this, *boss, StateType::Death);
    co_await eng::until([this] { return std::ranges::none_of(fighters.All(Group::Bosses), &Fighter::isActive); });
    waves.End();
    isHeld = false;
}

void PotatoStoryBattle::Flag(Group group, bool isFlagged) {
    for (Fighter* each : fighters.All(group)) each->isFlagged = isFlagged;
}

// Into the picture, with a thud.
eng::Task<> PotatoStoryBattle::Jump(Fighter& fighter, Vec2 to) {
    const Vec2 from{to.x, fighter.at.y};
    const double start = eng::ins<eng::Time>().now;
    for (float part = 0; part < 1;) {
        part = std::min(float(eng::ins<eng::Time>().now - start) / jumpSeconds, 1.f);
        fighter.at = from + (to - from) * eng::ease(eng::Ease::QuadIn, part);
        co_await eng::nextFrame();
    }
    effects.Show({.kind = Cue::Effect, .id = StoryPotatoThudEffectId, .at = to - Vec2{0, 1}});
    effects.Thud();
}

namespace {
const Listed kind{BattleKind{
    .type = CombatType::Main, .level = PotatoPlotLevel, .make = [](int level) -> std::unique_ptr<BaseBattle> {
        const auto* row = TableManager::Ins().Row<XLevelCfg>(level);
        return row ? std::make_unique<PotatoStoryBattle>(*row) : nullptr;
    }}};
}

}
