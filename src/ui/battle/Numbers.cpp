#include "ui/battle/Numbers.h"

#include "meta/common/Numbers.h"
#include "meta/settings/LanguageManager.h"

#include <cmath>

namespace DAded {
using eng::Colour, eng::Curve;

namespace {
constexpr int kMostInFrame = 6;
constexpr float kLife = .75f;  // seconds
constexpr std::size_t kMostLines = 4;
constexpr float kLine = .6f;   // from one number to the next above it
constexpr float kEdge = 4.7f;  // so far from the middle a number can still be read

const Colour kWhite{1, .99f, .9f}, kOrange{1, .72f, .3f}, kRed{1, .62f, .6f}, kGreen{.66f, 1, .45f},
    kYellow{1, .92f, .3f}, kBlue{.7f, .9f, 1}, kDeepOrange{1, .5f, .18f};
const Colour kDark{.23f, .11f, .05f}, kBlood{.42f, .07f, .05f};

// Over the life of a number, from 0 to 1
const Curve kSize{{{0, .4f}, {.12f, 1.25f}, {.22f, 1}, {1, 1}}};
const Curve kRise{{{0, 0}, {.22f, .35f}, {1, .75f}}};
const Curve kFade{{{0, 1}, {.7f, 1}, {1, 0}}};

struct Word {
    const char* key;
    Colour colour;
};
Word WordOf(EHurtType type) {
    switch (type) {
    case EHurtType::Seckill: return {"Tips_skill_4", kYellow};
    case EHurtType::Unbeatable: return {"Tips_skill_3", kBlue};
    case EHurtType::ShieldNumb: return {"Tips_skill_1", kBlue};
    case EHurtType::ShieldHP: return {"Tips_skill_2", kBlue};
    default: return {};
    }
}

bool IsOurs(const Fighter& who) {
    return who.camp == ECamp::Player && (who.type == EntityType::HERO || who.type == EntityType::WALL);
}
}

void Numbers::Add(const BaseBattle& battle, const Cue& cue, Vec2 at) {
    const Fighter* who = battle.fighters.Get(cue.who);
    if (!who || shownNow_ >= kMostInFrame) return;
    Number next = Say(*who, cue);
    if (next.text.empty()) return;
    auto& chance = eng::ins<eng::LookRandom>();
    const float spread = std::max(1.f, who->size * 1.8f);  // over a boss there is room
    const bool isBoss = who->type == EntityType::Boss;
    // Above his head is his name, and the wall's bar above those of the heroes
    const bool isLow = isBoss || IsOurs(*who) || who->type == EntityType::WALL;
    Vec2 aside{chance.real(-.5f, .5f), isLow ? chance.real(-.4f, 0) : chance.real(.3f, .7f)};
    if (isBoss && EHurtType(cue.id) != EHurtType::Crit) {  // his face is worth seeing
        aside.x = std::copysign(chance.real(.45f, .8f), aside.x);
        next.height = std::min(next.height, .4f);
    }
    next.at = at + aside * spread;
    next.at.x = std::clamp(next.at.x, -kEdge, kEdge);
    next.at.y = FreeLine(next.at, isBoss ? -kLine : kLine);
    Show(std::move(next));
}

// The words or the number, and their looks. Without a text there is nothing to tell.
Numbers::Number Numbers::Say(const Fighter& who, const Cue& cue) {
    const auto type = EHurtType(cue.id);
    auto& language = LanguageManager::Ins();
    Number next{.height = .3f, .colour = kBlue, .outline = kDark, .weight = 1};  // a word
    if (cue.kind == Cue::Word) {
        const bool isMiss = cue.text == "Miss";  // the same in all languages
        next.text = isMiss ? "Miss" : language.GetString(cue.text);
        if (isMiss) next.colour = kYellow;
    } else if (const Word word = WordOf(type); word.key) {
        if (type == EHurtType::ShieldHP && !who.IsMonster()) return {};
        next.text = language.GetString(word.key);
        next.colour = word.colour;
    } else if (cue.number != 0) {
        const double amount = std::abs(cue.number);
        next.text = CommonTools::FormatNum(std::int64_t(amount));
        next.weight = amount;
        next.height = .5f;
        if (cue.number > 0) {
            next.text.insert(0, 1, '+');
            next.colour = kGreen;
        } else if (IsOurs(who)) {
            next.text.insert(0, 1, '-');
            next.height = .62f;
            if (type == EHurtType::Crit) {  // in a duel
                next.text += '!';
                next.height = .9f;
                next.turn = 8;
            }
            next.colour = kRed;
            next.outline = kBlood;
            next.weight *= 10;
        } else if (type == EHurtType::Crit) {
            next.text += '!';
            next.height = 1.08f;
            next.turn = 8;
            next.colour = kYellow;
            next.bottom = kDeepOrange;
            next.outline = kBlood;
            next.weight *= 100;
        } else {
            next.colour = cue.text == "fire" ? kOrange : kWhite;
            if (cue.text == "fire") next.height = .4f;
        }
    }
    if (next.bottom == Colour{}) next.bottom = next.colour;
    return next;
}

// Nobody can read two that lie on each other.
float Numbers::FreeLine(Vec2 at, float step) const {
    for (std::size_t i = 0, lines = 0; i < count_;) {
        const float high = numbers_[i].at.y + kRise.at(numbers_[i].age / kLife);
        const bool isCovered =
            lines < kMostLines && std::abs(numbers_[i].at.x - at.x) < 2 * kLine && std::abs(high - at.y) < kLine;
        if (isCovered) at.y = high + step * 1.01f, lines++;
        i = isCovered ? 0 : i + 1;
    }
    return at.y;
}

void Numbers::Show(Number next) {
    Number* place = &numbers_[std::min(count_, numbers_.size() - 1)];
    if (count_ < numbers_.size()) {
        count_++;
    } else {
        place = &*std::ranges::min_element(numbers_, {}, &Number::weight);
        if (place->weight > next.weight) return;
    }
    *place = std::move(next);
    shownNow_++;
}

void Numbers::Move(float dt) {
    for (std::size_t i = 0; i < count_;) {
        numbers_[i].age += dt;
        if (numbers_[i].age < kLife)
            i++;
        else
            std::swap(numbers_[i], numbers_[--count_]);
    }
}

void Numbers::Draw(Sketch& sketch) const {
    for (std::size_t i = 0; i < count_; i++) {
        const Number& number = numbers_[i];
        const float part = number.age / kLife, alpha = kFade.at(part);
        const auto faded = [alpha](Colour c) { return Colour{c.r, c.g, c.b, alpha}; };
        sketch.Write(number.text, number.at + Vec2{0, kRise.at(part)}, number.height * kSize.at(part),
                     faded(number.colour), faded(number.outline), number.turn, faded(number.bottom));
    }
}

}
