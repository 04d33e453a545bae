#include "ui/shop/GiftCodeWindow.h"

#include "meta/shop/GiftCodes.h"

namespace ZavUroz {

WINDOW(GiftCode, "GiftCodeWin", UILayer::PopWin, CacheTime::Once)

void GiftCodePresenter::OnOpened() {
    view->input->text.clear();
    OnTap(*view->submit, [this] {
        if (GiftCodes::Redeem(view->input->text)) Close();
    });
}

}
