#include "battle/grid/EquipShop.h"
#include "BattleGame.h"
#include "TestFolder.h"

using namespace DAded;

namespace {
struct Shop : testing::Test {
    TestFolder folder;
    std::unique_ptr<BattleGame> game;
    BaseBattle* battle{};
    XShopManager shop;

    Shop() {
        folder.Write("hotfix/XEquip.csv",
                     "ID^LinkIds^Quality^Type^Special^MaxNum^Probability^Unlock^RandomWave\n\n"
                     "1^saw^1^11^^0^100^0^0\n"
                     "2^saw^2^11^^0^100^0^0\n"
                     "3^^1^9^1;40^1^100^0^0\n"
                     "4^^1^9^^0^100^0^5\n"    // comes later
                     "5^^1^9^^0^100^9^0\n");  // and this one in another chapter
        folder.Write("hotfix/XEquipSynthesis.csv", "ID^TargetID^MainCostID^CostID\n\n1^2^1^1;1\n");
        game = std::make_unique<BattleGame>(folder.path);
        battle = &game->Load();
    }
};
}

TEST_F(Shop, OffersWhatFitsAndKeepsWhatIsLocked) {
    const auto* prop = shop.GetRandomBoxGoods(*battle, 1);
    ASSERT_TRUE(prop);
    EXPECT_EQ(prop->ID, 3);
    const int coins = battle->player.SilverCoin;
    shop.AddAlreadProp(*battle, 3, false);
    EXPECT_EQ(battle->player.SilverCoin, coins + 40);
    EXPECT_FALSE(shop.GetRandomBoxGoods(*battle, 1)) << "one is all that he may have";
    const auto* later = shop.GetRandomBoxGoods(*battle, 5);
    ASSERT_TRUE(later);
    EXPECT_EQ(later->ID, 4);

    shop.Locked = {prop};
    EXPECT_EQ(shop.GetRandomGoods(*battle, 1, 1), shop.Locked);
}

TEST_F(Shop, TwoEqualWeaponsBecomeABetterOneInTheFirstSlot) {
    for (int id : {1, 2, 1}) shop.AddAlreadWeapon(*battle, id);
    EXPECT_FALSE(shop.WeaponMix(*battle, 2));
    EXPECT_EQ(shop.CheckCanMixWeapon(2).cost, -1);
    const auto slots = shop.CheckCanMixWeapon(1);
    EXPECT_EQ(std::pair(slots.main, slots.cost), std::pair(0, 2));
    EXPECT_TRUE(shop.WeaponMix(*battle, 1));
    EXPECT_EQ(shop.Weapons, (std::vector{2, 2}));
    EXPECT_FALSE(shop.WeaponMix(*battle, 1));
    EXPECT_EQ(shop.RemoveWeapon(1), -1);
    EXPECT_EQ(shop.RemoveWeapon(2), 0);
}
