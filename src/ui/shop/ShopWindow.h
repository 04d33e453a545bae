#pragma once

#include "framework/UIManager.h"
#include "meta/shop/ShopManager.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class ShopView : public BaseView {
public:
    ResourcesBar money{this};
    Child<eng::ui::Component> page{this, "com_shop"};
    Child<eng::ui::Component> stage{this, "com_shop/stage"};
    Child<eng::ui::List> gifts{this, "com_shop/stage/com_chapter_gift/list_gift"};
    Child<eng::ui::List> boxes{this, "com_shop/paper/list_box"};
    Child<eng::ui::List> diamonds{this, "com_shop/paper/list_diamond"};
    Child<eng::ui::List> gold{this, "com_shop/paper/list_gold"};
    Child<eng::ui::List> goods{this, "com_shop/paper/list_daily_goods"};
    Child<eng::ui::Component> navigation{this, "com_navigation"};
};

// The store behind its tab: one long page of five sections, with a strip below it that leads to each.
class ShopPresenter : public BasePersenter<ShopView> {
public:
    void OnCreated() override;
    void OnOpened();
    void OnClosed() override;
    void OnUpdate(float) override;

    void Lead(EShopModule);  // there, as soon as the page is shown

private:
    struct DailyGoods {
        int place{};  // among those of today
        DailyShopItem item{};
        DailyShopShow show{};
    };
    void Refresh();
    void ShowGifts();
    void FollowGift();
    void ShowBoxes();
    void FillBox(eng::ui::Component&, TreasureBoxType);
    void Open(TreasureBoxType, int times);
    void ShowPacks();
    void FillPack(eng::ui::Component&, const ShopResourceCfg&);
    void ShowGoods();
    void FillGoods(eng::ui::Component&, const DailyGoods&);
    void FollowPage();
    void Go(EShopModule, bool isSmooth);
    float WayTo(EShopModule) const;
    void Choose(EShopModule);
    void SetDot(EShopModule, int state);
    std::function<void()> ToTheEnd();  // of the page, where money can be had

    std::optional<EShopModule> wanted_;
    EShopModule chosen_{EShopModule::Box};
    std::vector<GiftStruct> gifts_;
    int gift_{-1};  // the one that is seen
    double hopAt_{};
    bool isStale_{};
    std::array<eng::Sub, 3> subs_;
};

}
