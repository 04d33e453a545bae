#include "meta/people/MailManager.h"

#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "data/sdk/TAEvents.h"
#include "data/ServerDataManager.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "framework/SceneManager.h"
#include "meta/common/Displays.h"
#include "meta/common/GameConfig.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/player/Friend.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SettingManager.h"
#include "meta/shop/Goods.h"
#include "meta/tables/RankTables.h"

#include <algorithm>
#include <fmt/format.h>
#include <ranges>

namespace ZavUroz {
using CommonTools::GetUtcTimeStamp;
using Main::Module::Services::Item, Main::Module::Services::LocalMail, Main::Module::Services::MailService;

namespace {

constexpr int isNew = 1, isClaimed = 2;  // Mail::status
constexpr int daySeconds = 86400;
constexpr const char* betweenPlayers = "676a81c3e1cd7e6a300ddf55";  // Mail::mail_id

const Listed letters{RedDot{PlayerSystemUnlock::Mail, [] { return MailManager::Ins().CheckRedDot(); }}};

std::vector<Item> ToItems(const ItemCounts& goods) {
    std::vector<Item> items;
    for (const auto& [id, count] : goods) items.push_back({id, count});
    return items;
}

std::vector<IdAndCount> ToGoods(const std::vector<Item>& items) {
    std::vector<IdAndCount> goods;
    for (const auto& [item, count] : items) goods.push_back({item, count});
    return goods;
}

std::string Filled(const std::string& textKey, const std::vector<std::string>& words) {
    const std::vector<eng::Arg> values(words.begin(), words.end());
    const std::string text = LanguageManager::Ins().GetString(textKey);
    const bool isShort = !words.empty() && text.find(fmt::format("{{{}}}", words.size())) != text.npos;
    if (isShort)
        eng::log(eng::Level::Error, fmt::format("邮件文本格式化错误: {} (a letter asks for more words)", textKey));
    return isShort ? text : eng::fillArgs(text, values);
}

// Another player's game has sent text keys, the name of who writes, and a stage: key|name|stage. The name is any text.
void Translate(MailManager::Mail& mail) {
    const auto first = mail.txt.find('|'), last = mail.txt.rfind('|');
    if (mail.mail_id != betweenPlayers || first == mail.txt.npos || first == 0 || first == last) return;
    mail.cap = LanguageManager::Ins().GetString(mail.cap);
    const std::string name = ShownName(mail.txt.substr(first + 1, last - first - 1));
    mail.txt = Filled(mail.txt.substr(0, first), {name, mail.txt.substr(last + 1)});
}

bool IsValid(const MailManager::Mail& mail) { return mail.forever || mail.valid_ts > GetUtcTimeStamp(); }

}

MailManager::MailManager()
    : data_(LocalDataManager::Ins().GetData<MailData>()), delivered_(int(std::ssize(*data_.Mails))) {}

void MailManager::EnterScene(BaseScene* scene) {
    if (scene->Name != SceneConfig::SimSceneName) return;
    TimeManager::Ins().WhenSet([this] { tasks_.start(RefreshMailList()); });  // the server can be reached then
    tasks_.start(SendLetters(false));
}

void MailManager::CreateLocalMailFromID(int mail, const ItemCounts& goods, Words words) {
    const auto* row = TableManager::Ins().Row<EmailCfg>(mail);
    if (!row) return;
    const int now = int(GetUtcTimeStamp());
    const std::string id = IdFactory::NewGuidStr();
    data_.Mails.Edit().push_back({.mail_id = std::to_string(mail),
                                  .unique_id = id,
                                  .cap = LanguageManager::Ins().GetString(row->Title),
                                  .txt = Filled(row->Text, words),
                                  .items = ToItems(goods),
                                  .can_del = row->CanDelete == 1,
                                  .ts = now,
                                  .valid_ts = now + row->ShowTime * daySeconds,
                                  .status = isNew,
                                  .forever = row->IsForever == 1});
    if (!words.empty()) data_.Arguments.Edit()[id] = std::move(words);
    tasks_.start(RefreshMailList());  // he has come home, and may have got his mail already
}

void MailManager::CreateOnlineMailFromID(std::string friendId, int mail, const ItemCounts& goods, Words words) {
    const auto* row = TableManager::Ins().Row<EmailCfg>(mail);
    if (!row) return;
    if (words.size() < 2)
        return eng::log(eng::Level::Error, "CreateOnlineMailFromID 邮件参数不足 (a name and a stage are missing)");
    const int now = int(GetUtcTimeStamp());
    data_.Letters.Edit().push_back({std::move(friendId),
                                    {.ts = now,
                                     .valid_ts = now + row->ShowTime * daySeconds,
                                     .cap = row->Title,
                                     .txt = fmt::format("{}|{}|{}", row->Text, words[0], words[1]),
                                     .items = ToItems(goods),
                                     .canDel = true}});
    tasks_.start(SendLetters(true));
}

// Without a network they go out when he comes home next.
eng::Task<> MailManager::SendLetters(bool isJustWritten) {
    const bool isSent = co_await data_.Letters.Send(
        [](Letter letter) { return MailService::Ins().SendLocalMail(letter.FriendId, letter.Mail, letter.Id); });
    if (!isSent && isJustWritten) Prompts::Ins().Tip("NETWORK_PROMPT_NET_ERROR");
}

std::vector<MailManager::Mail> MailManager::GetUnexpiredMails() const {
    std::vector<Mail> mails = online_;
    for (Mail mail : *data_.Mails | std::views::take(delivered_)) {  // the player may have changed his language since
        if (const auto* row = TableManager::Ins().Find<EmailCfg>(eng::parseInt(mail.mail_id))) {
            const auto* words = data_.Arguments->find(mail.unique_id);
            mail.cap = LanguageManager::Ins().GetString(row->Title);
            mail.txt = Filled(row->Text, words ? *words : Words());
        }
        mails.push_back(std::move(mail));
    }
    std::erase_if(mails, [](const Mail& mail) { return !IsValid(mail); });
    std::ranges::stable_sort(mails, {}, &Mail::ts);
    return mails;
}

bool MailManager::HasGoods(const Mail& mail) { return mail.status != isClaimed && !mail.items.empty(); }

bool MailManager::CheckRedDot() const {
    const auto calls = [this](const Mail& mail) {
        return IsValid(mail) && (!IsMailSeen(mail.unique_id) || HasGoods(mail));
    };
    return std::ranges::any_of(online_, calls) ||
           std::ranges::any_of(*data_.Mails | std::views::take(delivered_), calls);
}

void MailManager::AddSeenMail(const std::string& id) {
    if (!IsMailSeen(id)) PlayerManager::Ins().PlayerData.MailSeenList.Edit()[id] = 0;
}

bool MailManager::IsMailSeen(const std::string& id) const {
    return PlayerManager::Ins().PlayerData.MailSeenList->has(id);
}

const MailManager::Mail* MailManager::Find(const std::string& id) const {
    for (const auto* mails : {&online_, &*data_.Mails})
        if (const auto found = std::ranges::find(*mails, id, &Mail::unique_id); found != mails->end()) return &*found;
    return nullptr;
}

eng::Task<> MailManager::RefreshMailList() {
    const int turn = ++refreshes_;
    auto mails = co_await MailService::Ins().GetMails(SettingManager::Ins().GetLanguageEnum());
    DropExpired();
    delivered_ = int(std::ssize(*data_.Mails));
    if (mails) {
        for (auto& mail : *mails) {
            mail.IsOnline = true;
            Translate(mail);
            if (mail.status == isClaimed) Pay(mail.unique_id);
        }
        if (turn == refreshes_) online_ = std::move(*mails);
    }
    RedDots::Ins().Renew();
}

// They stay for another month, unseen: the server's clock may be ahead.
void MailManager::DropExpired() {
    constexpr std::int64_t month = 30 * daySeconds;
    if (!TimeManager::Ins().IsSet()) return;
    const auto isOver = [](const Mail& mail) { return !mail.forever && mail.valid_ts + month < GetUtcTimeStamp(); };
    if (std::ranges::none_of(*data_.Mails, isOver)) return;
    for (const auto& mail : *data_.Mails)
        if (isOver(mail)) data_.Arguments.Edit().erase(mail.unique_id);
    std::erase_if(data_.Mails.Edit(), isOver);
}

// The goods go from the note to the player in one frame, and so in one save.
void MailManager::Pay(const std::string& id) {
    const auto* noted = data_.Claims->find(id);
    if (!noted) return;
    const auto show = Goods::GiveAtOnce(ToGoods(*noted), Reason::MailReceive);
    if (!show) return;
    data_.Claims.Edit().erase(id);
    Displays::Ins().AfterSave(*show);
}

eng::Task<std::optional<MailManager::Status>> MailManager::Award(std::string id) {
    co_await eng::until([this] { return !isClaiming_; });
    isClaiming_ = true;
    const eng::Defer done{[this] { isClaiming_ = false; }};

    const auto* mail = Find(id);
    if (!mail || mail->status == isClaimed) co_return Status{id, false, mail ? Claimed : Gone};
    if (!Goods::CanGive(ToGoods(mail->items)))
        co_return Status{id, false, Unknown};  // a newer version of the game may know them
    const bool isFirst = !data_.Claims->has(id);
    data_.Claims.Edit()[id] = mail->items;
    if (!mail->IsOnline) {
        std::ranges::find(data_.Mails.Edit(), id, &Mail::unique_id)->status = isClaimed;
        Pay(id);
        co_return Status{id, true};
    }

    // Whatever happens from here on, the goods are not lost: his next phone knows of the claim, too.
    if (!co_await ServerDataManager::Ins().SaveNow()) {
        if (isFirst) data_.Claims.Edit().erase(id);  // an earlier claim may have arrived
        co_return std::nullopt;
    }
    const auto answer = co_await MailService::Ins().AwardMail({id});
    std::optional<Status> status;
    if (answer && !answer->empty()) status = answer->front();
    if (status && status->status) {
        if (const auto claimed = std::ranges::find(online_, id, &Mail::unique_id); claimed != online_.end())
            claimed->status = isClaimed;
        Pay(id);
        tasks_.start(RefreshMailList());
        co_return status;
    }
    // The server may have heard us all the same: then its list says so, and the goods are here by now.
    co_await RefreshMailList();
    if (!data_.Claims->has(id)) status = Status{id, true};
    co_return status;
}

eng::Task<> MailManager::Delete(Words ids) {
    const auto isMeant = [&ids](const Mail& mail) { return std::ranges::count(ids, mail.unique_id) > 0; };
    Words online;
    for (const auto& mail : online_)
        if (isMeant(mail)) online.push_back(mail.unique_id);
    if (std::ranges::any_of(*data_.Mails, isMeant)) {
        for (const auto& id : ids) data_.Arguments.Edit().erase(id);
        std::erase_if(data_.Mails.Edit(), isMeant);
    }
    co_await MailService::Ins().DelMail(std::move(online));
    co_await RefreshMailList();
}

}
