#pragma once

namespace DAded {
// With these, and with the same buttons of their panel, testers watch any skill at length. Skills go to the chosen one:
// a hero, unless a pest was picked.
//
//   do pest 10001 10004          they come to the meadow, with 5,000,000 health
//   do nopest 10001              one of each goes; without a number all do
//   do pick 10004 · do pick      who gets skills from now on: that pest, or the hero again; once more: the next
//                                one of its kind
//   do skill 50601 50501         gets them, each once, and casts them as they cool down
//   do noskill 50601             loses them; without a number all that were given
//   do cast 50703                casts it now, whoever has it
//   check skills = "50601 50602" what the chosen one has
void RegisterSkillCommands();
}
