#include "battle/modes/Guests.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"

namespace DAded {
namespace {
constexpr int longArms = 100'000;  // ten units

// The most life that anybody can have.
double Ceiling() {
    const auto* row = TableManager::Ins().Row<AttributeCfg>(int(AttrType::MaxHP));
    return row && row->range.size() > 1 ? row->range[1] : 0;
}
}

Fighter* InviteGuest(BaseBattle& battle, int monster) {
    Fighter* guest = CreateMonster(battle, monster, battle.map.BossPoint(), {.factors = battle.BattleData.PowerUp});
    if (!guest) return nullptr;
    if (const double most = Ceiling(); most > 0) {
        guest->attributes.SetValue(AttrType::MaxHP, most);
        guest->attributes.SetValue(AttrType::HP, most);
    }
    guest->attributes.SetValue(AttrType::FrozenResist, 1);
    Set(battle, *guest, AttrType::SkillRangeAdd, longArms);
    return guest;
}

void KeepWell(BaseBattle& battle, Fighter& guest) {
    const double most = Ceiling();
    if (guest.attributes.GetValueF(AttrType::HP) < most / 2) Set(battle, guest, AttrType::HP, most);
}

eng::Task<> ShowIn(BaseBattle& battle, Fighter& guest) {
    const auto wait = [&battle, id = guest.id](bool isComing) {
        for (Fighter* hero : battle.fighters.All(Group::Heroes)) hero->mayCast = !isComing;
        if (Fighter* boss = battle.fighters.Get(id)) boss->mayCast = !isComing;
    };
    wait(true);
    battle.effects.Thud();
    co_await eng::delay(int(PlayClip(guest, "born") * 1000));
    wait(false);
}

}
