#pragma once

#include "data/Outbox.h"
#include "data/services/MailService.h"
#include "framework/BaseManager.h"
#include "framework/TaskQueue.h"
#include "meta/common/Records.h"

namespace ZavUroz {

// For another player, until the server has it.
struct Letter {
    std::string FriendId;
    Main::Module::Services::LocalMail Mail;
    std::string Id{IdFactory::NewGuidStr()};  // what arrives twice under one id counts once
};
FIELDS(Letter, FriendId, Mail, Id)

// The mails that this game has written to its player, and what he has asked the server for.
class MailData : public DataBlock {
public:
    using Mail = Main::Module::Services::Mail;
    using Items = std::vector<Main::Module::Services::Item>;

    MailData() : DataBlock("Mail_DB") {}

    Prop<std::vector<Mail>> Mails{this, "Mails"};
    Prop<eng::OrderedMap<std::string, std::vector<std::string>>> Arguments{this, "Arguments"};  // of their texts
    // Goods of the server's mails whose claim has begun. Each is granted when the server says that it is claimed.
    Prop<eng::OrderedMap<std::string, Items>> Claims{this, "Claims"};
    Outbox<Letter> Letters{this, "Letters"};
};

// The mailbox: mails from the server, and those that the game itself writes, with goods to be fetched later. A mail is
// named by its unique_id.
//
//   MailManager::Ins().CreateLocalMailFromID(3101, rewards, {"3"});
class MailManager : public BaseManager<MailManager> {
public:
    using Mail = MailData::Mail;
    using Status = Main::Module::Services::MailStatus;
    using Words = std::vector<std::string>;
    enum Refused { Gone = 104, Claimed = 105, Unknown = 1003 };  // codes of the server

    MailManager();
    void EnterScene(BaseScene*) override;

    // To write one, by its row of EmailCfg. The words go into its text. It is delivered with the next refresh,
    // which begins at once.
    void CreateLocalMailFromID(int mail, const ItemCounts&, Words = {});
    void CreateOnlineMailFromID(std::string friendId, int mail, const ItemCounts&, Words nameAndStage);

    std::vector<Mail> GetUnexpiredMails() const;  // the oldest first, in the player's language
    bool CheckRedDot() const;
    void AddSeenMail(const std::string& id);
    bool IsMailSeen(const std::string& id) const;
    static bool HasGoods(const Mail&);  // to be claimed

    // Asks the server for its mails again. Until it has answered, and if it does not, those from before stay.
    eng::Task<> RefreshMailList();
    // Grants what is in a mail, once, and shows it. None: no answer came. All is well when that was only lost on its
    // way: it is granted as soon as the server tells.
    eng::Task<std::optional<Status>> AwardMail(std::string id) { return Run(Award(std::move(id))); }
    eng::Task<> DelMail(Words ids) { return Run(Delete(std::move(ids))); }

private:
    eng::Task<std::optional<Status>> Award(std::string id);
    eng::Task<> Delete(Words ids);
    eng::Task<> SendLetters(bool isJustWritten);
    const Mail* Find(const std::string& id) const;
    void Pay(const std::string& id);
    void DropExpired();

    MailData& data_;
    int delivered_;  // of the game's own, the first ones
    std::vector<Mail> online_;
    int refreshes_{};  // begun; only the answer to the last one counts
    bool isClaiming_{};
};

}
