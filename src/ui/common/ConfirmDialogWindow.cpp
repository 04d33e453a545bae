#include "ui/common/ConfirmDialogWindow.h"

#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "ui/common/Cells.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(ConfirmDialog, "ConfirmDialogWin", UILayer::LoadingWin, CacheTime::Once)
EXAMPLE(ConfirmDialog, ConfirmDialogPresenter::Question{.title = "Leave the garden?",
                                                        .text = "The pests will wait for you.",
                                                        .checkBox = "Don't ask again",
                                                        .answer = std::make_shared<DialogAnswer>()})

eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, bool onlyConfirm) {
    return ShowConfirmDialog(std::move(title), std::move(text), onlyConfirm, {}, false);
}

eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, bool onlyConfirm, std::string checkBox,
                                          bool isTicked) {
    auto answer = std::make_shared<DialogAnswer>();
    co_await UIManager::Ins().ShowInTurn<ConfirmDialogPresenter>(
        ConfirmDialogPresenter::Question{title, text, checkBox, onlyConfirm, isTicked, answer});
    co_return *answer;
}

eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, std::vector<RewardShow> about) {
    auto answer = std::make_shared<DialogAnswer>();
    co_await UIManager::Ins().ShowInTurn<ConfirmDialogPresenter>(
        ConfirmDialogPresenter::Question{.title = title, .text = text, .answer = answer, .about = about});
    co_return *answer;
}

eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, std::string yes, std::string no) {
    auto answer = std::make_shared<DialogAnswer>();
    co_await UIManager::Ins().ShowInTurn<ConfirmDialogPresenter>(
        ConfirmDialogPresenter::Question{.title = title, .text = text, .answer = answer, .yes = yes, .no = no});
    co_return *answer;
}

void ConfirmDialogPresenter::OnOpened(Question question) {
    view->content->transition("open").play();
    view->box->set({{"title", question.title},
                    {"title_content", question.text},
                    {"only_confirm", question.onlyConfirm},
                    {"show_checkbox", !question.checkBox.empty()},
                    {"Checkbox/title", question.checkBox},
                    {"btn_confirm/title", question.yes.empty() ? Text("Common_Confirm") : question.yes},
                    {"btn_cancle/title", question.no.empty() ? Text("Common_Cancel") : question.no}});
    auto& about = view->box->get<eng::ui::List>("list_about");
    about.visible = !question.about.empty();
    about.setItems(question.about, FillGift);
    auto& tick = view->checkBox->pages("status");
    tick.set(question.isTicked);
    OnTap(*view->checkBox, [&tick] { tick.set(1 - tick.page()); });
    OnTap(*view->confirm, [this, question, &tick] {
        *question.answer = {true, tick.page() == 1};
        Close();
    });
    OnTap(*view->cancel, [this] { Close(); });
}

}
