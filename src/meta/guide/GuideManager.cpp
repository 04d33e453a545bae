#include "meta/guide/GuideManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "engine/text.h"
#include "framework/GameFacade.h"
#include "meta/common/GameConfig.h"
#include "meta/common/SimTools.h"
#include "meta/garden/GardenManager.h"
#include "meta/guide/Define.h"
#include "meta/guide/StoryManager.h"
#include "meta/hero/HeroTool.h"
#include "meta/hero/TechnologyData.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/PastWarsManager.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/ShopManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/LevelTables.h"
#include "meta/tasks/TaskManager.h"

#include <fmt/format.h>

using namespace ZavUroz;
using namespace ZavUroz::GameConfig::Guide;
using eng::Clock, eng::delay, eng::Task;

namespace MainGame {
namespace {

enum class GuideType { Story, Map, UI, Chapter };  // GuideConfigCfg.Type

int CurrentLevel() { return SimDataManager::Ins().LevelDB.CurrentLevel; }

bool CanInvent() { return LocalDataManager::Ins().GetData<TechnologyData>().HasCanUnLockNormalTech(); }

bool CanOpenBox() { return ShopManager::GetBoxKeys(TreasureBoxType::Normal) > 0; }
bool CanWinWar() { return PastWarsManager::Ins().CountLeft() > 0; }

// What the city explains, in this order: as soon as it is open, and to somebody who can do it.
struct Feature {
    PlayerSystemUnlock system;
    int step;
    bool (*isReady)(){};
};
const Feature features[]{
    {PlayerSystemUnlock::Garden, GardenGuideId,
     [] { return CurrentLevel() <= 2 && GardenManager::Ins().HasEmptyPot(); }},
    {PlayerSystemUnlock::Hero5, HeroGuideId, HeroTool::HasCanUpgradeHero},
    {PlayerSystemUnlock::Shop, ShopGuideId, CanOpenBox},
    {PlayerSystemUnlock::FightDay, ChallengeGuideId},
    {PlayerSystemUnlock::Power, TalentGuideId, CanInvent},
    {PlayerSystemUnlock::FightPastChallenge, PastWarGuideId, CanWinWar},
};

const GuideConfigCfg* RowOf(int step) { return TableManager::Ins().Find<GuideConfigCfg>(step); }
PlayerDB& Player() { return PlayerManager::Ins().PlayerData; }
void Tell(const char* act) {
    if (act) EventController::Ins().send(eng::TextEvent<>{act});
}

}

void GuideManager::Init() {
    for (const auto& row : DataManager::GlobalCfgs(GlobalConfig::GuideMonster).TextRows())
        if (row.size() == 3)
            monsterGuides_.push_back({.monster = eng::parseInt(row[0]),
                                      .delayMs = eng::clampInt(eng::parseReal(row[1]) * 1000),
                                      .step = eng::parseInt(row[2])});
}

void GuideManager::ExitScene(BaseScene*) { chains_.cancel(); }

bool GuideManager::CheckSystemGuide() const { return eng::ins<CommonConfig>().isGuide; }

// ---- Chains of steps ----

bool GuideManager::DoGuide(int step) {
    if (shown_ || isBetween_ || !RowOf(step)) return false;
    chains_.start(Lead(step));
    return true;
}

// Everybody's first battle begins with step 101. Who has fought without it is older than the tutorial, and knows how.
bool GuideManager::IsVeteran() const {
    return CheckGuideCombatComplete() && !PlayerManager::Ins().CheckGuideComplete(Guide101);
}

bool GuideManager::X_CheckAndDoGuide(int step) {
    if (step >= Guide101 && step <= Guide116 && IsVeteran()) return false;
    return CheckSystemGuide() && !PlayerManager::Ins().CheckGuideComplete(step) && DoGuide(step);
}

Task<> GuideManager::Lead(int id) {
    while (const auto* step = RowOf(id)) {
        eng::log(eng::Level::Log, fmt::format("开始引导：{} (a step of the tutorial begins)", id));
        if (!co_await Show(*step)) co_return;
        if (!PlayerManager::Ins().CheckGuideComplete(id)) OnCompleteGuide(*step);
        if (step->NextId < 1) co_return;
        isBetween_ = true;
        const eng::Defer over{[this] { isBetween_ = false; }};
        co_await eng::until([this] { return !shown_ && !Screen->IsShown() && !StoryManager::Ins().IsTelling(); });
        id = step->NextId;
    }
}

Task<bool> GuideManager::Show(const GuideConfigCfg& step) {
    shown_ = step.ID;
    eng::Defer over{[this] { shown_ = 0; }};
    switch (GuideType(step.Type)) {
    case GuideType::Story: co_return co_await Screen->TellStory(step.StoryId);
    case GuideType::Map: co_return co_await DoMapGuide(step);
    case GuideType::UI: co_return co_await DoUIGuide(step);
    case GuideType::Chapter: co_return co_await Screen->ShowChapter();
    }
    co_return false;
}

void GuideManager::OnCompleteGuide(const GuideConfigCfg& step) {
    Player().ConditionGuideIds.Edit().push_back(step.ID);
    TASDK::Ins().Track(ta::NewplayerGuide{.guide_step = step.TAId});
    eng::log(eng::Level::Log, fmt::format("完成引导：{} (a step of the tutorial is done)", step.ID));
    EventController::Ins().send(StoryTriggerEvent::StoryTrigger, {StoryTriggerType::GUIDESTEP, step.ID});
    if (step.ID == GardenEndGuideId) CheckFeature(PlayerSystemUnlock::Hero5);
    // It was only the title. The city goes on from there, once nothing lies over it.
    if (GuideType(step.Type) == GuideType::Chapter) FuncPushManager::Ins().NeedToCheck = true;
}

Task<bool> GuideManager::DoUIGuide(const GuideConfigCfg& step) {
    Screen->Block();
    co_await delay(200, Clock::Real);
    co_return co_await Screen->ShowStep(step, {});
}

// ---- Steps on the map ----

const GuideMapAction* GuideManager::GetMapAction(int step) const {
    if (const auto* action = GuideMapAction::Of(step)) return action;
    return std::ranges::count(monsterGuides_, step, &MonsterGuide::step) ? &GuideMapAction::ForMonster : nullptr;
}

Task<bool> GuideManager::DoMapGuide(const GuideConfigCfg& step) {
    Screen->Block();
    GuideAim aim;
    if (const auto* action = GetMapAction(step.ID))
        aim = {.spot = Finder(action->Spot),
               .from = Finder(action->HandFrom),
               .to = Finder(action->HandTo),
               .low = Finder(GuidePlace::StageBegin),
               .high = Finder(GuidePlace::StageEnd),
               .tapped = [action] { Tell(action->End); },
               .handAfter = action->HandAfter};
    co_return co_await Screen->ShowStep(step, std::move(aim));
}

GuideAim::Place GuideManager::Finder(GuidePlace place) {
    if (place == GuidePlace::None) return {};
    return [this, place] { return PlaceOf(place); };
}

eng::Sub GuideManager::OnPlace(GuidePlace place, GuideAim::Place find) {
    return places_.on(Question{place}, [find = std::move(find)](const Asked& asked) {
        if (!*asked.answer) *asked.answer = find();
    });
}

std::optional<eng::Vec2> GuideManager::PlaceOf(GuidePlace place) {
    std::optional<eng::Vec2> found;
    places_.send(Question{place}, {&found});
    return found;
}

// ---- In the city ----

void GuideManager::CheckSimGuide() {
    if (SimTools::IsInCity()) CheckCondition();
}

bool GuideManager::CheckCondition() {
    const auto* chapter = TaskManager::Ins().GetChapter();  // it begins with its title card
    if (chapter && X_CheckAndDoGuide(ChapterGuideId + chapter->ID)) return true;
    return std::ranges::any_of(features, [this](const auto& feature) { return CheckFeature(feature.system); });
}

bool GuideManager::CheckFeature(PlayerSystemUnlock system) {
    if (!CheckSystemGuide()) return false;
    const auto& feature = *std::ranges::find(features, system, &Feature::system);
    return PlayerManager::Ins().CheckSystemUnlock(system, nullptr, true) && (!feature.isReady || feature.isReady()) &&
           X_CheckAndDoGuide(feature.step);
}

// ---- In a battle ----

bool GuideManager::CheckGuideCombatComplete() const { return Player().ChallengeTimes > 0; }

void GuideManager::CheckClearGuide() {
    if (!CheckGuideCombatComplete()) Player().ConditionGuideIds = {};
}

bool GuideManager::IsDevilNew() const {
    return CheckSystemGuide() && !PlayerManager::Ins().CheckGuideComplete(DevilGuideEndId);
}

bool GuideManager::CheckDevil() {
    if (!IsDevilNew()) return false;
    std::erase_if(Player().ConditionGuideIds.Edit(),
                  [](int step) { return step >= DevilGuideStartId && step <= DevilGuideEndId; });
    return X_CheckAndDoGuide(DevilGuideStartId);
}

Task<> GuideManager::CheckMonsterGuide(int monster, std::function<bool()> isFighting) {
    if (!CheckSystemGuide() || CurrentLevel() > MonsterGuideLv || monster_) co_return;
    const auto isDue = [monster](const MonsterGuide& guide) {
        return guide.monster == monster && !PlayerManager::Ins().CheckGuideComplete(guide.step);
    };
    const auto guide = std::ranges::find_if(monsterGuides_, isDue);
    if (guide == monsterGuides_.end()) co_return;

    monster_ = monster;
    eng::Defer over{[this] { monster_ = 0; }};
    co_await delay(guide->delayMs);
    if (shown_ || !isFighting() || !PlaceOf(GuidePlace::Monster)) co_return;
    const auto standstill = eng::ins<eng::Time>().pause();
    co_await Lead(guide->step);
}

Task<bool> GuideManager::CheckMonsterPictorialPop(int monster) {
    const auto* row = TableManager::Ins().Row<XMonsterCfg>(monster);
    const auto isNews = [this, row] {
        const std::vector<std::string>& known = SimDataManager::Ins().LevelDB.PictorialPopNames;
        return row && !monster_ && !std::ranges::count(known, row->MonsterName);
    };
    const bool waitsForBook = CurrentLevel() <= MonsterGuideLv && CheckSystemGuide() && !Player().IsPictorialBookShow;
    if (waitsForBook || !isNews()) co_return false;
    co_await delay(4000, Clock::Real);
    co_return isNews();
}

}
