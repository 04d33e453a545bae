#include "ui/battle/BagField.h"

#include "data/TableManager.h"
#include "engine/device/input.h"
#include "engine/tween.h"
#include "meta/common/SimTools.h"
#include "meta/guide/GuideManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/DataManager.h"
#include "ui/common/Text.h"

#include <cmath>
#include <fmt/format.h>

namespace DAded {
using eng::Int2, eng::Rect;
using Place = BagGrid::Place;
using Sound = SoundNameDefine;

namespace {
constexpr float thumb = .45f;      // of a cell: how far the shadow of a lifted piece leads the finger
constexpr float awningTime = .3f;  // seconds
constexpr float awningDown = .5f;  // of its way down and up again
constexpr int leek = 507;          // HeroCfg.HeroType: too long to stand in a bed that is only wide
constexpr float lying = 80;

constexpr int merge = 76, cheer = 77;  // EffectCfg

enum Change : std::size_t { CardComes, BedsLightUp, CardLeaves, LastCardLeaves };
float TimeOf(Change change) {
    return std::max(.01f, DataManager::GlobalCfgs(GlobalConfig::GridBagAnimTime).Float(change));
}

// What stands on the ground before the wall. While he packs it would look out from behind the counters, cut in half.
void ShowGroundThings(bool isShown) {
    const auto* lawn = eng::ins<eng::Scene>().find("Lawn");
    if (!lawn) return;
    constexpr int flat = 1;  // stripes and boards lie so low
    const auto& below = lawn->get<eng::Sprite>()->sort;
    for (auto* thing : lawn->parent()->children())
        if (const auto* seen = thing->getDown<eng::Drawable>())
            if (seen->sort.layer != below.layer || seen->sort.order > flat) thing->setActive(isShown);
}

void PlayEffect(eng::ui::Component& garden, int effect, Vec2 from, Vec2 to, float seconds = .5f) {
    const auto* row = TableManager::Ins().Row<EffectCfg>(effect);
    if (!row) return;
    auto* graph = new eng::ui::Graph;
    garden.add(*graph);
    graph->x = from.x;
    graph->y = from.y;
    graph->play(row->Path);
    eng::moveTo(*graph, to, seconds).onDone([graph] { graph->destroy(); });
}
}

// ---- The course of it ----

void BagField::Open(BaseBattle& battle) {
    battle_ = &battle;
    figures_.clear();
    cards_ = 0;
    rises_.clear();
    plan_.Begin();
    isLaying_ = false;
    pressed_ = held_ = nullptr;
    carried_ = {};
    told_ = {};
    awning_ = awningDown;
    const auto* lawn = eng::ins<eng::Scene>().find("Lawn");
    lawn_ = lawn ? lawn->get<eng::Sprite>()->picture : eng::load<eng::Picture>("meadow");
    if (battle.map.row && !battle.map.row->BagBg.empty()) lawn_ = eng::load<eng::Picture>(battle.map.row->BagBg);
    ShowGroundThings(false);
    isLeft_ = false;
    // What special items have done is told one after the other. Until then all looks as it was.
    const auto figureOf = [this](const Piece& piece) -> Figure& {
        Figure* figure = Find(piece);
        return figure ? *figure : figures_.emplace_back(Figure{.piece = &piece});
    };
    for (const BagManager::Work& work : battle.bag.Works) {
        for (const Piece* piece : {work.by, work.on})
            if (piece && (piece->place == Place::Apart || (work.isNew && piece == work.on))) figureOf(*piece).waits++;
        if (work.Feeds()) figureOf(*work.on).starsToCome++;
    }
    sprouted_ = 0;
    sinceOpened_ = sinceSprout_ = 0;
    // A new player has enough to look at in his first two waves.
    const auto& guide = GuideManager::Ins();
    constexpr int basketWave = 2;
    plan_.hasBasket =
        !guide.CheckSystemGuide() || guide.CheckGuideCombatComplete() || battle.waves.CurrentWaveIndex >= basketWave;
}

void BagField::Leave() {
    ShowGroundThings(true);
    isLeft_ = true;
}

void BagField::Close() {
    ShowGroundThings(true);
    battle_ = nullptr;
    pressed_ = held_ = nullptr;
}

eng::Task<> BagField::Cover() {
    awning_ = 0;
    co_await eng::until([this] { return awning_ >= awningDown; });
}

void BagField::Renew() {
    std::erase_if(figures_, [this](const Figure& figure) {
        const Piece& piece = *figure.piece;
        const bool isGone = piece.place == Place::Apart;
        // It was left on the shelf, and sold now.
        if (isGone && !figure.fades && !figure.waits && piece.Item.IsBuy && !piece.Item.IsAd)
            Gain(figure.at, battle_->bag.SellPrice(piece));
        return isGone || piece.place == Place::Row;
    });
    awning_ = awningDown;
    if (pressed_ && pressed_->place == Place::Row) pressed_ = nullptr;  // another offer lies there now
}

void BagField::Move(float dt) {
    if (!battle_) return;
    if (held_ && held_->place == Place::Apart) held_ = nullptr;  // merged while he was carried
    time_ += dt;
    sinceOpened_ += dt;
    sinceSprout_ += dt;
    constexpr float apart = .5f;
    if (sprouted_ < battle_->bag.Sprouts.size() && sinceSprout_ > apart) sprouted_++, sinceSprout_ = 0;
    awning_ = std::min(1.f, awning_ + dt / awningTime);
    constexpr float duckTime = .25f;
    ducked_ = isLeft_ ? std::min(1.f, ducked_ + dt / duckTime) : 0;
    lit_ = isLaying_ ? std::min(1.f, lit_ + dt / TimeOf(BedsLightUp)) : 0;
    plan_.Arrange(battle_->grid, isLaying_, dt);
    if (!movesBeds_) carried_ = Toward(carried_, {}, dt, 20);
    const std::size_t cards = Cards().size();
    if (cards != cards_) shelfTime_ = TimeOf(cards > cards_ ? CardComes : cards < 3 ? LastCardLeaves : CardLeaves);
    cards_ = cards;
    for (const Place place : {Place::Grid, Place::Laid, Place::Row, Place::Storage})
        for (const Piece* piece : battle_->grid.In(place))
            if (!Find(*piece)) figures_.push_back({.piece = piece});
    for (Figure& figure : figures_) Guide(figure, dt);
    std::erase_if(figures_, [](const Figure& figure) { return figure.fades > fadeTime; });
    for (Rise& rise : rises_) rise.age += dt;
    std::erase_if(rises_, [](const Rise& rise) { return rise.age > riseTime; });
    speed_ = Toward(speed_, {}, dt, 10);
    if (eng::ins<eng::Input>().touches.size() > 1) dropped();  // a second finger lets it fall where it is
}

std::vector<const BagField::Piece*> BagField::Cards() const {
    std::vector<const Piece*> cards;
    for (const Piece* piece : battle_->grid.In(Place::Row))
        if (piece != held_) cards.push_back(piece);
    return cards;
}

Rect BagField::Card(const Piece& piece) const {
    const auto cards = Cards();
    return plan_.Card(std::size_t(std::ranges::find(cards, &piece) - cards.begin()), cards.size());
}

// So many cards stand left of the finger.
int BagField::IndexOnShelf() const {
    return int(
        std::ranges::count_if(Cards(), [this](const Piece* piece) { return MiddleOf(Card(*piece)).x < finger_.x; }));
}

std::optional<Vec2> BagField::RoomFor(const Piece& piece) const {
    const auto at = battle_ ? battle_->grid.RoomFor(piece) : std::nullopt;
    return at ? std::optional(plan_.Corner(*at) + MiddleOf(piece) * plan_.cell) : std::nullopt;
}

BagField::Figure* BagField::Find(const Piece& piece) {
    const auto found = std::ranges::find(figures_, &piece, &Figure::piece);
    return found == figures_.end() ? nullptr : &*found;
}
const BagField::Figure* BagField::Find(const Piece& piece) const { return const_cast<BagField*>(this)->Find(piece); }

std::optional<Vec2> BagField::PlaceOf(const Piece& piece) const {
    const Figure* figure = Find(piece);
    return figure ? std::optional(figure->at) : std::nullopt;
}

// Where its place on the board lets it stand.
BagField::Pose BagField::AtHome(const Figure& figure) const {
    const Piece& piece = *figure.piece;
    const Int2 size = piece.Reaches().size;
    Pose pose{.at = plan_.Corner(piece.at) + MiddleOf(piece) * plan_.cell, .cell = plan_.cell, .card = figure.card};
    switch (piece.place) {
    case Place::Grid:
        pose.at = plan_.Corner(piece.at) + carried_ + MiddleOf(piece) * plan_.cell;
        if (piece.Hero && piece.Hero->HeroType == leek) pose.turn = lying;
        break;
    case Place::Laid: break;
    case Place::Row: {
        const Rect card = Card(piece);
        pose.card = card.x;
        pose.at = {card.x + card.width / 2, card.y + 62};
        const float art = std::min(160.f, card.width + 20);  // among many the cards are narrow
        pose.cell = piece.IsCell() ? std::min({92.f, 112 / float(size.y), (card.width - 50) / float(size.x)})
                                   : art / ArtShare(piece);
        break;
    }
    case Place::Storage:
        pose.at = MiddleOf(plan_.Basket());
        pose.cell = 120 / float(std::max(size.x, size.y));
        break;
    case Place::Apart:
        if (figure.waits) break;
        pose.at = figure.at;
        if (const Figure* into = figure.into ? Find(*figure.into) : nullptr) pose.at = into->at, pose.grown = .3f;
        break;
    }
    return pose;
}

// The same while something is carried: others make room for it, or want to become one with it.
BagField::Pose BagField::Goal(const Figure& figure) const {
    const Piece& piece = *figure.piece;
    Pose pose = AtHome(figure);
    if (!held_) return pose;
    if (&piece == held_) {
        pose.at = Ground();
        pose.cell = plan_.cell;
        pose.turn = std::clamp(9 + speed_.x * .012f, -14.f, 22.f);
        pose.grown = 1.1f;
    } else if (std::ranges::find(drop_.pushedOut, &piece) != drop_.pushedOut.end()) {
        pose.at = pose.at + (pose.at - Ground()).unit() * (plan_.cell * .22f);
        pose.grown = .86f;
        pose.turn = -7;
    } else if (drop_.what == Drop::Mixed && drop_.onto == &piece) {
        pose.grown = 1.16f;
    } else if (!held_->IsCell() && held_->MixesWith(piece)) {
        pose.grown = 1.05f + .05f * std::sin(time_ * 6);
    }
    return pose;
}

void BagField::Guide(Figure& figure, float dt) {
    const Piece& piece = *figure.piece;
    const bool isNew = figure.age == 0;
    figure.age += dt;
    figure.sinceJolt += dt;
    figure.sinceGrowth += dt;
    figure.sinceLeap += dt;
    if (piece.place == Place::Apart && !figure.waits) figure.fades += dt;
    const Pose goal = Goal(figure);
    if (isNew) {
        figure.at = goal.at;
        figure.cell = goal.cell;
        figure.grown = .4f;
        figure.card = goal.card;
        constexpr int shine = 158;  // EffectCfg
        if (piece.Item.Type == EBagItemType::GemCell) PlayEffect(*parent(), shine, goal.at, goal.at);
        return Dress(figure);
    }
    constexpr float nearly = 2.8f;  // after so much of its pace it has come 94% of the way
    const float pace = nearly / (piece.place == Place::Row ? shelfTime_ : .2f);
    figure.at = &piece == held_ ? goal.at : Toward(figure.at, goal.at, dt, pace);
    figure.cell = Toward(figure.cell, goal.cell, dt);
    figure.card = figure.card > 0 ? Toward(figure.card, goal.card, dt) : goal.card;
    figure.turn = Toward(figure.turn, goal.turn, dt);
    figure.grown = Toward(figure.grown, goal.grown, dt, 18);
    Dress(figure);
}

// Heroes look at what is carried, and blink now and then.
void BagField::Dress(Figure& figure) const {
    const Piece& piece = *figure.piece;
    if (!piece.Hero || !piece.HeroFightCfg || piece.HeroFightCfg->HeroStarModel.empty()) {
        if (piece.SpecialItemCfg && (!figure.picture || figure.look != piece.SpecialItemCfg->Icon))
            figure.picture = eng::load<eng::Picture>(figure.look = piece.SpecialItemCfg->Icon);
        return;
    }
    const auto& models = piece.HeroFightCfg->HeroStarModel;
    std::string look = models[std::min(std::size_t(figure.Stars()) - 1, models.size() - 1)] + "@";
    look += char('0' + piece.Hero->ID % 10);  // the hat of his form
    if (std::fmod(time_ + float(piece.Item.Id) * .7f + figure.at.x * .01f, 4.3f) < .13f)
        look += 'b';
    else if (held_ && held_ != &piece) {
        const Vec2 way = Ground() - figure.at;
        look += std::abs(way.x) > std::abs(way.y) ? (way.x > 0 ? 'r' : 'l') : (way.y > 0 ? 'd' : 'u');
    }
    if (look != figure.look) figure.picture = eng::load<eng::Picture>(figure.look = std::move(look));
}

// ---- The finger ----

BagField::Piece* BagField::PieceAt(Vec2 at) const {
    const BagGrid& grid = battle_->grid;
    constexpr float price = 34;  // hangs so far out of its card
    if (awning_ >= awningDown)   // before that the old offers are on their way out
        for (Piece* piece : grid.In(Place::Row)) {
            const Rect card = Card(*piece);
            if (piece != held_ && Rect{card.x, card.y, card.width, card.height + price}.has(at)) return piece;
        }
    const auto& stored = grid.In(Place::Storage);
    if (!stored.empty() && stored[0] != held_ && plan_.Basket().has(at)) return stored[0];
    if (at.y > plan_.Shelf()) return nullptr;
    Piece* piece = grid.At(plan_.CellAt(at));
    if (!piece)  // a tulip looks out over the bed that hers go around
        for (Piece* each : grid.In(Place::Grid))
            if ((plan_.Corner(each->at) + MiddleOf(*each) * plan_.cell - at).length() < plan_.cell / 2) piece = each;
    return piece == held_ ? nullptr : piece;
}

void BagField::pressed(eng::ui::Touch& touch) {
    if (!battle_) return;
    told_ = {};
    pressedAt_ = finger_ = fromRoot(touch.at);
    pressed_ = PieceAt(finger_);
    if (pressed_ && isLaying_ && !pressed_->IsCell()) pressed_ = nullptr;
    Figure* figure = pressed_ ? Find(*pressed_) : nullptr;
    if (figure && figure->waits) pressed_ = nullptr;  // nobody has seen him come yet
    if (!pressed_) return;
    SoundManager::Ins().PlayEft(Sound::BattleStartDrag);
    if (figure) figure->grown = .93f;
}

bool BagField::CanLift(const Piece& piece) const {
    return battle_->bag.CanPickUp(*battle_, piece) && (!MayLift || MayLift(piece));
}

void BagField::clicked(eng::ui::Touch&) {
    if (!battle_ || !pressed_) return;
    if (CanLift(*pressed_)) {
        SoundManager::Ins().PlayEft(Sound::BattleEndDrag);
        if (pressed_->IsCell()) isLaying_ = true;
    }
    if (Tapped) Tapped(*pressed_);
}

bool BagField::takesDrag(Vec2) {
    if (!battle_) return false;
    if (!pressed_) {
        movesBeds_ =
            isLaying_ && (!MayMoveBeds || MayMoveBeds()) && battle_->grid.CellAt(plan_.CellAt(pressedAt_)).open;
        if (movesBeds_) SoundManager::Ins().PlayEft(Sound::BattleStartDrag);
        return movesBeds_;
    }
    if (!CanLift(*pressed_)) {
        if (Figure* figure = Find(*pressed_)) figure->sinceJolt = 0;
        pressed_ = nullptr;  // who pulls does not ask what it is
        return false;
    }
    held_ = pressed_;
    const Figure* figure = Find(*held_);
    const bool isPlaced = held_->place == Place::Grid || held_->place == Place::Laid;
    grip_ = isPlaced && figure ? figure->at - pressedAt_ : Vec2{};
    speed_ = {};
    if (held_->IsCell()) isLaying_ = true;
    if (held_->Item.Type == EBagItemType::GemCell)
        Tell(*held_, Text(held_->SpecialItemCfg->NameKey), Text(held_->SpecialItemCfg->DescKey));
    helped_.clear();
    return true;
}

// What the piece hovers over. It leads the thumb a little, the more the further it was carried.
Vec2 BagField::Ground() const {
    const float lead = std::min(1.f, (finger_ - pressedAt_).length() / 300) * thumb * plan_.cell;
    return finger_ + grip_ - Vec2{0, lead};
}

void BagField::dragged(Vec2 at) {
    if (!battle_) return;
    const Vec2 before = std::exchange(finger_, fromRoot(at));
    speed_ = speed_ + (finger_ - before) * 12;
    if (movesBeds_) carried_ = finger_ - pressedAt_;
    if (!held_) return;
    if (finger_.y < plan_.Shelf()) return AimAtGrid();
    const bool isStored = plan_.hasBasket && !held_->IsCell() && plan_.Basket().has(finger_);
    Take({isStored ? Place::Storage : Place::Row, {IndexOnShelf(), 0}, PieceAt(finger_)});
}

void BagField::Take(Aim aim) {
    aim_ = aim;
    drop_ = battle_->bag.Try(*battle_, *held_, aim.place, aim.at, aim.under);
    helped_.clear();
    const bool isMixed = drop_.what == Drop::Mixed && drop_.onto->place == Place::Grid;
    if (drop_.what != Drop::Placed && !isMixed) return;
    for (const bool inLine : {false, true})
        for (const Piece* other : HelpedBy(*held_, drop_.at, inLine))
            if (other != drop_.onto && std::ranges::find(drop_.pushedOut, other) == drop_.pushedOut.end())
                helped_.push_back(other);
}

std::vector<const BagField::Piece*> BagField::HelpedBy(const Piece& piece, Int2 at, bool inLine) const {
    std::vector<const Piece*> helped;
    for (const Piece* other : inLine ? battle_->grid.InLine(piece, at) : battle_->grid.Around(piece, at))
        if (piece.Hero && other->Hero && battle_->cards.HelpsNearby(piece.Hero->HeroType, *other->Hero, inLine))
            helped.push_back(other);
    return helped;
}

// It lies on the cells right below it, or, where there is no room, above the highest bed say, on those at the finger.
void BagField::AimAtGrid() {
    const auto aimAt = [this](Vec2 ground) {  // false: there is no room
        const Vec2 corner = plan_.InCells(ground) - MiddleOf(*held_);
        Take({Place::Grid, {int(std::lround(corner.x)), int(std::lround(corner.y))}, PieceAt(ground)});
        return drop_.what != Drop::ToRow;
    };
    if (!aimAt(Ground()) && !aimAt(finger_ + grip_)) aimAt(Ground());
}

void BagField::dropped() {
    if (!battle_) return;
    if (std::exchange(movesBeds_, false)) {
        // The open cells fall onto those below them, if there are such.
        SoundManager::Ins().PlayEft(Sound::BattleEndDrag);
        const Int2 by{int(std::lround(carried_.x / plan_.cell)), int(std::lround(carried_.y / plan_.cell))};
        if (battle_->grid.ShiftOpen(by)) carried_ = carried_ - Vec2{float(by.x), float(by.y)} * plan_.cell;
        return;
    }
    if (!held_ || aim_.place == Place::Apart) return;
    const Int2 onShelf{IndexOnShelf(), 0};
    if (MustMerge && MustMerge() && drop_.what != Drop::Mixed)
        aim_ = {Place::Row, onShelf};
    else if (aim_.place == Place::Grid && drop_.what == Drop::ToRow)
        aim_ = {Place::Row, onShelf, aim_.under};
    Piece& piece = *std::exchange(held_, nullptr);
    pressed_ = nullptr;
    told_ = {};
    SoundManager::Ins().PlayEft(Sound::BattleEndDrag);
    const int coins = battle_->player.SilverCoin;
    const Drop drop = battle_->bag.LetGo(*battle_, piece, aim_.place, aim_.at, aim_.under);
    if (battle_->player.SilverCoin < coins) SoundManager::Ins().PlayEft(Sound::ShopBuy);
    if (!drop.pushedOut.empty()) SortShelf();
    aim_ = {};
    drop_ = {};
    if (drop.what == Drop::Placed || drop.what == Drop::Mixed)
        for (const Piece* helped : helped_) Shine(*helped, cheer);
    if (drop.tip) SimTools::ShowStringTipHud(drop.tip);
    if (drop.what == Drop::Mixed)
        Merged(drop);
    else if (Figure* figure = Find(piece))
        figure->sinceJolt = 0;
    if (Dropped) Dropped(drop);
}

void BagField::Shine(const Piece& piece, int effect) {
    Figure* figure = Find(piece);
    if (!figure) return;
    figure->sinceJolt = figure->sinceGrowth = 0;
    PlayEffect(*parent(), effect, figure->at, figure->at);
}

void BagField::Grown(const Piece& piece) {
    SoundManager::Ins().PlayEft(Sound::BattleMix);
    Shine(piece, merge);
    Figure* figure = Find(piece);
    if (figure && piece.place != Place::Storage) figure->sinceLeap = 0;  // the basket has no room for it
}

void BagField::Merged(const Drop& drop) {
    Grown(*drop.onto);
    if (Figure* figure = Find(*drop.piece)) figure->into = drop.onto;
}

// What is seen of the work: an EffectCfg, and how many seconds it is on its way
static std::pair<int, float> LookOf(const BagManager::Work& work) {
    constexpr int thaw = 145, bottle = 149, seedling = 157, bee = 159;
    switch (work.by ? work.by->Item.Type : EBagItemType{}) {
    case EBagItemType::Hero: return {thaw, .5f};
    case EBagItemType::NutrientSolution: return {bottle, .3f};
    case EBagItemType::PlantNursery: return {seedling, .3f};
    case EBagItemType::MimicryPlants: return {bee, 1.f};
    default: return {};
    }
}

float BagField::BeginWork(const BagManager::Work& work) {
    const auto at = work.by ? PlaceOf(*work.by) : std::nullopt;
    const auto [effect, seconds] = LookOf(work);
    if (at && work.coins) rises_.push_back({std::to_string(work.coins), *at, {0, 1, 0}});
    if (const auto to = at && work.on ? PlaceOf(*work.on) : std::nullopt)
        PlayEffect(*parent(), effect, *at, *to, seconds);
    return seconds;
}

void BagField::EndWork(const BagManager::Work& work) {
    const auto at = work.by ? PlaceOf(*work.by) : std::nullopt;
    if (work.Feeds()) Grown(*work.on);
    for (const Piece* piece : {work.by, work.on})
        if (Figure* figure = piece ? Find(*piece) : nullptr) {
            figure->sinceJolt = 0;
            if (figure->waits) figure->waits--;
            if (piece != work.on || piece->place == Place::Apart) continue;
            figure->sinceGrowth = 0;
            figure->starsToCome -= work.Feeds();
            if (at && work.isNew) figure->at = *at;  // out of the pot
        }
}

void BagField::Gain(Vec2 at, int coins) {
    if (coins > 0) rises_.push_back({fmt::format("+{}", coins), at, eng::Colour::of("#FFE27A")});
}

void BagField::Tell(const Piece& piece, std::string name, std::string text) {
    told_ = {&piece, std::move(name), std::move(text)};
}

void BagField::FinishLaying() {
    if (held_ || movesBeds_) return;
    if (battle_->grid.OpenLaid()) SoundManager::Ins().PlayEft(Sound::BattleMix);
    SortShelf();
    isLaying_ = false;
}

// Who comes to the shelf out of the garden lands among the cards that lie below him.
void BagField::SortShelf() {
    auto row = battle_->grid.In(Place::Row);
    std::ranges::stable_sort(row, {}, [this](const Piece* piece) { return PlaceOf(*piece).value_or(Vec2{}).x; });
    for (Piece* piece : row) battle_->grid.Do({.what = Drop::ToRow, .piece = piece, .at = {int(row.size()), 0}});
}

bool BagField::HasPartner(const Piece& piece) const {
    for (const Place place : {Place::Grid, Place::Row, Place::Storage})
        for (const Piece* other : battle_->grid.In(place))
            if (other != &piece && !piece.IsCell() && piece.MixesWith(*other)) return true;
    return false;
}

}
