#include "ui/people/MailListWindow.h"

#include "data/Prompts.h"
#include "meta/common/Times.h"
#include "meta/player/RedDot.h"
#include "ui/common/CityEntry.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/people/MailWindow.h"

namespace ZavUroz {

WINDOW(MailList, "MailListWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})

namespace {

const Listed entry{CityEntry{.System = PlayerSystemUnlock::Mail,
                             .Side = ECityListType::RightTop,
                             .Open = [] { UIManager::Ins().ShowWindow<MailListPresenter>(); },
                             .IsNeverLocked = true}};

std::string DateOf(int time) {
    const auto date = CommonTools::Date2TimeList(time);
    return eng::fill("{0:0000}-{1:00}-{2:00}", date[0], date[1], date[2]);
}

bool IsDone(const MailManager::Mail& mail) {
    return MailManager::Ins().IsMailSeen(mail.unique_id) && !MailManager::HasGoods(mail);
}

}

void MailListPresenter::OnOpened() {
    view->content->transition("arrive").play();
    OnTap(*view->tidy, [this] { return DeleteMails(); });
    RefreshView();
    const auto mails = MailManager::Ins().GetUnexpiredMails();  // the newest come last, below many that he has read
    view->mails->show(int(std::ranges::find_if_not(mails, IsDone) - mails.begin()), false, true);
}

void MailListPresenter::RefreshView() {
    const auto mails = MailManager::Ins().GetUnexpiredMails();
    const auto canGo = [](const auto& mail) { return mail.can_del && IsDone(mail); };
    constexpr std::size_t few = 3;  // they leave room on the paper
    view->panel->set({{"empty_hint", mails.empty()},
                      {"few", !mails.empty() && mails.size() <= few},
                      {"show_del", std::ranges::any_of(mails, canGo)}});
    view->mails->setItems(mails, [this](eng::ui::Component& row, const MailManager::Mail& mail) { Fill(row, mail); });
}

void MailListPresenter::Fill(eng::ui::Component& row, const MailManager::Mail& mail) {
    row.set({{"title", mail.cap},
             {"time", DateOf(mail.ts)},
             {"goods", MailManager::HasGoods(mail)},
             {"seen", MailManager::Ins().IsMailSeen(mail.unique_id)},
             {"gray", IsDone(mail)},
             {"reddot", !IsDone(mail)},
             {"show_countdown", !mail.forever}});
    CountDown(row.get("left/countdown"), {.Left = Until(mail.valid_ts), .Words = [](std::int64_t left) {
                                              return Text("Common_Left_Time") + CommonTools::GetRemainFormatTime(left);
                                          }});
    row.click.set([this, mail] {
        MailManager::Ins().AddSeenMail(mail.unique_id);
        UIManager::Ins().ShowWindow<MailPresenter>(mail);
        RefreshView();
        RedDots::Ins().Renew();
    });
}

eng::Task<> MailListPresenter::DeleteMails() {
    if (!(co_await ShowConfirmDialog(Text("Email_03"), Text("Email_04"), false)).Confirmed) co_return;
    std::vector<std::string> ids;
    for (const auto& mail : MailManager::Ins().GetUnexpiredMails())
        if (mail.can_del && IsDone(mail)) ids.push_back(mail.unique_id);
    const auto cover = Prompts::Ins().Cover();
    co_await MailManager::Ins().DelMail(std::move(ids));
    RefreshView();
}

}
