#include "ui/battle/DevilsField.h"

#include "engine/device/input.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/guide/GuideManager.h"
#include "meta/settings/SoundManager.h"

#include <cmath>

namespace DAded {
using eng::ui::Component, eng::ui::Touch, SimTools::Refuse;
using Sound = SoundNameDefine;
using Tool = DevilsBattle::Tool;

namespace {
constexpr float tap = 24;  // units: a finger that has gone no further has only tapped

DevilsBattle* Night() { return dynamic_cast<DevilsBattle*>(BattleManager::Ins().Battle()); }

Vec2 ToWorld(eng::Vec2 root) { return eng::ins<eng::ui::Ui>().root().toWorld(root).xy(); }

void Play(Sound sound) { SoundManager::Ins().PlayEft(sound); }

void Buy(const char* (DevilsBattle::*goods)()) {
    auto* night = Night();
    if (!night) return;
    if (const char* why = (night->*goods)())
        Refuse(why);
    else
        Play(Sound::ShopBuy);
}

// What was in his hand falls where his finger is.
void LetGo(DevilsBattle& night) {
    const char* why = night.LetGo();
    Play(Sound::BattleEndDrag);
    if (why) Refuse(why);
}
}

DevilsField::DevilsField(Component& hud)
    : hud_(hud), shovel_(hud.get<Component>("night/shovel")), tool_(shovel_.get("tool")) {
    hud.add(*this);
    hud.setIndex(*this, 0);
    hud.get("night/BtnDevilsHero").click.set([](Touch&) { Buy(&DevilsBattle::BuyHero); });
    hud.get("night/BtnDevilsSkill").click.set([](Touch&) { Buy(&DevilsBattle::BuyCard); });
    shovel_.touchBegin.set([this](Touch& touch) { TakeShovel(touch); });
    using enum GuidePlace;
    for (const auto place : {DevilsHero, DevilsSameHero, DevilsShovel, StageBegin, StageEnd})
        places_.push_back(GuideManager::Ins().OnPlace(place, [this, place] { return PointOf(place); }));
    whileSeen([this] { Renew(); });
}

// The beds are the stage of the lesson in which two heroes are pushed together.
std::optional<eng::Vec2> DevilsField::PointOf(GuidePlace place) const {
    using enum GuidePlace;
    const auto* night = Night();
    if (!night || night->Beds().empty()) return {};
    if (place == DevilsShovel) return shovel_.toRoot({shovel_.width / 2, shovel_.height / 2});
    const auto on = [](Vec2 at) { return eng::ins<eng::ui::Ui>().root().fromWorld({at.x, at.y, 0}); };
    if (place == StageBegin) return on(night->Beds().front().at + Vec2{-1.1f, 1});
    if (place == StageEnd) return on(night->Beds().back().at + Vec2{1.1f, -.95f});
    const auto [from, to] = night->Pair();
    if (!from) return {};
    return on((place == DevilsHero ? from : to)->at);
}

void DevilsField::Renew() {
    width = hud_.width;
    height = hud_.height;
    auto* night = Night();
    if (!night) return;
    ShowPrice("night/BtnDevilsHero/price", night->HeroPrice(), heroPrice_);
    ShowPrice("night/BtnDevilsSkill/price", night->CardPrice(), cardPrice_);
    if (const bool isEmpty = night->Heroes().empty(); std::exchange(isEmpty_, isEmpty) != isEmpty) {
        auto& breath = hud_.transition("plant");
        isEmpty ? breath.play(-1) : breath.stop();
    }
    // A second finger, or a window that opens, takes nothing and leaves everything where it was.
    if (eng::ins<eng::Input>().touches.size() > 1 || !UIManager::Ins().IsOnlyXMainView()) night->PutBack();
    if (night->InHand().tool != Tool::Shovel) LayShovelDown();
}

void DevilsField::ShowPrice(const char* button, int price, int& shown) const {
    const bool isShort = Night()->player.SilverCoin < price;
    if (std::exchange(shown, isShort ? -price : price) == (isShort ? -price : price)) return;
    hud_.get<Component>(button).set({{"text", price}, {"short", isShort}});
}

// Only beds with somebody on them take touches. While the shovel waits for one all places do: a touch beside the beds
// puts it back.
eng::ui::Node* DevilsField::hit(eng::Vec2 local) {
    auto* night = Night();
    if (!night || !night->InBattle()) return nullptr;
    const auto* bed = night->BedAt(ToWorld(toRoot(local)));
    return (bed && bed->role) || night->InHand().tool == Tool::Shovel ? this : nullptr;
}

void DevilsField::pressed(Touch& touch) {
    auto* night = Night();
    if (!night) return;
    if (night->InHand().tool == Tool::Shovel) {  // it digs where he lets go
        wasWaiting_ = true;
        night->Carry(ToWorld(touch.at));
    } else if (night->Lift(ToWorld(touch.at))) {
        Play(Sound::BattleStartDrag);
    } else {
        return;
    }
    eng::ins<eng::ui::Ui>().takePress(*this);
}

void DevilsField::TakeShovel(Touch& touch) {
    auto* night = Night();
    if (!night || GuideManager::Ins().IsLeading()) return;  // it is only shown to him
    wasWaiting_ = night->InHand().tool == Tool::Shovel;
    night->TakeShovel();
    Play(Sound::BattleStartDrag);
    shovel_.set("taken", true);
    if (!std::exchange(isCarried_, true)) home_ = {tool_.x, tool_.y};
    pressedAt_ = touch.at;
    eng::ins<eng::ui::Ui>().takePress(*this);
}

void DevilsField::dragged(eng::Vec2 at) {
    auto* night = Night();
    if (!night) return;
    night->Carry(ToWorld(at));
    if (!isCarried_ || wasWaiting_ || night->InHand().tool != Tool::Shovel) return;
    const eng::Vec2 way = at - pressedAt_;
    tool_.x = home_.x + way.x;
    tool_.y = home_.y + way.y;
}

void DevilsField::dropped() {
    auto* night = Night();
    if (!night) return;
    const bool isTap = isCarried_ && eng::Vec2{tool_.x - home_.x, tool_.y - home_.y}.length() < tap;
    if (isTap && !wasWaiting_) return;  // it waits for a bed
    LetGo(*night);
}

void DevilsField::LayShovelDown() {
    if (!std::exchange(isCarried_, false)) return;
    shovel_.set("taken", false);
    tool_.x = home_.x;
    tool_.y = home_.y;
}

// ---- On the ground ----

void DrawBedsOfNight(const DevilsBattle& night, Sketch& sketch) {
    static constexpr Vec2 size{1.9f, 1.2f}, below{0, -.28f};  // seen from who stands on it
    struct Pictures {
        eng::PicturePtr bed = eng::load<eng::Picture>("night_bed"), good = eng::load<eng::Picture>("night_good"),
                        bad = eng::load<eng::Picture>("night_bad"), hollow = eng::load<eng::Picture>("hollow");
    };
    const auto& pictures = eng::ins<Pictures>();
    const auto& hand = night.InHand();
    const float time = float(night.now) / 1000;
    const auto isMeant = [&](const DevilsBattle::Bed& bed) {
        if (hand.tool == Tool::Shovel) return bed.role != nullptr;
        return hand.from == &bed ? bed.role && bed.role->CanMix() : night.Try(*hand.from, bed) != DevilsBattle::Back;
    };
    for (const auto& bed : night.Beds()) {
        Vec2 at = bed.at + below;
        if (hand.tool == Tool::Shovel && bed.role) at.x += .04f * std::sin(time * 40 + bed.at.x);
        const auto& ground = hand.over != &bed ? pictures.bed : isMeant(bed) ? pictures.good : pictures.bad;
        sketch.Add(Sketch::Ground, ground, at, size);
        if (bed.role)
            sketch.Add(Sketch::Ground, pictures.hollow, bed.at + Vec2{0, -.55f}, {1.08f, .3f}, {1, 1, 1, .6f});
    }
}

}
