#include "ui/battle/XScene.h"

#include "battle/scene/BaseBattle.h"
#include "data/ServerDataManager.h"
#include "data/TableManager.h"
#include "framework/Scenery.h"
#include "framework/UIManager.h"
#include "meta/city/Define.h"
#include "meta/common/GameConfig.h"
#include "meta/guide/Define.h"
#include "meta/guide/GuideManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/LevelTables.h"
#include "ui/battle/BagWindow.h"
#include "ui/battle/OpenComicWindow.h"
#include "ui/battle/Prize.h"
#include "ui/battle/SkillSelectionPWindow.h"
#include "ui/battle/SkillSelectionWindow.h"
#include "ui/battle/XMainWindow.h"
#include "ui/battle/XPauseWindow.h"
#include "ui/battle/XPictorialBookWindow.h"
#include "ui/battle/XReliveWindow.h"
#include "ui/campaign/SettlementWindow.h"
#include "ui/city/CityStay.h"
#include "ui/city/LoadingWindow.h"
#include "ui/city/SimScene.h"
#include "ui/city/SwitchSceneWindow.h"
#include "ui/common/GMWindow.h"
#include "ui/common/GuideWindow.h"
#include "ui/common/RewardAnimWindow.h"
#include "ui/common/StoryWindow.h"
#include "ui/duels/XMatchWindow.h"
#include "ui/duels/XPVPMainWindow.h"
#include "ui/duels/XPVPSettlementWindow.h"
#include "ui/duels/XWaveSettlementWindow.h"

#include <fmt/format.h>

namespace DAded {
namespace {
// Any hero of the backpack may say what nobody in particular has to say. The battle goes on once the window has closed.
eng::Task<> TellStory(BaseBattle& battle, int story) {
    std::vector<int> heroes;
    for (const RoleEntity* role : battle.Heroes()) heroes.push_back(role->Hero->ID);
    co_await ZavUroz::TellStory(story, std::move(heroes));
    co_await eng::until([] { return !UIManager::Ins().GetWindow<StoryPresenter>(); });
}

// What grows on the field, and in which light, says its map; it goes up and down with the wall. On the challenge of the
// day the nuisance, the last of its cards, makes the weather over it.
void SpawnGround(const BattleStruct& battle, float raised) {
    auto& scene = eng::ins<eng::Scene>();
    const auto* map = TableManager::Ins().Row<XMapCfg>(battle.MapId);
    auto& ground = scene.spawn(eng::load<eng::Template>("Prefabs/Grounds/" + (map ? map->Name : "")));
    if (battle.BattleType == CombatType::DailyChallenge && !battle.LevelBuff.empty())
        scene.spawn(eng::load<eng::Template>(fmt::format("Prefabs/Days/{}", battle.LevelBuff.back())), &ground);
    ground.add<Edges>();
    ground.at.y = raised;
    if (map) ground.scale = Vec2{1, 1} * map->Scale;
}
}

XScene::XScene(CombatType kind, int level)
    : BaseScene(SceneConfig::CombatSceneName, kind == CombatType::Devils ? "Scenes/Night" : "Scenes/XScene"),
      Kind(kind),
      Level(level) {}

eng::Task<> XScene::ShowTypeLoading(std::string previousScene) { return CoverScreen(std::move(previousScene)); }

void XScene::OnEnter() {
    CityStay::Ins().Report();
    if (Kind != CombatType::Main) return;
    loadingEnd_ = eng::ins<eng::Events>().on(EventConfig::LoadingEnd, [] {
        auto& guide = GuideManager::Ins();
        if (guide.CheckSystemGuide() && !guide.CheckGuideCombatComplete())
            UIManager::Ins().ShowWindow<XOpenComicPresenter>();
        guide.CheckClearGuide();
        guide.X_CheckAndDoGuide(GameConfig::Guide::Guide101);
    });
}

eng::Task<> XScene::OnLoading() {
    auto& loading = LoadingWinTool::Ins();
    loading.SetProgress(60);
    ServerDataManager::Ins().Stop();
    loading.SetProgress(70);
    SoundManager::Ins().PreLoadCombatSound();
    loading.SetProgress(80);
    BaseBattle* battle = BattleManager::Ins().CreateBattle(Kind, Level);
    if (!battle) {
        SceneManager::Ins().LoadScene<SimScene>();
        co_return;
    }
    auto& prompts = BattlePrompts::Ins();
    prompts.Backpack = PackBackpack;
    prompts.ChooseCards = [](BaseBattle& battle, std::vector<SelectableSkill> offer) {
        return battle.cards.kind == SkillSelectionManager::Offer::TwoPlayers
                   ? XSkillSelectionPPresenter::ChooseCards(battle, std::move(offer))
                   : SkillSelectionPresenter::ChooseCards(battle, std::move(offer));
    };
    prompts.Relive = XRelivePresenter::Ask;
    prompts.Settlement = [](BaseBattle& battle) -> eng::Task<> {
        UIManager::Ins().HideWindow<XPausePresenter>();
        UIManager::Ins().HideWindow<XPictorialBookPresenter>();
        UIManager::Ins().HideWindow<GuidePresenter>();  // testers end a battle in the middle of a lesson
        if (battle.BattleData.BattleType == CombatType::PVP) {
            co_await XPVPSettlementPresenter::Settle(battle);
        } else {
            co_await FreePrize(battle);
            co_await WelcomeBee(battle);
            co_await SettlementPresenter::Settle(battle);
        }
        HideScene();  // it is left a frame later, and would flash up
    };
    prompts.Story = TellStory;
    prompts.Tend = [](BaseBattle&) {};  // his fingers do
    DuelPrompts::Ins() = {.Meet = XMatchPresenter::Meet, .RoundOver = XWaveSettlementPresenter::Tell};
    loading.SetProgress(90);
    SpawnGround(battle->BattleData, battle->map.raised);
    co_await battle->Load();
    UIManager::Ins().ShowWindow<XMainPresenter>();
    if (Kind == CombatType::PVP) UIManager::Ins().ShowWindow<XPVPMainPresenter>();
    UIManager::Ins().ShowWindow<RewardAnimPresenter>();
    ShowDeveloperPanel();
    loading.SetProgress(100);
}

void XScene::CloseTypeLoading() { UncoverScreen(); }

void XScene::OnLoadComplete() {
    BaseBattle* battle = BattleManager::Ins().Battle();
    if (!battle) return;
    eng::ins<CommonConfig>().OpenSimState = battle->Rules.Afterwards;
    battle->Begin();
    if (Kind == CombatType::Main)
        EventController::Ins().send(StoryTriggerEvent::StoryTrigger,
                                    StoryTriggered{StoryTriggerType::BATTLELVBEGIN, battle->BattleData.BattleId});
}

// A frame after its end: the HUD still plays the music of it.
void XScene::Update() {
    const BaseBattle* battle = BattleManager::Ins().Battle();
    if (std::exchange(isOver_, battle && battle->IsLeft())) SceneManager::Ins().LoadScene<SimScene>();
}

void XScene::OnExit() { ServerDataManager::Ins().Start(); }

}
