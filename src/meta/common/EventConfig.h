#pragma once

#include "meta/common/Define.h"
#include "meta/common/InputController.h"
#include "meta/common/TimeManager.h"

// The events of all features at once. New code includes those that it needs.
