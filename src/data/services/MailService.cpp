#include "data/services/MailService.h"

#include "data/HotFixManager.h"
#include "data/Prompts.h"

#include <fmt/ranges.h>

namespace Main::Module::Services {
using eng::Task;
using Tessel::Scripts::Modules::HotFix::HotFixManager, Tessel::Service::OrNone;

Task<std::optional<std::vector<Mail>>> MailService::GetMails(std::string language) {
    return OrNone(Read<std::vector<Mail>>(Get("/mail/get", {{"language", language}}), "mail_list"),
                  eng::Level::Warning);
}

Task<std::optional<std::vector<MailStatus>>> MailService::AwardMail(std::vector<std::string> uniqueIds) {
    const std::string ids = fmt::format("{}", fmt::join(uniqueIds, ","));
    return OrNone(Read<std::vector<MailStatus>>(Post("/mail/award", {{"unique_id_list", ids}}), "mail_status"),
                  eng::Level::Warning);
}

Task<std::optional<std::vector<MailStatus>>> MailService::DelMail(std::vector<std::string> uniqueIds) {
    const std::string ids = fmt::format("{}", fmt::join(uniqueIds, ","));
    return OrNone(Read<std::vector<MailStatus>>(Post("/mail/del", {{"unique_id_list", ids}}), "mail_status"),
                  eng::Level::Warning);
}

Task<bool> MailService::SendLocalMail(std::string frid, LocalMail mail, std::string id) {
    try {
        co_await Post("/mail/send_local_mail", {{"aim_frid", frid},
                                                {"ts", mail.ts},
                                                {"validTS", mail.valid_ts},
                                                {"cap", mail.cap},
                                                {"txt", mail.txt},
                                                {"items", eng::toJson(mail.items)},
                                                {"canDel", mail.canDel},
                                                {"request_id", id}});
        co_return true;
    } catch (const Tessel::Service::ServerException& refused) {
        eng::log(eng::Level::Warning, refused.what());
    } catch (const Tessel::Service::NotSent&) {
        throw;
    } catch (const std::exception& failure) {
        if (HotFixManager::Ins().IsRepeatSafe()) throw;
        Tessel::Prompts::Ins().Tip("NETWORK_PROMPT_NET_ERROR");
        eng::log(eng::Level::Warning, failure.what());
    }
    co_return false;
}

}
