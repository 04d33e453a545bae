#include "engine/device/device.h"
#include "engine/http.h"
#include "engine/play/test.h"
#include "framework/LogClient.h"
#include "framework/TesselLog.h"

#include <gtest/gtest.h>

using namespace Tessel;

TEST(Log, HasChannelsForDevelopers) {
    struct Case {
        LogKey enabled;
        std::string heard;
    };
    for (const Case& c : {Case{LogKey::DEFAULT, "all three five "}, {LogKey::DEV3, "all three "}, {LogKey::NONE, ""}}) {
        eng::App app{{.scene = ""}};
        eng::ins<LogChannel>().EnabledKey = c.enabled;
        Debugger::Log(LogKey::DEFAULT, "all");
        Debugger::Log(LogKey::DEV3, "three");
        Debugger::Log(LogKey::DEV5, "five");
        std::string heard;
        for (const auto& line : eng::logged(eng::Level::Log)) heard += line + " ";
        EXPECT_EQ(heard, c.heard);
    }
}

// The requests themselves are logged too, and must not lead to further ones.
TEST(LogClient, SendsEachLineOnceAndNoneFromAPhone) {
    for (const auto kind : {eng::DeviceKind::Desktop, eng::DeviceKind::Handheld}) {
        std::string sent;
        eng::App app{{.scene = "", .server = [&](const eng::Request& request) {
                          sent += request.body;
                          return eng::Reply{.status = 200};
                      }}};
        auto& device = eng::ins<eng::Device>();
        device.kind = kind, device.model = "Bench", device.name = "rose";
        eng::ins<eng::Net>().logRequests = true;
        LogClient client;
        client.Init("https://logs.example/collect?game=wall", true);
        eng::log(eng::Level::Warning, "it rains");
        eng::log(eng::Level::Exception, "hail");
        for (int i = 0; i < 10; i++) app.step();
        const std::string lines =
            R"({"Device":"Bench_rose_Desktop","LogInfo":"it rains","StackTrace":"","LogType":"Warning"})"
            R"({"Device":"Bench_rose_Desktop","LogInfo":"hail","StackTrace":"","LogType":"Exception"})";
        EXPECT_EQ(sent, kind == eng::DeviceKind::Handheld ? "" : lines);
    }
}
