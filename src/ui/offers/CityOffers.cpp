#include "ui/offers/CityOffers.h"

#include "battle/BattleConfig.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/UIManager.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/GiftPackPush.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/LimitedOffers.h"
#include "meta/shop/PayTool.h"
#include "meta/tables/ItemTables.h"
#include "ui/city/Arrival.h"
#include "ui/city/CityWindow.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
namespace {

std::vector<RewardShow> ContentOf(int drop) {
    return RewardTools::CommonItemDict2RewardShowList(RewardTools::RollDrop(drop).items);
}

eng::Task<> Show(OfferShow offer, std::string name) {
    RedDots::Ins().Renew();  // its button is there before it flies into it
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = std::move(name)});
    return UIManager::Ins().ShowWindowAsync<OfferPresenter>(std::move(offer));
}

// ---- Pip's basket ----

eng::Task<> ShowBasket() {
    StartPotatoGift();
    const auto gift = GetPotatoGift();
    return Show({.Title = Text("Potato_10001"),
                 .Line = Text("Potato_10003"),
                 .Picture = "Pip",
                 .Worth = Text("Potato_10005"),
                 .Boxes = {{.Line = Text("Potato_10002"),
                            .Rewards = ContentOf(gift.Drop),
                            .Money = GiftPackTool::MoneyText(gift.Price)}},
                 .Left = GetPotatoGiftSeconds,
                 .Words = Told("Potato_10004"),
                 .Buy = [price = gift.Price](int) { return PayTool::Ins().Pay(price, std::to_string(price)); },
                 .Button = PlayerSystemUnlock::PotatoGift,
                 .IsGone = [] { return PlayerManager::Ins().PlayerData.IsPotatoGiftBuy == 1; }},
                "potato_gift");
}

// Who has had his help in the storm hears first that he would like to stay. Then a light flies from the beds to where
// the basket stands from now on.
eng::Task<> BringBasket() {
    using namespace GameConfig::PotatoStory;
    auto& campaign = SimDataManager::Ins().LevelDB;
    if (campaign.CheckPotatoState(EndStory) && !campaign.CheckPotatoState(CityStory)) {
        if (!co_await GuideManager::Ins().Screen->TellStory(StoryId4)) co_return;
        campaign.SetPotatoState(CityStory);
        const eng::Vec2 beds{264, eng::ins<eng::ui::Ui>().root().height - 555};
        if (auto* city = UIManager::Ins().GetWindow<CityPresenter>())
            co_await city->FlyLight(beds, PlayerSystemUnlock::PotatoGift);
    }
    co_await ShowBasket();
}

bool HasSeenBasket() { return !PlayerManager::Ins().PlayerData.PotatoGiftPopTime->empty(); }

int IsBasketNew() {
    return TimeManager::Ins().IsSet() && !HasSeenBasket() &&
           PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::PotatoGift) && CheckPotatoGiftShow();
}

const Listed basketPop{
    PopView{.Kind = EnterGamePopView::PotatoGift, .Due = IsBasketNew, .Show = BringBasket, .IsOffer = true}};
const Listed basketEntry{CityEntry{.System = PlayerSystemUnlock::PotatoGift,
                                   .Side = ECityListType::Left,
                                   .Open = [] { eng::App::current().tasks.start(ShowBasket()); },
                                   .IsOffered = CheckPotatoGiftShow,
                                   .SecondsLeft = [] { return HasSeenBasket() ? GetPotatoGiftSeconds() : -1; },
                                   .IsLively = true}};

// ---- What a boss has left behind ----

OfferShow TreasureShow(const ShopGiftPackCfg& pack) {
    const auto price = GiftPackTool::PriceOf(pack);
    const bool isMoney = price.Kind == GiftPackTool::PackPrice::Money;
    const int item = pack.Price.size() > 1 && pack.Price[0] > 2 ? pack.Price[0] : 0;  // also where it costs 0 of it
    return {
        .Title = Text(pack.Name),
        .Picture = pack.Bg,
        .Worth = pack.Discount.empty() ? "" : Text(pack.Discount),
        .Boxes = {{.Rewards = ContentOf(pack.Reward),
                   .Money = isMoney ? GiftPackTool::MoneyText(price.Id) : "",
                   .Price = {item, price.Count},
                   .OldPrice = isMoney || item ? GiftPackTool::OldPriceText(pack) : ""}},
        .Left = [] { return std::int64_t(BossTreasureShow().RemainTime); },
        .Words = Told("Common_Left_Time2"),
        .Buy = [&pack](int) { return BuyBossTreasure(pack, [] { UIManager::Ins().HideWindow<OfferPresenter>(); }); },
        .Button = PlayerSystemUnlock::BossTreasure,
        .IsGone =
            [id = pack.ID] { return std::ranges::count(*PlayerManager::Ins().PlayerData.BuyBossTreasureIds, id) > 0; }};
}

eng::Task<> ShowTreasure() {
    const auto treasure = BossTreasureShow();
    const auto* pack = TableManager::Ins().Find<ShopGiftPackCfg>(treasure.Id);
    if (!pack) co_return;
    StartBossTreasure(treasure.Id);
    co_await Show(TreasureShow(*pack), fmt::format("boss_pack_{}", treasure.Id));
}

int IsTreasureNew() {
    return TimeManager::Ins().IsSet() && BossTreasureShow().CanPop &&
           PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::BossTreasure);
}

const Listed treasurePop{
    PopView{.Kind = EnterGamePopView::BossTreasure, .Due = IsTreasureNew, .Show = ShowTreasure, .IsOffer = true}};
const Listed treasureEntry{CityEntry{.System = PlayerSystemUnlock::BossTreasure,
                                     .Side = ECityListType::Left,
                                     .Open = [] { eng::App::current().tasks.start(ShowTreasure()); },
                                     .SecondsLeft = [] { return BossTreasureShow().RemainTime; },
                                     .IsNeverLocked = true}};

// ---- Packs after a level ----

// Nobody is shown what he may not get.
std::vector<RewardShow> SureContentOf(int drop) {
    std::vector<RewardShow> content;
    if (const auto* row = TableManager::Ins().Row<DropCfg>(drop))
        for (const auto& [id, count] : row->FixDrop) content.push_back(RewardTools::GetRewardShowById(id, count));
    return content;
}

eng::Task<> ShowNextPack() {
    const auto packs = GiftPackPush::GetPushPacks();
    if (packs.empty()) co_return;  // it has just run out
    co_await HoldTouches();
    GiftPackPush::AddShowedPack(packs[0]);
    co_await Show(PushedPackShow(packs[0]), fmt::format("push_shop_{}", packs[0]));
}

const Listed packPop{PopView{.Kind = EnterGamePopView::GiftPackPush,
                             .Due = [] { return int(GiftPackPush::GetPushPacks().size()); },
                             .Show = ShowNextPack,
                             .IsOffer = true}};

}

OfferShow PushedPackShow(int pack) {
    const auto* row = TableManager::Ins().Row<TimeGiftPackCfg>(pack);
    if (!row) return {};
    OfferShow offer{.Title = Text(row->Name),
                    .Picture = row->Picture,
                    .Left = Until(GiftPackPush::EndOf(pack)),
                    .Words = [](std::int64_t left) { return CommonTools::Time2String(left % 86400, 3); },
                    .Buy = [pack](int box) { return GiftPackPush::Buy(pack, box); },
                    .IsGone = [pack] { return GiftPackPush::EndOf(pack) <= CommonTools::GetUtcTimeStamp(); }};
    for (std::size_t i = 0; i < std::min(row->RechargeId.size(), row->Award.size()); i++)
        offer.Boxes.push_back({.Line = i < row->IncomeText.size() ? Text(row->IncomeText[i]) : "",
                               .Rewards = SureContentOf(row->Award[i]),
                               .Money = GiftPackTool::MoneyText(row->RechargeId[i])});
    return offer;
}

}
