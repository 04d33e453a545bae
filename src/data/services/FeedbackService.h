#pragma once

#include "data/services/ServiceBase.h"

namespace Main::Module::Services {

// What players want to tell those who make the game.
class FeedbackService : public Tessel::Service::ServiceBase {
public:
    static FeedbackService& Ins() { return eng::ins<FeedbackService>(); }
    eng::Task<> Report(std::string message, std::optional<std::string> address);  // throws
};

}
