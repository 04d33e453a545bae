#include "meta/settings/VersionManager.h"

#include "data/Prompts.h"
#include "engine/http.h"
#include "framework/GameFacade.h"

#include <fmt/format.h>

namespace MainGame::VersionManager {
namespace {

// A public network may answer with its login page instead.
bool IsVersion(const eng::Reply& reply) {
    return reply.ok() && reply.body.size() <= 64 && !reply.body.starts_with('<');
}

}

eng::Task<bool> CheckVersion() {
    const auto& settings = GameFacade::Ins().Settings;
    if (settings.VersionUrl.empty()) co_return true;
    while (true) {
        eng::Reply reply = co_await eng::send({.url = settings.VersionUrl, .retries = 0});
        if (IsVersion(reply)) {
            eng::log(eng::Level::Log,
                     fmt::format("Connect Version State = {}, {} (the newest)", reply.status, reply.body));
            co_return reply.body == settings.AppVer;
        }
        eng::log(eng::Level::Error, fmt::format("No version file: status {} {}", reply.status, reply.text));
        co_await Prompts::Ins().NetworkPrompt();
    }
}

}
