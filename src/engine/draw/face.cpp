#include "engine/draw/face.h"

#include "engine/app.h"
#include "engine/draw/paint.h"

#include <cmath>
#include <fstream>
#include <sstream>

namespace eng {
namespace {
constexpr int largest = 320, lively = 224;  // pixels of a figure; of one that looks about, which is never large
constexpr float share = .8f;                // of the square that the glyph takes; the rest is for hats
constexpr Colour ink{.2f, .1f, .05f, 1}, white{1, 1, 1, 1};

constexpr std::array<std::string_view, 6> moods{"brave", "vain", "hot", "sad", "kind", "surprised"};

Box spot(Colour fill, float radius) { return {.fill = fill, .radius = radius}; }
}

// glyph, turn, scale, eyes x, y, their size, mood, hat x, y, its size
void Faces::readTable() {
    if (std::exchange(read_, true)) return;
    std::ifstream lines(App::current().setup().assets + "/faces.txt");
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string glyph, mood;
        Face face;
        if (!(words >> glyph >> face.turn >> face.scale >> face.eyes.x >> face.eyes.y >> face.size >> mood)) continue;
        const auto found = std::ranges::find(moods, mood);
        if (found == moods.end()) {
            log(Level::Error, "faces.txt: no such mood: " + mood);
            continue;
        }
        face.mood = Mood(found - moods.begin());
        words >> face.hat.x >> face.hat.y >> face.hatSize;
        faces_[glyph] = face;
    }
}

Pixels Faces::figure(Painter& painter, const std::string& glyph, std::string_view traits, const DrawGlyph& draw) {
    readTable();
    const auto found = faces_.find(glyph);
    if (found == faces_.end()) log(Level::Error, "faces.txt has no line for " + glyph);
    const Face face = found == faces_.end() ? Face{} : found->second;
    const int side = traits.find_first_of("lrudb") == traits.npos ? largest : lively;
    const Image drawn = painter.draw({side, side}, [&] {
        const auto before = painter.state;
        const float size = share * side;
        painter.state.transform = Transform::move({side / 2.f, side - size / 2}) * Transform::turn(face.turn) *
                                  Transform::scale({face.scale, face.scale});
        draw(glyph, {-size / 2, -size / 2, size, size});
        painter.state = before;
        drawEyes(painter, face, traits, static_cast<float>(side));
        const float hat = face.hatSize * side;
        const Rect place{face.hat.x * side - hat / 2, face.hat.y * side - hat / 2, hat, hat};
        if (traits.find('2') != traits.npos) draw("👒", place);
        if (traits.find('3') != traits.npos) draw("🎩", place);
    });
    Pixels result(drawn.size);
    std::ranges::transform(drawn.argb, result.argb.begin(), multiplied);
    return result;
}

void Faces::drawEyes(Painter& painter, const Face& face, std::string_view traits, float side) const {
    const auto has = [&](char trait) { return traits.find(trait) != traits.npos; };
    const float eye = face.size * side, line = eye * .13f;
    const Vec2 middle{face.eyes.x * side, face.eyes.y * side};
    const Vec2 look{has('l') ? -1.f : has('r') ? 1.f : 0.f, has('u') ? -1.f : has('d') ? 1.f : .2f};

    // How the brows slant towards the nose: down is grim, up is worried.
    float slant = 0, lift = .72f;
    switch (face.mood) {
    case Mood::Brave: slant = 14; break;
    case Mood::Vain: slant = -8, lift = .8f; break;
    case Mood::Hot: slant = 24, lift = .62f; break;
    case Mood::Sad: slant = -22; break;
    case Mood::Kind: slant = 0, lift = .82f; break;
    case Mood::Surprised: slant = -6, lift = .95f; break;
    }
    if (has('f')) slant = 22, lift = .6f;
    if (has('h')) slant = -24, lift = .8f;

    for (const float sign : {-1.f, 1.f}) {
        const Vec2 at{middle.x + sign * eye * .56f, middle.y};
        const Rect ball{at.x - eye / 2, at.y - eye / 2, eye, eye};
        if (has('b')) {
            painter.line({ball.x, at.y}, {ball.x + eye, at.y}, line * 1.4f, ink);
        } else {
            Box box = spot(white, eye / 2);
            box.line = ink, box.lineWidth = line;
            painter.box(ball, box);
            const float pupil = eye * .46f;
            const Vec2 to = at + look * (eye * .17f);
            painter.box({to.x - pupil / 2, to.y - pupil / 2, pupil, pupil}, spot(ink, pupil / 2));
            const float glint = pupil * .36f;
            painter.box({to.x - pupil * .28f, to.y - pupil * .34f, glint, glint}, spot(white, glint / 2));
        }
        const Vec2 half = heading(sign * -slant) * (eye * .46f), brow{at.x, at.y - eye * lift};
        painter.line(brow - half, brow + half, line * 1.7f, ink);
    }

    const Vec2 mouth{middle.x, middle.y + eye * .92f};
    const float wide = eye * .3f;
    if (face.mood == Mood::Surprised || has('h')) {
        painter.box({mouth.x - wide / 2, mouth.y - wide / 2, wide, wide * 1.2f}, spot(ink, wide / 2));
        return;
    }
    // Two strokes: a smile, a pout or a straight line.
    const float bend = has('f') || face.mood == Mood::Hot || face.mood == Mood::Brave ? 0
                       : face.mood == Mood::Sad                                       ? -.22f
                                                                                      : .26f;
    for (const float sign : {-1.f, 1.f})
        painter.line({mouth.x, mouth.y + bend * wide}, {mouth.x + sign * wide, mouth.y - bend * wide}, line * 1.2f,
                     ink);
}

}
