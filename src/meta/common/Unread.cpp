// Nobody includes these, so they are compiled here.
#include "meta/common/Unread.h"

#include "meta/tables/UnreadTables.h"
