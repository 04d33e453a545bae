#pragma once

#include "framework/Window.h"

namespace ZavUroz {

// Covers the screen while the server is asked something. Who shows it hides it again, whatever the answer.
class WaittingPresenter : public BasePersenter<> {
public:
    void OnOpened() {}
};

}
