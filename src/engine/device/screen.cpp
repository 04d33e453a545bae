#include "engine/device/screen.h"

#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/draw/mosaic.h"
#include "engine/draw/paint.h"
#include "engine/draw/roundcut.h"

#include <filesystem>
#include <SDL.h>

namespace eng {
namespace {

constexpr float wheelNotch = .1f;
constexpr int hiddenMs = 80;  // between two frames that nobody sees
constexpr std::size_t mostVertices = 1 << 15;

std::shared_ptr<void> makeTexture(SDL_Renderer* renderer, Int2 size, SDL_BlendMode blend) {
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, size.x, size.y);
    if (!texture) throw std::runtime_error(std::string("no texture: ") + SDL_GetError());
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    SDL_SetTextureBlendMode(texture, blend);
    return {texture, [](void* t) { SDL_DestroyTexture(static_cast<SDL_Texture*>(t)); }};
}

// Where there is none, the system would imitate one: that is slower than our own drawing, and takes 100 MB.
bool hasGraphicsProcessor() {
    std::error_code none;
    for (const auto& device : std::filesystem::directory_iterator("/dev/dri", none))
        if (device.path().filename().string().starts_with("render")) return true;
    return std::filesystem::exists("/dev/nvidiactl", none) || std::filesystem::exists("/dev/dxg", none);
}

// Hands quads to the graphics processor, as many at once as share a sheet and a clip.
struct Batches : Target {
    Batches(Int2 size, SDL_Renderer* renderer) : Target(size, true), renderer(renderer) {}

    void add(const Quad& q, const Opening& wanted) override {
        if (q.sheet != sheet || wanted.area != clip.area || vertices.size() >= mostVertices) flush();
        sheet = q.sheet;
        clip = wanted;
        put(q, 255, 255);
        if (q.light) put(q, q.light, 0);  // once more, covering nothing
    }

    void put(const Quad& q, int strength, int alpha) {
        const auto colour = [&](std::uint32_t c) {
            const auto part = [&](int shift, int share) {
                return static_cast<float>((c >> shift & 255) * static_cast<unsigned>(share)) / 255;
            };
            return std::array{part(16, strength), part(8, strength), part(0, strength), part(24, alpha)};
        };
        const auto first = colour(q.top), second = colour(q.bottom);
        const auto &upperRight = q.sideways ? second : first, &lowerLeft = q.sideways ? first : second;
        const float width = static_cast<float>(sheet->size.x), height = static_cast<float>(sheet->size.y);
        const float left = q.from.x / width, right = (q.from.x + q.from.width) / width;
        const float upper = q.from.y / height, lower = (q.from.y + q.from.height) / height;
        const Vec2 a = q.at, b = a + q.right, c = b + q.down, d = a + q.down;
        const std::array<Corner, 4> whole{{{a, {left, upper}, first},
                                           {b, {right, upper}, upperRight},
                                           {c, {right, lower}, second},
                                           {d, {left, lower}, lowerLeft}}};
        if (meetsCorners(q, clip))
            cutRound({whole.begin(), whole.end()}, clip, [this](auto part) { put(part); });
        else
            put(whole);
    }

    void put(std::span<const Corner> polygon) {
        const int first = static_cast<int>(vertices.size()), count = static_cast<int>(polygon.size());
        for (const Corner& c : polygon) {
            const auto byte = [&c](std::size_t i) { return static_cast<Uint8>(c.colour[i] + .5f); };
            vertices.push_back({{c.at.x, c.at.y}, {byte(0), byte(1), byte(2), byte(3)}, {c.from.x, c.from.y}});
        }
        for (int i = 2; i < count; i++) corners.insert(corners.end(), {first, first + i - 1, first + i});
    }

    void flush() {
        if (vertices.empty()) return;
        if (!sheet->texture) {
            // Colours are multiplied by their alpha already.
            const SDL_BlendMode blend = SDL_ComposeCustomBlendMode(
                SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
            sheet->texture = makeTexture(renderer, sheet->size, blend);
            sheet->changed = {0, 0, sheet->size.x, sheet->size.y};
        }
        auto* texture = static_cast<SDL_Texture*>(sheet->texture.get());
        if (const Area changed = std::exchange(sheet->changed, {}); changed.width) {
            const SDL_Rect part{changed.x, changed.y, changed.width, changed.height};
            SDL_UpdateTexture(texture, &part, sheet->row(changed.y) + changed.x, sheet->size.x * 4);
        }
        const SDL_Rect seen{clip.area.x, clip.area.y, clip.area.width, clip.area.height};
        SDL_RenderSetClipRect(renderer, &seen);
        if (seen.w > 0 && seen.h > 0)
            SDL_RenderGeometry(renderer, texture, vertices.data(), static_cast<int>(vertices.size()), corners.data(),
                               static_cast<int>(corners.size()));
        vertices.clear();
        corners.clear();
    }

    SDL_Renderer* renderer;
    const Sheet* sheet{};
    Opening clip;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> corners;
};

}

Screen::Screen() = default;

Screen::~Screen() {
    if (renderer_) SDL_DestroyRenderer(renderer_);
    if (window_) SDL_DestroyWindow(window_);
    if (App::current().setup().window) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::begin() {
    if (!App::current().setup().window || open()) return;
    log(Level::Error, std::string("no window can be opened: ") + SDL_GetError());
    App::current().quit(1);
}

bool Screen::open() {
    const Setup& setup = App::current().setup();
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;

    // An upright phone's screen is higher than most desktops: the window shrinks until it fits.
    int width = setup.width, height = setup.height;
    if (SDL_Rect room; SDL_GetDisplayUsableBounds(0, &room) == 0 && height > room.h) {
        width = width * room.h / height;
        height = room.h;
    }
    window_ = SDL_CreateWindow(setup.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window_) return false;
    if (hasGraphicsProcessor()) renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED);
    if (!renderer_) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    SDL_StopTextInput();
    measure();
    return true;
}

void Screen::measure() {
    Int2 size;
    if (renderer_)
        SDL_GetRendererOutputSize(renderer_, &size.x, &size.y);
    else if (const SDL_Surface* surface = SDL_GetWindowSurface(window_))
        size = {surface->w, surface->h};
    if (!size.x || !size.y) return;
    tell(size);
    if (!renderer_) mosaic_ = std::make_unique<Mosaic>(size);
}

void Screen::tell(Int2 size) {
    auto& device = ins<Device>();
    const Vec2 by{static_cast<float>(size.x) / static_cast<float>(device.screen.x),
                  static_cast<float>(size.y) / static_cast<float>(device.screen.y)};
    Rect& safe = device.safeArea;
    safe = {safe.x * by.x, safe.y * by.y, safe.width * by.x, safe.height * by.y};
    device.screen = size;
}

void Screen::resize(Int2 pixels, bool fullScreen) {
    if (!window_) return tell(pixels);
    SDL_SetWindowFullscreen(window_, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (!fullScreen) SDL_SetWindowSize(window_, pixels.x, pixels.y);
    measure();
}

// ---- What the player does ----

void Screen::readInput() {
    if (!window_) return;
    if (hidden_) SDL_WaitEventTimeout(nullptr, hiddenMs);
    const bool writing = ins<Input>().writing();
    if (writing != (SDL_IsTextInputActive() == SDL_TRUE)) writing ? SDL_StartTextInput() : SDL_StopTextInput();
    for (SDL_Event event; SDL_PollEvent(&event);) hear(event);
}

Vec2 Screen::toPixels(float x, float y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    const Int2 screen = ins<Device>().screen;
    return {x * static_cast<float>(screen.x) / static_cast<float>(width),
            static_cast<float>(screen.y) * (1 - y / static_cast<float>(height))};
}

// The system's numbers for fingers are long and change with each touch. Ours are small; 0 is the mouse.
int Screen::finger(long long id, bool down) {
    auto place = std::ranges::find(fingers_, id);
    if (place == fingers_.end() && down) {
        place = std::ranges::find(fingers_, -1);
        if (place == fingers_.end()) place = fingers_.insert(place, -1);
    }
    if (place == fingers_.end()) return -1;
    *place = down ? id : -1;
    return static_cast<int>(place - fingers_.begin()) + 1;
}

void Screen::setHidden(bool hidden) {
    if (std::exchange(hidden_, hidden) == hidden) return;
    if (hidden) ins<Input>().release();
    App::current().changeFocus(!hidden);
}

void Screen::hear(const SDL_Event& event) {
    auto& input = ins<Input>();
    using Finger = Input::Finger;
    switch (event.type) {
    case SDL_QUIT: App::current().quit(); break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) measure();
        if (event.window.event == SDL_WINDOWEVENT_EXPOSED && mosaic_) show({{0, 0, mosaic_->size.x, mosaic_->size.y}});
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN)
            setHidden(true);
        if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_SHOWN)
            setHidden(false);
        break;
    case SDL_APP_DIDENTERBACKGROUND: setHidden(true); break;
    case SDL_APP_DIDENTERFOREGROUND: setHidden(false); break;

    case SDL_MOUSEMOTION:
        input.move(toPixels(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            input.finger(event.button.state == SDL_PRESSED ? Finger::Down : Finger::Up, 0,
                         toPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y)));
        break;
    case SDL_MOUSEWHEEL: input.turnWheel(event.wheel.preciseY * wheelNotch); break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        const Int2 screen = ins<Device>().screen;
        const Vec2 at{event.tfinger.x * static_cast<float>(screen.x),
                      (1 - event.tfinger.y) * static_cast<float>(screen.y)};
        const int id = finger(event.tfinger.fingerId, event.type != SDL_FINGERUP);
        if (id < 0) break;
        input.finger(event.type == SDL_FINGERDOWN ? Finger::Down
                     : event.type == SDL_FINGERUP ? Finger::Up
                                                  : Finger::Move,
                     id, at);
        break;
    }

    case SDL_TEXTINPUT: input.type(event.text.text); break;
    case SDL_KEYDOWN:
        if (input.writing() && event.key.keysym.sym == SDLK_BACKSPACE) input.type("\b");
        if (input.writing() && event.key.keysym.sym == SDLK_RETURN) input.type("\n");
        if (!event.key.repeat) input.key(SDL_GetKeyName(event.key.keysym.sym), true);
        break;
    case SDL_KEYUP: input.key(SDL_GetKeyName(event.key.keysym.sym), false); break;
    }
}

// ---- What the player sees ----

void Screen::present() {
    if (!window_ || hidden_) return;
    Painter& painter = ins<Painter>();
    const auto everything = [&] { App::current().paint(painter); };
    if (mosaic_) {
        painter.drawTo(*mosaic_, everything);
        return show(mosaic_->finish());
    }
    SDL_RenderSetClipRect(renderer_, nullptr);
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
    SDL_RenderClear(renderer_);
    Batches batches(ins<Device>().screen, renderer_);
    painter.drawTo(batches, everything);
    batches.flush();
    SDL_RenderPresent(renderer_);
}

void Screen::show(const std::vector<Area>& changed) {
    SDL_Surface* to = SDL_GetWindowSurface(window_);
    if (!to || changed.empty()) return;
    const Pixels& pixels = mosaic_->pixels();
    auto* first = const_cast<std::uint32_t*>(pixels.argb.data());
    SDL_Surface* from = SDL_CreateRGBSurfaceWithFormatFrom(first, pixels.size.x, pixels.size.y, 32, pixels.size.x * 4,
                                                           SDL_PIXELFORMAT_ARGB8888);
    SDL_SetSurfaceBlendMode(from, SDL_BLENDMODE_NONE);
    std::vector<SDL_Rect> places;
    for (const Area& area : changed) {
        SDL_Rect place{area.x, area.y, area.width, area.height};
        places.push_back(place);
        SDL_BlitSurface(from, &place, to, &place);
    }
    SDL_FreeSurface(from);
    SDL_UpdateWindowSurfaceRects(window_, places.data(), static_cast<int>(places.size()));
}

}
