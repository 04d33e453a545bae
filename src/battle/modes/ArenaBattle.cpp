#include "battle/modes/Guests.h"
#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/common/Numbers.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/ArenaManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ModeTables.h"

#include <fmt/format.h>

namespace DAded {
using CommonTools::FormatNum;

// One packing, and then a guest who cannot be beaten. From part to part he gets crosser and learns something new, and
// whom he calls grows with him. Who holds the wall until the time is over has had all of it to do damage.
class ArenaBattle : public BaseBattle {
public:
    explicit ArenaBattle(const ArenaLevelCfg& row)
        : BaseBattle({.BattleType = CombatType::Arena,
                      .BattleId = SimDataManager::Ins().LevelDB.CurrentLevel - 1,  // as reports name it
                      .MapId = row.MapID,
                      .MonsterIds = {row.BossID}},
                     {.LevelType = "arena",
                      .StartCoins = GlobalConfig::ArenaLevelStartSilverCoin,
                      .Grid = GlobalConfig::ArenaGrid,
                      .LeftOutCards = GlobalConfig::FightPassDeleteSkill,
                      .Starts = 2,
                      .HasChosenSpeed = false,
                      .PacksOnce = true,
                      .Afterwards = OpenSimState::Arena}),
          row_(row) {
        if (row.PartTime.empty()) eng::log(eng::Level::Error, fmt::format("Arena level {}: PartTime is null", row.ID));
        ArenaManager::Ins().BeginBattle();
    }

    int TimeLeft() const override { return int(std::max(endsAt - now, std::int64_t{}) / 1000); }  // in full
    PowerUp GetBattlePowerUp() const override {
        const auto growth = InPart(row_.PartMonsterGrow, part_, Floats{1, 1});
        const float health = DataManager::GlobalCfgs(GlobalConfig::MonsterHpPara).Float() / 10000;
        return {.factors = {strongest_ * growth.at(1) * health, Strength(GlobalConfig::MonsterAtkPara) * growth.at(0)}};
    }
    const IntRows& GetHeroTypeWeigh() const override { return row_.HeroTypeWeigh; }
    const IntRows& GetHeroStarWeight() const override { return row_.HeroStarWeight; }

    void OnLifeChanged(Fighter& fighter, double) override {
        if (fighter.id == guest_) KeepWell(*this, fighter);
    }

    void OnEnd(EBattleState state) override {
        const bool isDecided = state == EBattleState::Win || state == EBattleState::Lose;
        ArenaManager::Ins().EndBattle(result.points, Seconds(), isDecided);
    }

    ItemCounts DrawRewards() override { return ArenaManager::Ins().GetRewards(Seconds()); }

    BattleSummary Summary() const override {
        auto& texts = LanguageManager::Ins();
        const std::int64_t best = std::max(ArenaManager::Ins().GetDamage(), result.points);
        return {.isWon = true,
                .title = texts.GetString(row_.Name),
                .count = FormatNum(result.points),
                .line = eng::fill(texts.GetString("X_FINISHWIN_23"), FormatNum(best)),
                .instead = eng::fill(texts.GetString("Arena_Short"),
                                     DataManager::GlobalCfgs(GlobalConfig::ArenaRewardTime).Int())};
    }

protected:
    void ReportTime() const override {}  // he comes in no wave
    eng::Task<> Play() override {
        co_await Backpack(OpenBagMode::EnterBattle);
        PlaceHeroes();
        for (Fighter* hero : fighters.All(Group::Heroes)) Set(*this, *hero, AttrType::SkillRangeAdd, farSight);
        BeginWave();
        begunAt_ = now;
        endsAt = now + row_.FightTime * 1000;
        if (Fighter* guest = InviteGuest(*this, row_.BossID)) {
            guest_ = guest->id;
            guest->attributes.SetValue(AttrType::Speed, 0);
            tasks_.start(Arrive(*guest));
            tasks_.start(GrowCrosser());
        }
        co_await Fight();
        co_await Settle(HasFallen() ? EBattleState::Lose : EBattleState::Win);
    }

private:
    // Where a list is shorter than the fight, its last value stays.
    template <class T> static T InPart(const std::vector<T>& growth, std::size_t part, T none) {
        return growth.empty() ? none : growth[std::min(part, growth.size() - 1)];
    }

    static constexpr int farSight = 100'000;  // ten units

    int Seconds() const { return begunAt_ ? int((now - begunAt_) / 1000) : 0; }

    // Only once he stands there do great skills begin to cool down.
    eng::Task<> Arrive(Fighter& guest) {
        tasks_.start(ShowIn(*this, guest));
        for (; !guest.mayCast; co_await eng::nextFrame()) {
            for (BondsSkill& bond : bonds[int(ECamp::Player)]) bond.since = now;
            for (Fighter* hero : fighters.All(Group::Heroes))
                for (Skill& skill : hero->skills)
                    if (skill.isBonding) skill.since = now;
        }
    }

    // Both sides of a fight count: how much the wall stands, and how hard the best hero hits.
    float Strength(GlobalConfig shares) const {
        const auto share = DataManager::GlobalCfgs(shares).Floats();
        const Fighter* wall = fighters.Wall();
        const float health = wall ? float(wall->attributes.GetBaseValueF(AttrType::MaxHP)) : 0;
        return share.size() < 2 ? 1 : share[0] * health + strongest_ * share[1];
    }

    eng::Task<> GrowCrosser() {
        for (std::size_t part = 0; part < row_.PartTime.size(); part++) {
            co_await eng::until([&] { return !part || now - begunAt_ >= row_.PartTime[part] * 1000; });
            if (Fighter* guest = fighters.Get(guest_)) BeginPart(*guest, part);
        }
    }

    void BeginPart(Fighter& guest, std::size_t part) {
        const auto skillsOf = [this](std::size_t place) {
            return place < row_.PartBossSkill.size() ? row_.PartBossSkill[place] : Ints{};
        };
        const auto skills = skillsOf(part);
        for (int old : part ? skillsOf(part - 1) : Ints{})
            if (!std::ranges::count(skills, old)) RemoveSkill(*this, guest, old);
        for (int skill : skills) {  // what he has already stays as it is
            const auto isIt = [skill](const Skill& own) { return own.row->ID == skill && !own.isRemoved; };
            if (std::ranges::none_of(guest.skills, isIt)) AddSkill(*this, guest, skill);
        }
        part_ = part;
        Set(*this, guest, AttrType::BasicAtk,
            InPart(row_.PartBossGrow, part, 1.f) * Strength(GlobalConfig::BossAtkPara) *
                guest.attributes.GetBaseValueF(AttrType::BasicAtk));
    }

    const ArenaLevelCfg& row_;
    const float strongest_{float(GetHeroMaxRateOfFightToGridCount())};
    FighterId guest_{};
    std::int64_t begunAt_{};  // ms
    std::size_t part_{};
};

namespace {
const Listed kind{BattleKind{.type = CombatType::Arena, .make = [](int level) -> std::unique_ptr<BaseBattle> {
                                 if (!level) level = ArenaManager::Ins().GetCurrentLevel();
                                 const auto* row = TableManager::Ins().Row<ArenaLevelCfg>(level);
                                 return row ? std::make_unique<ArenaBattle>(*row) : nullptr;
                             }}};
}
}
