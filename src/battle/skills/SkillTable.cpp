#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"

#include <fmt/format.h>

namespace DAded {
namespace {
constexpr std::string_view adds = "2";  // so a change is marked that is added; others take the place of the value
constexpr int eventNumbers = 64;        // as many as `hears` has bits
// All else of a skill is as its row says, whatever cards ask for.
constexpr std::string_view changeable[] = {"SkillAnim", "NextId",      "AttrDamage", "BulletConfig", "DelayShotTime",
                                           "HurtType",  "SkillEffect", "Buff",       "HitAction",    "ComboSklls"};

const SkillKind* KindOf(int type) {
    for (auto* kind = Listed<SkillKind>::first; kind; kind = kind->next)
        if (int(kind->type) == type) return kind;
    return nullptr;
}

// All conditions of a list must hold, so the event that one of them names is the only one it can answer.
std::uint64_t HeardBy(std::span<const int> conditions) {
    for (int id : conditions) {
        const auto* row = id ? TableManager::Ins().Row<SkillConditionCfg>(id) : nullptr;
        if (row && row->Type == int(ConditionSort::Event) && row->Condition >= 0 && row->Condition < eventNumbers)
            return std::uint64_t(1) << row->Condition;
    }
    return conditions.empty() ? 0 : ~std::uint64_t{};
}

void Prepare(SkillRow& row) {
    if (std::ranges::any_of(row.Buff, [](const Ints& buff) { return buff.size() < 2; }))
        eng::log(eng::Level::Error,
                 fmt::format("buff配置错误，请检查：{} (nobody gets a buff without a condition)", row.ID));
    if (!row.ReleaseEffect.empty() && row.ReleaseEffect[0] != "0" && !std::atoi(row.ReleaseEffect[0].c_str()))
        eng::log(eng::Level::Warning, fmt::format("技能释放特效配置错误：{} (an effect is a number)", row.ID));
    row.hears = 0;
    if (row.SkillActionType != int(ESkillAction::Passive)) return;
    row.hears = HeardBy(row.Condition);
    for (const Ints& buff : row.Buff)
        if (!buff.empty()) row.hears |= HeardBy(std::span(buff).first(buff.size() - 1));
}
}

const SkillRow* SkillTable::Row(int id, bool isAssistant) { return RowOf(isAssistant ? Friends : Own, id); }

const SkillRow* SkillTable::Row(int id, const Fighter& owner) {
    const bool isRival = owner.camp == ECamp::Opponent && !owner.IsMonster();
    return isRival ? RowOf(Rivals, id) : Row(id, owner.isAssistant);
}

const SkillRow* SkillTable::RowOf(Side side, int id) {
    const auto [place, isNew] = rows_[side].try_emplace(id);
    SkillRow& row = place->second;
    if (!isNew) return row.kind ? &row : nullptr;

    const auto* cfg = id > 0 ? TableManager::Ins().Find<SkillCfg>(id) : nullptr;
    if (!cfg) {
        eng::log(eng::Level::Warning, fmt::format("创建技能{}失败，未实现技能类型 (no such skill)", id));
        return nullptr;
    }
    static_cast<SkillCfg&>(row) = *cfg;
    row.kind = KindOf(cfg->SkillType);
    if (!row.kind)
        eng::log(eng::Level::Error,
                 fmt::format("创建技能{}失败，未实现技能类型:{} (no skill is of this kind)", id, cfg->SkillType));
    Prepare(row);
    return row.kind ? &row : nullptr;
}

void SkillTable::UpdateSkillModify(const SkillListCfg& card, int id, bool isAssistant) {
    if (!Row(id, isAssistant)) return;
    SkillRow& row = rows_[isAssistant].at(id);
    const SkillCfg& original = *TableManager::Ins().Row<SkillCfg>(id);
    std::string_view values = card.SkillEffectPara2;  // parted by "#"
    for (const auto& change : card.SkillEffectPara) {
        const std::string value{values.substr(0, values.find('#'))};
        values.remove_prefix(std::min(values.size(), value.size() + 1));
        const auto* column = change.empty() ? nullptr : eng::findField(eng::fieldsOf<SkillCfg>(), change[0]);
        if (!column) {
            eng::log(eng::Level::Error,
                     fmt::format("未找到字段{} (no such column; card {})", change.empty() ? "" : change[0], card.ID));
            continue;
        }
        if (std::ranges::find(changeable, change[0]) == std::end(changeable)) continue;

        const eng::Type& type = column->type();
        int& sum = numbers_[isAssistant][{id, change[0]}];
        void* now = reinterpret_cast<char*>(static_cast<SkillCfg*>(&row)) + column->at;
        if (change.size() < 2 || change[1] != adds) {
            sum = std::atoi(value.c_str());
            eng::setText(now, type, value);
        } else if (type.kind == eng::Type::Int) {  // counts from the row, even if another card has replaced that
            sum += std::atoi(value.c_str());
            const void* base = reinterpret_cast<const char*>(&original) + column->at;
            *static_cast<int*>(now) = *static_cast<const int*>(base) + sum;
        } else {
            eng::log(eng::Level::Error, fmt::format("SkillList {} SkillEffectPara 参数有误 (card {} cannot change {})",
                                                    id, card.ID, change[0]));
            break;
        }
    }
    Prepare(row);
}

}
