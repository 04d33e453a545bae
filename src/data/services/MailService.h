#pragma once

#include "data/services/Item.h"
#include "data/services/ServiceBase.h"

namespace Main::Module::Services {

struct Mail {
    std::string mail_id;    // its kind
    std::string unique_id;  // this one
    std::string cap;        // title
    std::string txt;
    std::vector<Item> items;
    bool can_del{};
    int ts{};        // sent, Unix seconds
    int valid_ts{};  // valid until then, unless forever
    int status{};    // 1 new, 2 claimed
    bool forever{};
    bool IsOnline{};  // from the server, not made on this device

    bool operator==(const Mail& other) const { return unique_id == other.unique_id; }
};
FIELDS(Mail, mail_id, unique_id, cap, txt, items, can_del, ts, valid_ts, status, forever, IsOnline)

// What became of one mail that was to be claimed or deleted.
struct MailStatus {
    std::string unique_id;
    bool status{};      // done
    int fail_reason{};  // the server's code when not
};
FIELDS(MailStatus, unique_id, status, fail_reason)

// A mail that one player sends to another.
struct LocalMail {
    int ts{};
    int valid_ts{};
    std::string cap;
    std::string txt;
    std::vector<Item> items;
    bool canDel{};
};
FIELDS(LocalMail, ts, valid_ts, cap, txt, items, canDel)

// The mailbox on the server. Lists are none when the request failed.
class MailService : public Tessel::Service::ServiceBase {
public:
    static MailService& Ins() { return eng::ins<MailService>(); }

    eng::Task<std::optional<std::vector<Mail>>> GetMails(std::string language);  // "en", "zh-Hans"
    eng::Task<std::optional<std::vector<MailStatus>>> AwardMail(std::vector<std::string> uniqueIds);
    eng::Task<std::optional<std::vector<MailStatus>>> DelMail(std::vector<std::string> uniqueIds);
    // Throws, and tells nobody, when it may be sent again: the server cannot have got it, or it knows this id by then.
    eng::Task<bool> SendLocalMail(std::string frid, LocalMail, std::string id);
};

}
