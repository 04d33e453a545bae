#pragma once

#include "engine/ui_component.h"
#include "engine/ui_input.h"
#include "engine/ui_list.h"
#include "engine/ui_root.h"
#include "engine/ui_scroll.h"
