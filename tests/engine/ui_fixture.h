#pragma once

#include "engine/device/device.h"
#include "engine/play/test.h"
#include "engine/ui/ui.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// A game with one small layout, the package "T", in a folder of its own.
struct UiFixture {
    std::filesystem::path folder;
    eng::App app;
    eng::ui::Ui& ui = eng::ins<eng::ui::Ui>();

    explicit UiFixture(const std::string& layout, eng::Int2 screen = {1080, 1920})
        : folder(newFolder()),
          app({.width = screen.x, .height = screen.y, .assets = folder, .data = folder / "data", .scene = ""}) {
        eng::ins<eng::Device>().screen = screen;
        write("T", layout);
        ui.loadPackage("T");
        app.step();
    }
    ~UiFixture() { std::filesystem::remove_all(folder); }

    void write(const std::string& package, const std::string& layout) const {
        const auto place = folder / "FGUIPackages" / package;
        std::filesystem::create_directories(place);
        std::ofstream(place / (package + ".xml")) << "<package>" << layout << "</package>";
    }

    // An item of the layout, shown on the root.
    eng::ui::Component& show(const std::string& item) const {
        auto* node = ui.create("ui://T/" + item);
        ui.root().add(*node);
        return *node;
    }

    static std::filesystem::path newFolder() {
        auto name = (std::filesystem::temp_directory_path() / "uiXXXXXX").string();
        return mkdtemp(name.data());
    }
};
