#include "battle/modes/Opponent.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "engine/codec.h"
#include "meta/tables/DataManager.h"

#include <set>

namespace DAded {
namespace {

constexpr std::size_t longestText = 64 << 10, longestJson = 256 << 10;  // twice what a full garden takes
constexpr std::size_t mostEntries = 64;                                 // a hero on each cell, and the wall
constexpr std::size_t mostSkills = 64;                                  // of each kind
constexpr int mostSpared = 9000;                                        // of 10,000: everybody can be hurt

// What lasts for a moment only, and what would make him untouchable.
bool IsCulled(int attribute) {
    switch (AttrType(attribute)) {
    case AttrType::Burning:
    case AttrType::Bleeding:
    case AttrType::Frozen:
    case AttrType::SlowDown:
    case AttrType::Repel:
    case AttrType::Petrochemical:
    case AttrType::MovementPattern:
    case AttrType::ShieldHP:
    case AttrType::ShieldNumb:
    case AttrType::CobwebBinding:
    case AttrType::Unbeatable:
    case AttrType::MapPick: return true;
    default: return false;
    }
}

// Cards give them to heroes and walls. Those of pests would look for a pest.
std::set<int> SkillsOfGardens() {
    std::set<int> known;
    for (const auto& card : TableManager::Ins().Rows<SkillListCfg>()) {
        known.insert(card.SkillEffect.begin(), card.SkillEffect.end());
        for (const Ints& effect : card.SkillEffectType)
            if (!effect.empty() && CardKind(effect[0]) == CardKind::AddsSkill && !card.AttributePara.empty())
                known.insert(card.AttributePara[0].begin(), card.AttributePara[0].end());
    }
    return known;
}

bool IsWall(const Opponent& entry) { return entry.Type.value == EntityType::WALL; }

bool IsKnown(const Opponent& entry) {
    if (IsWall(entry)) return true;
    const auto* hero = TableManager::Ins().Find<HeroCfg>(entry.HeroID);
    const auto* looks = hero ? TableManager::Ins().Find<HeroFightCfg>(hero->HeroFightStarID) : nullptr;
    return entry.Type.value == EntityType::HERO && looks && !looks->HeroStarModel.empty();
}

void Trim(Opponent& entry, const std::set<int>& knownSkills) {
    entry.Quality = std::clamp(entry.Quality, 1, DataManager::GlobalCfgs(GlobalConfig::HeroMaxStar).Int());
    for (Ints* skills : {&entry.Skills, &entry.SpecialSkills, &entry.PassiveSkills}) {
        std::erase_if(*skills, [&](int skill) { return !knownSkills.contains(skill); });
        skills->resize(std::min(skills->size(), mostSkills));
    }
    AttributeSet ranges;
    eng::OrderedMap<int, int> known;
    for (const auto& [id, value] : entry.Attribute) {
        if (IsCulled(id) || !TableManager::Ins().Find<AttributeCfg>(id)) continue;
        ranges.SetValue(AttrType(id), value);
        known[id] = ranges.GetValue(AttrType(id));
        if (AttrType(id) == AttrType::Dodge || AttrType(id) == AttrType::Shield)
            known[id] = std::min(known[id], mostSpared);
    }
    entry.Attribute = std::move(known);
}

}

void Oppoents::Add(const Fighter& who, int maxHP) {
    Opponent& entry = _opponents.emplace_back();
    entry.HeroID = who.role && who.role->Hero ? who.role->Hero->ID : 0;
    entry.Quality = who.role ? who.role->Item.Star : 1;
    entry.Type.value = who.type;
    for (const Skill& skill : who.skills) {
        if (skill.isRemoved) continue;
        const bool isSpecial = skill.source == ESkillSourceType::SpecialSkill;
        const bool isPassive = skill.source == ESkillSourceType::Passive;
        (isSpecial ? entry.SpecialSkills : isPassive ? entry.PassiveSkills : entry.Skills).push_back(skill.row->ID);
    }
    for (const auto& row : TableManager::Ins().Rows<AttributeCfg>()) {
        const auto type = AttrType(row.ID);
        const bool isLife = type == AttrType::HP || type == AttrType::MaxHP;
        if (!IsCulled(row.ID)) entry.Attribute[row.ID] = maxHP >= 0 && isLife ? maxHP : who.Value(type);
    }
}

std::string Oppoents::ToJSON() const { return eng::base64(eng::gzip(eng::toJson(*this))); }

std::optional<Oppoents> Deserialize(std::string_view text) {
    if (text.size() > longestText) return {};
    const auto packed = eng::unbase64(text);
    const auto json = packed ? eng::gunzip(*packed, longestJson) : std::nullopt;
    Oppoents read;
    if (!json || !eng::fromJson(*json, read)) return {};
    auto& entries = read._opponents;
    std::erase_if(entries, [hasWall = false](const Opponent& entry) mutable {
        return !IsKnown(entry) || (IsWall(entry) && std::exchange(hasWall, true));
    });
    entries.resize(std::min(entries.size(), mostEntries));
    const auto skills = SkillsOfGardens();
    for (Opponent& entry : entries) Trim(entry, skills);
    if (std::ranges::all_of(entries, IsWall) || std::ranges::none_of(entries, IsWall)) return {};
    return read;
}

void ResetEntityInfo(BaseBattle& battle, Fighter& who, const Opponent& entry) {
    RemoveBuffs(battle, who, [](const Buff&) { return true; });
    RemoveSkills(battle, who, [](const Skill&) { return true; });
    who.attributes.Reset();
    for (const Ints* skills : {&entry.Skills, &entry.PassiveSkills})
        for (int skill : *skills) AddSkill(battle, who, skill);
    for (int skill : entry.SpecialSkills) AddSkill(battle, who, skill, ESkillSourceType::SpecialSkill);
    for (const auto& [id, value] : entry.Attribute)  // with what his skills have given him
        who.attributes.SetValue(AttrType(id), value);
    who.attributes.UpdateAllCur2BaseAttr();
    Set(battle, who, AttrType::RecoverValue, who.attributes.GetValueF(AttrType::RecoverValue));
}

}
