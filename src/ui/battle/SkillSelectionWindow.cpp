#include "ui/battle/SkillSelectionWindow.h"

#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/SkillTables.h"

namespace DAded {

WINDOW(SkillSelection, "X_SkillSelectionWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Max,
       {.standstill = true, .waitsForOpen = true})

eng::Task<std::vector<int>> ChooseCards(BaseBattle&, std::vector<SelectableSkill> offer) {
    const auto chosen = std::make_shared<std::vector<int>>();
    co_await Tessel::UIManager::Ins().ShowInTurn<SkillSelectionPresenter>(offer, chosen);
    co_return *chosen;
}

void SkillSelectionPresenter::OnOpened(std::vector<SelectableSkill> offer, std::shared_ptr<std::vector<int>> chosen) {
    MainGame::SoundManager::Ins().PlayEft(ZavUroz::SoundNameDefine::LevelUp);
    const auto text = [](const std::string& key) { return MainGame::LanguageManager::Ins().GetString(key); };
    view->cards->setItems(offer, [=, this](eng::ui::Component& cell, const SelectableSkill& each) {
        cell.pages("quality").set(each.card->SkillQuality);
        cell.pages("good").set(each.Good);
        cell.set({{"icon", each.card->SkillIcon},
                  {"text_title", text(each.card->SkillName)},
                  {"text_skilldec", text(each.card->SkillBattleText)}});
        OnTap(cell, [this, chosen, id = each.card->ID] {
            *chosen = {id};
            Close();
        });
    });
}

}
