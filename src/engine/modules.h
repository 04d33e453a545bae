#pragma once

namespace eng {
// Makes the engine's own modules, in the order in which those that share a stage shall run. Each test makes an App, so
// their constructors must be cheap: devices, fonts and files wait for their first use.
void makeEngineModules();
}
