#pragma once

#include "engine/draw/draw.h"
#include "engine/ui/ui.h"

// Pictures, effects and paths that windows and the world share.
namespace MainGame::CommonTools {

// A picture of a UI package in the world, as large as fits into the box.
void SetSpriteByFGUI(eng::Sprite&, const std::string& packageName, const std::string& texName, eng::Vec2 box,
                     eng::Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100);

// Shows an effect in its place in a window. One that is shown there already plays on. Scale 0: that of its file.
eng::Object& CreatEffect(eng::ui::Graph&, const std::string& path, eng::Vec2 scale = {});

// The middle of what these objects take up, and how far they stand apart; at least one of them.
eng::Vec3 GetTransList_CenterForPosition(const std::vector<eng::Object*>&, eng::Vec2& size);

bool IsPad();  // tablets have a background of their own

// The way of something that is thrown: so many points on a curve from `start`, which is not one of them, to `end`.
std::vector<eng::Vec3> GetCubicBeizerList(eng::Vec3 start, eng::Vec3 control, eng::Vec3 end, int count);
std::vector<eng::Vec3> GenerateRandomPositions(eng::Vec3 centre, float radius, int count);  // evenly on a circle

}
