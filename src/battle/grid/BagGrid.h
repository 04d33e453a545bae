#pragma once

#include "meta/hero/HeroData.h"
#include "meta/tables/BackpackTables.h"
#include "meta/tables/HeroTables.h"

#include <array>
#include <deque>
#include <optional>
#include <span>

namespace DAded {
enum class EBagItemType {
    Purse = 1,
    Cell,
    FrozenPlant,
    NutrientSolution,
    PlantNursery,
    GemCell,
    MimicryPlants,
    Hero = 10
};
struct BagItem {  // something to buy or to own: a hero at a star, or a special item
    EBagItemType Type{};
    int Id{};  // HeroUid, an opponent's HeroCfg, or SpecialItemCfg
    int Star{1}, Weight{1};
    bool IsAd{}, IsBuy{};  // costs an advertisement; is paid for
    bool IsGift{};         // has helped somebody who had nobody: nobody buys him
    int FrozenRound{}, SpecialItemId{};
};

// The same with its rows. Every hero on a field is made from one, whatever kind of battle it is.
struct RoleEntity {
    BagItem Item{};
    ZavUroz::HeroData HeroData{};  // as he fights: a duel raises his level
    const HeroCfg* Hero{};         // null: no hero
    const ZavUroz::HeroFightCfg* HeroFightCfg{};
    const ZavUroz::SpecialItemCfg* SpecialItemCfg{};
    int Discount{};                            // of 10,000, as it was when it came or grew last
    bool CanMix() const;                       // not frozen, and there is a next star
    bool MixesWith(const RoleEntity&) const;   // an equal one, and both can
    bool IsCell() const;                       // is laid beside the open cells and opens more of them
    std::span<const eng::Int2> Shape() const;  // its cells, seen from the first one
    struct Reach {
        eng::Int2 from{}, size{};
    };
    Reach Reaches() const;  // the smallest box around them
};

// The backpack as a board: which cells there are, which are open, and which piece lies where. It knows no scene, no
// coins and no finger. A piece is in exactly one place, and stays in memory until the battle ends.
class BagGrid {
public:
    // Apart: merged away, or made for the field alone. Laid: a cell that is to be opened
    enum class Place { Apart, Row, Grid, Storage, Laid };
    struct Piece : RoleEntity {
        Place place{};
        eng::Int2 at{};       // its first cell
        int round{}, uses{};  // of a nursery or a solution: waves until it works, and how often it still can
        static constexpr int unlimited = 99;
        bool IsLimited() const { return uses > 0 && uses < unlimited; }
        int Count() const;  // of these uses, else of the waves until it works or he thaws; 0: nothing to count
    };
    struct Cell {
        bool exists{}, open{};
        const SpecialItemCfg* gem{};  // what it lends to the hero on it
        int gemItem{};                // the cells of one gem have the same number: it counts once for a hero
    };
    struct Drop {
        enum { Back, Placed, Mixed, Stored, Swapped, ToRow, Laid } what{};
        Piece *piece{}, *onto{};  // onto: grows by a star, or leaves the storage
        eng::Int2 at{};
        std::vector<Piece*> pushedOut{};  // to the row
        int bond{};                       // SkillListCfg of the bond that this completes
        const char* tip{};                // why not; a text key
    };
    void Build(eng::Int2 size, eng::Int2 open, const IntRows& holes);
    Piece& Add(RoleEntity, Place = Place::Row, eng::Int2 at = {});
    // All rules of a drop; nothing moves yet. `at` is its first cell, or {its place in the row}; `under` is who lies
    // below the finger.
    Drop Try(Piece&, Place, eng::Int2 at = {}, Piece* under = {}) const;
    void Do(const Drop&);
    void Mix(Piece&);                                      // grows by a star, by itself
    void Remove(Piece&);                                   // sold or used up: Apart; it remembers its place
    void Forget(Piece&);                                   // was never on a field: its memory serves the next one
    bool Fits(const Piece&, eng::Int2 at) const;           // all its cells are free, and open; those of a bed closed
    std::optional<eng::Int2> RoomFor(const Piece&) const;  // the first such place; for a bed the best
    void Open(eng::Int2, const SpecialItemCfg* gem = {});
    int OpenLaid();                      // laid cells that touch open ones, one after the other; the others go back
    bool IsReached(const Piece&) const;  // a laid cell that touches open ones, or others that do
    bool ShiftOpen(eng::Int2 by);        // the open cells with all that lies on them
    const std::vector<Piece*>& In(Place) const;  // in the order in which they came there
    std::vector<Piece*> Around(const Piece&, std::optional<eng::Int2> at = {}) const;  // at: if it lay there
    std::vector<Piece*> InLine(const Piece&, std::optional<eng::Int2> at = {}) const;  // in its rows and columns
    int BondOf(const Piece&) const;  // SkillListCfg of the bond for which there are just enough of them; 0: none
    Piece* At(eng::Int2) const;
    Cell CellAt(eng::Int2) const;
    std::vector<eng::Int2> Opened() const;    // row by row
    std::vector<eng::Int2> Openable() const;  // closed cells that touch open ones
    bool HasClosed() const;
    eng::Int2 Size() const { return size_; }

private:
    struct Square : Cell {
        Piece* piece{};  // that lies on it
    };
    Square* Find(eng::Int2);
    const Square* Find(eng::Int2) const;
    bool Touches(eng::Int2) const;
    int BondOf(const Piece&, int star, const Drop&) const;
    void Put(Piece&, Place, eng::Int2 at = {}, int index = -1);
    void Mark(const Piece&, Piece* by);

    eng::Int2 size_;
    std::vector<Square> squares_;  // row by row
    std::deque<Piece> pieces_;     // never move
    std::vector<Piece*> spare_;
    std::array<std::vector<Piece*>, 5> places_;
    int gemItems_{};
};
}
