#include "meta/items/LedgerCommands.h"

#include "data/TableManager.h"
#include "engine/play/play.h"
#include "framework/SceneManager.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/modes/DailyChallengeManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/PiggyBank.h"
#include "meta/tables/LevelTables.h"

namespace ZavUroz {

// The save must remain one that can be played: with each place for a hero comes a hero.
void PassLevel(int level) {
    int last = 1;
    auto& campaign = SimDataManager::Ins().LevelDB;
    for (const auto& row : TableManager::Ins().Rows<XLevelCfg>()) {
        last = std::max(last, row.ID);
        if (row.ID < campaign.CurrentLevel || row.ID > level) continue;
        for (const auto& [id, count] : RewardTools::RollDrop(row.FirstReward).items)
            if (TableManager::Ins().Find<HeroCfg>(id)) HeroSystemData::Ins().CreateHero(HeroCid{id});
    }
    campaign.CurrentLevel = std::clamp(level + 1, 1, last);
    campaign.CurrentChapterLevel = CommonTools::GetCurChapter();
    const auto* row = level < last ? nullptr : TableManager::Ins().Row<XLevelCfg>(last);
    campaign.MaxLayer = row ? CommonTools::WavesOf(*row) : 0;
    SceneManager::Ins().ReloadScene();
}

void RegisterLedgerCommands() {
    using Words = eng::Play::Words;
    auto& play = eng::ins<eng::Play>();
    const auto number = [](const Words& words, std::size_t i) { return std::stoi(words.at(i)); };

    play.action("item ITEM NUMBER [fly]", [number](const Words& words) {
        SimDataManager::Ins().Add(number(words, 0), number(words, 1),
                                  {.reason = Reason::GMItemAdd, .fly = words.size() > 2 && words[2] == "fly"});
    });
    play.action("spend ITEM NUMBER", [number](const Words& words) {
        if (!SimDataManager::Ins().Spend(number(words, 0), number(words, 1), Reason::GMItemAdd))
            throw std::runtime_error("there is not enough of " + words[0]);
    });
    play.action("drop DROP", [number](const Words& words) {
        ShowRewardStruct show;
        show.RewardDic = RewardTools::RollDrop(number(words, 0)).items;
        show.IsMerge = show.IsAddRwd = true;
        SimTools::ShowReward(show, Reason::GMItemAdd);
    });
    play.action("level NUMBER",
                [number](const Words& words) { PlayerManager::Ins().PlayerData.Lv = number(words, 0); });

    play.action("pass LEVEL", [number](const Words& words) { PassLevel(number(words, 0)); });

    // As much as so many waves put into it
    play.action("piggybank WAVES", [number](const Words& words) { PiggyBank::AddBattle(number(words, 0)); });

    // The daily challenge has these cards today.
    play.action("today GIFT NUISANCE", [number](const Words& words) {
        DailyChallengeManager::Ins().Data.BuffList = Ints{number(words, 0), number(words, 1)};
    });

    play.value("item ITEM", [number](const Words& words) {
        return std::to_string(SimDataManager::Ins().GetResItemNum(number(words, 0)));
    });
    play.value("level", [](const Words&) { return std::to_string(PlayerManager::Ins().GetLv()); });
    play.value("chapters", [](const Words&) { return std::to_string(CommonTools::GetCurPassLv()); });  // won
    play.value("days", [](const Words&) { return std::to_string(*PlayerManager::Ins().PlayerData.LoginDays); });
    play.value("open PART", [](const Words& words) {
        const auto system = eng::named<PlayerSystemUnlock>(words.at(0));
        if (!system) throw std::runtime_error("there is no part of the game called " + words[0]);
        return PlayerManager::Ins().CheckSystemUnlock(*system) ? "yes" : "no";
    });
}

}
