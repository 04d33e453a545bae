#include "data/LocalServer.h"
#include "data/Prompts.h"
#include "data/services/MailService.h"
#include "meta/Begin.h"
#include "meta/modes/ArenaManager.h"

using namespace ZavUroz;

// A player of the arena, and the server that ranks him.
struct ArenaGame : ServedGame {
    ArenaGame() {
        BeginRules<ArenaManager>();
        Sleep(7 * 24 * 3600);  // the first week of a season
        Tessel::Prompts::Ins().ShowNetworkPrompt = [this]() -> eng::Task<> {
            prompts++;
            co_await eng::nextFrame();
        };
    }
    void Sleep(int seconds) {
        server.game.order("clock", {{"seconds", std::to_string(seconds)}});
        TimeManager::Ins().SetSeconds(server.game.world.now());
        app.step(.1f);
    }
    // The next answer of this request gets lost.
    void Lose(std::string request) {
        server.spoil = [this, request](const std::string& path, server::Answer& answer) {
            if (!path.ends_with(request)) return;
            answer = {.status = 500};
            server.spoil = {};
        };
    }
    void Fight(std::int64_t damage) {
        ArenaManager::Ins().EndBattle(damage, 180, true);
        for (int i = 0; i < 60; i++) app.step(.1f);
    }
    std::size_t Mails() { return wait(Main::Module::Services::MailService::Ins().GetMails("en"))->size(); }

    // The player tries until he is in.
    void Enter() {
        for (int i = 0; i < 3 && !wait(ArenaManager::Ins().Prepare()); i++) continue;
        ASSERT_TRUE(ArenaManager::Ins().GetGroup());
    }

    int prompts{};
};

TEST_F(ArenaGame, AWeekSettlesOnceWhicheverAnswerIsLost) {
    auto& arena = ArenaManager::Ins();
    std::size_t mails = 0;
    for (const char* request : {"/rank/init_season", "/rank/init_group", "/rank/upd", "/rank/list"}) {
        SCOPED_TRACE(request);
        Lose(request);
        Enter();
        EXPECT_EQ(arena.CalArenaState(), EArenaState::Normal);
        Fight(1'000'000);
        EXPECT_EQ(arena.GetDamage(), 1'000'000);
        EXPECT_EQ(arena.Data.MaxDamageWeekly, 1'000'000);
        EXPECT_TRUE(arena.GetGroup()->on_rank);

        Sleep(7 * 24 * 3600);
        EXPECT_EQ(arena.Data.MaxDamageWeekly, 0);
        Enter();
        const auto week = wait(arena.TakeWeekResult());
        EXPECT_EQ(week ? week->Rank : 0, request == std::string("/rank/list") ? 0 : 1);
        EXPECT_FALSE(wait(arena.TakeWeekResult())) << "it comes once, also where its answer was lost";
        const std::size_t now = Mails();
        EXPECT_GT(now, mails);
        wait(arena.Prepare());
        EXPECT_EQ(Mails(), now);
        mails = now;
    }
    EXPECT_EQ(prompts, 1);  // only the report is worth a question
}

TEST_F(ArenaGame, ARefusedReportHoldsNobody) {
    auto& arena = ArenaManager::Ins();
    ASSERT_TRUE(wait(arena.Prepare()));
    int covers = 0;
    Tessel::Prompts::Ins().ShowWaiting = [&covers](bool isShown) { covers += isShown ? 1 : -1; };
    server.game.order("refuse", {{"code", "20005"}});
    Fight(5000);
    EXPECT_EQ(prompts, 0);
    EXPECT_EQ(covers, 0);
    EXPECT_EQ(arena.Data.MaxDamageWeekly, 0);
    EXPECT_FALSE(arena.GetGroup()->on_rank);
    EXPECT_EQ(arena.Data.Tries.Left(), 1);
}

TEST_F(ArenaGame, AFightOverMidnightCostsNoTryOfTheNewDay) {
    auto& tries = ArenaManager::Ins().Data.Tries;
    ASSERT_TRUE(wait(ArenaManager::Ins().Prepare()));
    const int all = tries.Left();
    tries.Begin();
    Sleep(86400);
    tries.Renew();
    Fight(5000);
    EXPECT_EQ(tries.Left(), all);
    Fight(5000);
    EXPECT_EQ(tries.Left(), all - 1);
}

TEST_F(ArenaGame, WithoutTheServersWordsTheArenaIsClosed) {
    auto& arena = ArenaManager::Ins();
    EXPECT_EQ(arena.CalArenaState(), EArenaState::SeasonEnd);
    EXPECT_EQ(arena.GetCurrentLevel(), 0);
    server.game.order("refuse", {{"code", "20009"}});
    EXPECT_FALSE(wait(arena.Prepare()));
    EXPECT_TRUE(arena.IsSeasonEnd());
    EXPECT_FALSE(wait(arena.TakeWeekResult()));
}

TEST_F(ArenaGame, RestsWhileAWeekIsCounted) {
    auto& arena = ArenaManager::Ins();
    Enter();
    const auto last = arena.GetGroup()->not_allowed_battle_time, counted = arena.GetGroup()->settlement_start_time;
    using enum EArenaState;
    for (const auto& [moment, state] :
         {std::pair(last - 9, Normal), {last + 1, PreSettlement}, {counted + 1, Settlement}}) {
        Sleep(int(moment - TimeManager::Ins().GetCurSeconds()));
        EXPECT_EQ(arena.CalArenaState(), state) << moment - last;
    }
    while (arena.Data.Tries.Left() > 0) arena.Data.Tries.Use();
    EXPECT_EQ(arena.CalArenaState(), OutOfTickets);
    EXPECT_EQ(arena.GetPhase(), Settlement);
}

// A season lasts four weeks.
TEST_F(ArenaGame, BasketsThatWereLeftComeWithTheNextSeason) {
    auto& arena = ArenaManager::Ins();
    Enter();
    arena.Data.ArenaSeasonChallengeCount = arena.GetBoxes().at(1).ChallengeTimes;
    arena.ReceiveBox(arena.GetBoxes().at(0));
    EXPECT_EQ(arena.GetBoxState(arena.GetBoxes().at(1)), TaskDefine::TaskBoxState::Available);
    const auto owned = [] { return *Tessel::LocalDataManager::Ins().GetData<ItemsData>().ItemsDic; };
    auto before = owned();
    Sleep(28 * 24 * 3600);
    Enter();
    EXPECT_EQ(arena.Data.ArenaSeasonChallengeCount, 0);
    EXPECT_NE(eng::toJson(owned()), eng::toJson(before));
    before = owned();
    Enter();
    EXPECT_EQ(eng::toJson(owned()), eng::toJson(before));
}
