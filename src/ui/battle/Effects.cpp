#include "ui/battle/Effects.h"

#include "data/TableManager.h"
#include "framework/SceneTools.h"
#include "framework/TesselLog.h"
#include "meta/settings/SoundManager.h"

#include <fmt/format.h>

namespace DAded {
using eng::Line, eng::Vec3;
BEHAVIOUR(Explosion, SoundFX, Attenuation)

namespace {
enum EffectType { AtPoint = 1, OnItsWay, Follows, Bolt = 5 };
constexpr int kReady = 5;
constexpr float kWay = .45f;  // seconds for a way that names none

// Null: there is nothing to see.
const EffectCfg* RowOf(int effect) {
    const auto* row = TableManager::Ins().Row<EffectCfg>(effect);
    const bool isSeen = row && ((row->Type >= AtPoint && row->Type <= Follows) || row->Type == Bolt);
    return isSeen ? row : nullptr;
}

float Length(const eng::Object& object) {
    float seconds = GetDuration(object);
    for (const Line* line : object.all<Line>()) seconds = std::max(seconds, line->life);
    return seconds;
}
}

void Effects::Add(const BaseBattle& battle, const Cue& cue) {
    const auto* row = RowOf(cue.id);
    if (!row) return;
    if (row->IsLoop == 1 && row->Type != OnItsWay)  // that ends where it arrives
        return eng::log(eng::Level::Error,
                        fmt::format("{}特效不能用重复播 (an endless effect cannot be shown once)", row->ID));
    const Fighter* who = battle.fighters.Get(cue.who);
    if (row->Type == Follows && !who) {
        if (!cue.who)
            Debugger::LogError(
                LogKey::DEV5, fmt::format("ID:{} 特效配置为跟随对象但没有传入对象 (it has nobody to follow)", row->ID));
        return;
    }
    auto* thing = pool_.Get(row->Path);
    if (!thing->object) return pool_.Release(*thing);

    eng::Object* part = who && who->body && !cue.text.empty() ? who->body->object->find(cue.text) : nullptr;
    if (who && !part && !cue.text.empty())
        eng::log(eng::Level::Error, fmt::format("没找到名为：{}的骨骼节点 (a figure has no such part)", cue.text));
    const Vec2 from = part ? part->worldAt().xy() : cue.at;
    Playing next{.thing = thing, .from = from, .to = from, .seconds = Length(*thing->object)};
    if (row->Type == Follows) next.follows = cue.who, next.part = part;
    if (row->Type == OnItsWay) {
        next.to = cue.to;
        next.seconds = cue.number > 0 ? float(cue.number) : kWay;
        next.height = cue.height;
    }
    if (row->Type == Bolt) {
        next.from = next.to = {};
        for (Line* line : thing->object->all<Line>()) line->points = {Vec3{from}, Vec3{cue.to}};
    }
    if (next.seconds <= 0) {
        Debugger::LogError(LogKey::DEV5,
                           fmt::format("ID:{} 特效配置不循环但获取特效持续时间为负数 (it would never end)", row->ID));
        return pool_.Release(*thing);
    }
    if (const auto* heard = thing->object->get<Explosion>())
        SoundManager::Ins().PlaySkill(heard->SoundFX, heard->Attenuation);
    thing->object->at = Vec3{next.from};
    thing->object->turn = cue.turn;
    thing->object->scale = thing->object->scale * cue.size;
    playing_.push_back(next);
}

Effects::Effects() {
    for (const auto& row : TableManager::Ins().Rows<AttributeCfg>())
        if (row.EffectId > 0) attributes_.push_back(&row);

    // Some of each are made before the fight. Those that loop are warnings, and painted.
    std::vector<SceneObject*> ready;
    for (const auto& row : TableManager::Ins().Rows<EffectCfg>())
        for (int i = 0; i < kReady && row.IsLoop != 1; i++) ready.push_back(pool_.Get(row.Path));
    for (SceneObject* thing : ready) pool_.Release(*thing);
}

void Effects::Bear(const BaseBattle& battle) {
    battle.fighters.Each([&](const Fighter& who) {
        for (const Buff& buff : who.buffs)
            if (!buff.isOver && buff.row->DisplayEffect > 0) Bear(who, buff.row->DisplayEffect);
        for (const AttributeCfg* row : attributes_)
            if (who.Value(AttrType(row->ID))) Bear(who, row->EffectId);
    });
}

void Effects::Bear(const Fighter& who, int effect) {
    for (Playing& each : playing_)
        if (each.lasting == effect && each.follows == who.id) {
            each.isBorne = true;
            return;
        }
    const auto* row = RowOf(effect);
    if (!row) return;
    auto* thing = pool_.Get(row->Path);
    if (!thing->object) return pool_.Release(*thing);
    thing->object->turn = 0;
    playing_.push_back(
        {.thing = thing, .follows = who.id, .seconds = Length(*thing->object), .lasting = effect, .isBorne = true});
}

void Effects::Move(const BaseBattle& battle, float dt) {
    Bear(battle);
    std::erase_if(playing_, [&](Playing& each) {
        each.age += dt;
        const Fighter* host = battle.fighters.Get(each.follows);
        const bool hasPlayed = each.age >= each.seconds && (each.seconds > 0 || !each.lasting);
        const bool isGone = each.lasting && !std::exchange(each.isBorne, false);
        const bool isOver = hasPlayed || isGone || !each.thing->object || (each.follows && !host);
        if (isOver) {
            pool_.Release(*each.thing);
            return true;
        }
        const auto onItsWay = [&each] {
            const float part = each.age / each.seconds;
            return each.from + (each.to - each.from) * part + Vec2{0, 4 * each.height * part * (1 - part)};
        };
        each.thing->object->at = Vec3{each.part ? each.part->worldAt().xy() : host ? host->HitPoint() : onItsWay()};
        return false;
    });
}

void Effects::Clear() {
    for (auto& each : playing_) pool_.Release(*each.thing);
    playing_.clear();
}

}
