#include "ui/people/MailWindow.h"

#include "data/Prompts.h"
#include "framework/WindowExample.h"
#include "meta/common/Requests.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Cells.h"
#include "ui/common/Moves.h"
#include "ui/people/MailListWindow.h"

namespace ZavUroz {

WINDOW(Mail, "MailWin", UILayer::PopWin, CacheTime::Once)

static MailManager::Mail ExampleMail() {
    MailManager::Mail mail;
    mail.cap = "Thank you for your heroes";
    mail.txt = "Basil and your heroes kept Big Bernard busy up to stage 14. Here is your share.";
    mail.items = {{100003, 12}, {100001, 500}, {100002, 20}};
    return mail;
}
EXAMPLE(Mail, ExampleMail())

void MailPresenter::OnOpened(MailManager::Mail mail) {
    ItemCounts goods;
    for (const auto& [item, count] : mail.items) goods[item] += count;
    auto shows = RewardTools::CommonItemDict2RewardShowList(goods);
    const bool isOpen = MailManager::HasGoods(mail);
    for (auto& show : shows) show.Selected = !isOpen;
    view->panel->set({{"title_top/title", mail.cap},
                      {"letter/content/title", mail.txt},
                      {"show_reward", !shows.empty()},
                      {"button_state", !isOpen}});
    view->rewards->setItems(shows, [](eng::ui::Component& present, const RewardShow& show) {
        FillReward(present.get<eng::ui::Component>("cell"), show);
    });
    PopIn(*view->rewards, {.FirstMs = 250});
    OnTap(*view->receive, [this, id = mail.unique_id] { return ReceiveReward(id); });
}

eng::Task<> MailPresenter::ReceiveReward(std::string id) {
    std::optional<MailManager::Status> status;
    {
        const auto cover = Prompts::Ins().Cover();
        status = co_await MailManager::Ins().AwardMail(id);
    }
    if (auto* list = UIManager::Ins().GetWindow<MailListPresenter>()) list->RefreshView();
    if (!status) co_return SimTools::Refuse("NETWORK_PROMPT_NET_ERROR");
    if (!status->status)
        co_return ShowRefusal(status->fail_reason, {{MailManager::Unknown, "Email_New"}}, "SERVER ERROR: ");
    Close();
}

}
