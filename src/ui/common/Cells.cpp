#include "ui/common/Cells.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/common/Displays.h"
#include "meta/common/GameRules.h"
#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroCompose.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/ShopTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/PopUpWindow.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

enum class GiftButton { Free, Money, SoldOut };

void SetBadge(eng::ui::Component& cell, const char* place, const std::string& picture) {
    cell.get(place).visible = !picture.empty();
    cell.set(place, PathDF::Common + picture);
}

}

void FillReward(eng::ui::Component& cell, const RewardShow& show) {
    const bool isHero = show.Type == RewardType::Hero;
    const auto* hero = isHero ? TableManager::Ins().Find<HeroCfg>(show.Id) : nullptr;
    cell.set({{"n22", SimTools::GetFloorQualityBgIcon(show.Quality)},
              {"isHero", isHero},
              {isHero ? "hero_icon" : "item_icon", hero ? PathDF::Common + hero->HeroIcon : show.Icon},
              {"number", "x" + CommonTools::FormatNum(show.Number)},
              {"isSelected", show.Selected},
              {"mask", show.ShowMask},
              {"red_dot", show.RedDot},
              {"light", show.ShowLight || show.Rarity == 100}});
    cell.get("number").visible = show.Number > 0;
    SetBadge(cell, "part_bg", hero ? CommonTools::GetFamilyIcon(hero->CampType) : "");
    SetBadge(cell, "rarity", CommonTools::GetRarityIcon(show.Rarity));
    cell.get("ssr_border").visible = show.Rarity == 100;
    cell.get<eng::ui::List>("list_star").setCount(show.QualityLv);
}

void FillGift(eng::ui::Component& cell, const RewardShow& show) {
    FillReward(cell, show);
    ExplainOnTap(cell, show.Id);
}

void FillPrize(eng::ui::Component& cell, const RewardShow& show) {
    FillReward(cell, show);
    cell.click.set([&cell, id = show.Id](eng::ui::Touch& touch) {
        touch.stop();
        ShowPrize(id, cell);
    });
}

void ExplainOnTap(eng::ui::Component& cell, int id, std::function<void()> left) {
    cell.click.set([&cell, id, left = std::move(left)](eng::ui::Touch& touch) {
        touch.stop();
        if (const auto& explain = Displays::Ins().Explain) explain(id, cell.toRoot({cell.width / 2, 0}), left);
    });
}

void ShowFace(eng::ui::Node& picture, const PlayerIconCfg& avatar) {
    constexpr float heroes = 1.35f;  // their pictures leave room for a hat
    picture.display(PathDF::Common + avatar.Icon);
    picture.centrePivot();
    picture.scaleX = picture.scaleY = avatar.Icon.starts_with("head_") ? 1 : heroes;
}

std::string PictureOf(const RewardShow& show) {
    const auto* hero = TableManager::Ins().Find<HeroCfg>(show.Id);
    return hero ? HeroShowOf(*hero, 1).Icon : show.Icon;
}

void FitInto(float room, eng::ui::List& list) {
    list.settle();
    list.scaleX = list.scaleY = list.width > room ? room / list.width : 1;
}

void FillPortrait(eng::ui::Component& portrait, int avatar, int frame, int level) {
    if (const auto* row = PlayerManager::GetIconCfgOrDefault(avatar, PlayerIconType::Avatar))
        ShowFace(portrait.get("icon"), *row);
    if (const auto* row = PlayerManager::GetIconCfgOrDefault(frame, PlayerIconType::Frame))
        portrait.set("frame", PathDF::Common + row->Icon);
    if (auto* plate = portrait.find<eng::ui::Component>("level")) {
        plate->visible = level > 0;
        plate->set("title", level);
    }
}

void FillOwnPortrait(eng::ui::Component& portrait) {
    auto& player = PlayerManager::Ins();
    const auto *avatar = player.GetPlayerAvatar(), *frame = player.GetPlayerAvatarFrame();
    FillPortrait(portrait, avatar ? avatar->ID : 0, frame ? frame->ID : 0);
}

HeroShow HeroShowOf(const HeroCfg& hero, int level) {
    return {.Icon = DAded::XCommonTools::HeroFigure(hero.ID),
            .Quality = hero.Quality,
            .QualityLv = hero.QualityLv,
            .Level = level,
            .Family = hero.CampType,
            .Shape = hero.GridType,
            .IsRare = hero.Rarity == 100};
}

HeroShow HeroShowOf(const HeroMixTag& tag) {
    const auto* hero = tag.Cid != HeroCid::None ? TableManager::Ins().Row<HeroCfg>(int(tag.Cid)) : nullptr;
    HeroShow show{.Icon = "Common/anybody", .Quality = tag.Quality, .Family = tag.CampType, .Shape = 0};
    if (hero) show = HeroShowOf(*hero, 1);
    if (tag.Rarity == EMixRarity::A)
        if (const auto* item = HeroCompose::StandIn(tag.CampType, tag.Quality)) show.Icon = PathDF::Common + item->Icon;
    show.State = HeroShow::State::Asked;
    return show;
}

void FillHero(eng::ui::Component& card, const HeroShow& show) {
    card.get("shape").visible = show.Shape > 0;
    card.set({{"state", show.State},
              {"banner", !show.Banner.empty()},
              {"banner_text/title", show.Banner},
              {"locked", !show.Lock.empty()},
              {"lock/title", show.Lock},
              {"ground/quality", show.Quality},
              {"rare", show.IsRare},
              {"icon", show.Icon},
              {"family/type", show.Family},
              {"family/icon", CommonTools::GetFamilyIcon(show.Family)},
              {"shape/type", show.Shape},
              {"plate/title", fmt::format("Lv.{}", show.Level)},
              {"isSelected", show.IsSelected},
              {"arrow", show.CanGrow},
              {"red_dot", show.RedDot && !show.CanGrow}});
    card.get<eng::ui::List>("list_star").setCount(show.QualityLv);
}

void SetGift(eng::ui::Component& row, const GiftStruct& gift, int colour,
             std::function<void(const GiftStruct&)> taken) {
    auto reward = gift.RwdDic.begin();
    for (const char* place : {"reward0", "reward1", "reward2"}) {
        auto& cell = row.get<eng::ui::Component>(place);
        cell.visible = reward != gift.RwdDic.end();
        if (!cell.visible) continue;
        FillReward(cell, RewardTools::GetRewardShowById(reward->key, reward->value));
        ExplainOnTap(cell, reward->key);
        ++reward;
    }

    auto& language = LanguageManager::Ins();
    const auto& pack = *gift.Config;
    row.set({{"state", colour},
             {"reddot", gift.Reddot},
             {"text_num", pack.Discount.empty() ? "" : language.GetString(pack.Discount)},
             {"text_tag", gift.ResidueNum ? eng::fill(language.GetString("Carnivaltips04"), gift.ResidueNum) : ""}});
    row.get("text_num").visible = !pack.Discount.empty();
    row.click.set([gift, taken = std::move(taken)] { taken(gift); });

    auto& buy = row.get<eng::ui::Component>("btn_buy");
    const int kind = pack.Price.empty() || GiftPackTool::IsFree(pack) ? 0 : pack.Price[0];
    if (gift.ResidueNum == 0) {
        buy.set("state", GiftButton::SoldOut);
    } else if (kind == 0) {
        buy.set({{"state", GiftButton::Free}, {"text_free", language.GetString("Common_Free")}});
        buy.get("ad").visible = GiftPackTool::IsForFilm(pack);
    } else if (kind == 1 && pack.Price.size() > 1) {
        buy.set({{"state", GiftButton::Money}, {"text_num", GiftPackTool::MoneyText(pack.Price[1])}});
    }
}

}
