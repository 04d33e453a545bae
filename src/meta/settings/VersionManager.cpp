#include "meta/settings/VersionManager.h"

#include "data/Prompts.h"
#include "engine/http.h"
#include "framework/GameFacade.h"

#include <fmt/format.h>

namespace MainGame::VersionManager {
namespace {

constexpr float longestWait = 60;  // seconds

void Note(std::string_view step) {
    const auto now = eng::toDate(eng::ins<eng::Time>().local());
    eng::log(eng::Level::Log, fmt::format("{} {}", step, eng::dateText(now, "yyyy-MM-dd HH:mm:ss")));
}

}

eng::Task<bool> CheckVersion() {
    const auto& settings = GameFacade::Ins().Settings;
    if (settings.VersionUrl.empty()) co_return true;
    while (true) {
        Note("Start Connect Version Url");
        const auto reply = co_await eng::send({.url = settings.VersionUrl, .timeout = longestWait, .retries = 0});
        Note("Connect Version ,");
        if (reply.ok()) {
            Note(fmt::format("Connect Version State = {}, the newest is {:.20},", reply.text, reply.body));
            co_return reply.body == settings.AppVer;
        }
        eng::log(eng::Level::Error, fmt::format("No version file: status {} {}", reply.status, reply.text));
        co_await Prompts::Ins().NetworkPrompt();
    }
}

}
