#include "app/Commands.h"

#include "app/Forgetful.h"
#include "app/GameManager.h"
#include "app/Visitor.h"
#include "battle/modes/Skirmish.h"
#include "battle/scene/BaseBattle.h"
#include "battle/scene/BattleCommands.h"
#include "data/LocalDataManager.h"
#include "engine/play/fidget.h"
#include "engine/play/legible.h"
#include "engine/play/play.h"
#include "engine/text.h"
#include "framework/SceneManager.h"
#include "framework/TesselLog.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/common/DeveloperCommands.h"
#include "meta/common/Displays.h"
#include "meta/common/GameConfig.h"
#include "meta/garden/GardenCommands.h"
#include "meta/guide/GuideCommands.h"
#include "meta/hero/HeroCommands.h"
#include "meta/items/LedgerCommands.h"
#include "ui/battle/XScene.h"
#include "ui/city/Arrival.h"
#include "ui/city/SimScene.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/GalleryWindow.h"
#include "ui/common/GMWindow.h"

#include <fmt/format.h>

using Words = eng::Play::Words;

// The game has started: before that there is nobody to go anywhere.
static eng::Task<> FirstScene() {
    co_await eng::until([] { return Tessel::SceneManager::Ins().CurScene() != nullptr; });
}

static void CheckBegun() {
    if (!eng::tryIns<MainGame::GameManager>())
        throw std::runtime_error("the game has not begun yet: wait for a window");
}

void ShowExample(std::string_view window) {
    using Examples = Tessel::Listed<Tessel::WindowExample>;
    for (auto* example = Examples::first; example; example = example->next)
        if (example->name == window) return example->show();
    Tessel::UIManager::Ins().ShowWindowWithName(window);
}

// Whatever looks like a button does something when it is tapped, or what it stands on does.
static void FindDeafButtons(const std::string& path, const eng::ui::Component& around, bool isHeard) {
    for (const auto* child : around.children()) {
        const auto* part = dynamic_cast<const eng::ui::Component*>(child);
        if (!part || !part->shown() || !part->touchable) continue;
        const auto* list = dynamic_cast<const eng::ui::List*>(part);
        const bool isChoice = part->element() && !part->element()->value("radio").empty();
        const bool hears = isHeard || !part->click.empty() || part->closes || isChoice || (list && list->hears());
        const std::string place = path + "/" + (part->name.empty() ? std::to_string(part->index()) : part->name);
        if (!hears && dynamic_cast<const eng::ui::Button*>(part))
            eng::log(eng::Level::Error, place + " looks like a button, and does nothing");
        FindDeafButtons(place, *part, hears);
    }
}

// Lies over the scene without having been asked for, like the new hero of a box. "": nobody does.
static std::string Guest(std::string_view wanted = "") {
    const auto* top = TopWindow();
    return top && top->name != wanted && top->name != "Bag" ? top->name : "";
}

static eng::Task<> CloseGuests() {
    auto& windows = Tessel::UIManager::Ins();
    constexpr int most = 50;  // the next one may have waited for his turn
    for (int i = 0; i < most && !Guest().empty(); i++) {
        windows.Hide(windows.GetWindowWithName(Guest()));
        co_await eng::delay(500, eng::Clock::Real);
    }
}

// All windows of the battle, or all others, or those that are named, one after another, with a picture of each.
static eng::Task<> ShowExamples(Words wanted) {
    if (wanted.at(0) == "battle") DAded::Fought();  // or it ends here
    auto& windows = Tessel::UIManager::Ins();
    for (auto& word : wanted)
        if (word != "city" && word != "battle") eng::ins<eng::Play>().open(word);  // answers a misspelt name
    for (auto* each = Tessel::WindowClass::First(); each; each = each->next) {
        const std::string name = each->name;
        const auto place = std::string_view(each->package).starts_with("X_") ? "battle" : "city";
        const bool isNamed = std::ranges::count(wanted, name);
        if (!isNamed && wanted.front() != place) continue;
        if (!isNamed && (name == "ActiveTag" || name == "ActiveSum")) continue;  // need an event: tests/play/events.txt
        co_await CloseGuests();
        const bool wasOpen = windows.GetWindowWithName(name);
        if (!wasOpen) ShowExample(name);
        co_await eng::delay(2500, eng::Clock::Real);  // ten boxes have been opened
        if (auto* window = windows.GetWindowWithName(name); window && name != "Gallery") {
            FindDeafButtons(name, *window->View().content, false);
            for (auto& fault : eng::illegible(*window->View().content, name)) eng::log(eng::Level::Error, fault);
        } else if (!window)
            eng::log(eng::Level::Error, name + " does not stay open");
        if (const auto guest = Guest(name); !guest.empty())
            eng::log(eng::Level::Error, fmt::format("{} lies over {}", guest, name));
        eng::ins<eng::Play>().shot(name + ".png");
        if (!wasOpen) windows.Hide(windows.GetWindowWithName(name));
        co_await eng::delay(500, eng::Clock::Real);
    }
    co_await CloseGuests();
}

void RegisterCommands() {
    Main::Utility::Tool::AddDeveloperCommands();
    DAded::RegisterBattleCommands();
    MainGame::RegisterGuideCommands();
    auto& play = eng::ins<eng::Play>();
    auto& windows = Tessel::UIManager::Ins();

    // What the player owns, and windows that show it: nobody may read a save that is still being loaded.
    play.actions.needs = play.values.needs = CheckBegun;
    ZavUroz::RegisterLedgerCommands();
    ZavUroz::RegisterHeroCommands();
    ZavUroz::RegisterGardenCommands();
    play.action("open WINDOW", [&windows](const Words& words) { windows.ShowWindowWithName(words.at(0)); });
    play.action("demo WINDOW", [](const Words& words) { ShowExample(words.at(0)); });
    play.longAction("demos city|battle|WINDOW …", ShowExamples);
    play.action("gallery [buttons|cells|faces|shapes|effects|shop|two|lit]", [&windows](const Words& words) {
        windows.ShowWindow<ZavUroz::GalleryPresenter>(words.empty() ? "buttons" : words[0]);
    });
    play.actions.needs = play.values.needs = {};

    auto& scenes = Tessel::SceneManager::Ins();
    play.longAction("city", [](Words) -> eng::Task<> {
        co_await FirstScene();
        Tessel::SceneManager::Ins().LoadScene<ZavUroz::SimScene>();
    });
    play.longAction("home", [](Words) { return GoHome(); });
    play.longAction("pack", [](Words) { return PackAndBegin(); });
    play.longAction("chores", [](Words) { return DoChores(); });
    play.action("offers on|off",
                [](const Words& words) { eng::ins<ZavUroz::Arrival>().HasOffers = words.at(0) == "on"; });
    play.longAction("battle KIND [CHAPTER]", [](Words words) -> eng::Task<> {
        const auto kind = DAded::CombatType(eng::parseInt(words.at(0)));
        const int level = words.size() > 1 ? eng::parseInt(words[1]) : 0;
        co_await FirstScene();
        Tessel::SceneManager::Ins().LoadScene<DAded::XScene>(kind, level);
    });
    play.longAction("skirmish [10003x20 506001:3 …]", [](Words words) -> eng::Task<> {
        if (!words.empty()) eng::ins<DAded::Skirmish>().order = words;
        co_await FirstScene();
        Tessel::SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Main, DAded::Skirmish::level);
    });
    play.value("scene", [&scenes](const Words&) { return scenes.CurScene() ? scenes.CurScene()->Name : ""; });

    play.action("log DEFAULT|DEV1|…|DEV5|NONE", [](const Words& words) {
        const auto channel = eng::named<Tessel::LogKey>(words.at(0));
        if (!channel) throw std::runtime_error("developers have no channel " + words[0]);
        eng::ins<Tessel::LogChannel>().EnabledKey = *channel;
    });
    play.action("testers", [](const Words&) {
        eng::ins<ZavUroz::CommonConfig>().GMOrderEnable = true;
        ZavUroz::ShowDeveloperPanel();
    });
    play.action("reinstall", [](const Words&) { Tessel::LocalDataManager::Ins().CleanLocalData(); });

    play.action("close WINDOW",
                [&windows](const Words& words) { windows.Hide(windows.GetWindowWithName(words.at(0))); });
    play.longAction("fidget TOUCHES SEED [forgetful] [SPARED …]", [](Words words) -> eng::Task<> {
        eng::ins<ZavUroz::CommonConfig>().GMOrderEnable = false;  // testers' buttons are not for him
        Tessel::UIManager::Ins().Hide(Tessel::UIManager::Ins().GetWindowWithName("GM"));
        eng::Fidget fidget(eng::parseInt(words[1]));
        const bool isForgetful = words.size() > 2 && words[2] == "forgetful";
        if (isForgetful) fidget.whim = Forget;
        fidget.spared = {words.begin() + (isForgetful ? 3 : 2), words.end()};
        co_await fidget.play(eng::parseInt(words[0]));
        fmt::print("{}", fidget.tried());
    });
    play.action("tip TEXT", [](const Words& words) {
        ZavUroz::Tip tip;
        tip.Content = words.at(0);
        ZavUroz::Displays::Ins().ShowTip(tip);
    });
    auto answer = std::make_shared<std::string>("none");
    play.action("ask TITLE TEXT", [answer](const Words& words) {
        eng::App::current().tasks.start([](auto answer, std::string title, std::string text) -> eng::Task<> {
            *answer = (co_await ZavUroz::ShowConfirmDialog(title, text, false)).Confirmed ? "yes" : "no";
        }(answer, words.at(0), words.at(1)));
    });
    play.value("answer", [answer](const Words&) { return *answer; });
    play.value("window WINDOW",
               [&windows](const Words& words) { return windows.GetWindowWithName(words.at(0)) ? "open" : "closed"; });
}
