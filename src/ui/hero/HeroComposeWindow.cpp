#include "ui/hero/HeroComposeWindow.h"

#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"
#include "ui/hero/HeroComposeResultWindow.h"
#include "ui/hero/HeroGains.h"
#include "ui/hero/MixTipWindow.h"
#include "ui/hero/SeniorRewardWindow.h"

#include <fmt/format.h>
#include <ranges>

namespace ZavUroz {

WINDOW(HeroCompose, "HeroCompose", UILayer::PopWin, CacheTime::Max)

namespace {

bool Has(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

bool IsRare(const HeroMixInfo& entry) {
    return (entry.Hero ? entry.Hero->Rarity : entry.Item->Rarity) == int(EMixRarity::S);
}

// A card of somebody, or of something that stands for somebody.
void FillEntry(eng::ui::Component& cell, const HeroMixInfo& entry, std::string banner = {}) {
    cell.set("isItem", entry.Item != nullptr);
    if (entry.Hero) {
        auto show = HeroShowOf(*entry.Hero, entry.Lv);
        show.Banner = std::move(banner);
        FillHero(cell.get<eng::ui::Component>("hero"), show);
    } else {
        FillReward(cell.get<eng::ui::Component>("item"), RewardTools::GetRewardShowById(entry.Item->ID));
        auto& family = cell.get("item/part_bg");
        family.visible = !entry.Item->TypePar.empty();
        if (family.visible) family.display(CommonTools::GetFamilyIcon(entry.Item->TypePar[0]));
    }
}

}

void HeroComposePresenter::OnCreated() {
    OnTap(*view->back, [this] { Close(); });
    OnTap(*view->sort, [this] {
        sort_ = sort_ == SortModeType::Level ? SortModeType::Quality : SortModeType(int(sort_) + 1);
        InitMixState();
    });
    OnTap(*view->compose, [this] { return OnComposeButtonClick(); });
    OnTap(*view->all, [this] { return TraverseMix(); });
}

void HeroComposePresenter::OnOpened() {
    view->mask->visible = false;
    InitMixState();
}

void HeroComposePresenter::InitMixState() {
    static constexpr const char* titles[]{"Hero_04", "Hero_06", "Hero_05"};
    view->sort->set("title", Text(titles[int(sort_)]));
    main_.reset();
    recipe_ = {};
    chosen_.clear();
    view->top->transition("Ready").play();
    list_ = HeroCompose::CalComposeableList(sort_);
    view->all->get("reddot").visible = std::ranges::any_of(list_, [](const HeroMixInfo& entry) {
        return entry.HasMaterial && entry.Hero->Quality <= int(EQuality::Blue);
    });
    Refresh();
}

void HeroComposePresenter::Refresh() {
    choice_ = HeroCompose::GetSelectableIdxs(list_, recipe_.Tags, chosen_);
    std::erase_if(choice_.Selectable, [this](int id) { return Has(chosen_, id) || (main_ && main_->Id == id); });
    view->content->set(
        {{"chosen", main_.has_value()}, {"title/title", Text(main_ ? recipe_.Target->HeroName : "Hero_PottingShed")}});
    view->compose->grey = !main_ || chosen_.size() < recipe_.Tags.size();
    if (main_) {
        ShowPot();
        ShowGains();
    }
    ShowList();
}

// The chosen ones come first, then those who could join them: the humblest before the great.
void HeroComposePresenter::ShowList() {
    auto entries = list_;
    const auto toFront = [&entries](int id) {
        const auto entry = std::ranges::find(entries, id, &HeroMixInfo::Id);
        std::rotate(entries.begin(), entry, entry + 1);
    };
    std::ranges::for_each(choice_.Selectable, toFront);
    std::ranges::for_each(chosen_ | std::views::reverse, toFront);
    if (main_) toFront(main_->Id);
    view->entries->setItems(std::move(entries), [this](eng::ui::Component& cell, const HeroMixInfo& entry) {
        enum class State { Free, Chosen, Grey };
        const bool isChosen = Has(chosen_, entry.Id) || (main_ && main_->Id == entry.Id);
        const bool isFree = !main_ || Has(choice_.Selectable, entry.Id);
        const auto* hero = entry.Hero ? HeroSystemData::Ins().GetHero(entry.Uid) : nullptr;
        FillEntry(cell, entry, hero && hero->IsDressed() && !isChosen ? Text("Hero_Planted") : "");
        cell.set({{"state", isChosen ? State::Chosen
                            : isFree ? State::Free
                                     : State::Grey},
                  {"red_dot", !main_ && entry.HasMaterial}});
        OnTap(cell, [this, entry] { OnViewItemClick(entry); });
    });
}

void HeroComposePresenter::ShowPot() {
    const auto& top = view->top;
    const auto level = fmt::format("Lv.{}", main_->Lv);  // he keeps it
    top->set({{"main", HeroShowOf(*main_->Hero, 1).Icon},
              {"product", HeroShowOf(*recipe_.Target, 1).Icon},
              {"plate_main/title", level},
              {"plate_product/title", level}});
    constexpr std::size_t places = 2;  // more may go into the pot unseen
    view->materials->setCount(int(std::min(recipe_.Tags.size(), places)), [this](eng::ui::Component& cell, int slot) {
        const auto& tag = recipe_.Tags[std::size_t(slot)];
        const auto entry = std::ranges::find(list_, choice_.Filled[std::size_t(slot)], &HeroMixInfo::Id);
        const bool isFilled = entry != list_.end();
        cell.set("plus", slot > 0);
        const auto* item = tag.Rarity == EMixRarity::A ? HeroCompose::StandIn(tag.CampType, tag.Quality) : nullptr;
        cell.touchable = item != nullptr;  // only a shade of it may lie there: he asks what it is, and where to get it
        if (item) ExplainOnTap(cell, item->ID, [this] { Close(); });
        if (isFilled) return FillEntry(cell, *entry);
        FillHero(cell.get<eng::ui::Component>("hero"), HeroShowOf(tag));
    });
}

void HeroComposePresenter::ShowGains() {
    view->content->set("card", ShowHeroGains(*view->gains, *main_->Hero, *recipe_.Target, main_->Lv));
}

void HeroComposePresenter::OnViewItemClick(const HeroMixInfo& entry) {
    if (!main_) {
        const auto recipe = entry.Hero ? HeroCompose::GetHeroComposeTags(HeroCid{entry.Hero->ID}) : HeroRecipe{};
        if (!recipe.Target) return;
        main_ = entry;
        recipe_ = recipe;
    } else if (entry.Id == main_->Id) {
        return InitMixState();
    } else if (!std::erase(chosen_, entry.Id)) {
        if (!Has(choice_.Selectable, entry.Id)) return;
        chosen_.push_back(entry.Id);
    }
    Refresh();
    view->entries->show(0);
}

eng::Task<> HeroComposePresenter::OnComposeButtonClick() {
    if (!main_) co_return;
    if (chosen_.size() < recipe_.Tags.size()) {
        SimTools::Refuse("COM_LACK_MATERIAL");
        co_return;
    }
    HeroMixList materials;
    for (int id : chosen_) materials.push_back(*std::ranges::find(list_, id, &HeroMixInfo::Id));
    if (std::ranges::any_of(materials, IsRare)) {
        const auto answer = co_await ShowConfirmDialog(Text("Hero_32"), Text("Hero_33"), false);
        if (!answer.Confirmed) co_return;
    }
    const auto main = *main_;
    const auto* product = recipe_.Target;
    if (!HeroCompose::Compose(main.Uid, materials)) co_return InitMixState();
    PlayerManager::Ins().UpdateAvatorUnlockState();
    RedDots::Ins().Renew();

    view->mask->visible = true;
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleMix);
    auto& show = view->top->transition("Compose");
    show.play();
    co_await show.finished();
    Displays::Ins().AfterSave([main, product] {
        RevealReward(product->ID, false, main.Uid);
        UIManager::Ins().ShowWindow<HeroComposeResultPresenter>(main.Hero, product, main.Lv);
    });
    // The pot is emptied below it, unseen.
    co_await eng::until([] { return UIManager::Ins().GetWindow<HeroComposeResultPresenter>(); });
    co_await eng::nextFrame();
    view->mask->visible = false;
    InitMixState();
}

void HeroComposePresenter::TraverseMix() {
    const auto result = HeroCompose::ComposeAll();
    InitMixState();
    PlayerManager::Ins().UpdateAvatorUnlockState();
    RedDots::Ins().Renew();
    if (result.Heroes.empty()) return SimTools::Refuse(result.HasPrecious ? "Hero_34" : "Hero_19");
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleMix);
    Displays::Ins().AfterSave([heroes = result.Heroes] { UIManager::Ins().ShowWindow<MixTipPresenter>(heroes); });
}

}
