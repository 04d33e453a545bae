#pragma once

// What play scripts and developers can ask of the whole game.
void RegisterCommands();
