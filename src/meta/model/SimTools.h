#pragma once

#include "meta/model/Records.h"

// Small services that many features share.
namespace ZavUroz::SimTools {

bool IsInCity();  // and not in a battle, nor on the way

}
