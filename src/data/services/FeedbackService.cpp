#include "data/services/FeedbackService.h"

namespace Main::Module::Services {

eng::Task<> FeedbackService::Report(std::string message, std::optional<std::string> address) {
    co_await Post("/Feedback/report", {{"connect_us", message}, {"connect_email", address}});
}

}
