#pragma once

#include "engine/draw/draw.h"

// What scene files make places with: rows of alike things, and things that move a little. No rule looks at any of it.
namespace Tessel {

// On a camera: it steps back on narrow screens, so that a strip of the world this wide is always seen.
class KeepWidth : public eng::Behaviour {
public:
    float width{10.8f};
    void onStart() override;
    void onLateUpdate(float) override;

private:
    float half_{};  // at which it sees the strip on a screen of the usual shape
};

// Of a field as wide as a phone: what stands at its sides goes with them where more of the world is seen.
class Edges : public eng::Behaviour {
public:
    void onLateUpdate(float) override;

private:
    float apart_{};  // how far its sides have gone
};

// A fence, a hedge, a line of lamps: so many copies, the middle one at the object's place.
class Row : public eng::Behaviour {
public:
    eng::TemplatePtr of;
    int count{1};
    float step{1};
    void onStart() override;
};

// Hills and sky: they stay behind while the camera moves along. What goes all the way with it has the share 1.
class Distant : public eng::Behaviour {
public:
    float share{1};
    void onLateUpdate(float) override;
};

// Moves along the sky and begins again at the other side.
class Drift : public eng::Behaviour {
public:
    float speed{.2f};
    float reach{9};  // units to either side of the middle
    void onStart() override;
    void onMotion(float dt) override;

private:
    float at_{};
};

// Flies about near its place, as bees and butterflies do.
class Flutter : public eng::Behaviour {
public:
    eng::Vec2 reach{2, 1};
    float seconds{8};  // for one round
    void onStart() override;
    void onMotion(float dt) override;

private:
    eng::Vec2 home_;
    float round_{};  // of one
};

// On the picture of a figure that comes out of nothing.
class FadeIn : public eng::Behaviour {
public:
    float wait{.5f}, seconds{1}, alpha{1};  // before it begins, and until it is seen so well
};

// On the picture of a figure with a face: it blinks, and looks about or at what matters to it.
class Gaze : public eng::Behaviour {
public:
    std::optional<eng::Vec2> at;  // a place of the world
    std::string mood;             // "f" it fights, "h" it is hurt, "w" it has won, "2" and "3" its hat
    void onStart() override;
    void onMotion(float dt) override;

private:
    void Wear(std::string_view look);

    std::string name_, worn_;
    float untilBlink_{}, untilLook_{};
    char look_{};
};

// On a label: the frames of the last second, for developers.
class FPSTool : public eng::Behaviour {
public:
    bool IsShow{true};
    void onUpdate(float) override;

private:
    int frames_{};
    double since_{};
};
}
