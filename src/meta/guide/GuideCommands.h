#pragma once

namespace MainGame {

// What play scripts and developers can ask of the tutorial, from the first line of a script on:
//
//   do guide on                 a script plays without it until then; also `off`
//   do guide 60001              this step and those that follow
//   do follow 101 102           waits for each of these steps and does what it asks, touching only what is lit up
//   check guide = 60001         the step that is shown; 0: none
void RegisterGuideCommands();

}
