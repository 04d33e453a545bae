#pragma once

#include "meta/activities/Define.h"
#include "meta/city/Define.h"
#include "meta/guide/Define.h"
#include "meta/hero/Define.h"
#include "meta/items/Define.h"
#include "meta/modes/Define.h"
#include "meta/player/Define.h"
#include "meta/settings/Define.h"
#include "meta/shop/Define.h"
#include "meta/tasks/Define.h"

// The words of all features at once. New code includes those that it needs.
