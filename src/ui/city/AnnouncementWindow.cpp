#include "ui/city/AnnouncementWindow.h"

namespace ZavUroz {

WINDOW(Announcement, "AnnouncementWin", Tessel::UILayer::RewardWin, Tessel::CacheTime::Once, {.waitsForOpen = true})

}
