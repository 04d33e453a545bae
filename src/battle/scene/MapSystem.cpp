#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"

#include <array>

namespace DAded {
namespace {
// The field, in units around the middle of the screen. It is the same on every screen, so that equal battles run equal.
constexpr Vec2 field{10.8f, 19.2f};
constexpr Vec2 wall{0, -2.9f}, opponentWall{0, 1.95f};
constexpr Vec2 heroes{0, -4.9f}, opponents{0, 3.8f};  // the middle bed of the first row
constexpr float beside = 2.7f;                        // so far from the middle lie two gardens
constexpr Vec2 boss{0, 4};
constexpr std::array entries{9.8f, 10.2f, 10.6f};  // rows just out of sight
constexpr int entryWidth = 80;                     // tenths

struct Layout {
    int most, rows, columns;
    float column, row, first;  // how far apart they are, and how much higher the first row lies
    float shift;               // of rows without a middle
};
constexpr Layout layouts[]{
    {9, 3, 3, 1.55f, 1.1f, 0, 0},        {12, 3, 4, 1.55f, 1.1f, 0, .775f},
    {15, 3, 5, 1.55f, 1.1f, .27f, 0},    {16, 4, 4, 1.526f, 1.077f, .27f, .763f},
    {20, 4, 5, 1.526f, 1.077f, .27f, 0},
};
constexpr Layout halves[]{{12, 4, 3, 1.6f, .9f, -1, 0}, {20, 5, 4, 1.25f, .85f, -1, .6f}};
constexpr float further = .7f;  // between those for whom there is no bed
}

void MapSystem::OnLoading(BaseBattle& battle) {
    row = TableManager::Ins().Row<XMapCfg>(battle.BattleData.MapId);
    for (const auto& element : row ? row->MapElement : IntRows{}) {
        if (element.empty()) continue;
        for (const Vec2 place : Marker(element.front(), ECamp::Player)) CreateMapEntity(battle, element.back(), place);
    }
}

std::vector<Vec2> MapSystem::GenFloors(int count, ECamp camp, bool isAssistant) {
    const std::span<const Layout> known = isShared ? std::span<const Layout>(halves) : layouts;
    const Layout* layout = &known.front();
    while (layout != &known.back() && std::max(count, beds) > layout->most) layout++;
    Vec2 origin = camp == ECamp::Opponent ? opponents : heroes + Vec2{0, raised};
    if (isShared) origin.x += isAssistant ? beside : -beside;
    const float side = camp == ECamp::Opponent ? -1 : 1;

    auto& floors = isAssistant ? friendFloors_ : floors_[int(camp)];
    floors.clear();
    for (int y = 0; y < layout->rows; y++)
        for (int x = 0; x < layout->columns; x++) {
            const float step = float(x - x / 2) * (x % 2 ? -1.f : 1.f);
            floors.push_back({origin.x + layout->shift + step * layout->column,
                              origin.y + side * (layout->first - float(y) * layout->row)});
        }

    std::vector<Vec2> places = floors;
    for (int i = 0; std::ssize(places) < count; i++)
        places.push_back({origin.x + float((i + 1) / 2) * (i % 2 ? -further : further), origin.y + side * layout->row});
    places.resize(std::size_t(std::max(count, 0)));
    return places;
}

std::span<const Vec2> MapSystem::Floors(ECamp camp, bool isAssistant) const {
    return isAssistant ? friendFloors_ : floors_[int(camp)];
}

Vec2 MapSystem::GetMonsterPoint() {
    entry_ = (entry_ + 1) % int(entries.size());
    const int place = eng::ins<eng::Random>().number(0, entryWidth);
    return {float(place - entryWidth / 2) / 10, entries[std::size_t(entry_)]};
}

Vec2 MapSystem::WallPoint(ECamp camp) const { return camp == ECamp::Player ? wall + Vec2{0, raised} : opponentWall; }
Vec2 MapSystem::BossPoint() const { return boss; }

// The marks of the map: 101 to 109 stand in three rows on the way to the wall, the first row lowest. 111 to 113 are
// those rows. Where two gardens have room, 1061 lies before the left one, and 1062 before each, also when one is empty.
std::vector<Vec2> MapSystem::Marker(int position, ECamp camp) const {
    const float up = camp == ECamp::Player ? 1 : -1;
    if (position == 1061 || position == 1062) {
        constexpr float aside = 2.45f;
        const float y = WallPoint(camp).y + up * 5.6f;
        return position == 1061 ? std::vector{Vec2{-aside, y}} : std::vector{Vec2{-aside, y}, Vec2{aside, y}};
    }
    const bool isRow = position > 110;
    const int first = isRow ? 3 * (position - 111) : position - 101;
    if (first < 0 || first >= 9) return {};
    std::vector<Vec2> places;
    for (int place = first; place < first + (isRow ? 3 : 1); place++)
        places.push_back({3.f * float(place % 3 - 1), WallPoint(camp).y + up * (2.4f + 3.2f * float(place / 3))});
    return places;
}

Vec2 MapSystem::CheckIsInMap(Vec2 at) const {
    Vec2 middle{}, half{4.5f, 9};
    if (row && row->MapSize.size() >= 2) half = {row->MapSize[0] / 2, row->MapSize[1] / 2};
    if (row && row->Pos.size() >= 2) middle = {row->Pos[0], row->Pos[1]};
    return {std::clamp(at.x, middle.x - half.x, middle.x + half.x),
            std::clamp(at.y, middle.y - half.y, middle.y + half.y)};
}

std::optional<Vec2> MapSystem::IsOnScreen(Vec2 at, float band) const {
    const Vec2 half = field * .5f;
    if (at.x <= band - half.x) return Vec2{1, 0};
    if (at.x >= half.x - band) return Vec2{-1, 0};
    if (at.y <= band - half.y) return Vec2{0, 1};
    if (at.y >= half.y - band) return Vec2{0, -1};
    return {};
}

void MapSystem::PutUpBars(BaseBattle& battle) {
    const auto has = [&battle](ECamp camp, auto rebounds) {
        for (const BondsSkill& bond : battle.bonds[int(camp)])
            for (const std::string& name : bond.skill->BulletConfig) {
                const VolleyCfg* volley = name.starts_with("N_") ? battle.shots.VolleyFile(name) : nullptr;
                const ShotCfg* shot = volley ? battle.shots.ShotFile(volley->Shot) : nullptr;
                if (shot && rebounds(*shot) && bond.IsFormed(battle)) return true;
            }
        return false;
    };
    hasBarBelow = has(ECamp::Player, [](const ShotCfg& shot) { return shot.CatapultOnTheScreenCount > 0; });
    for (const ECamp camp : {ECamp::Player, ECamp::Opponent})
        hasBars[int(camp)] = has(camp, [](const ShotCfg& shot) { return shot.IsCatapultOnTheLaser; });
}

std::optional<Vec2> MapSystem::IsOnLaser(Vec2 at, float band, ECamp camp) const {
    if (!hasBars[int(camp)]) return {};
    const float edge = field.x / 2;
    if (-edge - band / 2 <= at.x && at.x <= -edge) return Vec2{1, 0};
    if (edge <= at.x && at.x <= edge + band / 2) return Vec2{-1, 0};
    return {};
}

}
