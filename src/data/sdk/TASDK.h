#pragma once

#include "data/sdk/TAParams.h"
#include "engine/device/bridge.h"

namespace Tessel::SDK::Analytics {

// Reports what players do. The features send records and need no more than one line:
//
//   TASDK::Ins().Track(ta::Grade{.grade_up = level});
class TASDK {
public:
    static TASDK& Ins() { return eng::ins<TASDK>(); }

    // What every event tells about the player. Whoever knows some of it registers once it holds data; before that,
    // events repeat what was known last.
    struct PlayerState {
        int level{}, gold{}, dia{};
        bool is_vip{};
        std::string frid;
    };
    void OnRefresh(std::function<void(PlayerState&)> tell) { tellers_.push_back(std::move(tell)); }

    void Init();
    void Login(const std::string& uid);

    // Without super properties an event goes out with those that were set before.
    void Track(const std::string& eventName, bool containSuperProperties = true);
    template <class R>
    requires requires { R::Event; }
    void Track(const R& record, bool containSuperProperties = true) {
        TrackJson(R::Event, eng::toJson(record), containSuperProperties);
    }
    // Counts only the first time that the service hears this id.
    template <class R> void TrackFirst(const R& record, std::string firstCheckId) {
        RefreshSuperProperties();
        Call("track", {std::string(R::Event), eng::toJson(record), std::move(firstCheckId)});
    }
    void TimeEvent(const std::string& eventName) { Call("timeEvent", {eventName}); }  // when it comes: how long it took

    void UserSet(std::string_view key, const std::string& text) { Call("userSet", {OneJson(key, text)}); }
    void UserSet(std::string_view key, int number) { Call("userSet", {OneJson(key, number)}); }
    void UserSetOnce(std::string_view key, const std::string& text) { Call("userSetOnce", {OneJson(key, text)}); }
    void UserSetOnce(std::string_view key, int number) { Call("userSetOnce", {OneJson(key, number)}); }
    void UserAdd(std::string_view key, int more) { Call("userAdd", {OneJson(key, more)}); }
    void SetSuperProperties(std::string_view key, const std::string& text);
    void SetSuperProperties(std::string_view key, int number);
    void Flush() { Call("flush", {}); }

    static std::string OneJson(std::string_view key, const std::string& text);
    static std::string OneJson(std::string_view key, int number);

private:
    void Call(std::string_view method, std::vector<eng::Value> arguments);
    void TrackJson(const char* eventName, std::string json, bool containSuperProperties);
    void RefreshSuperProperties();

    eng::ForeignPtr kit_;
    PlayerState state_;
    std::vector<std::function<void(PlayerState&)>> tellers_;
};

}

namespace Tessel {
using SDK::Analytics::TASDK;  // every feature reports
}
