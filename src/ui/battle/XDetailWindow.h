#pragma once

#include "framework/UIManager.h"
#include "meta/hero/AttributeSet.h"

namespace DAded {

class XDetailView : public BaseView {
public:
    Child<eng::ui::List> list{this, "action/list"};
    Child<eng::ui::Text> tag{this, "action/meaning/text_tag"};
    Child<eng::ui::Text> name{this, "action/meaning/text_name"};
    Child<eng::ui::Text> description{this, "action/meaning/text_des"};
};

// The attributes of a hero as they are when it opens: green ones have grown since he took his place, red ones have
// shrunk. A touched one says what it is for.
class XDetailPresenter : public BasePersenter<XDetailView> {
public:
    void OnOpened() { OnOpened({}); }
    void OnOpened(AttributeSet);

private:
    void Explain(const std::string& name, const std::string& description);
};

}
