#include "engine/device/screen.h"

#include "engine/device/batches.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/draw/mosaic.h"
#include "engine/draw/paint.h"

#include <filesystem>
#include <SDL.h>

namespace eng {
namespace {

constexpr float wheelNotch = .1f;
constexpr int hiddenMs = 80;  // between two frames that nobody sees

// Where there is none, the system would imitate one: that is slower than our own drawing, and takes 100 MB.
bool hasGraphicsProcessor() {
    std::error_code none;
    for (const auto& device : std::filesystem::directory_iterator("/dev/dri", none))
        if (device.path().filename().string().starts_with("render")) return true;
    return std::filesystem::exists("/dev/nvidiactl", none) || std::filesystem::exists("/dev/dxg", none);
}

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
    // Where no display answers, the system would open a window in memory, and somebody would wait for it forever.
    if (!SDL_getenv("SDL_VIDEODRIVER") && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
        SDL_SetError("no display answers");
        return false;
    }

    // An upright phone's screen is higher than most desktops: the window shrinks until it fits, together with its
    // frame.
    int width = setup.width, height = setup.height;
    SDL_Rect room{0, 0, width, height};
    SDL_GetDisplayUsableBounds(0, &room);
    const auto shrink = [&](int most) {
        if (height <= most) return false;
        width = width * most / height;
        height = most;
        return true;
    };
    shrink(room.h);
    window_ = SDL_CreateWindow(setup.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window_) return false;
    SDL_PumpEvents();  // they bring the frame
    int top = 0, bottom = 0;
    SDL_GetWindowBordersSize(window_, &top, nullptr, &bottom, nullptr);
    if (shrink(room.h - top - bottom)) {
        SDL_SetWindowSize(window_, width, height);
        SDL_SetWindowPosition(window_, room.x + (room.w - width) / 2, room.y + top);
    }
    if (hasGraphicsProcessor()) renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED);
    // Wayland shows only what such a processor draws: there the system has to imitate one.
    if (!renderer_ && SDL_GetCurrentVideoDriver() != std::string_view("wayland"))
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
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
    if (renderer_)
        batches_ = std::make_unique<Batches>(size, renderer_);
    else
        mosaic_ = std::make_unique<Mosaic>(size);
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

// Nobody shall lose a battle that he doesn't see.
void Screen::setHidden(bool hidden) {
    if (std::exchange(hidden_, hidden) == hidden) return;
    standstill_ = hidden ? ins<Time>().pause() : Sub();
    hidden ? ins<Input>().release() : showAgain();
    App::current().changeFocus(!hidden);
}

// What a keyboard does to a text beside its letters.
void Screen::write(const SDL_Keysym& key) {
    auto& input = ins<Input>();
    if (key.sym == SDLK_BACKSPACE) input.type("\b");
    if (key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER) input.type("\n");
    if (key.sym != SDLK_v || !(key.mod & KMOD_CTRL)) return;
    char* copied = SDL_GetClipboardText();
    std::string text = copied ? copied : "";
    SDL_free(copied);
    std::erase_if(text, [](unsigned char letter) { return letter < ' ' && letter != '\n'; });
    while (text.ends_with('\n')) text.pop_back();  // a copied line often has one
    input.type(text);
}

void Screen::hear(const SDL_Event& event) {
    auto& input = ins<Input>();
    using Finger = Input::Finger;
    switch (event.type) {
    case SDL_QUIT: App::current().quit(); break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) measure();
        if (event.window.event == SDL_WINDOWEVENT_EXPOSED) showAgain();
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
        if (input.writing()) write(event.key.keysym);
        if (!event.key.repeat || input.writing()) input.key(SDL_GetKeyName(event.key.keysym.sym), true);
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
    painter.drawTo(*batches_, everything);
    batches_->finish();
}

void Screen::showAgain() {
    if (batches_) batches_->forget();
    if (mosaic_) show({{0, 0, mosaic_->size.x, mosaic_->size.y}});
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
