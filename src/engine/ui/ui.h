#pragma once

#include "engine/ui/component.h"
#include "engine/ui/input.h"
#include "engine/ui/list.h"
#include "engine/ui/root.h"
#include "engine/ui/scroll.h"
