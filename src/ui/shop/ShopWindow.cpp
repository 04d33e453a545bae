#include "ui/shop/ShopWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/PathConfig.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/shop/DiamondShop.h"
#include "meta/shop/GiftPackTool.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/shop/PurchaseConfirmWindow.h"
#include "ui/shop/ShopBoxDetailWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(Shop, "ShopWin", UILayer::BaseWin, CacheTime::Max)

namespace {

constexpr double betweenHops = 3;  // seconds
constexpr int greatDiscount = 7;   // tenths of the price; below it the tag is violet

enum DotState { Nothing, Calls, Empty };

constexpr struct {
    EShopModule module;
    const char *button, *place;  // in the strip, and on the page; none: its end
} sections[] = {{EShopModule::ChapterGift, "btn_chapter", "stage"},
                {EShopModule::Box, "btn_box", "paper/text_boxShop"},
                {EShopModule::Diamond, "btn_diamond", "paper/text_diamond"},
                {EShopModule::Gold, "btn_gold", "paper/text_gold"},
                {EShopModule::DailyShop, "btn_daily", nullptr}};

// What a box is called, what is in it, and when something good is certain.
constexpr struct BoxWords {
    TreasureBoxType type;
    int chest;  // its looks
    const char *name, *text, *odds, *least[2];
} boxWords[] = {
    {TreasureBoxType::Normal, 0, "SHOP_NORMAL_BOX", "SHOP_NORMAL_BOX_TEXT", "", {"", ""}},
    {TreasureBoxType::Superior, 1, "SHOP_HIGH_BOX", "SHOP_HIGH_BOX_TEXT", "", {"SHOP_HIGH_BOX_LEAST", ""}},
    {TreasureBoxType::S,
     2,
     "SHOP_S_BOX",
     "SHOP_S_BOX_TEXT1",
     "SHOP_S_BOX_TEXT2",
     {"SHOP_S_BOX_BAODI1", "SHOP_S_BOX_BAODI2"}},
    {TreasureBoxType::Fruit,
     3,
     "SHOP_FRUIT_BOX",
     "SHOP_FRUIT_BOX_TEXT1",
     "SHOP_FRUIT_BOX_TEXT2",
     {"SHOP_FRUIT_BOX_BAODI1", "SHOP_FRUIT_BOX_BAODI2"}},
};

const BoxWords& WordsOf(TreasureBoxType type) { return *std::ranges::find(boxWords, type, &BoxWords::type); }

std::string OddsOf(const BoxWords& box) {
    return *box.odds ? fmt::format("{} {}", Text(box.text), Text(box.odds)) : Text(box.text);
}

std::string TimeToFilm(std::int64_t s) {
    constexpr std::int64_t minute = 60, hour = 3600, day = 86400;
    const std::string begin = Text("SHOP__BOX_FREETIME1");
    if (s >= day) return begin + eng::fill(Text("SHOP__BOX_FREETIME2"), s / day, s % day / hour);
    if (s >= hour) return begin + eng::fill(Text("SHOP__BOX_FREETIME3"), s / hour, s % hour / minute);
    return begin + eng::fill(Text("SHOP__BOX_FREETIME4"), s / minute, s % minute);
}

std::string LeftOf(TreasureBoxType type) {
    const auto* row = ShopManager::GetCfgByBoxType(type);
    return eng::fill(Text("SHOP_BOX_BUYTIME"), ShopManager::Ins().GetBoxTimes(type), row ? row->BuyTimes : 0);
}

// The lines on the dark plate: what is certain, and when the next film can be watched.
std::string PlateOf(const BoxWords& box) {
    std::vector<std::string> lines;
    if (!*box.least[0]) lines.push_back(LeftOf(box.type));
    for (std::size_t row = 0; row < std::size(box.least); row++)
        if (*box.least[row])
            lines.push_back(
                eng::fill(Text(box.least[row]),
                          fmt::format("[color=#FFD84A]{}[/color]", ShopManager::Ins().GetBoxLeast(box.type, row))));
    if (const auto left = ShopManager::Ins().GetADBoxSeconds(box.type); left > 0) lines.push_back(TimeToFilm(left));
    return fmt::format("{}", fmt::join(lines, "<br>"));
}

void ShowBoxPrice(eng::ui::Component& button, TreasureBoxType type, int times) {
    const auto price = ShopManager::GetBoxPrice(type, times);
    button.set("key", price.IsKey);
    ShowPrice(button.get<eng::ui::Component>("price"), price.Item, price.Count,
              price.IsKey ? PriceStyle::HeldOfPrice : PriceStyle::Price);
    button.grey = ShopManager::Ins().GetBoxTimes(type) < times;
}

}

void ShopPresenter::OnCreated() {
    for (const auto& section : sections)
        OnTap(view->navigation->get(section.button), [this, module = section.module] { Go(module, true); });
    OnTap(view->navigation->get("btn_return"), [] { GoTo(EMainBtnTag::Combat); });
    view->page->scroll->moved.add([this] { FollowPage(); });
    CountDown(view->page->get("paper/text_dailyShop/text_countdown"),
              {.Left = [] { return TimeManager::Ins().GetSeconds2NextDay(); },
               .Words = [](std::int64_t s) { return eng::fill(Text("SHOP_REFRESH_TIME"), s / 3600, s / 60 % 60); }});

    auto& gifts = view->stage->get<eng::ui::Component>("com_chapter_gift");
    const auto turn = [this](int by) { return [this, by] { view->gifts->show(gift_ + by, true, true); }; };
    OnTap(gifts.get("btn_left"), turn(-1));
    OnTap(gifts.get("btn_right"), turn(1));

    NamePart("GetTwoBoxGuide", [this]() -> eng::ui::Node* { return &*view->boxes; });
    Expose("TwoBoxClickGuide", [] {});  // he only looks at them
    NamePart("GetSuperBoxGuide", [this]() -> eng::ui::Node* {
        auto* box = view->boxes->item(0);
        return box ? box->find("btn_open") : nullptr;
    });
    Expose("SuperBoxClickGuide", [this] { view->boxes->item(0)->get("btn_open").fireClick(); });
}

void ShopPresenter::OnOpened() {
    const auto stale = [this] { isStale_ = true; };
    subs_ = {ShopManager::Ins().Changed.on(stale), RedDots::Ins().Changed.on(stale),
             eng::ins<eng::Events>().on(EventConfig::DailyChange, stale)};
    gift_ = -1;
    Refresh();
    view->content->settle();
    const auto& player = PlayerManager::Ins();
    const bool isTaught = GuideManager::Ins().CheckSystemGuide() &&
                          player.CheckGuideComplete(GameConfig::Guide::ShopGuideId) &&
                          !player.CheckGuideComplete(GameConfig::Guide::ShopGuideId + 1);
    const auto first = gifts_.empty() ? EShopModule::Box : EShopModule::ChapterGift;
    if (wanted_ || isTaught)
        Go(wanted_.value_or(EShopModule::Box), wanted_.has_value());
    else
        view->page->scroll->moveTo({}), Choose(first);
    wanted_.reset();
    TASDK::Ins().Track(ta::OpenWindow{.open_window_function = "shop"});
}

void ShopPresenter::OnClosed() { subs_ = {}; }

void ShopPresenter::Lead(EShopModule section) {
    if (IsLoadDone())
        Go(section, true);
    else
        wanted_ = section;
}

void ShopPresenter::OnUpdate(float) {
    if (std::exchange(isStale_, false)) Refresh();
    if (!gifts_.empty()) FollowGift();
    // What can be opened with a key asks for it.
    const double now = eng::ins<eng::Time>().realNow;
    if (now < hopAt_) return;
    hopAt_ = now + betweenHops;
    for (int i = 0; i < view->boxes->itemCount(); i++)
        if (auto* box = view->boxes->item(i); box && box->pages("btn_open/key").page() && !box->get("btn_open").grey)
            box->transition("hop").play();
}

void ShopPresenter::Refresh() {
    ShowGifts();
    ShowBoxes();
    ShowPacks();
    ShowGoods();
}

void ShopPresenter::ShowGifts() {
    auto gifts = GiftPackTool::GetEnableGiftsByType(int(EGiftType::ChapterGift));
    const bool isSame = std::ranges::equal(gifts, gifts_, {}, &GiftStruct::Id, &GiftStruct::Id);
    SetDot(EShopModule::ChapterGift, gifts.empty() ? Empty : Nothing);
    if (isSame && gift_ >= 0) return;
    gifts_ = std::move(gifts);
    gift_ = -1;
    view->stage->set("gifts", !gifts_.empty());
    view->gifts->scroll->moveTo({});
    view->gifts->setItems(gifts_, [](eng::ui::Component& page, const GiftStruct& gift) {
        page.set({{"title", Text(gift.Config->Name)}, {"icon", gift.Config->Bg}});
        std::vector<RewardShow> rewards = RewardTools::CommonItemDict2RewardShowList(gift.RwdDic);
        page.get<eng::ui::List>("list_item").setItems(rewards, [](eng::ui::Component& cell, const RewardShow& reward) {
            FillGift(cell.get<eng::ui::Component>("cell"), reward);
        });
    });
}

// The price below belongs to the gift that is seen.
void ShopPresenter::FollowGift() {
    const int page = std::clamp(view->gifts->scroll->page(), 0, int(gifts_.size()) - 1);
    if (page == gift_) return;
    if (gift_ >= 0) view->stage->transition("duck").play();
    gift_ = page;
    const ShopGiftPackCfg& pack = *gifts_[std::size_t(page)].Config;
    auto& shelf = view->stage->get<eng::ui::Component>("com_chapter_gift");
    shelf.get("btn_left").visible = page > 0;
    shelf.get("btn_right").visible = page + 1 < std::ssize(gifts_);
    shelf.set("text_title_discount/title", eng::fill(Text("chapter_gift_value"), Text(pack.Discount)));

    auto& buy = shelf.get<eng::ui::Component>("btn_buy");
    const auto price = GiftPackTool::PriceOf(pack);
    const auto old = GiftPackTool::OldPriceText(pack);
    shelf.get("old").visible = !old.empty();
    shelf.set("old/title", old);
    buy.set("state", price.Kind == GiftPackTool::PackPrice::Item ? 1 : price.Kind ? 2 : 0);
    if (price.Kind == GiftPackTool::PackPrice::Item)
        ShowPrice(buy.get<eng::ui::Component>("price"), price.Id, price.Count);
    else
        buy.set("text_num", price.Kind ? GiftPackTool::MoneyText(price.Id) : Text("Common_Free"));
    OnTap(buy, [this, &pack]() -> eng::Task<> {
        const int money = GiftPackTool::PriceOf(pack).Id;
        const GiftPackTool::PackReasons reasons{"ChapterGift", Reason::ShopChapterReward};
        if (co_await GiftPackTool::Buy(pack, fmt::format("{};{}", money, pack.ID), reasons)) Refresh();
    });
}

void ShopPresenter::ShowBoxes() {
    view->boxes->setItems(ShopManager::GetBoxes(),
                          [this](eng::ui::Component& cell, TreasureBoxType type) { FillBox(cell, type); });
    KeepTrue(view->navigation->get("btn_box"),  // the time for a film comes while he looks on
             [this] { SetDot(EShopModule::Box, ShopManager::Ins().HasBoxToOpen() ? Calls : Nothing); });
}

void ShopPresenter::FillBox(eng::ui::Component& cell, TreasureBoxType type) {
    const BoxWords& words = WordsOf(type);
    const bool hasTen = type == TreasureBoxType::S || type == TreasureBoxType::Fruit;
    cell.set({{"type", words.chest},
              {"info/chest/type", words.chest},
              {"ten", hasTen},
              {"title", Text(words.name)},
              {"text_des", OddsOf(words)},
              {"text_residues", type == TreasureBoxType::Normal ? "" : LeftOf(type)}});
    const int once = !hasTen && ShopManager::GetBoxKeys(type) >= 10 ? 10 : 1;  // the other two open ten with ten keys
    auto& open = cell.get<eng::ui::Component>("btn_open");
    ShowBoxPrice(open, type, once);
    OnTap(open, [this, type, once] { Open(type, once); });
    if (hasTen) {
        auto& ten = cell.get<eng::ui::Component>("btn_open10");
        ShowBoxPrice(ten, type, 10);
        OnTap(ten, [this, type] { Open(type, 10); });
    }
    OnTap(cell.get("btn_ad"), [type] { return ShopManager::Ins().OpenBoxByAd(type); });

    auto& plate = cell.get<eng::ui::Component>("plate");
    KeepTrue(plate, [&cell, &plate, &words] {
        cell.set("film", ShopManager::Ins().GetADBoxSeconds(words.type) == 0);
        plate.set("title", PlateOf(words));
    });

    auto& info = cell.get<eng::ui::Component>("info");
    info.touchable = type != TreasureBoxType::Fruit;  // only heroes have a list of their own
    info.get("hint").visible = info.touchable;
    OnTap(info, [type, &words] { UIManager::Ins().ShowWindow<ShopBoxDetailPresenter>(type, OddsOf(words)); });
}

// Who taps twice means one: without a key the next costs gold.
void ShopPresenter::Open(TreasureBoxType type, int times) {
    if (ShopManager::Ins().BuyTreasureBox(type, times, ToTheEnd())) eng::ins<eng::ui::Ui>().dropEcho();
}

void ShopPresenter::ShowPacks() {
    const auto fill = [this](eng::ui::Component& cell, const ShopResourceCfg* pack) { FillPack(cell, *pack); };
    view->diamonds->setItems(DiamondShop::GetPacks(PackShelf::Diamonds), fill);
    const auto gold = DiamondShop::GetPacks(PackShelf::Gold);
    view->gold->setItems(gold, fill);
    const bool hasFree = std::ranges::count(gold, int(PackWay::Free), &ShopResourceCfg::ResourceType) > 0;
    SetDot(EShopModule::Gold, hasFree && DiamondShop::IsFreeNow() ? Calls : Nothing);
}

static eng::Task<> Buy(const ShopResourceCfg& pack) {
    if (pack.ResourceType == int(PackWay::Money)) {
        co_await DiamondShop::Pay(pack);
    } else if (pack.ResourceType == int(PackWay::Free)) {
        co_await DiamondShop::TakeForFree(pack);
    } else if (!SimTools::RefuseLack(pack.Price.at(0), pack.Price.at(1), "Tips_item_error_1")) {
        const auto goods = RewardTools::GetRewardShowById(pack.ResourceNum.id, DiamondShop::GetAmount(pack));
        if (co_await ConfirmPurchase(goods, {pack.Price[0], pack.Price[1]})) DiamondShop::BuyForItem(pack);
    }
}

void ShopPresenter::FillPack(eng::ui::Component& cell, const ShopResourceCfg& pack) {
    const bool isFree = pack.ResourceType == int(PackWay::Free), isForItem = pack.ResourceType == int(PackWay::Item);
    const bool isFreeNow = isFree && DiamondShop::IsFreeNow();
    const char* banner =
        pack.ExtraType == int(PackExtra::Always) ? "ShopDiamond_ExtraReward" : "ShopDiamond_FirstCharge";
    const int extra = DiamondShop::HasExtra(pack) ? pack.ExtraReward.count : 0;
    cell.set({{"icon", PathDF::Common + pack.ResourceIcon},
              {"goods", PictureOf(RewardTools::GetRewardShowById(pack.ResourceNum.id, 1))},
              {"text_amount", DiamondShop::GetAmount(pack)},
              {"text_name", Text(pack.ResourceName)},
              {"price_type", isFree ? 2 : int(isForItem)},
              {"show_banner", extra > 0},
              {"banner/title", fmt::format("{} +{}", Text(banner), extra)}});
    cell.get("loader_reddot").visible = isFreeNow;
    if (isForItem)
        ShowPrice(cell.get<eng::ui::Component>("buy/price"), pack.Price.at(0), pack.Price.at(1), PriceStyle::Tag);
    else if (isFreeNow)
        cell.set("buy/text_price", Text("Common_Free"));
    else if (isFree)
        cell.set("buy/text_price", fmt::format("🎬 {}/{}", DiamondShop::GetFilmsLeft(), GameConfig::Ads::AdGoldTimes));
    else
        cell.set("buy/text_price", GiftPackTool::MoneyText(pack.Price.empty() ? 0 : pack.Price[0]));
    cell.grey = isFree && !isFreeNow && !DiamondShop::GetFilmsLeft();
    OnTap(cell, [this, &pack]() -> eng::Task<> {
        co_await Buy(pack);
        isStale_ = true;
    });
}

void ShopPresenter::ShowGoods() {
    std::vector<DailyGoods> all;
    const auto& goods = ShopManager::Ins().GetDailyShopGoods();
    for (int i = 0; i < std::ssize(goods); i++)
        if (const auto show = ShopManager::ShowOf(goods[std::size_t(i)]))
            all.push_back({i, goods[std::size_t(i)], *show});
    view->goods->setItems(all, [this](eng::ui::Component& cell, const DailyGoods& each) { FillGoods(cell, each); });
    const bool hasGift = std::ranges::any_of(all, [](const DailyGoods& each) { return each.show.CurrencyType == 0; });
    const bool isCalling = hasGift && ShopManager::Ins().GetDiamondGift() != ShopManager::Gift::Gone;
    SetDot(EShopModule::DailyShop, isCalling ? Calls : Nothing);
}

void ShopPresenter::FillGoods(eng::ui::Component& cell, const DailyGoods& goods) {
    enum State { ForMoney, SoldOut, ForFilm, Free };
    using Gift = ShopManager::Gift;
    const DailyShopShow& show = goods.show;
    const bool isGift = show.CurrencyType == 0;
    const Gift gift = ShopManager::Ins().GetDiamondGift();
    const State state = show.ResiduesTimes < 1 ? SoldOut
                        : !isGift              ? ForMoney
                        : gift == Gift::Free   ? Free
                        : gift == Gift::Film   ? ForFilm
                                               : SoldOut;

    FillReward(cell.get<eng::ui::Component>("reward"), show.RewardShow);
    const int left = isGift ? ShopManager::Ins().GetDiamondFilmsLeft() + (state == Free) : show.ResiduesTimes;
    cell.set({{"state", state},
              {"text_name", show.RewardShow.Name},
              {"text_left", state == SoldOut ? "" : eng::fill(Text("Left_Today"), left)},
              {"buy/text_free", state == SoldOut   ? Text("Common_Sold_Out")
                                : state == ForFilm ? fmt::format("🎬 {}/{}", left, GameConfig::Ads::AdDiamondTimes)
                                                   : Text("Common_Free")}});
    auto& discount = cell.get<eng::ui::Component>("discount");
    discount.visible = !isGift && show.Discount < 10;
    discount.set({{"title", eng::fill(Text("SHOP_DISCOUNT"), 100 - 10 * show.Discount)},
                  {"great", show.Discount < greatDiscount}});
    const ItemPrice price{show.CurrencyType == 1 ? ItemId::Gold : ItemId::Diamond,
                          Discounted(show.Price, show.Discount)};
    ShowPrice(cell.get<eng::ui::Component>("buy/price"), price.Item, price.Count, PriceStyle::Tag);
    if (isGift) return OnTap(cell, [show] { return ShopManager::Ins().TakeDiamonds(show); });
    OnTap(cell, [this, goods, price, state]() -> eng::Task<> {
        if (state == SoldOut || SimTools::ExplainLack(price.Item, price.Count, ToTheEnd())) co_return;
        if (co_await ConfirmPurchase(goods.show.RewardShow, price))
            ShopManager::Ins().BuyGoods(goods.place, goods.item);
        isStale_ = true;
    });
}

void ShopPresenter::SetDot(EShopModule module, int state) {
    view->navigation->set(fmt::format("{}/status", sections[int(module)].button), state);
}

void ShopPresenter::Go(EShopModule module, bool isSmooth) {
    if (module == EShopModule::ChapterGift && gifts_.empty())
        return SimTools::ShowStringTipHud("Tips_giftpack_error_1");
    auto& scroll = *view->page->scroll;
    scroll.moveTo({0, WayTo(module) * (scroll.content().y - scroll.view().y)}, isSmooth);
    Choose(module);
}

void ShopPresenter::Choose(EShopModule module) {
    chosen_ = module;
    for (const auto& section : sections)
        view->navigation->set(fmt::format("{}/style", section.button), section.module == module);
}

// From 0 at the top of the page to 1 at its end: the later a section comes, the lower it stands on the screen.
float ShopPresenter::WayTo(EShopModule module) const {
    const char* place = sections[int(module)].place;
    if (!place) return 1;
    const auto& scroll = *view->page->scroll;
    return (view->page->get(place).toNode({}, *view->page).y + scroll.at().y) / scroll.content().y;
}

// Where a button leads him, that one is lit at once.
void ShopPresenter::FollowPage() {
    const auto& scroll = *view->page->scroll;
    if (scroll.isLed()) return;
    const float way = scroll.at().y / std::max(scroll.content().y - scroll.view().y, 1.f) + 0.01f;
    EShopModule now{};
    for (const auto& section : sections)
        if (WayTo(section.module) <= way) now = section.module;
    if (gifts_.empty()) now = std::max(now, EShopModule::Box);
    if (now != chosen_) Choose(now);
}

std::function<void()> ShopPresenter::ToTheEnd() {
    return [shop = eng::Ref<ShopPresenter>(this)] {
        if (shop) shop->Go(EShopModule::DailyShop, true);
    };
}

}
