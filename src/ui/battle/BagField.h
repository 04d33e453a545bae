#pragma once

#include "battle/scene/BaseBattle.h"
#include "ui/battle/BagPlan.h"

namespace DAded {

// The garden behind the wall while the player packs: its cells, the shop's shelf, the basket, all pieces, and the
// finger that carries one. Pictures follow the board: whoever has a new place glides there. The same question to the
// backpack colours the cells below a lifted piece and decides where it falls.
class BagField : public eng::ui::Node {
public:
    using Piece = BagGrid::Piece;
    using Drop = BagGrid::Drop;

    void Open(BaseBattle&);
    void Leave();  // the meadow comes back into sight, and whoever lurks before the wall ducks
    void Close();
    void Move(float dt);
    eng::Task<> Cover();                       // the awning comes down over the old offers
    void Renew();                              // and goes up from the new ones
    void Merged(const Drop&);                  // two have become one
    float BeginWork(const BagManager::Work&);  // something leaves a special item, for so many seconds
    void EndWork(const BagManager::Work&);     // and has come
    void Gain(eng::Vec2, int coins);           // something was sold there
    void Tell(const Piece&, std::string name, std::string text);  // what it is, until the next touch
    void FinishLaying();                                          // the beds that were laid are opened
    bool IsLaying() const { return isLaying_; }
    const Piece* Held() const { return held_; }
    std::optional<eng::Vec2> PlaceOf(const Piece&) const;

    const BagPlan& Plan() const { return plan_; }
    std::optional<eng::Vec2> RoomFor(const Piece&) const;  // the middle of a place where it could lie

    std::function<bool(const Piece&)> MayLift;  // false: not now
    std::function<bool()> MustMerge;            // true: any other drop goes back to the shelf
    std::function<bool()> MayMoveBeds;          // false: he has not learnt it yet
    std::function<void(Piece&)> Tapped;
    std::function<void(const Drop&)> Dropped;  // the board or the coins have changed

    void draw(eng::Painter&) override;
    bool hears() const override { return battle_; }
    void pressed(eng::ui::Touch&) override;
    void clicked(eng::ui::Touch&) override;
    bool takesDrag(eng::Vec2 way) override;
    void dragged(eng::Vec2 at) override;
    void dropped() override;

private:
    static constexpr float joltTime = .22f, fadeTime = .16f, riseTime = .6f, growthTime = .3f;  // seconds
    struct Pose {
        eng::Vec2 at{};                  // its middle
        float cell{}, turn{}, grown{1};  // cell: their size
        float card{};                    // where its card on the shelf begins
    };
    struct Figure : Pose {  // a piece as it is seen
        const Piece* piece{};
        float age{}, sinceJolt{10}, sinceGrowth{10}, sinceLeap{10}, fades{};  // seconds
        std::string look{};
        eng::PicturePtr picture{};
        const Piece* into{};  // with whom it has become one
        int waits{};          // works to be told: a newcomer is not seen before them, and who is gone still is
        int starsToCome{};    // from solutions
        int Stars() const { return piece->Item.Star - starsToCome; }
    };
    struct Aim {  // where the finger would drop it
        BagGrid::Place place{};
        eng::Int2 at{};
        Piece* under{};
    };
    struct Rise {  // a text that rises and fades
        std::string text;
        eng::Vec2 at;
        eng::Colour colour{};
        float age{};
    };

    // The pieces
    std::vector<const Piece*> Cards() const;  // on the shelf, without the one that is carried
    eng::Rect Card(const Piece&) const;
    Figure* Find(const Piece&);
    const Figure* Find(const Piece&) const;
    Pose AtHome(const Figure&) const;
    Pose Goal(const Figure&) const;
    void Guide(Figure&, float dt);
    void Dress(Figure&) const;
    void Shine(const Piece&, int effect);
    void Grown(const Piece&);  // by a star
    bool HasPartner(const Piece&) const;
    std::vector<const Piece*> HelpedBy(const Piece&, eng::Int2 at, bool inLine) const;  // if he lay there
    static float ArtShare(const Piece&);  // the size of its picture, in cells

    // The finger
    Piece* PieceAt(eng::Vec2) const;
    int IndexOnShelf() const;
    void SortShelf();
    bool CanLift(const Piece&) const;
    eng::Vec2 Ground() const;
    void Take(Aim);
    void AimAtGrid();

    // Painting
    void DrawGround(eng::Painter&) const;
    void DrawBushes(eng::Painter&) const;
    void DrawBeds(eng::Painter&) const;
    void DrawAim(eng::Painter&) const;
    void DrawOpen(eng::Painter&, const std::vector<eng::Int2>& cells) const;
    void DrawShelf(eng::Painter&) const;
    void DrawBasket(eng::Painter&) const;
    void DrawCard(eng::Painter&, const Piece&, eng::Rect) const;
    void DrawPrice(eng::Painter&, const Piece&, eng::Rect card) const;
    void DrawCells(eng::Painter&, const Figure&, eng::Vec2 corner) const;
    void DrawPiece(eng::Painter&, const Figure&) const;
    void DrawNumber(eng::Painter&, const Figure&, eng::Vec2 at) const;
    void DrawHelp(eng::Painter&) const;
    void DrawLifted(eng::Painter&) const;
    void DrawTold(eng::Painter&) const;
    void DrawArt(eng::Painter&, const Figure&, eng::Vec2 at) const;

    BaseBattle* battle_{};
    std::vector<Figure> figures_;
    std::size_t cards_{};
    float shelfTime_{.2f};  // that they take to their places
    std::vector<Rise> rises_;
    eng::PicturePtr lawn_{};  // the ground of this battle
    bool isLeft_{};
    float ducked_{};  // 1: nobody lurks before the wall any more
    struct {
        const Piece* of{};
        std::string name, text;
    } told_;
    BagPlan plan_{*this};
    bool isLaying_{};
    float time_{}, awning_{1}, sinceOpened_{};
    std::size_t sprouted_{};  // so many of the cells that open by themselves are seen, the last one for so long
    float sinceSprout_{};

    Piece *pressed_{}, *held_{};
    eng::Vec2 finger_, pressedAt_, grip_, speed_;
    bool movesBeds_{};
    eng::Vec2 carried_;  // how far the open cells are from their place
    Aim aim_;
    Drop drop_;
    std::vector<const Piece*> helped_;  // by the one who is held
    float lit_{};                       // the closed beds, while some are laid
};

}
