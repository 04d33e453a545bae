#pragma once

#include "framework/Window.h"

namespace ZavUroz {

// News for players who have been here before.
class AnnouncementPresenter : public Tessel::BasePersenter<> {
public:
    void OnOpened() {}
};

}
