#include "ui/battle/XMainWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/common/Numbers.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/BondsSkillPopWindow.h"
#include "ui/battle/DevilsField.h"
#include "ui/battle/XCommonTools.h"
#include "ui/battle/XPauseWindow.h"
#include "ui/battle/XPictorialBookWindow.h"
#include "ui/common/Bubble.h"
#include "ui/common/StoryWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>
#include <ranges>

namespace DAded {
using CommonTools::FormatNum;

WINDOW(XMain, "X_MainView", UILayer::PopWin, CacheTime::Max)

namespace {

constexpr int bossWarning = 3000, frenzyWarning = 5000;  // ms of the battle
constexpr float wallBarBelowWall = 14;                   // Figures keep the hats of heroes below the bar

// While the coins of a wave fly, its heroes still stand.
bool IsFight(const BaseBattle& battle) { return battle.BattleState >= EBattleState::Battle || battle.fighters.Hero(); }

// The one of its kind that has come furthest. Null: there is none
const Fighter* Lowest(int monster) {
    const auto* battle = BattleManager::Ins().Battle();
    const Fighter* lowest = nullptr;
    if (battle)
        for (const Group group : {Group::Monsters, Group::Bosses})
            for (const Fighter* each : battle->fighters.All(group))
                if (each->monster && each->monster->ID == monster && !each->IsDead() &&
                    (!lowest || each->at.y < lowest->at.y))
                    lowest = each;
    return lowest;
}

std::optional<eng::Vec2> PlaceOf(const Fighter* who) {
    if (!who) return {};
    const Vec2 at = who->HitPoint();
    return eng::ins<eng::ui::Ui>().root().fromWorld({at.x, at.y, 0});
}

bool Changed(auto& known, const auto& now) {
    if (known == now) return false;
    known = now;
    return true;
}

enum class Layout { Waves, Damage, Score, TwoPlayers, Duel };

// What it shows of each kind of battle
struct Hud {
    CombatType kind{};
    Layout layout{};
    bool hasCoins{true};  // also while they fight
    bool hasBook{};       // of its pests
    bool hasBuffs{};      // the cards of its level
};
constexpr Hud huds[]{
    {.kind = CombatType::Main, .hasBook = true, .hasBuffs = true},
    {.kind = CombatType::DailyChallenge, .hasBook = true},
    {.kind = CombatType::Arena, .layout = Layout::Damage, .hasCoins = false},
    {.kind = CombatType::PPVE, .layout = Layout::TwoPlayers, .hasCoins = false},
    {.kind = CombatType::Devils, .layout = Layout::Score},
    {.kind = CombatType::PVP, .layout = Layout::Duel},
};
const Hud& HudOf(const BaseBattle& battle) {
    static constexpr Hud usual;
    const auto found = std::ranges::find(huds, battle.BattleData.BattleType, &Hud::kind);
    return found == std::end(huds) ? usual : *found;
}

// While he packs, there is no damage yet.
Layout LayoutOf(const BaseBattle& battle) {
    const Layout own = HudOf(battle).layout;
    return own == Layout::Damage && !IsFight(battle) ? Layout::Waves : own;
}

std::string Clock(int seconds, Layout layout) {
    if (seconds < 1 && layout != Layout::Duel) return Text("X_FINISHWIN_16");
    return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

}

void XMainPresenter::OnCreated() {
    auto& windows = UIManager::Ins();
    for (auto* button : {&*view->pause, &*view->arenaPause})
        OnTap(*button, [&windows] { windows.ShowWindow<XPausePresenter>(); });
    OnTap(*view->book, [&windows] { windows.ShowWindow<XPictorialBookPresenter>(); });
    OnTap(*view->speed, [this] { OnClickSpeed(); });
    new DevilsField(*view->content);
    OnTap(*view->buffs, [this] { ShowUntilPress(*view, *view->buffPanel); });
    NameButton(view->content->get("guide"), "GetGuideCenter", "OnGuideCenterClick");
    NameButton(view->content->get("night/BtnDevilsHero"), "GetGuideCallBtn", "OnGuideCallBtn");
    NameButton(view->content->get("night/BtnDevilsSkill"), "GetGuideSkillBtn", "OnGuideSkillBtn");
    NameButton(view->content->get("lab_exp"), "GetGuideDevilCoin", "OnGuideDevilCoin");
    auto& guide = GuideManager::Ins();
    introduced_ = guide.OnPlace(GuidePlace::Monster, [&guide] { return PlaceOf(Lowest(guide.MonsterInGuide())); });
    bookAsked_ = EventController::Ins().on(eng::TextEvent<>{GuideAct::OpenPictorialBook}, [&windows, &guide] {
        const Fighter* pest = Lowest(guide.MonsterInGuide());
        if (pest) BattleManager::Ins().Battle()->targets.ManualOperationTarget = pest->id;
        windows.ShowWindow<XPictorialBookPresenter>(guide.MonsterInGuide());
    });
}

void XMainPresenter::OnOpened() {
    shown_ = {};
    bonds_.Forget();
    HideFight();
    UpdateSpeed();
    if (const auto* battle = BattleManager::Ins().Battle()) {
        view->content->set("state", LayoutOf(*battle));
        ShowElements(*battle);
        ShowLevelBuffs(*battle);
        if (HudOf(*battle).layout == Layout::TwoPlayers) ppve_.Open(view->content->get<eng::ui::Component>("two"));
    }
}

void XMainPresenter::OnUpdate(float) {
    const auto* battle = BattleManager::Ins().Battle();
    if (!battle) return;
    // Nobody leaves what is decided, or has to hurry.
    view->pause->visible = view->arenaPause->visible = view->time->visible = !battle->IsFinished();
    if (battle->IsFinished()) view->book->visible = view->speed->visible = false;
    ShowCounters(*battle);
    if (HudOf(*battle).layout == Layout::TwoPlayers) {
        view->content->get("two").visible = battle->BattleState != EBattleState::CombineHero;
        ppve_.Show(*battle, *view->wall);
    }
    if (Changed(shown_.isPumpkinNight, battle->isPumpkinNight && IsFight(*battle))) ShowPumpkin(shown_.isPumpkinNight);
    if (Changed(shown_.isFight, IsFight(*battle))) shown_.isFight ? ShowFight() : HideFight();
    if (shown_.isFight) {
        ShowWall(*battle);
        bonds_.Show(*battle, *view->bonds);
        LookAtPests(*battle);
    }
    for (const Cue& cue : battle->effects.OfThisFrame()) Notice(*battle, cue);
}

void XMainPresenter::ShowCounters(const BaseBattle& battle) {
    const bool isOne = battle.Rules.PacksOnce;  // nobody packs between its waves
    const int waves = isOne ? 1 : int(battle.waves.All.size());
    if (Changed(shown_.wave, std::pair(isOne ? 1 : battle.waves.CurrentWaveIndex + 1, waves))) {
        view->wave->text = waves ? eng::fill(Text("X_FINISHWIN_11"), fmt::format("{}/{}", shown_.wave.first, waves))
                                 : battle.Summary().title;
    }
    const bool isPacking = battle.BattleState == EBattleState::CombineHero;
    if (Changed(shown_.isPacking, isPacking) && isPacking) {
        HideBands();  // nobody is left to be warned of
        view->elements->visible = view->elementTip->visible = false;
    }
    const Hud& hud = HudOf(battle);
    const std::int64_t score = battle.result.points;
    const int time = isPacking ? shown_.time : battle.TimeLeft();
    constexpr int last = 10;  // seconds: who has not won a duel by then loses it
    const bool isLate = hud.layout == Layout::Duel && battle.InBattle() && time <= last;
    if (Changed(shown_.isLate, isLate)) view->content->set("plank/late", isLate);
    if (Changed(shown_.time, time)) {
        view->time->text = Clock(time, hud.layout);
        if (isLate) view->content->get<eng::ui::Component>("plank").transition("beat").play();
        if (hud.layout == Layout::Damage && shown_.score != score)
            view->tasks.start(CountUp(std::exchange(shown_.score, score), score));
    }
    if (hud.layout == Layout::Score && Changed(shown_.score, score)) WriteScore(score);
    view->coins->visible = isPacking || hud.hasCoins;
    if (Changed(shown_.coins, battle.player.SilverCoin)) view->coins->set("title", FormatNum(shown_.coins));
    if (Changed(shown_.level, std::pair(battle.player.Lv, battle.player.Exp))) {
        const auto& [level, exp] = shown_.level;
        const auto* row = TableManager::Ins().Find<FightLvCfg>(level);
        view->level->set("medal/text", level);
        view->level->value = row && row->Exp ? exp * 100. / row->Exp : 0;
    }
}

// To the damage of this second in ten steps, unless the next one has come meanwhile.
eng::Task<> XMainPresenter::CountUp(std::int64_t now, std::int64_t to) {
    constexpr int before = 60, between = 50, steps = 10;  // ms
    const std::int64_t step = (to - now) / steps;
    WriteScore(now);
    co_await eng::delay(before, eng::Clock::Real);
    while (now < to && to == shown_.score) {
        now = step ? std::min(to, now + step) : to;
        WriteScore(now);
        co_await eng::delay(between, eng::Clock::Real);
    }
}

void XMainPresenter::WriteScore(std::int64_t score) {
    constexpr std::int64_t manyDigits = 1'000'000;
    constexpr float broad = 388;
    if (score >= manyDigits) view->content->get("n60").width = broad;
    view->score->text = fmt::format("[color=#ffcf5c,#ff8e3b]{}[/color]", score);
}

void XMainPresenter::ShowPumpkin(bool isOpen) {
    auto& pumpkin = *view->pumpkin;
    pumpkin.visible = true;
    pumpkin.transition("shake").stop();
    if (isOpen)
        pumpkin.transition("open").play([&pumpkin] { pumpkin.transition("shake").play(-1); });
    else
        pumpkin.transition("close").play([&pumpkin] { pumpkin.visible = false; });
}

void XMainPresenter::ShowWall(const BaseBattle& battle) {
    const Fighter* wall = battle.fighters.Wall();
    if (!wall) return;
    if (Changed(shown_.isInDanger, XCommonTools::IsInDanger(battle))) {
        auto& beat = view->content->transition("danger");
        shown_.isInDanger ? beat.play(-1) : beat.stop();
    }
    const auto& root = eng::ins<eng::ui::Ui>().root();
    view->wall->y = root.fromWorld({wall->at.x, wall->at.y, 0}).y + wallBarBelowWall;
    wallBar_.Show(*wall, *view->wall);
}

// Between two waves the backpack lies over all that belongs to the fight.
void XMainPresenter::HideFight() {
    for (eng::ui::Node* part :
         std::initializer_list<eng::ui::Node*>{&*view->wall, &*view->level, &*view->speed, &*view->bonds, &*view->book,
                                               &*view->elements, &*view->elementTip})
        part->visible = false;
    HideBands();
    UIManager::Ins().HideWindow<BondsSkillPopPresenter>();
}

void XMainPresenter::ShowFight() {
    const auto* battle = BattleManager::Ins().Battle();
    const bool isDuel = battle && HudOf(*battle).layout == Layout::Duel;  // it has bars of its own
    if (battle) view->content->set("state", LayoutOf(*battle));
    view->wall->visible = view->level->visible = !isDuel;
    view->speed->visible = !isDuel && battle && battle->Rules.HasChosenSpeed;
    view->bonds->visible = true;
    view->elements->visible = view->elements->itemCount() > 0;
    shown_.pests.clear();
    RefreshPictorialShow();
    if (!view->speed->visible || !PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::CombatSpeed) ||
        PlayerManager::Ins().PlayerData.SpeedIndex != 0)
        return;
    auto& campaign = SimDataManager::Ins().LevelDB;
    if (!campaign.IsSpeedPopGuide) {
        campaign.IsSpeedPopGuide = true;
        view->speed->transition("speedDes").play();
    }
    if (!campaign.IsSpeedGuide) view->speed->transition("unlock").play(-1);
}

// ---- Speed ----

void XMainPresenter::UpdateSpeed() {
    const auto& player = PlayerManager::Ins().PlayerData;
    const bool isOpen = PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::CombatSpeed);
    view->speed->set(
        {{"title", "x" + eng::number(player.GetCurShowSpeed())}, {"state", player.GetSpeedIndex()}, {"lock", !isOpen}});
}

void XMainPresenter::OnClickSpeed() {
    auto& hint = view->speed->transition("unlock");
    if (hint.playing()) {
        SimDataManager::Ins().LevelDB.IsSpeedGuide = true;
        hint.stop();
    }
    view->speed->transition("speedDes").stop();
    if (!UIManager::Ins().IsOnlyXMainView()) return;
    SystemUnlockStruct why;
    if (!PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::CombatSpeed, &why)) {
        PlayerManager::Ins().SystemUnlockHud(why, true, true);
        return;
    }
    PlayerManager::Ins().PlayerData.SwitchSpeed();
    if (auto* battle = BattleManager::Ins().Battle()) battle->ApplySpeed();
    UpdateSpeed();
}

// ---- What happens ----

void XMainPresenter::Notice(const BaseBattle& battle, const Cue& cue) {
    switch (cue.kind) {
    case Cue::BossComing:
        if (const auto* boss = TableManager::Ins().Find<XMonsterCfg>(cue.id))
            view->content->set("BossComing/text_who", Text(boss->MonsterDes));
        return ShowBand("BossComing", "BossComing", bossWarning);
    case Cue::EliteComing: return ShowBand("EliteComing", "BossComing", bossWarning);
    case Cue::MonsterFrenzy:
        SoundManager::Ins().PlayEft(SoundNameDefine::BossWarning);
        return ShowBand("MonsterFrenzy", "MonsterRampage", frenzyWarning);
    case Cue::CoinFlight: return FlyCoins(cue);
    case Cue::Accrual:
        view->content->set("text_accrual", fmt::format("+{}", eng::toInt(cue.number)));
        return view->content->transition("accrual").play();
    case Cue::BondReleased: return bonds_.Notice(battle, *view->bonds, cue);
    case Cue::BondFormed:
        if (const Fighter* hero = battle.fighters.Get(cue.who))
            XCommonTools::ShowBond(*view->bondWord, *PlaceOf(hero), *hero->role->Hero, cue.id);
        return;
    case Cue::Music: {
        const auto music = SoundNameDefine(cue.id);
        return SoundManager::Ins().PlayBgm(music, music == SoundNameDefine::BattleBackgroundMusic);
    }
    default: return;
    }
}

// From where they were won to their counter.
void XMainPresenter::FlyCoins(const Cue& cue) {
    constexpr int perPicture = 12, most = 8;
    constexpr float spread = 90, apart = .04f;
    auto& ui = eng::ins<eng::ui::Ui>();
    auto& chance = eng::ins<eng::LookRandom>();
    const eng::Vec2 from = ui.root().fromWorld({cue.at.x, cue.at.y, 0}), to = view->coins->toRoot();
    const auto* battle = BattleManager::Ins().Battle();
    const bool isOver = battle && battle->IsFinished();  // then the battle stands still
    for (int i = 0; i < std::clamp(eng::toInt(cue.number) / perPicture, 1, most); i++) {
        auto* coin = ui.create("ui://X_MainView/Coin");
        if (!coin) return;
        view->content->add(*coin);
        coin->x = from.x + chance.real(-spread, spread);
        coin->y = from.y + chance.real(-spread, spread);
        eng::moveTo(*coin, to, Cue::coinSeconds)
            .clock(isOver ? eng::Clock::Real : eng::Clock::Game)
            .after(apart * float(i))
            .ease(eng::Ease::CubicIn)
            .onDone([coin] { coin->destroy(); });
    }
}

void XMainPresenter::ShowBand(const char* name, const char* transition, int ms) {
    auto& band = view->content->get<eng::ui::Component>(name);
    band.visible = true;
    band.transition(transition).play();
    bands_.start([](eng::ui::Node& band, int ms) -> eng::Task<> {
        co_await eng::delay(ms);
        band.visible = false;
    }(band, ms));
}

void XMainPresenter::HideBands() {
    bands_.cancel();
    for (const char* band : {"BossComing", "EliteComing", "MonsterFrenzy"}) view->content->get(band).visible = false;
}

// ---- What is special about this place ----

void XMainPresenter::ShowElements(const BaseBattle& battle) {
    const auto* map = TableManager::Ins().Find<XMapCfg>(battle.BattleData.MapId);
    std::vector<const XMonsterCfg*> monsters;
    for (const auto& element : map ? map->MapElement : IntRows{}) {
        const auto* monster = element.size() > 1 ? TableManager::Ins().Row<XMonsterCfg>(element[1]) : nullptr;
        const auto isSame = [monster](auto* other) { return other->MonsterName == monster->MonsterName; };
        if (monster && std::ranges::none_of(monsters, isSame)) monsters.push_back(monster);
    }
    view->elements->setItems(monsters, [this](eng::ui::Component& button, const XMonsterCfg* monster) {
        button.set("icon", PathDF::XCommon + monster->HeadIcon);
        OnTap(button, [this, &button, monster] {
            view->elementTip->set("text", Text(monster->MonsterDes));
            view->elementTip->y = button.get("icon").toRoot({1, 1}).y;
            ShowUntilPress(*view, *view->elementTip);
        });
    });
}

void XMainPresenter::ShowLevelBuffs(const BaseBattle& battle) {
    const Ints& cards = battle.BattleData.LevelBuff;
    const bool isSpecial = HudOf(battle).hasBuffs && !cards.empty();
    view->buffPanel->visible = false;
    view->buffs->visible = isSpecial;
    if (!isSpecial) return;
    XCommonTools::ShowCards(view->buffPanel->get<eng::ui::List>("list_buff"), cards);
    view->tasks.start(RevealBuffs());
}

// Once whoever has something to say has said it: the next touch takes it away.
eng::Task<> XMainPresenter::RevealBuffs() {
    co_await eng::delay(1000, eng::Clock::Real);
    co_await eng::until([] { return !UIManager::Ins().GetWindow<StoryPresenter>(); });
    auto& panel = *view->buffPanel;
    panel.scaleX = panel.scaleY = .5f;
    ShowUntilPress(*view, panel);
    co_await eng::scaleTo(panel, {1.1f, 1.1f}, .2f).clock(eng::Clock::Real).finished();
    eng::scaleTo(panel, {1, 1}, .2f).clock(eng::Clock::Real);
}

// ---- Pests that the player has not met ----

void XMainPresenter::LookAtPests(const BaseBattle& battle) {
    if (!HudOf(battle).hasBook) return;
    for (const Group group : {Group::Monsters, Group::Bosses})
        for (const Fighter* each : battle.fighters.All(group)) {
            if (!each->monster || std::ranges::count(shown_.pests, each->monster->ID)) continue;
            shown_.pests.push_back(each->monster->ID);
            view->tasks.start(GuideManager::Ins().CheckMonsterGuide(each->monster->ID, [] {
                const auto* battle = BattleManager::Ins().Battle();
                return battle && battle->InBattle();
            }));
            view->tasks.start(LookForNews(each->monster->ID));
        }
}

// Somebody whom the picture book has not shown yet: its button says so. Whom a boss has called may have no page there.
eng::Task<> XMainPresenter::LookForNews(int monster) {
    if (!co_await GuideManager::Ins().CheckMonsterPictorialPop(monster)) co_return;
    const std::string& name = TableManager::Ins().Row<XMonsterCfg>(monster)->MonsterName;
    if (std::ranges::count(XPictorialBookPresenter::Known(), name, &XMonsterCfg::MonsterName))
        SetPictorialNewShow(true);
}

// ---- For other windows ----

// Beginners get it once they know it: the lesson about a monster opens it for the first time.
void XMainPresenter::RefreshPictorialShow() {
    const auto* battle = BattleManager::Ins().Battle();
    view->book->visible =
        shown_.isFight && battle && HudOf(*battle).hasBook &&
        (SimDataManager::Ins().LevelDB.CurrentLevel > GameConfig::Guide::MonsterGuideLv ||
         !GuideManager::Ins().CheckSystemGuide() || PlayerManager::Ins().PlayerData.IsPictorialBookShow == 1);
}

void XMainPresenter::SetPictorialNewShow(bool isNew) {
    auto& dot = view->book->get("isNew");
    if (dot.visible == isNew) return;
    dot.visible = isNew;
    auto& shake = view->book->transition("anim");
    isNew ? shake.play(-1) : shake.stop();
}

eng::Vec2 XMainPresenter::GetPictorialBtnPos() const { return view->book->toRoot(); }

}
