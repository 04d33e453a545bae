#include "ui/battle/BagWindow.h"

#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/sdk/TAParams.h"
#include "data/sdk/TASDK.h"
#include "framework/WindowExample.h"
#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/BagAdWindows.h"
#include "ui/battle/XCommonTools.h"
#include "ui/battle/XRoleDetailWindow.h"
#include "ui/common/Text.h"

#include <cmath>
#include <fmt/format.h>

namespace DAded {
using Piece = BagGrid::Piece;
using Drop = BagGrid::Drop;
using Sound = SoundNameDefine;

WINDOW(Bag, "X_BagWin", UILayer::BaseWin, CacheTime::Max, {.deafFor = .5f})
EXAMPLE(Bag, &Fought())

namespace {
constexpr float cameraTime = .5f;  // seconds to the backpack, and back: as long as the transition "Close"
constexpr float foot = .9f;        // of the wall, below its middle
}

eng::Task<> PackBackpack(BaseBattle& battle, OpenBagMode) {
    SoundManager::Ins().PlayBgm(Sound::BattleBagGroundMusic, true);
    return UIManager::Ins().ShowWindowAsync<BagPresenter>(&battle);
}

void BagPresenter::OnCreated() {
    field_ = new BagField;
    view->content->add(*field_);
    view->content->setIndex(*field_, 0);
    field_->Tapped = [this](Piece& piece) {
        if (guide_->MayTap()) ShowInfo(piece);
    };
    field_->Dropped = [this](const Drop& drop) {
        if (drop.bond) ShowBond(drop.onto ? *drop.onto : *drop.piece, drop.bond);
        if (drop.what == Drop::Laid && drop.piece->Item.IsAd) WatchFor(*drop.piece);
        Refresh();
    };
    field_->MayLift = [this](const Piece& piece) { return guide_->MayLift(piece); };
    field_->MustMerge = [this] { return guide_->MustMerge(); };
    field_->MayMoveBeds = [this] { return guide_->MayMoveBeds(); };
    OnTap(*view->itemRefresh, [this] { return OnRefresh(); });
    OnTap(*view->adRefresh, [this] { return OnAdRefresh(); });
    OnTap(*view->mix, [this] { return OnMixRefresh(); });
    OnTap(*view->start, [this] { OnStart(); });
    auto& comes = view->content->transition("Confirm");
    view->content->pages("state").changed.set([&comes](int isLaying) {
        if (isLaying) comes.play();
    });
    OnTap(*view->sure, [this, &comes] {
        if (comes.playing()) return;  // nobody has meant it yet
        field_->FinishLaying();
        Refresh();
        eng::ins<eng::ui::Ui>().dropEcho();  // where he has touched, the wave begins now
    });
    NameButton(*view->itemRefresh, "GetGuideItemRefreshBtn", "OnGuideItemBtnClick");
    NameButton(*view->start, "GetGuideStartBtn", "OnGuideStartClick");
    NameButton(*view->sure, "GetGuideSureBtn", "OnGuideSureClick");
}

void BagPresenter::OnOpened(BaseBattle* battle) {
    battle_ = battle;
    if (const auto* camera = eng::ins<eng::Scene>().camera()) home_ = camera->object->at;
    view->content->y = 0;
    view->hp->alpha = 1;
    view->start->set("place", battle->Summary().title);
    field_->Open(*battle);
    guide_.emplace(*field_, *battle);
    Refresh();
    view->tasks.start(PlayWorks());
}

void BagPresenter::OnClosed() {
    guide_.reset();
    field_->Close();
    battle_ = nullptr;
    view->content->visible = false;  // without its battle, half of it would be missing
    if (auto* camera = eng::ins<eng::Scene>().camera()) camera->object->at = home_;
}

void BagPresenter::OnUpdate(float dt) {
    if (!battle_) return;
    field_->width = view->content->width;
    field_->height = view->content->height;
    field_->Move(dt);
    if (!view->shown()) return FollowWall();
    constexpr float onLeaves = 98, belowPlank = 152;
    view->hp->y = std::max(field_->Plan().wall - onLeaves, eng::ins<eng::ui::Ui>().root().safeTop() + belowPlank);
    view->hp->visible = !field_->IsLaying();
    view->content->pages("state").set(field_->IsLaying());
    if (coins_ != battle_->player.SilverCoin || held_ != field_->Held()) Refresh();
    LookAtWall(dt);
    guide_->Look();
}

// The view glides down until the wall stands above the garden.
void BagPresenter::LookAtWall(float dt) {
    const Fighter* wall = battle_->fighters.Wall();
    auto* camera = eng::ins<eng::Scene>().camera();
    if (!wall || !camera) return;
    const auto& root = eng::ins<eng::ui::Ui>().root();
    const float miss = wall->at.y - foot - root.toWorld({0, field_->Plan().wall}).y;
    camera->object->at.y += miss * (1 - std::exp(-dt * 5 / cameraTime));
}

// On the way back the garden stays below the wall, with all who stand in it.
void BagPresenter::FollowWall() {
    const Fighter* wall = battle_->fighters.Wall();
    const auto& root = eng::ins<eng::ui::Ui>().root();
    if (wall) view->content->y = root.fromWorld({0, wall->at.y - foot, 0}).y - field_->Plan().wall;
}

void BagPresenter::Refresh() {
    const BagManager& bag = battle_->bag;
    coins_ = battle_->player.SilverCoin;
    held_ = field_->Held();
    const int price = bag.GetItemPrice(*battle_);
    const bool canPay = battle_->player.SilverCoin >= price, hasVideo = bag.CheckHasAdTimesWithWave(*battle_);
    view->itemRefresh->visible = canPay || !hasVideo;
    view->adRefresh->visible = !view->itemRefresh->visible;
    view->itemRefresh->set({{"state", price > 0}, {"priceState", !canPay}, {"price/item_num", price}});
    view->adRefresh->set({{"icon", CheckCombatAd() ? "Common/bag_film" : "Common/update"},
                          {"old/title", fmt::format("🪙 {}", price)}});
    view->mix->visible = PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::AutoMixLevel);
    view->content->set("alone", !view->mix->visible);
    view->mix->pages("state").set(bag.isMixAd || !CheckCombatAd());

    if (const Fighter* wall = battle_->fighters.Wall()) {
        // It keeps its wounds, and those that a level begins with, and grows with the heroes behind it.
        const bool isFirst = !wall->lastWaveMaxHP;
        const int had = isFirst ? wall->Value(AttrType::HP) : wall->lastWaveHP,
                  mostThen = isFirst ? wall->Value(AttrType::MaxHP) : wall->lastWaveMaxHP;
        auto heroes = bag.GetInBagRoles(*battle_);
        std::erase(heroes, held_);  // it shows what he gives: he stands nowhere yet
        const int most = MaxHPWith(*battle_, heroes);
        const int life = std::min(most, had + std::max(0, most - mostThen));
        const auto shown = [&](int health) {
            return CommonTools::FormatNum(std::int64_t(battle_->GetWallHPRate() * health));
        };
        view->hpText->text = shown(life) + "/" + shown(most);
    }
}

eng::Task<> BagPresenter::PlayWorks() {
    co_await eng::delay(600, eng::Clock::Real);
    for (const BagManager::Work& work : std::vector(battle_->bag.Works)) {
        const float seconds = field_->BeginWork(work);
        if (const auto purse = work.coins ? field_->PlaceOf(*work.by) : std::nullopt) {
            const Vec2 at = eng::ins<eng::ui::Ui>().root().toWorld(*purse).xy();
            battle_->effects.Show({.kind = Cue::CoinFlight, .at = at, .number = double(work.coins)});
            SoundManager::Ins().PlayEft(Sound::GetCoins);
            view->tasks.start(Collect(work.coins));
        }
        co_await eng::delay(int(seconds * 1000), eng::Clock::Real);
        field_->EndWork(work);
        if (work.bond) ShowBond(*work.on, work.bond);
    }
}

eng::Task<> BagPresenter::Collect(int coins) {
    co_await eng::delay(int(Cue::coinSeconds * 1000));
    battle_->bag.Collect(*battle_, coins);
}

// ---- A tap on a piece ----

void BagPresenter::ShowInfo(Piece& piece) {
    if (piece.Item.IsAd) return WatchFor(piece);
    if (piece.Hero && piece.Item.FrozenRound <= 0) {
        const auto sell = [this, &piece] {
            if (piece.place == BagGrid::Place::Apart) return;
            const auto at = field_->PlaceOf(piece);
            if (at) field_->Gain(*at, battle_->bag.SellPrice(piece));
            battle_->bag.Sell(*battle_, piece);
            Refresh();
        };
        UIManager::Ins().ShowWindow<XRoleDetailPresenter>(battle_, &piece, std::function<void()>(sell));
    } else if (piece.SpecialItemCfg && piece.Item.Type != EBagItemType::Cell) {
        field_->Tell(piece, Text(piece.SpecialItemCfg->NameKey), Text(piece.SpecialItemCfg->DescKey));
    }
}

// A piece that costs a video. Each request knows its own: another one may be tapped before the film is over.
void BagPresenter::WatchFor(Piece& piece) {
    view->tasks.start([](BagPresenter& self, Piece& piece) -> eng::Task<> {
        if (!co_await WatchInBattle(*self.battle_, EAdFor::Cells, "AD_WATCH_Grid",
                                    [&piece] { piece.Item.IsAd = false; }) &&
            piece.place == BagGrid::Place::Laid)
            self.battle_->bag.LetGo(*self.battle_, piece, BagGrid::Place::Row);
        self.Refresh();
    }(*this, piece));
}

void BagPresenter::ShowBond(const Piece& piece, int card) {
    const auto at = field_->PlaceOf(piece);
    if (at && battle_->IsCanAddBonds(piece.Hero->ID)) XCommonTools::ShowBond(*view->bond, *at, *piece.Hero, card);
}

// ---- The buttons ----

eng::Task<> BagPresenter::OnRefresh() {
    if (battle_->player.SilverCoin < battle_->bag.GetItemPrice(*battle_)) {
        SimTools::ShowStringTipHud("Tips_item_error_1");
        co_return;
    }
    co_await field_->Cover();
    if (!battle_->bag.Refresh(*battle_)) co_return;  // he has bought something in the meantime
    field_->Renew();
    Refresh();
    eng::ins<eng::ui::Ui>().dropEcho();  // he would pay for the next ones before he has seen these
}

eng::Task<> BagPresenter::OnAdRefresh() {
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_refresh_shop"});
    if (!battle_->bag.CheckHasAdTimesWithWave(*battle_)) {
        SimTools::ShowStringTipHud("Fight_Main_20");
        co_return;
    }
    const auto isWanted = std::make_shared<bool>();
    co_await UIManager::Ins().ShowWindowAsync<BagAdRefreshPresenter>(battle_, isWanted);
    if (!*isWanted) co_return;
    BaseBattle& battle = *battle_;
    if (!co_await WatchInBattle(battle, EAdFor::Backpack, "", [&battle] { battle.bag.Refresh(battle, true); }))
        co_return;
    field_->Renew();
    Refresh();
}

eng::Task<> BagPresenter::OnMixRefresh() {
    BaseBattle& battle = *battle_;
    if (!battle.bag.isMixAd && !co_await WatchInBattle(battle, EAdFor::Backpack, "AD_WATCH_AutoMerge",
                                                       [&battle] { battle.bag.isMixAd = true; }))
        co_return;
    bool hasMixed = false;
    for (Drop drop; (drop = battle.bag.AutoMixOne(battle)).what == Drop::Mixed; hasMixed = true) {
        field_->Merged(drop);
        if (drop.bond) ShowBond(*drop.onto, drop.bond);
        Refresh();
        co_await eng::nextFrame();
    }
    if (!hasMixed) SimTools::ShowStringTipHud("Hero_19");
    Refresh();
}

void BagPresenter::OnStart() {
    const auto heroes = battle_->bag.GetInBagRoles(*battle_);
    if (heroes.empty()) return SimTools::ShowStringTipHud("Tips_fight_1");
    battle_->bag.ReportPurchases(*battle_);
    field_->Leave();
    if (auto* camera = eng::ins<eng::Scene>().camera()) eng::moveTo(*camera->object, home_, cameraTime);
    Close();
}

}
