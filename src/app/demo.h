#pragma once

// A small scene to look at: pests come over a meadow to the wall, and the heroes behind it throw seeds at them.
namespace demo {
void open();
}
