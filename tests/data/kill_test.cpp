#include "data/LocalDataManager.h"

#include "TestFolder.h"

#include <csignal>
#include <fcntl.h>
#include <random>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Tessel;

namespace {

// Every change of the player touches all three. Their texts are long, so that a write takes more than one page.
class PurseData : public DataBlock {
public:
    PurseData() : DataBlock("Purse_DB") {}
    Prop<int> Coins{this, "Coins"};
    Prop<std::string> Ledger{this, "Ledger"};
};
class RosterData : public DataBlock {
public:
    RosterData() : DataBlock("Roster_DB") {}
    Prop<int> Heroes{this, "Heroes"};
    Prop<std::string> Names{this, "Names"};
};
class OrdersData : public DataBlock {
public:
    OrdersData() : DataBlock("Orders_DB") {}
    Prop<eng::OrderedMap<int, int>> Delivered{this, "Delivered"};
};

// Outlives the game: what was tried, and what the player has been shown.
struct Witness {
    std::atomic<int> tried, confirmed, refused;  // refused: writes to a full disk
    char complaint[200];
};

class Player {
public:
    Player(const std::string& folder, Witness& witness, unsigned seed)
        : witness_(witness),
          random_(seed),
          app_({.realClock = seed % 2 == 1, .data = folder, .scene = ""}) {  // then frames go on during a write
        saves_.SetEnabled(true);
    }

    std::string Complaint() const {
        const int coins = purse_.Coins, heroes = roster_.Heroes, orders = int(orders_.Delivered->size());
        const auto found = std::to_string(coins) + "/" + std::to_string(heroes) + "/" + std::to_string(orders);
        if (coins != heroes || coins != orders) return "half of a change: " + found;
        for (const auto& [order, times] : *orders_.Delivered)
            if (times != 1) return "delivered twice: " + std::to_string(order);
        if (coins < witness_.confirmed) return "older than what was shown: " + found;
        return coins > witness_.tried ? "never happened: " + found : "";
    }

    [[noreturn]] void PlayOn() {
        while (true) {
            if (Dice(8) == 0) FillDisk();
            if (Dice(4) == 0) Free();
            Change();
            if (Dice(3) == 0 && !saves_.CheckSave()) witness_.refused++;
            app_.step(0.01f * Dice(60));
            if (!purse_.IsChanged() && !roster_.IsChanged() && !orders_.IsChanged()) witness_.confirmed = purse_.Coins;
        }
    }

private:
    int Dice(int sides) { return int(random_() % sides); }

    void Change() {
        const int next = purse_.Coins + 1;
        witness_.tried = next;
        purse_.Coins = next;
        purse_.Ledger = std::string(Dice(20000), 'l');
        roster_.Heroes = next;
        roster_.Names = std::string(Dice(20000), 'n');
        orders_.Delivered.Edit()[next]++;
    }
    void FillDisk() {
        const rlimit limit{rlim_t(8192 * (1 + Dice(40))), RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    void Free() {
        const rlimit limit{RLIM_INFINITY, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
    }

    Witness& witness_;
    std::minstd_rand random_;
    eng::App app_;
    LocalDataManager& saves_ = eng::make<LocalDataManager>();
    PurseData& purse_ = saves_.GetData<PurseData>();
    RosterData& roster_ = saves_.GetData<RosterData>();
    OrdersData& orders_ = saves_.GetData<OrdersData>();
};

[[noreturn]] void Play(const std::string& folder, Witness& witness, unsigned seed) {
    signal(SIGXFSZ, SIG_IGN);  // a full disk is an answer, not the end
    dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
    Player player(folder, witness, seed);
    const auto complaint = player.Complaint();
    complaint.copy(witness.complaint, sizeof witness.complaint - 1);
    if (!complaint.empty()) _exit(1);
    player.PlayOn();
}

TEST(KilledGame, LosesNothingInTwoHundredLives) {
    const TestFolder folder;
    auto& witness =
        *new (mmap(nullptr, sizeof(Witness), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Witness{};
    std::minstd_rand random(7);
    for (int life = 1; life <= 200; life++) {
        const int enough = witness.tried + random() % 8;  // 0: it dies while it starts
        const pid_t game = fork();
        if (game == 0) Play(folder.path, witness, life);
        for (int wait = 0; wait < 50000 && witness.tried < enough && !witness.complaint[0]; wait++) usleep(100);
        usleep(random() % 8000);
        kill(game, SIGKILL);
        int state = 0;
        waitpid(game, &state, 0);
        ASSERT_STREQ(witness.complaint, "") << "life " << life;
        ASSERT_TRUE(WIFSIGNALED(state)) << "life " << life << " ended by itself";
    }
    EXPECT_GT(witness.confirmed, 200);
    EXPECT_GT(witness.refused, 20);
    RecordProperty("confirmed", witness.confirmed);
    RecordProperty("refused", witness.refused);
}

}
