#include "data/services/DeveloperService.h"

#include "framework/GameFacade.h"

namespace Tessel::Service {

eng::Task<std::string> OrderLocalServer(std::string command, eng::Form form) {
    const std::string& host = GameFacade::Ins().Settings.Server().Host;
    const auto colon = host.rfind(':');
    const int port = std::atoi(host.substr(colon + 1).c_str());
    if (!host.starts_with("http://127.0.0.1:") || !port) throw std::runtime_error("the game server is not a local one");
    // Its door for developers is the one above the game's.
    const std::string door = host.substr(0, colon + 1) + std::to_string(port + 1);
    const eng::Reply reply = co_await eng::send({.url = door + '/' + command + '?' + eng::query(form), .retries = 0});
    if (!reply.ok()) throw std::runtime_error(reply.text + ' ' + reply.body);
    co_return reply.body;
}

}
