#pragma once

#include "battle/scene/BaseBattle.h"
#include "engine/device/sim_sdk.h"
#include "meta/Begin.h"
#include "meta/garden/GardenManager.h"
#include "meta/hero/HeroRoleManager.h"

namespace DAded {
// A new player's game at the door of a battle, without a screen. Nobody is asked anything, so somebody simple answers.
struct BattleGame {
    static constexpr float frame = .05f;  // seconds
    eng::App app;

    using Server = std::function<eng::Reply(const eng::Request&)>;
    explicit BattleGame(const std::string& folder, std::uint64_t seed = 1, Server server = {})
        : app{{.data = folder, .scene = "", .utc = 1'800'000'000, .seed = seed, .server = std::move(server)}} {
        BeginRules<ZavUroz::HeroRoleManager, ZavUroz::GardenManager, BattleManager>();
    }

    BaseBattle& Load(CombatType type = CombatType::Main, int level = 1) {
        BaseBattle* battle = BattleManager::Ins().CreateBattle(type, level);
        if (!battle) throw std::logic_error("no such battle");
        bool isLoaded = false;
        app.tasks.start([](BaseBattle& battle, bool& isLoaded) -> eng::Task<> {
            co_await battle.Load();
            isLoaded = true;
        }(*battle, isLoaded));
        if (!app.stepUntil([&] { return isLoaded; })) throw std::logic_error("the battle does not load");
        return *battle;
    }

    // Whether it came to an end of its own within so many seconds.
    bool Play(BaseBattle& battle, float seconds = 1200, float step = frame) {
        battle.Begin();
        for (float passed = 0; passed < seconds && !battle.IsLeft(); passed += step) app.step(step);
        return battle.IsLeft();
    }

    // What analytics has heard under that name
    static std::vector<std::string> Reports(std::string_view event) {
        std::vector<std::string> reports;
        for (const auto& call : eng::ins<eng::SimSdk>().calls)
            if (call.method == "track" && eng::valueOr<std::string>(call.arguments, 0) == event)
                reports.push_back(eng::valueOr<std::string>(call.arguments, 1));
        return reports;
    }

    void Leave() {
        BattleManager::Ins().ExitScene(nullptr);
        app.step(frame);
    }
};
}
