#include "battle/modes/Skirmish.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "engine/text.h"

namespace DAded {
void Arm(Fighter& hero, const std::string& order) {
    if (hero.skills.empty()) return;
    auto& skill = const_cast<SkillRow&>(*hero.skills[0].row);  // this battle's alone: it goes with it
    const auto mark = order.find(':');
    skill.BulletConfig = {order.substr(0, mark)};
    if (mark != order.npos) skill.HurtType = eng::parseInt(order.substr(mark + 1));
}

namespace {
constexpr int kBetween = 350;   // ms from one monster to the next
constexpr int kInSight = 6000;  // ms
constexpr int kHeroes = 500000;

class SkirmishBattle : public BaseBattle {
public:
    using BaseBattle::BaseBattle;
    std::vector<const RoleEntity*> Heroes() const override {  // they come without a backpack
        std::vector<const RoleEntity*> heroes;
        for (const RoleEntity& role : heroes_) heroes.push_back(&role);
        return heroes;
    }

protected:
    eng::Task<> Play() override {
        struct Troop {
            int monster{}, count{};
        };
        std::vector<Troop> troops;
        std::string volley;
        KFValue gift;
        for (const std::string& word : eng::ins<Skirmish>().order) {
            if (word.starts_with("N_")) {
                volley = word;
                continue;
            }
            const auto mark = word.find_first_of(":x=");
            const int id = eng::parseInt(word.substr(0, mark));
            const int number = mark == word.npos ? 1 : eng::parseInt(word.substr(mark + 1));
            if (word.find('=') != word.npos) {
                gift = {AttrType(id), AttrParamFlag::SetValue, double(number)};
            } else if (id > kHeroes) {
                heroes_.push_back(MakeHero(id, number));
            } else {
                troops.push_back({id, number});
            }
        }
        const auto floors = map.GenFloors(int(heroes_.size()));
        for (std::size_t i = 0; i < std::min(heroes_.size(), floors.size()); i++) {
            Fighter* hero = CreateHero(*this, heroes_[i], floors[i]);
            if (hero && i == 0 && !volley.empty()) Arm(*hero, volley);
        }
        BeginWave();
        BattleState = EBattleState::Battle;
        for (bool isAnyLeft = true; isAnyLeft;) {  // one of each troop in turn
            isAnyLeft = false;
            for (Troop& troop : troops) {
                if (troop.count-- <= 0) continue;
                isAnyLeft = true;
                Fighter* monster = CreateMonster(*this, troop.monster, map.GetMonsterPoint(), {});
                if (monster && gift.value != 0 && troop.count % 2)
                    fighters.Start(*monster, Give(*this, *monster, gift));
                co_await eng::delay(kBetween);
            }
        }
        co_await Fight();
    }

private:
    static eng::Task<> Give(BaseBattle& battle, Fighter& monster, KFValue gift) {
        co_await eng::delay(kInSight);
        Set(battle, monster, gift.key, gift.value);
    }

    static RoleEntity MakeHero(int id, int star) {
        RoleEntity role;
        role.Item = {.Type = EBagItemType::Hero, .Id = id, .Star = star};
        role.HeroData.Cid = HeroCid(id);
        role.HeroData.Lv = 5;
        role.Hero = TableManager::Ins().Row<HeroCfg>(id);
        if (role.Hero) role.HeroFightCfg = TableManager::Ins().Row<HeroFightCfg>(role.Hero->HeroFightStarID);
        return role;
    }

    std::deque<RoleEntity> heroes_;
};

const Listed kind{BattleKind{
    .type = CombatType::Main, .level = Skirmish::level, .make = [](int level) -> std::unique_ptr<BaseBattle> {
        return std::make_unique<SkirmishBattle>(
            BattleStruct{.BattleType = CombatType::Main, .BattleId = level, .MapId = 1},
            BattleRules{.LevelType = "skirmish"});
    }}};
}
}
