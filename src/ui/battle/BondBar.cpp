#include "ui/battle/BondBar.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "ui/battle/BondsSkillPopWindow.h"

#include <fmt/format.h>
#include <ranges>

namespace DAded {
namespace {
constexpr int goldenQuality = 5;

auto FormedBonds(const BaseBattle& battle, ECamp camp) {
    return battle.bonds[int(camp)] |
           std::views::filter([&battle](const BondsSkill& bond) { return bond.IsFormed(battle); });
}

// In ms. Those of a rival hurry with his attack speed.
std::int64_t CooldownOf(const BaseBattle& battle, const BondsSkill& bond, ECamp camp) {
    const int own = bond.skill->SkillCD;
    return camp == ECamp::Opponent ? Hastened(*battle.fighters.Get(bond.by), own) : own;
}

// Many move closer together, so that each is seen whole.
void Gather(eng::ui::List& list) {
    constexpr float widest = 72;
    const int gaps = list.itemCount() - 1;
    if (gaps < 1) return;
    list.settle();
    list.gap.x = std::min(widest, (list.width - list.item(0)->width * float(gaps + 1)) / float(gaps));
}
}

void BondBar::Show(const BaseBattle& battle, eng::ui::List& list) {
    auto bonds = FormedBonds(battle, camp_);
    if (!std::ranges::equal(bonds, shown_, {}, &BondsSkill::SkillListId, &Bond::card)) {
        shown_.clear();
        for (const BondsSkill& bond : bonds) shown_.push_back({bond.SkillListId});
        list.setItems(std::vector(bonds.begin(), bonds.end()), [this](eng::ui::Component& button, const auto& bond) {
            const auto* card = TableManager::Ins().Row<SkillListCfg>(bond.SkillListId);
            button.set(
                {{"icon", card ? PathDF::Common + card->SkillIcon : ""}, {"bgType", bond.HeroQuality > goldenQuality}});
            button.touchBegin.set([this, &button, card = bond.SkillListId] {
                using Side = BondsSkillPopPresenter::Side;
                const Side side = camp_ == ECamp::Opponent ? Side::Left : Side::Right;
                BondsSkillPopPresenter::ShowBondsSkillPop(card, button.toRoot(), side);
            });
        });
        Gather(list);
    }
    for (int i = 0; const BondsSkill& bond : bonds) {
        const int place = i++;
        // While the coins of a wave fly, their clocks stand.
        if (!battle.InBattle() && shown_[std::size_t(place)].tenths >= 0) continue;
        const std::int64_t whole = CooldownOf(battle, bond, camp_);
        const std::int64_t left = std::clamp<std::int64_t>(bond.since + whole - battle.now, 0, whole);
        const int tenths = int((left + 99) / 100);
        if (std::exchange(shown_[std::size_t(place)].tenths, tenths) == tenths) continue;
        auto& button = *list.item(place);
        button.set({{"ready", !tenths}, {"title", fmt::format("{:.1f}", tenths / 10.)}});
        if (tenths)
            button.set("lamps", double(whole - left) * 100 / double(whole));
        else
            button.transition("hop").play();
    }
}

void BondBar::Notice(const BaseBattle& battle, eng::ui::List& list, const Cue& cue) {
    const Fighter* caster = cue.kind == Cue::BondReleased ? battle.fighters.Get(cue.who) : nullptr;
    if (!caster || caster->camp != camp_) return;
    for (int i = 0; const BondsSkill& bond : FormedBonds(battle, camp_)) {
        auto* button = i < list.itemCount() ? list.item(i) : nullptr;
        if (button && bond.skill->ID == cue.id) button->transition("flash").play();
        i++;
    }
}

}
