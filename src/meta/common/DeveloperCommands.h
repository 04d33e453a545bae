#pragma once

namespace Main::Utility::Tool {

// What play scripts can do with the simulated device, the local server and purchases:
//
//   do player rose                          she plays from the next start on; a new name is a new player
//   do pay late · succeeds · fails          how payments end from now on
//   do ad closed · rewards · fails · silent
//   do buy 1                                pays the price with this id
//   do server gone · back · slow seconds=3 · refuse code=1003 · garbage · well · config need_upd=true …
//   do calls 3                              the log says who is called when in the next three frames
//   check orders = 0                        paid and not yet delivered
//   check saved = yes                       nothing waits to be written or sent
//   check server Level_DB = {…}             the copy of a block that the server holds
void AddDeveloperCommands();

}
