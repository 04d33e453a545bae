#include "app/demo.h"
#include "engine/play.h"

int main(int argc, char** argv) { return eng::play(argc, argv, demo::open); }
