#include "engine/play/test.h"
#include "engine/ui/ui.h"

using namespace eng;

// Any bytes as a layout file: it is read, and every item in it is made, laid out, shown on all its pages and put back.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    App app({.scene = ""});
    const auto quiet = onLog([](Level, std::string_view, std::string_view) {});
    const auto layout = ui::readLayout({reinterpret_cast<const char*>(data), size}, "P", "P.xml",
                                       {[](const std::string&) {}, [](std::string_view) { return nullptr; }});
    if (!layout) return 0;
    for (auto& item : layout->items) {
        if (item->size > 2000) continue;
        auto& node = static_cast<ui::Component&>(*ins<ui::Ui>().make(item, nullptr));
        node.settle();
        for (auto& pages : item->pages)
            for (int page = 0; page < 3; page++) node.pages(pages->name).set(page);
        for (auto& transition : item->transitions) node.transition(transition->name).play();
        node.reset();
        node.settle();
        node.destroy();
    }
    app.step();
    return 0;
}
