#include "meta/hero/HeroRoleManager.h"

#include "meta/hero/HeroSystemData.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/HeroTables.h"

#include <fmt/format.h>

namespace ZavUroz {

HeroRoleManager::HeroRoleManager() {
    SimDataManager::Ins().OnKind(RewardType::Hero, [](int id, int count) {
        auto& roster = HeroSystemData::Ins();
        const long now = eng::ins<eng::Time>().frame;
        if (const auto* form = TableManager::Ins().Find<HeroCfg>(id)) {
            const auto first = roster.Newcomers.find(form->HeroType);
            const auto isSame = [form](const auto& hero) {
                return hero.value.IsKindOf(*form) && hero.value.Cid != HeroCid{GameConfig::PotatoStory::PotatoHeroCID};
            };
            if (std::ranges::none_of(*roster.AllHeros, isSame))
                roster.Newcomers[form->HeroType] = now;
            else if (first != roster.Newcomers.end() && first->second != now)
                roster.Newcomers.erase(first);  // he came unseen, and is no newcomer any more
        }
        for (int i = 0; i < count; i++) roster.CreateHero(HeroCid{id});
    });
    announced_ = Changed.on([] { eng::ins<eng::Events>().send(EventConfig::OnHeroChange); });
}

void HeroRoleManager::Init() {
    auto& roster = HeroSystemData::Ins();
    std::array<bool, MaxHeroCount> taken{};
    for (const auto& [uid, hero] : *roster.AllHeros) {
        if (!hero.IsDressed()) continue;
        const int location = hero.DressedIndex;
        if (location >= 0 && location < MaxHeroCount && !std::exchange(taken[location], true)) continue;
        eng::log(eng::Level::Error, fmt::format("存在同一位置上的角色，位置：{} (two heroes in one place)", location));
        roster.EditHero(uid)->DressedIndex = -1;
    }

    if (!roster.AllHeros->empty()) return;
    int location = 0;
    for (int cid : DataManager::GlobalCfgs(GlobalConfig::StartHero).Ints())
        EquipHero(roster.CreateHero(HeroCid{cid}), location++);
}

bool HeroRoleManager::IsOpen(int location) const {
    const auto system = PlayerSystemUnlock(int(PlayerSystemUnlock::Hero1) + location);
    return PlayerManager::Ins().CheckSystemUnlock(system, nullptr, true);  // and he has been told
}

bool HeroRoleManager::EquipHero(HeroUid uid, int location) {
    if (location < 0 || location >= MaxHeroCount) {
        eng::log(eng::Level::Error,
                 fmt::format("穿戴角色位置错误! location = {} (no such place for a hero)", location));
        return false;
    }
    if (!IsOpen(location)) return false;
    auto& roster = HeroSystemData::Ins();
    auto* joining = roster.EditHero(uid);
    if (!joining) {
        eng::log(eng::Level::Error, fmt::format("传入UID= {} 的角色不存在! (no such hero)", int(uid)));
        return false;
    }
    for (auto& [other, hero] : roster.AllHeros.Edit())
        if (hero.DressedIndex == location) hero.DressedIndex = -1;
    joining->DressedIndex = location;
    Changed();
    return true;
}

void HeroRoleManager::UnloadHero(HeroUid uid) {
    auto* hero = HeroSystemData::Ins().EditHero(uid);
    if (!hero) return eng::log(eng::Level::Error, fmt::format("传入UID= {} 的角色不存在! (no such hero)", int(uid)));
    if (!hero->IsDressed()) return;
    hero->DressedIndex = -1;
    Changed();
}

HeroRoleManager::Carried HeroRoleManager::CarryHero(HeroUid uid) {
    auto& roster = HeroSystemData::Ins();
    const auto* joining = roster.GetHero(uid);
    const auto* form = joining ? joining->Config() : nullptr;
    if (!form) return Carried::NoRoom;
    const auto formation = GetAllHeroWithLocation();
    const auto isSameKind = [form](const HeroData* hero) { return hero && hero->IsKindOf(*form); };
    for (const auto* there : formation) {
        if (!isSameKind(there)) continue;
        const auto& other = *there->Config();
        if (std::pair(form->Quality, form->QualityLv) <= std::pair(other.Quality, other.QualityLv)) continue;
        const HeroUid leaving = there->Uid;
        const bool isHigher = there->Lv > joining->Lv;
        if (isHigher) {
            auto &from = *roster.EditHero(leaving), &to = *roster.EditHero(uid);
            std::swap(from.Lv, to.Lv);
            to.NewSkillIndexs = std::exchange(from.NewSkillIndexs, {});
        }
        EquipHero(uid, there->DressedIndex);
        return isHigher ? Carried::WithLevel : Carried::Yes;
    }
    if (std::ranges::any_of(formation, isSameKind)) return Carried::IsThere;
    for (int location = 0; location < MaxHeroCount; location++)
        if (!formation[location] && IsOpen(location) && EquipHero(uid, location)) return Carried::Yes;
    return Carried::NoRoom;
}

bool HeroRoleManager::HasKindOf(HeroUid uid) const {
    const auto* hero = HeroSystemData::Ins().GetHero(uid);
    const auto* form = hero ? hero->Config() : nullptr;
    return form && std::ranges::any_of(GetAllHeroWithLocation(),
                                       [form](const HeroData* there) { return there && there->IsKindOf(*form); });
}

bool HeroRoleManager::CouldSomebodyMoveIn() const {
    if (!CheckHasEmptyLocation()) return false;
    for (const auto& [uid, hero] : *HeroSystemData::Ins().AllHeros)
        if (hero.Config() && !hero.IsDressed() && !HasKindOf(uid)) return true;
    return false;
}

std::array<const HeroData*, HeroRoleManager::MaxHeroCount> HeroRoleManager::GetAllHeroWithLocation() const {
    std::array<const HeroData*, MaxHeroCount> formation{};
    for (const auto& [uid, hero] : *HeroSystemData::Ins().AllHeros)
        if (hero.IsDressed() && hero.Config()) formation.at(hero.DressedIndex) = &hero;
    return formation;
}

const HeroData* HeroRoleManager::GetHeroDataWithCid(HeroCid cid) const {
    for (const auto* hero : GetAllHeroWithLocation())
        if (hero && hero->Cid == cid) return hero;
    return nullptr;
}

std::vector<int> HeroRoleManager::GetHeroCidAndLvList() const {
    std::vector<int> list;
    for (const auto* hero : GetAllHeroWithLocation())
        if (hero) list.insert(list.end(), {int(hero->Cid), hero->Lv});
    return list;
}

bool HeroRoleManager::CheckHasEmptyLocation() const {
    const auto formation = GetAllHeroWithLocation();
    for (int location = 0; location < MaxHeroCount; location++)
        if (!formation[location] && IsOpen(location)) return true;
    return false;
}

}
