#pragma once

#include "framework/Window.h"

namespace ZavUroz {

// The title card of the player's chapter, with music of its own. A touch closes it, once it has opened.
class ChapterInterludePresenter : public BasePersenter<> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnClosed() override;
};

eng::Task<bool> ShowChapter();  // false: all chapters are done

}
