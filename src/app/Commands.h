#pragma once

#include <string_view>

// What play scripts and developers can ask of the whole game:
//
//   do city · do battle 1 3                 that scene, once the game has started: kind and level, by numbers
//   do reinstall                            the next start finds a phone without any saved data
//   do open Mail · do close Mail            a window that needs no arguments
//   do gallery cells                        shared cells and layouts
//   do log DEV3                             of the developers' channels, the log has only that one
//   check scene = City                      XScene in a battle; nothing on the way
//   check window Mail = open                closed
void RegisterCommands();

void ShowExample(std::string_view window);  // with the arguments that stand beside its WINDOW line
