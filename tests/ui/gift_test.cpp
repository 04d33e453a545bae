#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "engine/play/test.h"
#include "meta/common/Displays.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/ShopTables.h"
#include "TestFolder.h"
#include "ui/common/Cells.h"

using namespace ZavUroz;

// A row says what a pack holds and costs, and tells a tap on a reward from one on the pack.
TEST(GiftRow, ShowsAndHears) {
    TestFolder folder;
    folder.Write("data/hotfix/MoneyTemplate.csv", "ID^Price\n^\n7^4.5\n");
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Stall^Price\n^^^\n1^2^1^0\n2^2^2^1;7\n");
    folder.Write("data/hotfix/Global.csv", "ID^Key^Num\n^^\n1^DailyFreeTimes^1\n");
    eng::App app({.data = folder.path + "/data", .scene = ""});
    eng::make<Tessel::LocalDataManager>();
    MainGame::LanguageManager::Ins();
    auto& ui = eng::ins<eng::ui::Ui>();
    ASSERT_TRUE(ui.loadPackage("Common"));

    const auto pack = [](int id, int left) {
        return GiftStruct{id, Tessel::TableManager::Ins().Row<ShopGiftPackCfg>(id), left, {}, false};
    };
    GiftStruct free = pack(1, 2), money = pack(2, 1);
    free.RwdDic[100001] = 500;
    for (int item : {100002, 100003, 100127, 100001}) money.RwdDic[item] = 5;
    GiftStruct gone = money;
    gone.ResidueNum = 0;

    std::vector<int> taken, explained;
    Displays::Ins().Explain = [&](int id, eng::Vec2, const auto&) { explained.push_back(id); };
    std::vector<eng::ui::Component*> rows;
    for (const auto* gift : {&free, &money, &gone}) {
        auto& row = *rows.emplace_back(ui.create("ui://Common/GiftRow"));
        row.y = 300.f * rows.size();
        ui.root().add(row);
        SetGift(row, *gift, 0, [&](const GiftStruct& gift) { taken.push_back(gift.Id); });
    }
    app.step();
    const auto page = [&](int row) { return rows[row]->get<eng::ui::Component>("btn_buy").pages("state").page(); };
    EXPECT_EQ(page(0), 0);
    EXPECT_EQ(page(1), 1);
    EXPECT_EQ(page(2), 2);
    EXPECT_EQ(rows[1]->get<eng::ui::Text>("btn_buy/text_num").text, "$4.50");
    EXPECT_EQ(rows[0]->get<eng::ui::Text>("text_tag").text, "2 left");
    EXPECT_FALSE(rows[0]->get("reward1").visible);
    EXPECT_FALSE(rows[0]->get("btn_buy/ad").visible);

    rows[1]->get("reward2").fireClick();
    EXPECT_TRUE(taken.empty());
    EXPECT_EQ(explained, std::vector{100127});
    rows[1]->get("btn_buy").fireClick();
    EXPECT_EQ(taken, std::vector{2});

    MainGame::PlayerManager::Ins().PlayerData.GiftTimes.Edit()[1] = 1;
    SetGift(*rows[0], free, 1, [](const GiftStruct&) {});
    EXPECT_TRUE(rows[0]->get("btn_buy/ad").visible) << "the next one costs a video";
}
