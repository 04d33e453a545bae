#pragma once

#include "engine/app.h"

struct SDL_Keysym;
struct SDL_Renderer;
struct SDL_Window;
union SDL_Event;

namespace eng {
struct Area;
class Batches;
class Mosaic;

// The game's window, when it has one: shows each frame, and tells Input what the player does. Where the machine has no
// graphics processor that draws for us, we draw into memory ourselves and show that.
class Screen : public EngineModule {
public:
    Screen();
    ~Screen() override;

    void resize(Int2 pixels, bool fullScreen);

    void begin() override;
    void readInput() override;
    void present() override;

private:
    bool open();
    void measure();               // after its size has changed
    static void tell(Int2 size);  // the device, whose safe area grows along
    void hear(const SDL_Event&);
    static void write(const SDL_Keysym&);
    void setHidden(bool);
    void show(const std::vector<Area>& changed);
    void showAgain();                       // the system has forgotten what the window showed
    Vec2 toPixels(float x, float y) const;  // from the window's points, y down
    int finger(long long id, bool down);

    SDL_Window* window_{};
    SDL_Renderer* renderer_{};
    std::unique_ptr<Batches> batches_;  // one of these two draws
    std::unique_ptr<Mosaic> mosaic_;
    std::vector<long long> fingers_;  // by our small numbers
    bool hidden_{};
    Sub standstill_;  // of the game, while it is hidden
};
}
