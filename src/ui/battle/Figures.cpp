#include "ui/battle/Figures.h"

#include "engine/tween.h"
#include "meta/common/Numbers.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/LevelTables.h"
#include "ui/battle/XCommonTools.h"

#include <cmath>

namespace DAded {
using eng::Colour;

namespace {
// Seconds
constexpr float kFlash = .1f, kBetweenFlashes = .8f, kSqueeze = .18f, kDissolve = 1.3f, kFade = .6f, kPale = .3f;
constexpr float kDust = .42f;                                 // so white is stone, from 0 to 1
constexpr float kBossSize = 1.6f;                             // bosses are larger than life
constexpr float kFoot = .663f, kLeaves = .75f, kHat = 1.07f;  // so far from a hero's middle
constexpr float kBelowWall = .45f;                            // from its middle to the end of its bar
constexpr float kPestSize = 1.35f;
constexpr float kFlight = .6f;                       // how high, in units of his own size
constexpr float kPlateAtMost = 6.6f, kFlame = 1.6f;  // of bosses: higher, their names would lie below the HUD
constexpr float kAtFeet = -.42f;                     // who waits beside a hero: not before his eyes
const Colour kBurning{1, .71f, .54f}, kFrozen{.56f, .83f, 1}, kStone{.55f, .55f, .6f}, kPoisoned{.75f, .95f, .55f},
    kBound{.8f, .8f, .85f}, kEarth{.8f, .7f, .5f};
const Colour kBarGround{.14f, .07f, .04f}, kPurple{.85f, .25f, .5f}, kGold{1, .85f, .55f}, kBlue{.45f, .7f, 1};

// The second and the third wear hats.
int FormOf(const Fighter& who) {
    const int form = who.role && who.role->Hero ? who.role->Hero->ID % 10 : 1;
    return form <= 3 ? form : 1;
}

float SizeOf(const Fighter& who) { return who.type == EntityType::Boss ? kBossSize : who.IsMonster() ? kPestSize : 1; }

// How the heroes of one garden stand: the fewer rows there are, the larger they can be.
struct Stand {
    float size{1};
    float up{};     // above their places
    float apart{};  // the rows, by so much more than their beds: hats would cover mouths
    float first{};  // where the first row is
    float At(const Fighter& who) const { return up + (who.at.y - first) * apart; }
};

Stand StandOf(const BaseBattle& battle, ECamp camp) {
    const auto heroes = battle.fighters.All(camp == ECamp::Player ? Group::Heroes : Group::OpponentHeroes);
    if (heroes.empty()) return {};
    if (battle.BattleData.BattleType == CombatType::Devils) return {1.05f};  // they are carried about
    const auto [lowest, highest] = std::ranges::minmax(heroes, {}, [](const Fighter* hero) { return hero->at.y; });
    const float deep = highest->at.y - lowest->at.y;
    const bool hasHats = std::ranges::any_of(heroes, [](const Fighter* hero) { return FormOf(*hero) > 1; });
    Stand stand{hasHats ? 1.4f : 1.55f, .3f};
    if (deep > .5f) stand = {1.2f, .3f, .35f};   // two rows
    if (deep > 1.5f) stand = {1.05f, .3f, .1f};  // three
    if (deep > 2.5f || battle.map.isShared) stand = {.92f, .15f};
    stand.first = camp == ECamp::Player ? highest->at.y : lowest->at.y;
    const float room = battle.map.WallPoint().y - kBelowWall - stand.first - stand.size * (hasHats ? kHat : kLeaves);
    if (camp == ECamp::Player) stand.up = std::min(stand.up, room);
    return stand;
}

bool IsConcealed(const Fighter& who) { return !who.IsDead() && who.Value(AttrType::Conceal) > 0; }

// He comes nearer under the lawn, and falls above it. Who is concealed only for a while stays above it, half seen.
bool IsBelow(const Fighter& who) {
    const bool cameSo = who.attributes.GetBaseValue(AttrType::Conceal) > 0;
    return (IsConcealed(who) && cameSo) || (!who.IsDead() && who.Value(AttrType::MovementPattern) < 0);
}

// A hero who dreams of being one only sleeps.
bool IsSheep(const Fighter& who) { return who.IsMonster() && who.Value(AttrType::ShapeShift) > 0; }

bool IsAsleep(const Fighter& who) {
    return std::ranges::any_of(who.buffs, [](const Buff& buff) { return !buff.isOver && buff.row->DisEffType == 1; });
}

// Somebody stands on a thing of the map.
bool IsTrodden(const BaseBattle& battle, const Fighter& thing) {
    return std::ranges::any_of(battle.shots.All(), [&](const Shot& shot) {
        return shot.blow.by == thing.id && std::ranges::any_of(shot.inside, [&](const Shot::Touch& touch) {
                   const Fighter* who = battle.fighters.Get(touch.who);
                   return who && who->type != EntityType::Elite;
               });
    });
}

Colour TintOf(const Fighter& who) {
    if (who.Value(AttrType::Petrochemical) > 0) return kStone;
    if (who.Value(AttrType::Frozen) > 0) return kFrozen;
    if (who.Value(AttrType::Burning) > 0) return kBurning;
    if (who.Value(AttrType::Poisoning) > 0) return kPoisoned;
    if (who.Value(AttrType::CobwebBinding) > 0) return kBound;
    return {};
}
}

Figures::Figures() {
    const auto load = [](const char* name) { return eng::load<eng::Picture>(name); };
    pictures_ = {.flame = load("flame"),
                 .ice = load("ice"),
                 .shine = load("shine"),
                 .stone = load("stone"),
                 .sneeze = load("sneeze"),
                 .mound = load("mound"),
                 .hole = load("hole"),
                 .crumb = load("crumb"),
                 .web = load("web"),
                 .doze = load("doze"),
                 .tear = load("tear"),
                 .stars = load("dizzy"),
                 .thorns = load("bramble"),
                 .bubble = load("bubble"),
                 .aim = load("aim"),
                 .bar = load("dash"),
                 .star = load("star_spark"),
                 .sheep = load("sheep"),
                 .flag = load("story_flag"),
                 .bearLine = load("bear_line"),
                 .bearBody = load("bear_body"),
                 .bearBelly = load("bear_belly"),
                 .honey = load("honey")};
}

Figures::Figure* Figures::Of(const Fighter& who) {
    if (!who.body || !who.body->object) return nullptr;
    if (figures_.size() <= who.id.place) figures_.resize(who.id.place + 1);
    Figure& known = figures_[who.id.place];
    if (known.id == who.id && known.root) return &known;
    known = {.id = who.id, .root = who.body->object, .clips = who.body->clips};
    if (who.type == EntityType::WALL) return &known;
    known.sprite = known.clips ? known.clips->object->get<eng::Sprite>() : who.body->object->getDown<eng::Sprite>();
    if (!known.sprite) return &known;
    known.figure = known.sprite->object;
    known.shadow = known.root->child("Shadow");
    known.gaze = known.figure->get<Gaze>();
    known.fade = known.figure->get<FadeIn>();
    known.size = known.sprite->size * SizeOf(who);
    return &known;
}

void Figures::Hit(FighterId id, Vec2 at, bool flashes) {
    if (id.place >= figures_.size() || figures_[id.place].id != id) return;
    Figure& figure = figures_[id.place];
    figure.sinceHit = 0;
    figure.struck = at;
    if (flashes && figure.sinceFlash >= kBetweenFlashes) figure.sinceFlash = 0;
}

void Figures::Dissolve(FighterId id) {
    if (id.place < figures_.size() && figures_[id.place].id == id) figures_[id.place].sinceDissolve = 0;
}

// While a story is told, nobody walks.
void Figures::Play(Figure& figure, const Fighter& who, bool stands) {
    if (!figure.clips) return;
    const Playing& now = who.playing;
    figure.clips->loop(stands ? "idle" : now.loop, stands ? 1 : now.loopTempo);
    if (std::exchange(figure.played, now.number) != now.number)
        figure.clips->play(now.gesture, who.IsDead(), now.tempo);
}

void Figures::Move(BaseBattle& battle, float dt) {
    time_ += dt;
    isInDanger_ = XCommonTools::IsInDanger(battle);
    isWon_ = battle.BattleState == EBattleState::CombineHero && !battle.targets.IsDuel;
    const Stand ours = StandOf(battle, ECamp::Player), theirs = StandOf(battle, ECamp::Opponent);
    battle.fighters.Each([&](Fighter& who) {
        Figure* figure = Of(who);
        if (!figure) return;
        figure->age += dt;
        figure->sinceHit += dt;
        figure->sinceFlash += dt;
        figure->sinceDissolve += dt;
        figure->flagged = who.isFlagged ? figure->flagged + dt : 0;
        if (who.type == EntityType::WALL) {
            DressWall(who, *figure);
            return MoveWall(*figure);
        }
        if (!figure->sprite) return;
        Play(*figure, who, battle.isHeld);

        const bool flinches = figure->sinceHit < kSqueeze && !who.IsDead();
        const float squeeze = flinches ? std::sin(figure->sinceHit / kSqueeze * 3.14f) * .16f : 0;
        const Stand& stand = who.camp == ECamp::Opponent ? theirs : ours;
        const float size = who.type == EntityType::HERO ? stand.size : SizeOf(who);
        // Who is seen from above crawls to the other garden.
        const float ahead = who.type == EntityType::Summon && who.camp == ECamp::Opponent ? -1 : 1;
        figure->figure->scale = {ahead * size * (1 + squeeze), ahead * size * (1 - squeeze)};
        if (who.type == EntityType::HERO) {
            const float leap = isWon_ ? .35f * std::abs(std::sin(time_ * 6 + float(who.id.place))) : 0;
            figure->figure->at.y = stand.At(who) + leap;
            figure->grown = size;
        }
        if (who.IsMonster())
            figure->figure->at.y = who.Value(AttrType::MovementPattern) == 1
                                       ? kFlight + .08f * std::sin(time_ * 5 + float(who.id.place))
                                       : 0;
        if (who.type == EntityType::Summon) figure->figure->at.y = kAtFeet / std::max(.1f, who.size);
        // Large ones more softly, or half the field would flash.
        const float flash = who.monster && who.monster->AnimType ? kFlash : 2 * kFlash;
        figure->sprite->flash = figure->sinceFlash < flash ? .85f / std::max(1.f, who.size) : 0;
        figure->sprite->colour = TintOf(who);
        if (who.Value(AttrType::Petrochemical) > 0) figure->sprite->flash = std::max(figure->sprite->flash, kDust);
        if (who.type == EntityType::MapEntity) {
            figure->trodden = std::clamp(figure->trodden + (IsTrodden(battle, who) ? dt : -dt), 0.f, kPale);
            figure->sprite->colour.a = 1 - figure->trodden / kPale / 2;
        }
        if (const auto& fade = figure->fade)
            figure->sprite->colour.a = fade->alpha * std::clamp((figure->age - fade->wait) / fade->seconds, 0.f, 1.f);
        if (who.IsMonster() && who.state == StateType::Death)  // he fades as he falls
            figure->sprite->colour.a *= std::clamp(1 - (figure->sinceDeath += dt) / kFade, 0.f, 1.f);
        if (IsConcealed(who)) figure->sprite->colour.a /= 2;
        if (figure->shadow) figure->shadow->scale.x = figure->sprite->colour.a;
        if (figure->sinceDissolve < kDissolve) {
            const float gone = figure->sinceDissolve / kDissolve;
            figure->sprite->colour.a = 1 - gone;
            figure->figure->scale.y *= 1 + gone * .4f;
        }
        figure->sprite->shown = !IsBelow(who) && !IsSheep(who);
        if (figure->gaze) Face(who, *figure->gaze);
    });
}

// It lights up, and the posts next to a bite jump.
void Figures::MoveWall(Figure& figure) {
    if (figure.sinceHit > kSqueeze * 2) return;
    if (figure.posts.empty())
        for (auto* post : figure.root->all<eng::Sprite>()) figure.posts.push_back(post);
    const float jump = figure.sinceHit < kSqueeze ? std::sin(figure.sinceHit / kSqueeze * 3.14f) * .14f : 0;
    for (const auto& post : figure.posts) {
        if (!post) continue;
        const bool isNear = std::abs(post->object->worldAt().x - figure.struck.x) < .55f;
        post->flash = figure.sinceFlash < kFlash ? .35f : 0;
        post->object->scale.y = 1 + (isNear ? jump : 0);
    }
}

// It wears what hangs in its file under the number of a buff, as long as it has that: of several, the first.
void Figures::DressWall(const Fighter& wall, Figure& figure) {
    eng::Object* dress = nullptr;
    for (const Buff& buff : wall.buffs)
        if (!dress && !buff.isOver) dress = figure.root->child(std::to_string(buff.row->ID));
    if (dress == figure.dress.get()) return;
    if (figure.dress) figure.dress->setActive(false);
    if (dress) dress->setActive(true);
    figure.dress = dress;
}

void Figures::Draw(const BaseBattle& battle, Sketch& sketch) const {
    battle.fighters.Each([&](const Fighter& who) {
        if (who.id.place >= figures_.size()) return;
        const Figure& figure = figures_[who.id.place];
        if (figure.id != who.id || !figure.root || !figure.sprite) return;
        DrawState(who, figure, sketch);
        DrawLife(who, figure, sketch);
        DrawStars(who, figure, sketch);
        if (who.isFlagged) DrawFlag(who, figure, sketch);
        if (battle.targets.ManualOperationTarget == who.id && !who.IsDead()) {  // he stands on it
            const Vec2 size = figure.size * who.size;
            sketch.Add(Sketch::Ground, pictures_.aim, who.at - Vec2{0, size.y * .45f},
                       Vec2{1, .45f} * (size.x * (1.3f + .08f * std::sin(time_ * 6))));
        }
    });
}

// His picture is only a head: below it he sits on the lawn, with his honey.
void Figures::DrawBear(const Fighter& who, const Figure& figure, Sketch& sketch) const {
    const Vec2 at = who.HitPoint(), size = figure.size * who.size;
    const float behind = figure.root->at.z + .01f;
    const auto part = [&](const eng::PicturePtr& picture, Vec2 place, Vec2 large, float z) {
        sketch.Add(Sketch::Bodies, picture, at + Vec2{place.x * size.x, place.y * size.y},
                   {large.x * size.x, large.y * size.y}, figure.sprite->colour, 0, behind + z, figure.sprite->flash);
    };
    part(pictures_.bearLine, {0, -.62f}, {1.13f, 1.04f}, .004f);
    part(pictures_.bearBody, {0, -.62f}, {1.09f, 1}, .003f);
    part(pictures_.bearBelly, {0, -.66f}, {.7f, .7f}, .002f);
    part(pictures_.honey, {0, -.68f}, {.38f, .38f}, .001f);
    for (float side : {-1.f, 1.f}) {
        part(pictures_.bearLine, {side * .27f, -.72f}, {.31f, .24f}, .0008f);
        part(pictures_.bearBody, {side * .27f, -.72f}, {.27f, .2f}, .0006f);
        part(pictures_.bearLine, {side * .34f, -1.08f}, {.42f, .26f}, .0008f);
        part(pictures_.bearBody, {side * .34f, -1.08f}, {.38f, .22f}, .0006f);
    }
}

// Earth flies out of his hole.
void Figures::DrawDigging(const Fighter& who, Vec2 size, float z, Sketch& sketch) const {
    constexpr int crumbs = 4;
    const Vec2 hole = who.at - Vec2{0, size.y * .3f};
    const float heave = .06f * std::sin(time_ * 12 + float(who.id.place));
    sketch.Add(Sketch::Bodies, pictures_.mound, hole, {size.x * (1.25f + heave), size.y * (.52f - heave)}, {}, 0,
               z + .01f);
    sketch.Add(Sketch::Bodies, pictures_.hole, hole + Vec2{0, size.y * .04f}, {size.x * .8f, size.y * .26f}, {}, 0, z);
    for (int i = 0; i < crumbs; i++) {
        const float flight = std::fmod(time_ * 1.5f + float(i) / crumbs + float(who.id.place) * .13f, 1.f);
        const float side = (float(i) - float(crumbs - 1) / 2) * .45f;
        sketch.Add(Sketch::Bodies, pictures_.crumb,
                   hole + Vec2{side * (.4f + flight * .7f) * size.x, 2.2f * flight * (1 - flight) * size.y},
                   Vec2{.2f, .2f} * size.x, kEarth, 0, z - .01f);
    }
}

void Figures::DrawState(const Fighter& who, const Figure& figure, Sketch& sketch) const {
    const bool isHero = who.type == EntityType::HERO;
    const Vec2 size = figure.size * who.size * (isHero ? figure.grown * .87f : 1);  // flames leave his face free
    const Vec2 at = who.HitPoint() + Vec2{0, isHero ? figure.figure->at.y : 0};
    const float z = figure.root->at.z, behind = z + .01f, before = z - .01f;
    const auto has = [&](AttrType type) { return who.Value(type) > 0; };
    const float beat = time_ * 9 + float(who.id.place);  // nobody burns in step with his neighbour

    if (IsBelow(who)) return DrawDigging(who, size, z, sketch);
    if (IsSheep(who)) sketch.Add(Sketch::Bodies, pictures_.sheep, at, size, {}, 0, z);
    const bool isBear = who.IsMonster() && who.monster->MonsterModel == "Bear";
    if (isBear) DrawBear(who, figure, sketch);
    if (has(AttrType::Burning) && who.type == EntityType::Boss && !who.IsDead()) {  // at his feet: his face is seen
        const float feet = size.y * (isBear ? 1.2f : .5f);
        for (int i = -1; i <= 1; i++)
            sketch.Add(Sketch::Bodies, pictures_.flame, at + Vec2{float(i) * size.x * .3f, kFlame * .4f - feet},
                       Vec2{1, 1 + .12f * std::sin(beat + float(i) * 2)} * kFlame, {}, 0, before);
    } else if (has(AttrType::Burning) && !who.IsDead()) {
        const float high = 1 + .12f * std::sin(beat);
        sketch.Add(Sketch::Bodies, pictures_.flame, at + Vec2{0, size.y * .22f}, {size.x * .95f, size.y * 1.1f * high},
                   {}, 0, behind);
        sketch.Add(Sketch::Bodies, pictures_.flame, at + Vec2{size.x * .12f, -size.y * .22f},
                   {size.x * .45f, size.y * .5f * (2 - high)}, {1, 1, 1, .92f}, 0, before);
    }
    if (has(AttrType::Frozen)) {
        sketch.Add(Sketch::Bodies, pictures_.shine, at, size * 1.12f, {1, 1, 1, .8f}, 0, behind);
        sketch.Add(Sketch::Bodies, pictures_.ice, at, size * 1.04f, {1, 1, 1, .6f}, 0, before);
    }
    if (has(AttrType::Petrochemical))  // a monument
        for (float side : {-1.f, 1.f})
            sketch.Add(Sketch::Bodies, pictures_.stone, who.at + Vec2{side * size.x * .34f, -size.y * .4f}, size * .42f,
                       {}, 0, before);
    if (has(AttrType::Poisoning) && !who.IsDead())
        sketch.Add(Sketch::Bodies, pictures_.sneeze, at + Vec2{.46f, .06f + .05f * std::sin(beat)} * size.x,
                   size * .55f, {}, 0, before);
    if (has(AttrType::Dizziness)) {
        for (float side : {-1.f, 1.f})
            sketch.Add(Sketch::Bodies, pictures_.thorns, who.at + Vec2{side * size.x * .24f, -size.y * .28f},
                       size * .5f, {}, side * 25, before);
        sketch.Add(Sketch::Bodies, pictures_.stars, at + Vec2{0, size.y * .5f}, size * .42f, {}, time_ * 90, before);
    }
    if (has(AttrType::InjuredHurtRate) || has(AttrType::Bleeding))
        for (int i = 0; i < 2; i++) {
            const float fall = std::fmod(time_ * .9f + float(i) * .5f + float(who.id.place) * .13f, 1.f);
            sketch.Add(Sketch::Bodies, pictures_.tear,
                       at + Vec2{(i ? .3f : -.3f) * size.x, size.y * (.25f - .55f * fall)}, size * .24f,
                       {1, 1, 1, 1 - fall * .7f}, 0, before);
        }
    if (has(AttrType::CobwebBinding) && IsAsleep(who))
        sketch.Add(Sketch::Bodies, pictures_.doze, at + Vec2{.3f, .34f + .06f * std::sin(beat * .4f)} * size.x,
                   size * .6f, {}, 0, before);
    else if (has(AttrType::CobwebBinding))
        sketch.Add(Sketch::Bodies, pictures_.web, at, size * .95f, {1, 1, 1, .9f}, 0, before);
    if (who.IsMonster() && (has(AttrType::ShieldNumb) || has(AttrType::ShieldHP)))
        sketch.Add(Sketch::Bodies, pictures_.bubble, at, size * (1.1f + .04f * std::sin(beat * .3f)),
                   has(AttrType::ShieldNumb) ? Colour{1, 1, 1, .5f} : Colour{.65f, .85f, 1, .6f}, 0,
                   before);  // blue, as in his bar: it takes so many points, not so many blows
}

void Figures::Face(const Fighter& who, Gaze& gaze) const {
    gaze.at = who.looksAt;
    const int form = FormOf(who);
    const bool isHurt = isInDanger_ || who.Value(AttrType::CobwebBinding) > 0;
    const char mood[]{isWon_ ? 'w' : isHurt ? 'h' : 'f', form > 1 ? char('0' + form) : '\0', '\0'};
    if (gaze.mood != mood) gaze.mood = mood;
}

// He has noticed something. It shoots up from its foot.
void Figures::DrawFlag(const Fighter& who, const Figure& figure, Sketch& sketch) const {
    constexpr float size = .8f, seconds = .3f;
    const float height = size * eng::ease(eng::Ease::BackOut, std::min(figure.flagged / seconds, 1.f));
    const float hop = .12f * std::abs(std::sin(time_ * 9));
    // Over the heads of heroes lies the bar of the wall.
    const Vec2 place = who.type == EntityType::HERO ? Vec2{.62f, .25f} : Vec2{0, figure.size.y * who.size * .5f + .35f};
    sketch.Add(Sketch::Signs, pictures_.flag, who.HitPoint() + place + Vec2{0, hop + (height - size) / 2},
               {size, height});
}

// One star, or up to four, on the foot of a hero: below him, the hat of the next one would hide them.
void Figures::DrawStars(const Fighter& who, const Figure& figure, Sketch& sketch) const {
    constexpr float before = 1.4f;
    const float foot = figure.figure->at.y - kFoot * figure.grown;
    const int stars = who.role ? std::clamp(who.role->Item.Star, 0, 4) : 0;
    for (int i = 0; i < stars; i++)
        sketch.Add(Sketch::Bodies, pictures_.star, who.at + Vec2{.24f * (float(i) - float(stars - 1) / 2), foot},
                   {.28f, .28f}, {}, 0, who.at.y - before);
}

// A boss has his name over his head, and below it a bar once he is wounded. Others have none.
void Figures::DrawLife(const Fighter& who, const Figure& figure, Sketch& sketch) const {
    const int most = who.Value(AttrType::MaxHP), left = who.Value(AttrType::HP);
    constexpr int beyondMeasure = 1'000'000'000;  // he is a guest, and only the damage counts
    if (who.type != EntityType::Boss || most <= 0 || most >= beyondMeasure || left <= 0) return;
    constexpr float width = 3.9f, height = .36f, rim = .05f;
    Vec2 at = who.HitPoint() + Vec2{0, figure.size.y * who.size * .5f + .12f};
    // Above his head, or below his feet while there is no room.
    const bool hasRoom = at.y + .15f < kPlateAtMost;
    at.y = hasRoom ? at.y + .15f : at.y - figure.size.y * who.size - 1;
    const float aside = std::clamp(kPlateAtMost - at.y, 2.f, 3.3f);  // high up, between the buttons at the edges
    at.x = std::clamp(at.x, -aside, aside);
    // Their texts are read until the frame is drawn.
    static constexpr Colour cream{1, .95f, .85f}, dark{.3f, .08f, .05f};
    sketch.Keep(LanguageManager::Ins().GetString(who.monster->MonsterName), at + Vec2{0, .5f}, .5f, {1, .82f, .45f},
                dark);
    const float part = std::clamp(float(left) / float(most), 0.f, 1.f);
    constexpr float wounded = .95f;
    if (part >= wounded) return;
    const auto bar = [&](float from, float to, float high, Colour colour) {
        sketch.Add(Sketch::Signs, pictures_.bar, at + Vec2{width * ((from + to) / 2 - .5f), 0},
                   {width * (to - from), high}, colour);
    };
    sketch.Add(Sketch::Signs, pictures_.bar, at, {width + rim * 4, height + rim * 4}, kGold);
    sketch.Add(Sketch::Signs, pictures_.bar, at, {width + rim * 2, height + rim * 2}, kBarGround);
    bar(0, part, height, kPurple);
    if (const int shield = who.Value(AttrType::ShieldHP); shield > 0)
        bar(0, std::min(1.f, float(shield) / float(most)), height * .35f, kBlue);
    for (const auto& gain : who.monster->NewSkill)  // where he will change
        if (gain.size() > 1 && gain[0] > 0 && gain[0] < 10000) {
            const float mark = 1 - float(gain[0]) / 10000;
            bar(mark - .006f, mark + .006f, height, kGold);
        }
    sketch.Keep(CommonTools::FormatNum(left), at, .34f, cream, dark);
}

}
