#include "meta/common/DeveloperCommands.h"

#include "data/LocalDataManager.h"
#include "data/ServerDataManager.h"
#include "data/services/DeveloperService.h"
#include "data/TableManager.h"
#include "engine/device/sim_sdk.h"
#include "engine/draw/memory.h"
#include "engine/play/play.h"
#include "engine/text.h"
#include "framework/Calls.h"
#include "framework/GameFacade.h"
#include "meta/shop/PayTool.h"

#include <algorithm>
#include <fmt/format.h>
#include <malloc.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

namespace eng {
NAMES(SimSdk::Pay, Succeeds, Fails, Late)
NAMES(SimSdk::Ad, Rewards, Closed, Fails, Silent, Late)
}

namespace Main::Utility::Tool {
using eng::ins, eng::SimSdk, eng::Task;
using Service::OrderLocalServer;
using Words = eng::Play::Words;
namespace {

// "late" is SimSdk::Pay::Late.
template <class E> E choice(const Words& words) {
    std::string name = words.empty() ? "" : words[0];
    if (!name.empty()) name[0] = char(std::toupper(name[0]));
    if (const auto value = eng::named<E>(name)) return *value;
    throw std::runtime_error("no such choice");
}

Task<> order(Words words) {
    if (words.empty()) throw std::runtime_error("an order is missing");
    eng::Form form;
    for (std::size_t i = 1; i < words.size(); ++i) {
        const auto equals = words[i].find('=');
        if (equals == std::string::npos) throw std::runtime_error("details are written NAME=VALUE");
        form.emplace_back(words[i].substr(0, equals), words[i].substr(equals + 1));
    }
    co_await OrderLocalServer(words[0], form);
}

// What the shop sells for this price.
Task<> buy(Words words) {
    const int price = words.empty() ? 0 : eng::parseInt(words[0]);
    std::string pack;
    for (const auto& row : TableManager::Ins().Rows<ZavUroz::ShopResourceCfg>())
        if (row.ResourceType == 1 && !row.Price.empty() && row.Price[0] == price) pack = std::to_string(row.ID);
    co_await PayTool::Ins().Pay(price, pack);
}

Task<std::string> blockOnServer(Words words) {
    return OrderLocalServer("block", {{"uid", GameFacade::Ins().UID}, {"name", words.empty() ? "" : words[0]}});
}

Task<> logCalls(Words words) {
    auto& calls = Calls::Ins();
    calls.Start();
    for (int frames = words.empty() ? 1 : eng::parseInt(words[0]); frames > 0; --frames) co_await eng::nextFrame();
    eng::log(eng::Level::Log, calls.Stop());
}

// All that it has asked for and not given back, in megabytes; what is kept in reserve does not count.
double memory() {
    constexpr double megabyte = 1 << 20;
    const std::size_t reserve = eng::unusedPages();
#if __has_feature(address_sanitizer)
    return double(__sanitizer_get_current_allocated_bytes() - reserve) / megabyte;
#else
    const auto heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd - reserve) / megabyte;
#endif
}

std::string saved(const Words&) {
    const auto changed = [](const DataBlock* block) { return block->IsChanged(); };
    const bool waits = std::ranges::any_of(LocalDataManager::Ins().Blocks(), changed);
    return waits || !ServerDataManager::Ins().IsSaved() ? "no" : "yes";
}

}

void AddDeveloperCommands() {
    auto& play = ins<eng::Play>();
    play.action("player NAME", [](const Words& words) { ins<SimSdk>().signIn(words.at(0)); });
    play.action("pay succeeds|fails|late", [](const Words& words) { ins<SimSdk>().pay = choice<SimSdk::Pay>(words); });
    play.action("ad rewards|closed|fails|silent|late",
                [](const Words& words) { ins<SimSdk>().ad = choice<SimSdk::Ad>(words); });
    play.longAction("buy PRICE", buy);
    play.longAction("server ORDER [NAME=VALUE …]", order);
    play.value("orders", [](const Words&) { return std::to_string(ins<SimSdk>().undelivered()); });
    play.value("saved", saved);
    auto weighed = std::make_shared<double>(0);
    play.action("weigh", [weighed](const Words&) {
        const double more = memory() - *weighed;
        *weighed += more;
        eng::log(eng::Level::Log, fmt::format("memory: {:.1f} MB, {:+.1f}", *weighed, more));
    });
    play.value("memory", [](const Words&) { return eng::number(memory(), 1); });
    play.value("growth", [weighed](const Words&) { return eng::number(memory() - *weighed, 1); });
    play.longAction("calls [FRAMES]", logCalls);
    play.longValue("server BLOCK", blockOnServer);
}

}
