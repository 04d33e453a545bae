#include "data/LocalDataManager.h"
#include "engine/play/test.h"
#include "framework/UIManager.h"
#include "TestFolder.h"
#include "ui/common/StoryWindow.h"

using namespace ZavUroz;

namespace {

// Grumble and a hero talk about the lawn, in three lines.
constexpr int lawn = 10001, visitor = 60001;

struct StoryWindow : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path + "/data", .scene = ""}};
    eng::Scope tasks;
    std::string heard;  // how the dialogues ended

    StoryWindow() {
        eng::make<Tessel::LocalDataManager>();
        eng::make<Tessel::UIManager>();
    }
    void Tell(int story) {
        tasks.start([](StoryWindow& test, int story) -> eng::Task<> {
            test.heard += co_await TellStory(story, {506001, 501001}) ? "told " : "broken off ";
        }(*this, story));
        Run(.5f);
    }
    void Run(float seconds) {
        app.stepUntil([] { return false; }, seconds);
    }
    void Touch(const char* part) {
        eng::tap(part);
        Run(.1f);
    }
    static std::string Text(const char* part) {
        auto* window = Tessel::UIManager::Ins().GetWindow<StoryPresenter>();
        return window ? window->View().content->get<eng::ui::Text>(part).text : "";
    }
};

}

TEST_F(StoryWindow, ShowsOneLineAfterTheOtherAndEndsOnce) {
    Tell(lawn);
    EXPECT_EQ(Text("line/plate/name"), "Grumble");
    EXPECT_EQ(Text("line/bubble/text"), "Good evening. I am here about the lawn.");
    Touch("Story/btn_mask");
    EXPECT_TRUE(Text("line/plate/name") == "Carrot Ranger" || Text("line/plate/name") == "Bramble Bo");
    for (int i = 0; i < 4; i++) Touch("Story/btn_mask");  // the last two are too many
    EXPECT_EQ(heard, "told ");
    Run(1);
    EXPECT_FALSE(Tessel::UIManager::Ins().GetWindow<StoryPresenter>());
}

TEST_F(StoryWindow, ANewDialogueTakesThePlaceOfTheOldOneAndNobodyWaitsForEver) {
    Tell(lawn);
    Tell(visitor);
    EXPECT_EQ(heard, "broken off ");
    EXPECT_EQ(Text("line/plate/name"), "Pip the Pear");
    Touch("Story/btn_skip");
    EXPECT_EQ(heard, "broken off told ");
    Tell(lawn);  // before it has closed
    Run(1);
    EXPECT_EQ(Text("line/plate/name"), "Grumble");
    Tessel::UIManager::Ins().CleanAll();
    Run(.1f);
    EXPECT_EQ(heard, "broken off told broken off ");
}
