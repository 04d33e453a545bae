#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "data/TableManager.h"
#include "engine/play/play.h"
#include "engine/play/test.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/guide/Define.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tables/TextTables.h"
#include "TestFolder.h"
#include "ui/common/ConnectWindows.h"
#include "ui/common/ExceptionCatcherWindow.h"
#include "ui/common/WaittingWindow.h"

using namespace Tessel;

namespace {
struct Windows : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path + "/data", .scene = ""}};
    Windows() {
        eng::make<LocalDataManager>();
        eng::make<UIManager>();
        eng::make<SceneManager>();
    }
};
}

TEST_F(Windows, FindAllTheirPartsInTheirLayouts) {
    int count = 0;
    for (auto* window = WindowClass::First(); window; window = window->next, ++count) {
        SCOPED_TRACE(window->name);
        const auto presenter = window->Make();
        presenter->View().show();
        EXPECT_TRUE(presenter->View().content) << "package " << presenter->Package();
        presenter->View().destroy();
    }
    EXPECT_GT(count, 10);
    for (const auto level : {eng::Level::Error, eng::Level::Exception, eng::Level::Warning})
        for (auto& line : eng::logged(level)) ADD_FAILURE() << line;
}

TEST_F(Windows, HaveATitleCardForEachPageOfTasks) {
    using ZavUroz::GameConfig::Guide::ChapterGuideId;
    auto& ui = eng::ins<eng::ui::Ui>();
    ASSERT_TRUE(ui.loadPackage("ChapterInterludeWin"));
    for (const auto& page : TableManager::Ins().Rows<ZavUroz::TaskMainCfg>()) {
        if (auto* picture = ui.create(PathDF::ChapterInterludeWin + page.Picture))
            ui.root().add(*picture);
        else
            ADD_FAILURE() << "page " << page.ID << ": there is no " << page.Picture;
        EXPECT_TRUE(TableManager::Ins().Find<ZavUroz::GuideConfigCfg>(ChapterGuideId + page.ID)) << "page " << page.ID;
    }
}

TEST_F(Windows, ShowTestersTheLastFailureUntilItHasBeenRead) {
    ZavUroz::ExceptionCatcher::Ins();
    const auto isOpen = [] { return UIManager::Ins().GetWindow<ZavUroz::ExceptionCatcherPresenter>() != nullptr; };
    eng::log(eng::Level::Error, "a lost shoe");
    app.step();
    EXPECT_FALSE(isOpen());
    for (const char* text : {"a burnt soup", "a broken rake"}) {
        eng::log(eng::Level::Exception, text);
        for (int frame = 0; frame < 3; frame++) app.step();
    }
    const auto shown = eng::ins<eng::Play>().text("ExceptionCatcher/box/pane/message");
    EXPECT_TRUE(shown.starts_with("a broken rake\n")) << shown;

    UIManager::Ins().CleanAll();  // as a change of scenes does
    EventController::Ins().send(SceneEvent::Enter, {});
    for (int frame = 0; frame < 3; frame++) app.step();
    eng::tap("ExceptionCatcher/box/btn_confirm");
    app.step();
    EXPECT_FALSE(isOpen());
}

TEST_F(Windows, CoverTheGameUntilTheFirstRequestHasEnded) {
    ConnectWindows();
    const auto isCovered = [] { return UIManager::Ins().GetWindow<ZavUroz::WaittingPresenter>() != nullptr; };
    auto& prompts = Prompts::Ins();
    {
        const auto purchase = prompts.Cover();
        {
            const auto clock = prompts.Cover();
            EXPECT_TRUE(isCovered());
        }
        EXPECT_FALSE(isCovered());
    }
    const auto next = prompts.Cover();
    EXPECT_TRUE(isCovered());
}
