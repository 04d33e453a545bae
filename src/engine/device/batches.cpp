#include "engine/device/batches.h"

#include "engine/draw/roundcut.h"

#include <SDL.h>

namespace eng {
namespace {

constexpr std::size_t mostVertices = 1 << 15;

std::shared_ptr<void> makeTexture(SDL_Renderer* renderer, Int2 size) {
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, size.x, size.y);
    if (!texture) throw std::runtime_error(std::string("no texture: ") + SDL_GetError());
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    // Colours are multiplied by their alpha already.
    SDL_SetTextureBlendMode(texture,
                            SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                                       SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                                       SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
    return {texture, [](void* t) { SDL_DestroyTexture(static_cast<SDL_Texture*>(t)); }};
}

}

Batches::Batches(Int2 size, SDL_Renderer* renderer) : Target(size, true), renderer_(renderer) {}
Batches::~Batches() = default;

void Batches::add(const Quad& quad, const Opening& clip) {
    const Area screen{0, 0, size.x, size.y}, seen = common(seenOf(quad, clip), screen);
    if (!seen.width || !seen.height) return;
    if (seen == screen && isOpaque(quad, clip)) pieces_.clear(), mark_ = 0, isFresh_ = false;  // all below is hidden
    pieces_.push_back({quad, clip});
    mark_ = stirred(mark_, markOf(quad, clip));
    isFresh_ |= isFresh(quad);
}

bool Batches::finish() {
    const bool differs = isNew_ || isFresh_ || mark_ != last_;
    isNew_ = isFresh_ = false;
    last_ = std::exchange(mark_, 0);
    if (differs) {
        SDL_RenderSetClipRect(renderer_, nullptr);
        SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
        SDL_RenderClear(renderer_);
        for (const Piece& piece : pieces_) draw(piece);
        flush();
        SDL_RenderPresent(renderer_);
    }
    pieces_.clear();
    return differs;
}

void Batches::draw(const Piece& piece) {
    const Quad& q = piece.quad;
    if (q.sheet != sheet_ || piece.clip.area != seen_ || vertices_.size() >= mostVertices) flush();
    sheet_ = q.sheet;
    seen_ = piece.clip.area;
    put(piece, 255, 255);
    if (q.light) put(piece, q.light, 0);  // once more, covering nothing
}

void Batches::put(const Piece& piece, int strength, int alpha) {
    const Quad& q = piece.quad;
    const auto colour = [&](std::uint32_t c) {
        const auto part = [&](int shift, int share) {
            return static_cast<float>((c >> shift & 255) * static_cast<unsigned>(share)) / 255;
        };
        return std::array{part(16, strength), part(8, strength), part(0, strength), part(24, alpha)};
    };
    const auto first = colour(q.top), second = colour(q.bottom);
    const auto &upperRight = q.sideways ? second : first, &lowerLeft = q.sideways ? first : second;
    const float width = static_cast<float>(sheet_->size.x), height = static_cast<float>(sheet_->size.y);
    const float left = q.from.x / width, right = (q.from.x + q.from.width) / width;
    const float upper = q.from.y / height, lower = (q.from.y + q.from.height) / height;
    const Vec2 a = q.at, b = a + q.right, c = b + q.down, d = a + q.down;
    const std::array<Corner, 4> whole{{{a, {left, upper}, first},
                                       {b, {right, upper}, upperRight},
                                       {c, {right, lower}, second},
                                       {d, {left, lower}, lowerLeft}}};
    if (meetsCorners(q, piece.clip))
        cutRound({whole.begin(), whole.end()}, piece.clip, [this](auto part) { put(part); });
    else
        put(whole);
}

void Batches::put(std::span<const Corner> polygon) {
    const int first = static_cast<int>(vertices_.size()), count = static_cast<int>(polygon.size());
    for (const Corner& c : polygon) {
        const auto byte = [&c](std::size_t i) { return static_cast<Uint8>(c.colour[i] + .5f); };
        vertices_.push_back({{c.at.x, c.at.y}, {byte(0), byte(1), byte(2), byte(3)}, {c.from.x, c.from.y}});
    }
    for (int i = 2; i < count; i++) corners_.insert(corners_.end(), {first, first + i - 1, first + i});
}

void Batches::flush() {
    if (vertices_.empty()) return;
    if (!sheet_->texture) {
        sheet_->texture = makeTexture(renderer_, sheet_->size);
        sheet_->changed = {0, 0, sheet_->size.x, sheet_->size.y};
    }
    auto* texture = static_cast<SDL_Texture*>(sheet_->texture.get());
    if (const Area changed = std::exchange(sheet_->changed, {}); changed.width) {
        const SDL_Rect part{changed.x, changed.y, changed.width, changed.height};
        SDL_UpdateTexture(texture, &part, sheet_->row(changed.y) + changed.x, sheet_->size.x * 4);
    }
    const SDL_Rect seen{seen_.x, seen_.y, seen_.width, seen_.height};
    SDL_RenderSetClipRect(renderer_, &seen);
    SDL_RenderGeometry(renderer_, texture, vertices_.data(), static_cast<int>(vertices_.size()), corners_.data(),
                       static_cast<int>(corners_.size()));
    vertices_.clear();
    corners_.clear();
}

}
