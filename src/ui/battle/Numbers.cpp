#include "ui/battle/Numbers.h"

#include "meta/common/Numbers.h"
#include "meta/settings/LanguageManager.h"

#include <cmath>

namespace DAded {
using eng::Colour, eng::Curve;

namespace {
constexpr int kMostInFrame = 6;
constexpr float kLife = .75f;   // seconds
constexpr float kLine = 1.05f;  // from one to the next above it, as a share of its height
constexpr float kLetter = .5f;  // as wide as this share of it
constexpr float kEdge = 4.7f;   // so far from the middle a number can still be read

const Colour kWhite{1, 1, 1}, kRed{1, 0, 0}, kGreen{0, 1, 0}, kYellow{1, .92156863f, .015686275f}, kBlack{0, 0, 0};

// Over the life of a number, from 0 to 1
const Curve kSize{{{0, .4f}, {.12f, 1.25f}, {.22f, 1}, {1, 1}}};
const Curve kRise{{{0, 0}, {.22f, .35f}, {1, .75f}}};
const Curve kFade{{{0, 1}, {.7f, 1}, {1, 0}}};

const char* WordOf(EHurtType type) {
    switch (type) {
    case EHurtType::Seckill: return "Tips_skill_4";
    case EHurtType::Unbeatable: return "Tips_skill_3";
    case EHurtType::ShieldNumb: return "Tips_skill_1";
    case EHurtType::ShieldHP: return "Tips_skill_2";
    default: return nullptr;
    }
}

bool IsOurs(const Fighter& who) {
    return who.camp == ECamp::Player && (who.type == EntityType::HERO || who.type == EntityType::WALL);
}
}

void Numbers::Add(const BaseBattle& battle, const Cue& cue) {
    const Fighter* who = battle.fighters.Get(cue.who);
    if (!who || shownNow_ >= kMostInFrame) return;
    Number next = Say(*who, cue);
    if (next.text.empty()) return;
    auto& chance = eng::ins<eng::LookRandom>();
    const float spread = std::max(1.f, who->size * 1.8f);  // over a boss there is room
    const bool isBoss = who->type == EntityType::Boss;
    // Above a boss stands his name, and above the player's heroes the wall's bar: theirs go down, past their faces.
    const bool isAside = isBoss || (IsOurs(*who) && who->type == EntityType::HERO);
    const bool isWall = who->type == EntityType::WALL;
    const Vec2 rise = isAside ? Vec2{-.4f, 0} : isWall ? Vec2{0, .4f} : Vec2{.5f, 1};  // between these
    Vec2 aside{chance.real(-.5f, .5f), chance.real(rise.x, rise.y)};
    if (isAside && EHurtType(cue.id) != EHurtType::Crit) {
        aside.x = std::copysign(chance.real(.45f, .8f), aside.x);
        next.height = std::min(next.height, .4f);
    }
    next.at = who->HitPoint() + aside * spread;
    next.at.x = std::clamp(next.at.x, -kEdge, kEdge);
    const auto letters = std::ranges::count_if(next.text, [](char c) { return (c & 0xC0) != 0x80; });
    next.width = kLetter * next.height * float(letters + 1);  // side by side without a gap they would read as one
    const bool isAtWall = isBoss && who->at.y < 0;            // below him are the heroes
    MakeRoom(next, isAside && !isAtWall ? -1.f : 1.f, isWall);
    numbers_.push_back(std::move(next));
    shownNow_++;
}

// The words or the number, and their looks. Without a text there is nothing to tell.
Numbers::Number Numbers::Say(const Fighter& who, const Cue& cue) {
    const auto type = EHurtType(cue.id);
    auto& language = LanguageManager::Ins();
    const bool isOurs = IsOurs(who);
    Number next{.height = .3f, .colour = isOurs ? kRed : kWhite};  // a word
    if (cue.kind == Cue::Word) {
        const bool isMiss = cue.text == "Miss";  // the same in all languages
        next.text = isMiss ? "Miss" : language.GetString(cue.text);
        if (isMiss) next.colour = kYellow;
    } else if (const char* word = WordOf(type)) {
        if (type == EHurtType::ShieldHP && !who.IsMonster()) return {};
        next.text = language.GetString(word);
    } else if (cue.number != 0) {
        next.text = CommonTools::FormatNum(std::int64_t(std::abs(cue.number)));
        next.height = isOurs ? .62f : .5f;
        if (cue.number > 0) {
            next.text.insert(0, 1, '+');
            next.colour = kGreen;
        } else if (type == EHurtType::Crit) {
            next.height = isOurs ? .9f : 1.08f;
            next.turn = 8;
            if (!isOurs) next.colour = kYellow;
        }
    }
    return next;
}

bool Numbers::Number::Covers(const Number& other) const {
    // Both float at one pace once the new one has sprung up.
    const float high = other.at.y + kRise.at(1) - kRise.at(1 - other.age / kLife);
    return std::abs(other.at.x - at.x) < (width + other.width) / 2 &&
           std::abs(high - at.y) < kLine * (height + other.height) / 2;
}

// Nobody can read two that lie on each other: the next one goes to the nearest free place above or below, else to one
// beside; along the wall, which is wide, the other way round. Where there is none, the others make room for it.
void Numbers::MakeRoom(Number& next, float direction, bool isWide) {
    const auto covers = [&next](const Number& other) { return next.Covers(other); };
    const Vec2 wanted = next.at;
    const int lines = isWide ? 3 : 6, columns = isWide ? 7 : 3;
    for (int i = 0; i < lines * columns; i++) {
        const int line = isWide ? i / columns : i % lines, column = isWide ? i % columns : i / lines;
        const int aside = column % 2 ? column / 2 + 1 : -column / 2;
        next.at = wanted + Vec2{next.width * float(aside), kLine * next.height * direction * float(line)};
        if (std::abs(next.at.x) <= kEdge && std::ranges::none_of(numbers_, covers)) return;
    }
    next.at = wanted;
    std::erase_if(numbers_, covers);
}

void Numbers::Move(float dt) {
    for (Number& number : numbers_) number.age += dt;
    std::erase_if(numbers_, [](const Number& number) { return number.age >= kLife; });
}

void Numbers::Draw(Sketch& sketch) const {
    for (const Number& number : numbers_) {
        const float part = number.age / kLife, alpha = kFade.at(part);
        const auto faded = [alpha](Colour c) { return Colour{c.r, c.g, c.b, alpha}; };
        sketch.Write(number.text, number.at + Vec2{0, kRise.at(part)}, number.height * kSize.at(part),
                     faded(number.colour), faded(kBlack), number.turn);
    }
}

}
