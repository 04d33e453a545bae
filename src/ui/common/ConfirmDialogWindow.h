#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

struct DialogAnswer {
    bool Confirmed{};
    bool Ticked{};  // never with a no
};

// Asks the player, and ends with his answer once the dialog has closed. Questions that come together are asked one
// after another. Texts are shown as they are; `yes` and `no` are what the buttons say in place of "OK" and "Cancel".
eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, bool onlyConfirm = true);
eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, bool onlyConfirm, std::string checkBox,
                                          bool isTicked);
eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, std::vector<RewardShow> about);
eng::Task<DialogAnswer> ShowConfirmDialog(std::string title, std::string text, std::string yes, std::string no);

class ConfirmDialogView : public BaseView {
public:
    Child<eng::ui::Component> box{this, "confirm"};
    Child<eng::ui::Button> confirm{this, "confirm/btn_confirm"};
    Child<eng::ui::Button> cancel{this, "confirm/btn_cancle"};
    Child<eng::ui::Button> checkBox{this, "confirm/Checkbox/checkbox"};
};

class ConfirmDialogPresenter : public BasePersenter<ConfirmDialogView> {
public:
    struct Question {
        std::string title{}, text{}, checkBox{};  // no label, no check box
        bool onlyConfirm{}, isTicked{};
        std::shared_ptr<DialogAnswer> answer{};
        std::vector<RewardShow> about{};  // shown below the text
        std::string yes{}, no{};
    };
    void OnOpened(Question);
};

}
