#include "engine/draw/face.h"

#include "engine/app.h"
#include "engine/draw/paint.h"
#include "engine/draw/raster.h"

#include <cmath>
#include <fstream>
#include <sstream>

namespace eng {
namespace {
constexpr int largest = 320, lively = 224;  // pixels of a figure; of one that looks about, which is never large
constexpr float share = .8f;                // of the square that the glyph takes; the rest is for hats
constexpr Colour ink{.2f, .1f, .05f, 1}, white{1, 1, 1, 1}, throat{.5f, .08f, .1f, 1};

constexpr std::array<std::string_view, 6> moods{"brave", "vain", "hot", "sad", "kind", "surprised"};

Box spot(Colour fill, float radius) { return {.fill = fill, .radius = radius}; }

void dot(Painter& painter, Vec2 middle, float wide, Colour colour) {
    painter.box({middle.x - wide / 2, middle.y - wide / 2, wide, wide}, spot(colour, wide / 2));
}

// Bent like a brow or a smile: the middle lies so far below its ends. With round ends, as if drawn by hand.
void stroke(Painter& painter, Vec2 from, Vec2 to, float bend, float width) {
    constexpr int parts = 10;
    const Vec2 middle = (from + to) * .5f + Vec2{0, 2 * bend};
    Vec2 last = from;
    for (int i = 0; i <= parts; i++) {
        const float t = float(i) / parts;
        const Vec2 at = from * ((1 - t) * (1 - t)) + middle * (2 * t * (1 - t)) + to * (t * t);
        painter.line(last, at, width, ink);
        dot(painter, at, width, ink);
        last = at;
    }
}

// Half a circle with a tongue in it.
void laugh(Painter& painter, Vec2 middle, float wide, float line) {
    const auto before = painter.state;
    painter.clip({middle.x - wide, middle.y, wide * 2, wide});
    painter.box({middle.x - wide / 2, middle.y - wide / 2, wide, wide},
                {.fill = throat, .radius = wide / 2, .line = ink, .lineWidth = line});
    painter.clip({middle.x - wide / 2 + line, middle.y, wide - 2 * line, wide / 2 - line});
    dot(painter, {middle.x, middle.y + wide * .46f}, wide * .5f, {.95f, .5f, .45f, 1});
    painter.state = before;
    const Vec2 half{(wide - line) / 2, 0};
    stroke(painter, middle - half, middle + half, 0, line);
}

void teeth(Painter& painter, Vec2 middle, float wide, float line) {
    const float high = wide * .46f;
    painter.box({middle.x - wide / 2, middle.y - high / 2, wide, high},
                {.fill = white, .radius = high * .45f, .line = ink, .lineWidth = line});
    painter.line({middle.x - wide / 2, middle.y}, {middle.x + wide / 2, middle.y}, line * .6f, ink);
    for (const float x : {-.18f, .18f})
        painter.line({middle.x + x * wide, middle.y - high / 2}, {middle.x + x * wide, middle.y + high / 2}, line * .5f,
                     ink);
}
}

// glyph, turn, scale, plumpness, eyes x, y, their size, mood, hat x, y, its size
void Faces::readTable() {
    if (std::exchange(read_, true)) return;
    std::ifstream lines(App::current().setup().assets + "/faces.txt");
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string glyph, mood;
        Face face;
        if (!(words >> glyph >> face.turn >> face.scale >> face.plump >> face.eyes.x >> face.eyes.y >> face.size >>
              mood))
            continue;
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
    const auto drawBody = [&] {
        const auto before = painter.state;
        const float size = share * side;
        painter.state.transform = Transform::move({side / 2.f, side - size / 2}) * Transform::scale({face.plump, 1}) *
                                  Transform::turn(face.turn) * Transform::scale({face.scale, face.scale});
        draw(glyph, {-size / 2, -size / 2, size, size});
        painter.state = before;
    };
    // Lids are of the same skin as what is around them, a little darker.
    Colour lid = white;
    if (traits.find('b') != traits.npos) {
        const Image body = painter.draw({side, side}, drawBody);
        const int row = int(face.eyes.y * float(side)), middle = int(face.eyes.x * float(side));
        Colour sum{0, 0, 0, 0};
        for (int x = middle - side / 12; x < middle + side / 12; x++) {
            const std::uint32_t skin = body.argb[std::size_t(row * side + x)];
            sum.r += float(skin >> 16 & 255), sum.g += float(skin >> 8 & 255), sum.b += float(skin & 255), sum.a += 255;
        }
        lid = mixed({sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, 1}, ink, .12f);
    }
    Raster figure({side, side});
    painter.drawTo(figure, [&] {
        drawBody();
        drawFace(painter, face, traits, static_cast<float>(side), lid);
        const float hat = face.hatSize * side;
        const Rect place{face.hat.x * side - hat / 2, face.hat.y * side - hat / 2, hat, hat};
        if (traits.find('2') != traits.npos) draw("👒", place);
        if (traits.find('3') != traits.npos) draw("🎩", place);
    });
    return std::move(figure.pixels);
}

void Faces::drawFace(Painter& painter, const Face& face, std::string_view traits, float side, Colour lid) const {
    const auto has = [&](char trait) { return traits.find(trait) != traits.npos; };
    const float eye = face.size * side, line = eye * .13f;
    const Vec2 middle{face.eyes.x * side, face.eyes.y * side};
    const Vec2 look{has('l') ? -1.f : has('r') ? 1.f : 0.f, has('u') ? -1.f : has('d') ? 1.f : .2f};

    // How the brows slant towards the nose: down is grim, up is worried.
    float slant = 0, lift = .72f, arch = .08f;
    switch (face.mood) {
    case Mood::Brave: slant = 12, arch = 0; break;
    case Mood::Vain: slant = -10, lift = .78f; break;
    case Mood::Hot: slant = 22, lift = .64f, arch = 0; break;
    case Mood::Sad: slant = -22, arch = 0; break;
    case Mood::Kind: lift = .78f; break;
    case Mood::Surprised: slant = -4, lift = .88f, arch = .12f; break;
    }
    if (has('f')) slant = 22, lift = .62f, arch = 0;
    if (has('h')) slant = -24, lift = .76f, arch = 0;

    for (const float sign : {-1.f, 1.f}) {
        const Vec2 at{middle.x + sign * eye * .56f, middle.y}, corner{eye * .4f, 0};
        if (has('w')) {
            stroke(painter, at - corner, at + corner, -eye * .34f, line * 1.5f);
        } else if (has('b')) {
            Box closed = spot(lid, eye / 2);
            closed.line = ink, closed.lineWidth = line;
            painter.box({at.x - eye / 2, at.y - eye / 2, eye, eye}, closed);
            stroke(painter, at - corner, at + corner, eye * .2f, line);
        } else {
            Box ball = spot(white, eye / 2);
            ball.line = ink, ball.lineWidth = line;
            painter.box({at.x - eye / 2, at.y - eye / 2, eye, eye}, ball);
            const float pupil = eye * .5f;
            const Vec2 to = at + look * (eye * .16f);
            dot(painter, to, pupil, ink);
            dot(painter, {to.x - pupil * .16f, to.y - pupil * .2f}, pupil * .4f, white);
        }
        const Vec2 half = heading(sign * -slant) * (eye * .36f), brow{at.x + sign * eye * .06f, at.y - eye * lift};
        stroke(painter, brow - half, brow + half, -eye * arch, line * 1.5f);
    }

    const Vec2 mouth{middle.x, middle.y + eye * .8f};
    const float wide = eye * .8f;
    const Vec2 half{wide * .42f, 0};
    if (has('w')) return laugh(painter, {mouth.x, mouth.y - eye * .22f}, wide * 1.3f, line);
    if (has('h')) {
        painter.box({mouth.x - wide * .24f, mouth.y - wide * .16f, wide * .48f, wide * .56f},
                    {.fill = throat, .radius = wide * .24f, .line = ink, .lineWidth = line * .9f});
        return;
    }
    if (has('f')) return teeth(painter, {mouth.x, mouth.y + eye * .08f}, wide, line * .9f);
    switch (face.mood) {
    case Mood::Sad:
        return stroke(painter, mouth + Vec2{-half.x, eye * .16f}, mouth + Vec2{half.x, eye * .16f}, -eye * .18f,
                      line * 1.3f);
    case Mood::Vain: return stroke(painter, mouth - half, mouth + half, eye * .2f, line * 1.3f);
    default: return laugh(painter, {mouth.x, mouth.y - eye * .08f}, wide, line);
    }
}

}
