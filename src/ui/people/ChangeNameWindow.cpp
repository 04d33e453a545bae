#include "ui/people/ChangeNameWindow.h"

#include "data/sdk/TAEvents.h"
#include "meta/common/SimTools.h"
#include "meta/items/Define.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ChangeName, "ChangeNameWin", UILayer::PopWin, CacheTime::Once)

void ChangeNamePresenter::OnOpened() {
    const int price = PlayerManager::Ins().RenamePrice();
    view->submit->set("isFree", price == 0);
    if (price) ShowPrice(view->submit->get<eng::ui::Component>("pay/price"), ItemId::Diamond, price);
    view->input->text.clear();
    view->input->changed.set([this] { CountLetters(); });
    OnTap(*view->submit, [this] { Submit(); });
    CountLetters();
}

void ChangeNamePresenter::CountLetters() {
    view->panel->set("text_tips", fmt::format("[color=#FF0000]{}[/color]/{}{}", view->input->length(),
                                              GameConfig::PlayerConfig::NameMaxLength, Text("ChangeName_02")));
}

void ChangeNamePresenter::Submit() {
    const std::string name = view->input->text;
    if (name.empty()) return SimTools::Refuse("ChangeName_04");
    auto& player = PlayerManager::Ins();
    const int price = player.RenamePrice();
    if (price && !SimTools::SpendOrExplain(ItemId::Diamond, price, Reason::ChangeNameConsume, [this] { Close(); }))
        return;
    player.Rename(name);
    SimTools::ShowStringTipHud("ChangeName_05");
    Close();
    RedDots::Ins().Renew();
}

}
