#include "battle/scene/BaseBattle.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "framework/PathConfig.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/TechnologyData.h"
#include "meta/items/SimDataManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

#include <cmath>

namespace DAded {
namespace {
constexpr int sortTargetsEach = 1000;  // ms

// So that nothing is built from its file in the middle of a wave. Each frame makes one figure.
eng::Task<> ParkFigures(BaseBattle& battle) {
    std::vector<std::string> files;
    const auto add = [&](std::string file) {
        if (std::ranges::find(files, file) == files.end()) files.push_back(std::move(file));
    };
    for (int id : battle.BattleData.MonsterIds)
        if (const auto* row = TableManager::Ins().Row<XMonsterCfg>(id))
            add(PathConfig::GetMonsterPath(row->MonsterModel));
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation()) {
        const auto* row = hero ? hero->Config() : nullptr;
        const auto* fight = row ? TableManager::Ins().Row<HeroFightCfg>(row->HeroFightStarID) : nullptr;
        for (const auto& model : fight ? fight->HeroStarModel : Texts{}) add(PathConfig::GetHeroModelPath(model));
    }
    for (const auto& file : files) {
        battle.fighters.Release(battle.fighters.Create(Group::Monsters, file, {}));
        co_await eng::nextFrame();
    }
    battle.fighters.Sweep();
}
}

eng::Task<> BaseBattle::Load() {
    BattleState = EBattleState::Init;
    co_await ParkFigures(*this);
    map.OnLoading(*this);
    const Fighter* wall = CreateWall(*this, map.WallPoint());
    if (BattleData.BattleType != CombatType::PVP)
        TASDK::Ins().Track(
            ta::StartChallengeChapter{.level_type = Rules.LevelType,
                                      .challenge_way = 1,
                                      .chapter_id = BattleData.BattleId,
                                      .tickets_remaining = SimDataManager::Ins().GetResItemNum(ItemId::Ticket),
                                      .fence_hp = wall->attributes.GetBaseValue(AttrType::MaxHP),
                                      .hero_combination = HeroRoleManager::Ins().GetHeroCidAndLvList()});
    waves.Load(BattleData.WaveId, BattleData.MonsterIds);
    cards.InitSkillPool(*this);
    offers.Init(*this);

    for (int card : BattleData.LevelBuff) cards.DoSkillList(*this, card);
    for (int card : *LocalDataManager::Ins().GetData<TechnologyData>().SkillListIds) cards.DoSkillList(*this, card);
    for (int card : DivineTreeManager::Ins().GetSkillListIds()) cards.DoSkillList(*this, card);
    if (Rules.StartCoins)
        ChangeSilverCoin(*this, DataManager::GlobalCfgs(*Rules.StartCoins).Int(std::size_t(Rules.Stage)));
}

void BaseBattle::FixedStep(float dt) {
    if (isHeld || IsFinished()) return;
    now += std::lround(dt * 1000);
    fighters.Each([&](Fighter& each) {
        TickBuffs(*this, each, dt);
        if (InBattle()) TickAttributes(*this, each, dt);  // the wall keeps its wounds while the player packs
        ProcessSkill(*this, each);
    });
    shots.FixedStep(*this, dt);
}

void BaseBattle::Frame(float dt) {
    if (dt > 0 && !isHeld && !IsFinished()) {
        waves.Frame(*this, dt);
        fighters.Each([&](Fighter& each) { Move(*this, each, dt); });
        fighters.PlaceBodies();
        shots.Frame(*this, dt);
        fighters.Each([&](Fighter& each) {
            if (each.IsDead()) Die(*this, each);
        });
        if (InBattle() && now - targetsSorted_ >= sortTargetsEach) {
            targetsSorted_ = now;
            targets.UpdateTargetSource(*this);
        }
    }
    if (isHeld)
        fighters.PlaceBodies();  // a story may move them
    else
        drops.Frame(*this, dt);  // the last ones still fly when all is over
    fighters.Sweep();
}

// A second that has begun counts, so that 0 means the end.
int BaseBattle::TimeLeft() const {
    constexpr int second = 1000;  // ms
    return endsAt ? int((std::max(endsAt - now, std::int64_t{}) + second - 1) / second) : waves.TimeLeft();
}

bool BaseBattle::HasFallen(ECamp camp) const {
    const Fighter* wall = fighters.Wall(camp);
    return wall && wall->IsDead();
}

// ---- What kinds answer in their own way ----

static const XWaveCfg& WaveOf(const BaseBattle& battle) {
    static const XWaveCfg none{};
    const std::size_t wave = std::size_t(battle.waves.CurrentWaveIndex);
    return wave < battle.waves.All.size() ? *battle.waves.All[wave].row : none;
}

PowerUp BaseBattle::GetBattlePowerUp() const {
    PowerUp power{.factors = BattleData.PowerUp};
    for (const auto& row : WaveOf(*this).PowerUp)
        if (row.size() == 3) power.attributes.push_back({AttrType(row[0]), AttrParamFlag(row[1]), double(row[2])});
    return power;
}

const IntRows& BaseBattle::GetHeroTypeWeigh() const { return WaveOf(*this).HeroTypeWeigh; }
const IntRows& BaseBattle::GetHeroStarWeight() const { return WaveOf(*this).HeroStarWeight; }

std::vector<const RoleEntity*> BaseBattle::Heroes() const { return bag.GetInBagRoles(*this); }

int BaseBattle::CheckHeroNumWithStart(int star, int hero, bool) const {
    return int(std::ranges::count_if(Heroes(), [&](const RoleEntity* role) {
        return role->Item.Star >= star && (hero == -1 || (role->Hero && role->Hero->ID == hero));
    }));
}

BattleSummary BaseBattle::Summary() const {
    return {.isWon = BattleState == EBattleState::Win,
            .count = eng::fill(LanguageManager::Ins().GetString("X_FINISHWIN_11"),
                               fmt::format("{}/{}", result.WinWaveCount, waves.All.size()))};
}

void BaseBattle::OnWaveWon() {
    TASDK::Ins().Track(ta::LevelChallengeWaveResult{.level_type = Rules.LevelType,
                                                    .chapter_id = BattleData.BattleId,
                                                    .level_wave = waves.CurrentWaveIndex + 1,
                                                    .fight_level = player.Lv});
}

void BaseBattle::OnKilled(Fighter& monster) {
    const double gain = 10000 + player.attributes.GetValueF(AttrType::ExpGain);
    ChangeUpgradeExp(*this, int(std::floor(gain * monster.monster->InFightExpDrop / 10000)));
}

}
