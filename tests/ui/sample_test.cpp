#include "data/LocalDataManager.h"
#include "engine/play/test.h"
#include "framework/UIManager.h"
#include "TestFolder.h"
#include "ui/common/Cells.h"

using namespace Tessel;
using namespace ZavUroz;
namespace ui = eng::ui;

namespace {

int taken;  // times

// clang-format off
class HarvestView : public BaseView {
public:
    Child<ui::List>   rewards{this, "act/list_reward1"};
    Child<ui::Button> take{this, "btn_mask"};
};

class HarvestPresenter : public BasePersenter<HarvestView> {
public:
    void OnOpened(std::vector<RewardShow>);
    eng::Task<> Take();
};
WINDOW(Harvest, "RewardPopWin", UILayer::PopWin, CacheTime::Once)

void HarvestPresenter::OnOpened(std::vector<RewardShow> harvest) {
    view->rewards->setItems(harvest, FillReward);
    OnTap(*view->take, [this] { return Take(); });  // deaf until that has ended: nothing is taken twice
}
// clang-format on

eng::Task<> HarvestPresenter::Take() {
    taken++;
    co_await eng::delay(500);
    Close();
}

}

// The window that docs/architecture.md shows stands above, word for word.
TEST(SampleWindow, WorksAsTheManualSays) {
    const auto read = [](const char* file) { return (std::ostringstream() << std::ifstream(file).rdbuf()).str(); };
    const auto manual = read("docs/architecture.md");
    const auto from = manual.find("```cpp\n") + 7;
    const auto sample = manual.substr(from, manual.find("\nUIManager::Ins()", from) - from);
    EXPECT_NE(read("tests/ui/sample_test.cpp").find(sample), std::string::npos) << sample;

    TestFolder folder;
    eng::App app({.data = folder.path + "/data", .scene = ""});
    eng::make<LocalDataManager>();
    eng::make<UIManager>();
    taken = 0;
    std::vector<RewardShow> harvest(2);  // one to each side, and a touch goes between them
    for (auto& reward : harvest) reward.Id = 100001;
    UIManager::Ins().ShowWindow<HarvestPresenter>(harvest);
    app.stepUntil([] { return false; }, 1);
    for (int tap = 0; tap < 2; tap++) {
        eng::tap("Harvest/btn_mask");
        app.stepUntil([] { return false; }, 0.2f);
    }
    EXPECT_EQ(taken, 1);
    app.stepUntil([] { return false; }, 1);
    EXPECT_FALSE(UIManager::Ins().GetWindow<HarvestPresenter>());
}
