#include "battle/grid/OtherPackers.h"
#include "battle/modes/Guests.h"
#include "battle/modes/PPVE.h"
#include "battle/scene/BaseBattle.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/TeamUpManager.h"
#include "meta/people/MailManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"

namespace DAded {

namespace PPVE {
Stage GetStage(std::int64_t damage) {
    Stage stage;
    for (const auto& row : TableManager::Ins().Rows<FightGroupStageCfg>()) {
        if (stage.row) stage.before = stage.row;
        stage.row = &row;
        if (damage < row.StageHP) {
            stage.share = float(damage) / float(row.StageHP);
            return stage;
        }
        damage -= row.StageHP;
        stage.passed++;
    }
    stage.before = stage.row;  // all of them
    stage.share = 1;
    return stage;
}
}

// One packing each, and then two gardens side by side against one giant. His moods are the stages of a ladder, which
// all damage climbs; each stage that is passed is a basket for both players.
class PPVEBattle : public BaseBattle {
public:
    explicit PPVEBattle(const FightGroupCfg& row)
        : BaseBattle({.BattleType = CombatType::PPVE, .BattleId = 1, .MapId = row.MapID, .MonsterIds = {row.BossID}},
                     {.LevelType = "PPVE",
                      .LeftOutCards = GlobalConfig::FightPassDeleteSkill,
                      .Starts = 2,
                      .PacksOnce = true,
                      .Afterwards = OpenSimState::PPVE}),
          row_(row) {
        if (const auto* helper = TeamUpManager::Ins().GetTeamUpFriend()) friend_ = *helper;
        TeamUpManager::Ins().Data.Tries.Begin();
    }

    eng::Task<> Load() override {
        co_await BaseBattle::Load();
        const auto number = [&](std::size_t line, std::size_t place) {
            return eng::parseInt(row_.StartBag.at(line).at(place));
        };
        grid.Build({number(1, 0), number(1, 1)}, {number(0, 0), number(0, 1)}, {});
        ChangeSilverCoin(*this, row_.StartSliver);
        InviteHeroes();
    }

    int TimeLeft() const override { return endsAt ? std::max(int((endsAt - now) / 1000), 1) : 0; }  // never over
    PowerUp GetBattlePowerUp() const override {
        const auto stage = PPVE::GetStage(result.points);
        return {.factors = stage.row ? stage.row->MonsterPowerUp : Floats{}};
    }
    const IntRows& GetHeroTypeWeigh() const override { return row_.HeroTypeWeigh; }
    const IntRows& GetHeroStarWeight() const override { return row_.HeroStarWeight; }
    int CheckHeroNumWithStart(int star, int hero, bool isAssistant) const override {
        if (!isAssistant) return BaseBattle::CheckHeroNumWithStart(star, hero, false);
        return int(std::ranges::count_if(helpers_, [&](const RoleEntity& role) {
            return role.Item.Star >= star && (hero == -1 || role.Hero->ID == hero);
        }));
    }
    bool IsCanAddBonds(int hero) const override { return std::ranges::count(Bonding(), hero) > 0; }

    void OnKilled(Fighter&) override {}  // nobody learns here: all cards are chosen before he comes

    void OnLifeChanged(Fighter& fighter, double) override {
        if (fighter.id == guest_) KeepWell(*this, fighter);
    }

    void OnEnd(EBattleState) override {  // also when the player leaves: his friend has fought for it
        const auto stage = PPVE::GetStage(result.points);
        const auto share = RewardsOf(&FightGroupStageCfg::FriendReward);
        if (stage.before && stage.passed && !friend_.Id.empty() && !share.empty())
            MailManager::Ins().CreateOnlineMailFromID(
                friend_.Id, stage.before->FriendEmail, share,
                {PlayerManager::Ins().GetPlayerName(), std::to_string(stage.row->ID)});
        TeamUpManager::Ins().EndBattle();
    }

    ItemCounts DrawRewards() override {
        const auto rewards = RewardsOf(&FightGroupStageCfg::StageReward);
        ta::FightGroupResult report{.fight_group_is_invite = !friend_.Id.empty(),
                                    .fight_group_friend_id = friend_.Id,
                                    .fight_group_stage = StageNumber(),
                                    .fight_group_my_damage = result.points - std::int64_t(result.ofFriend),
                                    .fight_group_friend_damage = std::int64_t(result.ofFriend),
                                    .fight_group_reward = {}};
        for (const auto& [item, count] : rewards) report.fight_group_reward.push_back({item, count});
        TASDK::Ins().Track(report);
        return rewards;
    }

    BattleSummary Summary() const override {
        auto& texts = LanguageManager::Ins();
        return {.isWon = true,
                .title = texts.GetString("Fight_Group_14"),
                .count = eng::fill(texts.GetString("Fight_Group_09"), StageNumber()),
                .line = {},
                .instead = texts.GetString("Fight_Group_Short")};
    }

protected:
    eng::Task<> Play() override {
        co_await Backpack(OpenBagMode::EnterBattle);
        map.isShared = !helpers_.empty();
        if (row_.FloorLayout.size() > 1) map.beds = row_.FloorLayout[0] * row_.FloorLayout[1];
        PlaceHelpers();
        PlaceHeroes();
        for (Fighter* hero : fighters.All(Group::Heroes)) Set(*this, *hero, AttrType::SkillRangeAdd, farSight);
        cards.owed += row_.SkillSelect;
        cards.kind = SkillSelectionManager::Offer::TwoPlayers;
        BeginWave();
        co_await eng::until([this] {
            endsAt = now + row_.FightTime * 1000;  // all of it is left, as long as he chooses
            return cards.owed == 0;
        });
        cards.kind = SkillSelectionManager::Offer::LevelUp;
        tasks_.start(Meet());
        co_await Fight();
        co_await Settle(HasFallen() ? EBattleState::Lose : EBattleState::Win);
    }

private:
    static constexpr int farSight = 20'000'000;

    int StageNumber() const {
        const auto* row = PPVE::GetStage(result.points).row;
        return row ? row->ID : 0;
    }

    ItemCounts RewardsOf(int FightGroupStageCfg::*drop) const {
        ItemCounts rewards;
        int left = PPVE::GetStage(result.points).passed;
        for (const auto& row : TableManager::Ins().Rows<FightGroupStageCfg>()) {
            if (left-- < 1) break;
            if (row.*drop > 0) RewardTools::MergeIntDic(rewards, RewardTools::RollDrop(row.*drop).items);
        }
        return RewardTools::CalRandomItems(rewards);
    }

    // What his friend has bought for his own coins
    void InviteHeroes() {
        for (const auto& [hero, star, count, bringsCards] :
             GetTeammateBagItems(friend_.DressHeros, row_.FriendSliver)) {
            const auto* row = hero.Config();
            const auto* looks = row ? TableManager::Ins().Row<HeroFightCfg>(row->HeroFightStarID) : nullptr;
            if (!looks) continue;
            if (bringsCards) cards.GiveFriend(*this, hero);
            for (int i = 0; i < count; i++)
                helpers_.push_back({.Item = {.Type = EBagItemType::Hero, .Star = star},
                                    .HeroData = hero,
                                    .Hero = row,
                                    .HeroFightCfg = looks});
        }
    }

    void PlaceHelpers() {
        const auto places = HeroPlaces(int(helpers_.size()), ECamp::Player, true);
        for (std::size_t i = 0; i < helpers_.size(); i++)
            if (Fighter* hero = CreateHero(*this, helpers_[i], places[i], ECamp::Player, true))
                cards.Greet(*this, *hero);
    }

    // Of each kind of hero only the best has a bond here, whoever's he is.
    Ints Bonding() const {
        constexpr int grown = 4;  // stars
        std::map<int, const HeroCfg*> best;
        const auto look = [&](const RoleEntity& role) {
            if (role.Item.Star < grown || !role.Hero->LinkSkilledID.IsInUse) return;
            const auto worth = [](const HeroCfg& row) { return row.Quality * 100 + row.QualityLv; };
            const auto*& now = best[role.Hero->HeroType];
            if (!now || worth(*role.Hero) > worth(*now)) now = role.Hero;
        };
        for (const RoleEntity* role : bag.GetInBagRoles(*this)) look(*role);
        for (const RoleEntity& role : helpers_) look(role);
        Ints bonding;
        for (const auto& [kind, row] : best) bonding.push_back(row->ID);
        return bonding;
    }

    eng::Task<> Meet() {
        constexpr int comes = 800;  // ms after he was announced
        effects.Announce(row_.BossID);
        co_await eng::delay(comes);
        Fighter* guest = InviteGuest(*this, row_.BossID);
        if (!guest) co_return;
        guest_ = guest->id;
        attack_ = guest->attributes.GetBaseValueF(AttrType::BasicAtk);
        UpdateArriveDistance(*guest);  // from there his arms reach the wall
        tasks_.start(ShowIn(*this, *guest));
        co_await ChangeMoods();
    }

    // With each stage he does other things, and does them harder.
    eng::Task<> ChangeMoods() {
        const FightGroupStageCfg* mood = nullptr;
        while (true) {
            const auto* row = PPVE::GetStage(result.points).row;
            Fighter* guest = fighters.Get(guest_);
            if (row && guest && std::exchange(mood, row) != row) {
                RemoveSkills(*this, *guest,
                             [](const Skill& skill) { return skill.source == ESkillSourceType::Initiative; });
                for (int skill : row->BossSKill) AddSkill(*this, *guest, skill);
                Set(*this, *guest, AttrType::BasicAtk, std::max(attack_ * row->BossPowerUp, 1.));
            }
            co_await eng::nextFrame();
        }
    }

    const FightGroupCfg& row_;
    Friend friend_;                   // none: he fights alone
    std::deque<RoleEntity> helpers_;  // never move: fighters refer to them
    FighterId guest_{};
    double attack_{};
};

namespace {
const Listed kind{BattleKind{.type = CombatType::PPVE, .make = [](int) -> std::unique_ptr<BaseBattle> {
                                 const auto& row = TeamUpManager::Rules();
                                 return row.BossID ? std::make_unique<PPVEBattle>(row) : nullptr;
                             }}};
}
}
