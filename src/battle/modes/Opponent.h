#pragma once

#include "battle/entities/Fighter.h"

// A garden as other players' games read it: who stands in it, and what they can do.
namespace DAded {

// The member has a name of its own in the text.
struct OpponentType {
    EntityType value{};
};
inline std::span<const eng::Field> recordFields(const OpponentType*) {
    static constexpr eng::Field fields[]{
        {"value__", offsetof(OpponentType, value), &eng::typeOf<decltype(OpponentType::value)>}};
    return fields;
}

struct Opponent {
    int HeroID{};   // HeroCfg
    int Quality{};  // his star
    OpponentType Type{};
    Ints Skills{}, SpecialSkills{}, PassiveSkills{};
    eng::OrderedMap<int, int> Attribute{};  // by AttrType
};
FIELDS(Opponent, HeroID, Quality, Type, Skills, SpecialSkills, PassiveSkills, Attribute)

struct Oppoents {
    std::vector<Opponent> _opponents{};        // heroes, and then their wall
    void Add(const Fighter&, int maxHP = -1);  // −1: as he is just now
    std::string ToJSON() const;                // packed
};
FIELDS(Oppoents, _opponents)

// What somebody else's game has sent, and may be anything. Whom and what this game doesn't know is left out, and no
// number is beyond its range. None: it cannot be read, or nobody is left to fight.
std::optional<Oppoents> Deserialize(std::string_view text);

// He is as he was packed, and no longer as his own rows say.
void ResetEntityInfo(BaseBattle&, Fighter&, const Opponent&);

}
