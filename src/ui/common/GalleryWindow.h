#pragma once

#include "framework/Window.h"

namespace ZavUroz {

// Shows every shared cell in all its states to those who build windows: do gallery cells
class GalleryPresenter : public Tessel::BasePersenter<> {
public:
    void OnOpened(std::string page);
};

}
