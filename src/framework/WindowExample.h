#pragma once

#include "framework/Listed.h"
#include "framework/UIManager.h"

namespace Tessel {

// How a window that needs arguments is shown to those who build it: do demo ResPop
struct WindowExample {
    std::string_view name;
    void (*show)();
};

}

// Stands below the window's WINDOW line, with the arguments of its OnOpened. Windows that need none have no example.
// What needs more than arguments, like a battle that has been fought, lists a WindowExample of its own.
#define EXAMPLE(Name, ...)                                                                                             \
    static const Tessel::Listed Name##Example{                                                                         \
        Tessel::WindowExample{#Name, [] { Tessel::UIManager::Ins().ShowWindow<Name##Presenter>(__VA_ARGS__); }}};
