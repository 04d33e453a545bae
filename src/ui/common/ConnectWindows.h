#pragma once

// Gives the rules and services below the windows that answer what they ask to be shown.
void ConnectWindows();
