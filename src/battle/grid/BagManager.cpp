#include "battle/scene/BaseBattle.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/settings/SettingManager.h"
#include "meta/tables/DataManager.h"

#include <cmath>
#include <fmt/format.h>

namespace DAded {
using eng::Int2;
using Place = BagGrid::Place;
using Drop = BagGrid::Drop;
using Piece = BagGrid::Piece;

namespace {
// In single precision, as the tables were balanced: at a discount of 4000 a price of 25 is 16.
int Discounted(int price, int discount) {
    return std::max(0, int(std::ceil((float(discount) / -10000 + 1) * float(price))));
}

int PriceOf(const RoleEntity& role, bool isSale) {
    if (const auto* row = role.SpecialItemCfg)
        return Discounted(isSale ? row->RecoveryPrice : row->BuyPrice, role.Discount);
    if (!role.HeroFightCfg) return 0;
    const auto& prices = isSale ? role.HeroFightCfg->RecoveryPrice : role.HeroFightCfg->BuyPrice;
    const std::size_t star = std::size_t(std::max(role.Item.Star, 1)) - 1;
    return star < prices.size() ? Discounted(prices[star], role.Discount) : 0;
}

bool CanFight(const RoleEntity& role) { return role.Hero && role.Item.FrozenRound <= 0; }

// Who can stand at the wall: in the garden or the basket, or on the shelf and not too dear.
bool HasAnybody(const BaseBattle& battle) {
    for (const Place place : {Place::Grid, Place::Storage, Place::Row})
        for (const Piece* piece : battle.grid.In(place))
            if (CanFight(*piece) && battle.bag.CanPickUp(battle, *piece)) return true;
    return false;
}
}

// The size of the grid belongs to the kind of battle, its holes to the level.
void BagManager::InitBag(BaseBattle& battle, bool isOpen) {
    const auto& rules = battle.Rules;
    if (!rules.Grid) return;
    const auto setting = DataManager::GlobalCfgs(*rules.Grid);
    IntRows sizes;
    if (*rules.Grid == GlobalConfig::FightPassGrid) {  // for each stage both sizes, as texts
        for (const auto& text : setting.TextRows().at(std::size_t(rules.Stage))) {
            const auto comma = text.find(',');
            sizes.push_back({std::stoi(text.substr(0, comma)), std::stoi(text.substr(comma + 1))});
        }
    } else {
        sizes = setting.IntRows();
    }
    const Int2 size{sizes.at(1).at(0), sizes.at(1).at(1)};
    const bool isAllOpen =
        *rules.Grid != GlobalConfig::FightPassGrid && battle.player.attributes.GetValue(AttrType::UnlockAllGrid) > 0;
    const auto* level = battle.BattleData.BattleType == CombatType::Main
                            ? TableManager::Ins().Find<XLevelCfg>(battle.BattleData.BattleId)
                            : nullptr;
    const Int2 open = isAllOpen ? size : Int2{sizes.at(0).at(0), sizes.at(0).at(1)};
    battle.grid.Build(size, isOpen ? open : Int2{}, level ? level->InitUnlockGrid : IntRows{});
}

void BagManager::Resume(BaseBattle& battle, int videosUsed) {
    InitBag(battle, false);
    adRefreshSumTimes_ = videosUsed;
    isResumed_ = true;
}

void BagManager::StartBag(BaseBattle& battle, OpenBagMode mode) {
    if (battle.IsFinished()) return;
    if (!battle.grid.Size().x) InitBag(battle);
    battle.isPumpkinNight = false;  // until heroes bring it back
    Works.clear();
    Counted.clear();
    itemRefreshWaveTimes_ = adRefreshWaveTimes_ = 0;
    if (!std::exchange(isResumed_, false)) {  // else he has had his coins, and his offers
        GuideCoins(battle);
        PayInterest(battle);
        Offer(battle, battle.offers.CalRandoms(battle, -1, std::exchange(owesRound_, false)), 1);
    }
    DoWorks(battle, mode);
}

void BagManager::PayInterest(BaseBattle& battle) {
    const int rate = battle.player.attributes.GetValue(AttrType::Accrual);
    const int gain = int(float(rate) / 10000 * float(battle.player.SilverCoin));
    if (rate < 1 || gain < 1) return;
    ChangeSilverCoin(battle, gain);
    battle.effects.Show({.kind = Cue::Accrual, .number = double(gain)});
}

void BagManager::GuideCoins(BaseBattle& battle) {
    const auto& guide = GuideManager::Ins();
    const auto& coins = GameConfig::Guide::AddCoinWithLayer;
    const std::size_t wave = std::size_t(battle.waves.CurrentWaveIndex);
    if (guide.CheckSystemGuide() && !guide.CheckGuideCombatComplete() && wave < coins.size())
        ChangeSilverCoin(battle, coins[wave]);
}

// New offers take the place of the old ones. What was bought and left in the row is sold.
void BagManager::Offer(BaseBattle& battle, const std::vector<BagItem>& items, int reason) {
    ClearRow(battle);
    ta::ChallengeShopRefresh report;
    report.refresh_type = reason;
    for (const BagItem& item : items) {
        RoleEntity role = battle.offers.MakeRole(battle, item);
        if (!role.Hero && !role.SpecialItemCfg) continue;
        const Piece& piece = battle.grid.Add(std::move(role));
        report.refresh_result.push_back(piece.Hero ? piece.Hero->ID : item.Id);
    }
    if (battle.BattleData.BattleType == CombatType::PVP) return;
    report.level_type = battle.Rules.LevelType;
    report.chapter_id = battle.BattleData.BattleId;
    report.level_wave = battle.ReportedWave();
    TASDK::Ins().Track(report);
}

void BagManager::ClearRow(BaseBattle& battle) {
    const auto row = battle.grid.In(Place::Row);
    SelectPoolItems.clear();
    for (Piece* piece : row) {
        const bool isSold = piece->Item.IsBuy && !piece->Item.IsAd;
        SelectPoolItems.push_back(piece->Item);
        SelectPoolItems.back().IsBuy &= !isSold;
        if (isSold)
            Sell(battle, *piece);
        else
            battle.grid.Forget(*piece);
    }
}

void BagManager::EndBag(BaseBattle& battle) {
    battle.grid.OpenLaid();
    Collect(battle);
    ClearRow(battle);
    Sprouts.clear();
}

void BagManager::Collect(BaseBattle& battle, int most) {
    const int coins = std::min(most, inPurses_);
    inPurses_ -= coins;
    ChangeSilverCoin(battle, coins);
}

bool BagManager::CanPickUp(const BaseBattle& battle, const Piece& piece) const {
    return piece.Item.IsAd || battle.player.SilverCoin >= BuyNeedPrice(piece);
}

int BagManager::DiscountOn(const BaseBattle& battle, const RoleEntity& role) const {
    const auto& attributes = battle.player.attributes;
    return attributes.GetValue(AttrType::FightShopDiscount) +
           (role.Hero ? attributes.GetValue(AttrType::FightShopPlantDiscount) : 0);
}

int BagManager::BuyNeedPrice(const RoleEntity& role) const { return role.Item.IsBuy ? 0 : PriceOf(role, false); }

int BagManager::SellPrice(const RoleEntity& role) const { return role.Item.IsGift ? 0 : PriceOf(role, true); }

// What is dropped anywhere but on the row is bought with it, and so are both of two offers that merge.
int BagManager::PriceOfDrop(const Drop& drop, Place place) const {
    if (drop.piece->IsCell() ? drop.what != Drop::Laid : drop.what == Drop::ToRow && place != Place::Storage) return 0;
    if (drop.what == Drop::Back || drop.piece->Item.IsAd) return 0;
    return BuyNeedPrice(*drop.piece) + (drop.what == Drop::Mixed ? BuyNeedPrice(*drop.onto) : 0);
}

Drop BagManager::Try(const BaseBattle& battle, Piece& piece, Place place, Int2 at, Piece* under) const {
    Drop drop = battle.grid.Try(piece, place, at, under);
    if (PriceOfDrop(drop, place) <= battle.player.SilverCoin) return drop;
    const Int2 behindAll{int(battle.grid.In(Place::Row).size()), 0};
    drop = battle.grid.Try(piece, Place::Row, place == Place::Row ? at : behindAll);
    drop.tip = "Tips_item_error_1";
    return drop;
}

Drop BagManager::LetGo(BaseBattle& battle, Piece& piece, Place place, Int2 at, Piece* under) {
    if (piece.place == Place::Apart) return {};  // it was merged or sold while a finger held it
    const Drop drop = Try(battle, piece, place, at, under);
    if (const int price = PriceOfDrop(drop, place)) {
        Pay(battle, price);
        piece.Item.IsBuy = true;
        if (drop.what == Drop::Mixed) drop.onto->Item.IsBuy = true;
    }
    battle.grid.Do(drop);
    if (drop.what == Drop::Mixed) drop.onto->Discount = DiscountOn(battle, *drop.onto);
    return drop;
}

// The first refresh of a battle is free, and each further one of a wave dearer than the last.
int BagManager::GetItemPrice(const BaseBattle& battle) const {
    const auto& attributes = battle.player.attributes;
    if (freeRefreshTimes_ < attributes.GetValue(AttrType::FreeShop)) return 0;
    const auto setting = DataManager::GlobalCfgs(GlobalConfig::FightShopRefreshPrice);
    const int price = Discounted(setting.Int(0) + setting.Int(1) * itemRefreshWaveTimes_,
                                 attributes.GetValue(AttrType::FightShopRefreshDiscount));
    const bool isStuck = price > battle.player.SilverCoin && !inPurses_ && !HasAnybody(battle);
    return isStuck ? 0 : price;  // else he could only give up
}

int BagManager::VideosLeft() const {
    return DataManager::GlobalCfgs(GlobalConfig::GridAdRefreshMaxTimes).Int() - adRefreshSumTimes_;
}

bool BagManager::CheckHasAdTimesWithWave(const BaseBattle& battle) const {
    return VideosLeft() > 0 && (adRefreshWaveTimes_ == 0 || battle.Rules.PacksOnce);
}

bool BagManager::Refresh(BaseBattle& battle, bool byVideo) {
    bool isHelp{};  // for a player who has nobody
    if (byVideo) {
        if (!CheckHasAdTimesWithWave(battle)) return false;
        adRefreshSumTimes_++;
        adRefreshWaveTimes_++;
        if (battle.InBattle()) return owesRound_ = true;  // it came late: he packs again after this wave
    } else {
        const int price = GetItemPrice(battle);
        if (!Pay(battle, price)) return false;
        const bool isFree = freeRefreshTimes_ < battle.player.attributes.GetValue(AttrType::FreeShop);
        isHelp = !price && !isFree;
        if (!isHelp) (price ? itemRefreshWaveTimes_ : freeRefreshTimes_)++;
    }
    Offer(battle, battle.offers.CalRandoms(battle, -1, byVideo), byVideo ? 3 : 2);
    if (isHelp && !HasAnybody(battle)) {  // the first one comes for nothing
        const auto& row = battle.grid.In(Place::Row);
        const auto first = std::ranges::find_if(row, [](const Piece* piece) { return CanFight(*piece); });
        if (first != row.end()) (*first)->Item.IsBuy = (*first)->Item.IsGift = true;
    }
    return true;
}

void BagManager::Sell(BaseBattle& battle, Piece& piece) {
    if (piece.place == Place::Apart || piece.place == Place::Laid) return;  // it was used up meanwhile
    ChangeSilverCoin(battle, SellPrice(piece));
    battle.grid.Remove(piece);
}

void BagManager::ReportPurchases(const BaseBattle& battle) const {
    if (battle.BattleData.BattleType == CombatType::PVP) return;
    ta::ChallengeShopBuy report;
    report.level_type = battle.Rules.LevelType;
    report.chapter_id = battle.BattleData.BattleId;
    report.level_wave = battle.ReportedWave();
    for (const Piece* piece : battle.grid.In(Place::Grid))
        if (piece->Item.FrozenRound <= 0)
            report.xhero_list.push_back(
                fmt::format("{};{}", piece->Hero ? piece->Hero->ID : piece->Item.Id, piece->Item.Star));
    const auto open = battle.grid.Opened();
    report.grid_have = int(open.size());
    report.grid_no_use = int(std::ranges::count_if(open, [&](eng::Int2 cell) { return !battle.grid.At(cell); }));
    report.awaked_skill_id = GetBagRoleBondsSkillListIds(battle);
    TASDK::Ins().Track(report);
}

std::vector<int> BagManager::GetBagRoleBondsSkillListIds(const BaseBattle& battle) const {
    std::vector<int> counted, bonds;  // counted: heroes whose bond is in it
    for (const RoleEntity* role : GetInBagRoles(battle)) {
        const auto& link = role->Hero->LinkSkilledID;
        if (!link.IsInUse || std::ranges::find(counted, role->Hero->ID) != counted.end() ||
            battle.CheckHeroNumWithStart(link.Star, role->Hero->ID, false) < link.Heroes)
            continue;
        const auto* card = TableManager::Ins().Row<SkillListCfg>(link.Card);
        if (!card || card->SkillEffect.empty()) continue;
        counted.push_back(role->Hero->ID);
        bonds.push_back(link.Card);
    }
    return bonds;
}

// The first two that can merge, those on the grid first. Nothing: Drop::Back.
Drop BagManager::AutoMixOne(BaseBattle& battle) {
    const int below = SettingManager::Ins().Data().BagAutoMixState + 2;
    std::vector<Piece*> pieces;
    for (const Place place : {Place::Grid, Place::Row, Place::Storage})
        for (Piece* piece : battle.grid.In(place))
            if (piece->Item.IsBuy && piece->CanMix()) pieces.push_back(piece);
    for (Piece* piece : pieces) {
        if (piece->Item.Star >= below) continue;
        for (Piece* other : pieces) {
            if (other == piece || !piece->MixesWith(*other)) continue;
            Drop drop{.what = Drop::Mixed, .piece = other, .onto = piece};
            battle.grid.Do(drop);
            piece->Discount = DiscountOn(battle, *piece);
            drop.bond = battle.grid.BondOf(*piece);
            return drop;
        }
    }
    return {};
}

bool BagManager::OneKeyMix(BaseBattle& battle) {
    bool hasMixed = false;
    while (AutoMixOne(battle).what == Drop::Mixed) hasMixed = true;
    return hasMixed;
}

std::vector<const RoleEntity*> BagManager::GetInBagRoles(const BaseBattle& battle) const {
    std::vector<const RoleEntity*> heroes;
    for (const Piece* piece : battle.grid.In(Place::Grid))
        if (piece->Hero && piece->Item.FrozenRound <= 0) heroes.push_back(piece);
    return heroes;
}

}
