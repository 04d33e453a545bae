#pragma once

#include "engine/draw/draw.h"

namespace eng {

// Draws what is to be seen: the world as a camera sees it. Everything is collected anew for each picture, so nothing of
// it costs time while nobody looks.
class Stage : public EngineModule {
public:
    void drawWorld(const Camera&, Painter&);
    void drawHosted(Object&, Painter&);

    Image picture(Int2 pixels);  // the world and the windows, as the screen shows them now

    void paint(Painter&) override;  // the main camera's view
    void saveShot(const std::string& png) override;

private:
    void gather(const std::vector<Drawable*>&);
    void play(Painter&, const Transform& world);

    Canvas canvas_;
};

}
