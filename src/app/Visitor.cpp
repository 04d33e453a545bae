#include "app/Visitor.h"

#include "battle/scene/BaseBattle.h"
#include "engine/device/input.h"
#include "engine/play/play.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/guide/GuideManager.h"
#include "ui/battle/BagWindow.h"
#include "ui/battle/XScene.h"

#include <filesystem>
#include <fmt/format.h>
#include <map>
#include <set>

namespace {
using eng::ui::Node;

// What a person touches to be done with a window, the best first.
constexpr std::string_view waysOut[]{"btn_confirm", "btn_submit",    "btn_receive", "btn_exit",  "sureBtn",
                                     "StartBtn",    "btn_close",     "btn_return",  "btn_back",  "closeBtn",
                                     "close_btn",   "button_return", "btn_skip",    "btn_start", "btn_next"};

// What he does in a window that a red dot has led him to, once each time, before he leaves it.
constexpr struct {
    std::string_view window, button, title;  // in English; "": whatever stands on it
} deeds[]{{"HeroInfo", "btn_equip_hero", "To the beds"},
          {"HeroInfo", "btn_one_key_upgrade", ""},
          {"TechnologyPop", "btn_update", ""},
          {"PropSelect", "plus", ""},
          {"Shop", "btn_ad", ""},
          {"DailyGiftPack", "text_free", "Free"},
          {"Friend", "accept", ""},
          {"TaskMain", "btn_chapter", ""},
          {"FirstRecharge", "text_day", ""},
          {"SevenDayTask", "btn_gift", "Free"},
          {"DivineFruitDetail", "btn_attach", ""}};

constexpr std::string_view challenges = "Btn_Test";  // its battles are no chores

bool IsInBattle() { return Tessel::SceneManager::Ins().GetCurScene<DAded::XScene>(); }

bool IsHome() {
    const auto& windows = Tessel::UIManager::Ins();
    return ZavUroz::SimTools::IsInCity() && !Tessel::SceneManager::Ins().IsSwitchScene() && windows.IsOnlyCityView() &&
           !windows.GetWindowWithName("MainLevel");
}

std::string PictureOf(const std::string& window) { return "seen-" + window + ".png"; }
bool HasSeen(const std::string& window) {
    return std::filesystem::exists(std::filesystem::path(eng::ins<eng::Play>().shots) / PictureOf(window));
}

std::string TitleOf(Node& node) {
    if (auto* text = dynamic_cast<eng::ui::Text*>(&node)) return text->plain();
    auto* button = dynamic_cast<eng::ui::Component*>(&node);
    auto* title = button ? button->find<eng::ui::Text>("title") : nullptr;
    return title ? title->plain() : "";
}

// Where a touch on that part arrives; none: it is hidden, grey or covered.
std::optional<eng::Vec2> Reach(Node& node) {
    if (node.grey) return {};
    const eng::Vec2 middle{node.width / 2, node.height / 2};
    if (!eng::ui::inSight(node).has(middle)) eng::ui::scrollTo(node);
    auto& root = eng::ins<eng::ui::Ui>().root();
    const auto at = root.toScreen(node.toRoot(middle));
    auto* touched = root.touched(at);
    const bool lets = touched && !dynamic_cast<eng::ui::Component*>(&node) && node.inside(*touched);  // texts do
    return touched && (touched->inside(node) || lets) ? std::optional(at) : std::nullopt;
}

// All that is shown in it, and fits
template <class F> void Collect(Node& node, const F& fits, std::vector<Node*>& found) {
    if (!node.shown() || node.alpha <= 0) return;
    if (fits(node)) found.push_back(&node);
    if (auto* around = dynamic_cast<eng::ui::Component*>(&node))
        for (auto* child : around->children()) Collect(*child, fits, found);
}
template <class F> std::vector<Node*> All(Node& place, const F& fits) {
    std::vector<Node*> found;
    Collect(place, fits, found);
    return found;
}

// One that he may choose and has not marked yet: some questions want two.
bool IsCard(Node& node) {
    auto* card = dynamic_cast<eng::ui::Component*>(&node);
    return card && card->find<Node>("text_skilldec") && card->pages("select").page() == 0;
}

eng::Vec2 WayOut(eng::ui::Window& window) {
    for (const auto name : waysOut)
        for (auto* way : All(window, [name](Node& node) { return node.name == name && Reach(node); }))
            return *Reach(*way);
    for (auto* card : All(window, [](Node& node) { return IsCard(node) && Reach(node); })) return *Reach(*card);
    auto& root = eng::ins<eng::ui::Ui>().root();
    for (auto* garden : All(root, [](Node& node) { return node.name == "Btn_Combat" && Reach(node); }))
        return *Reach(*garden);
    constexpr eng::Vec2 beside{540, 420};  // most others close with a touch anywhere
    return root.toScreen(beside);
}

std::string PathOf(const Node& node) {
    const auto* around = node.parent();
    if (!around) return "";
    const bool isNamed = !node.name.empty() && !dynamic_cast<const eng::ui::List*>(around);
    return PathOf(*around) + '/' + (isNamed ? node.name : std::to_string(node.index()));
}

bool TakesKey(Node& box) {
    auto* button = dynamic_cast<eng::ui::Component*>(&box);
    return button && button->pages("key").page() == 1;
}

// The button below a red dot or a green arrow, or one that gives something
Node* Calling(Node& node) {
    if (node.name == "btn_get" || (node.name == "btn_open" && TakesKey(node))) return &node;
    const auto* text = dynamic_cast<eng::ui::Text*>(&node);
    if (!text || (text->plain() != "!" && text->plain() != "▲")) return nullptr;
    Node* button = node.parent();
    while (button && !button->hears()) button = button->parent();
    return button && button->name == challenges ? nullptr : button;
}

class Visitor {
public:
    explicit Visitor(bool isBusy) : isBusy_(isBusy) {}
    eng::Task<> Go();
    eng::Task<> Begin();  // the wave that he packs for

private:
    eng::Task<bool> DoNext();
    Node* NextChore(Node& place);
    Node* NextDeed(eng::ui::Window&);
    eng::Task<> Pack();
    static eng::Task<> Touch(eng::Vec2 at);
    static eng::Task<> Drag(eng::Vec2 from, eng::Vec2 to);

    const bool isBusy_;
    std::map<std::string, int> done_;  // how often he has touched each
    std::set<std::string> deeds_;      // what he has done where the last one has led him
    std::string last_, from_;          // the last one, and the window in which it was
};

// The one that he knows least. He tries each a few times: one touch may claim a single one of many. Its place is noted
// before he scrolls to it: a long list then uses its items for others.
Node* Visitor::NextChore(Node& place) {
    constexpr int tries = 5;
    Node* next = nullptr;
    int least = tries;
    for (auto* sign : All(place, Calling)) {
        auto* button = Calling(*sign);
        const std::string path = PathOf(*button);
        const int times = done_[path];
        if (times >= least || !Reach(*button)) continue;
        next = button;
        last_ = path;
        least = times;
    }
    return next;
}

Node* Visitor::NextDeed(eng::ui::Window& window) {
    for (const auto& deed : deeds) {
        if (deed.window != window.name) continue;
        const auto isLeft = [&](Node& node) {
            return node.name == deed.button && !deeds_.contains(PathOf(node)) && Reach(node) &&
                   TitleOf(node).ends_with(deed.title);
        };
        for (auto* button : All(window, isLeft)) {
            deeds_.insert(last_ = PathOf(*button));
            return button;
        }
    }
    return nullptr;
}

// The first hero of the shelf whom he can pay goes where there is room; somebody else may do the rest.
eng::Task<> Visitor::Pack() {
    const auto* bag = Tessel::UIManager::Ins().GetWindow<DAded::BagPresenter>();
    auto& battle = *DAded::BattleManager::Ins().Battle();
    const auto& shelf = battle.grid.In(DAded::BagGrid::Place::Row);
    const auto hero = std::ranges::find_if(shelf, [&](const auto* piece) {
        return piece->Hero && battle.bag.CanPickUp(battle, *piece) && bag->Field().RoomFor(*piece);
    });
    if (hero != shelf.end()) co_await Drag(*bag->Field().PlaceOf(**hero), *bag->Field().RoomFor(**hero));
}

eng::Task<> Visitor::Drag(eng::Vec2 from, eng::Vec2 to) {
    constexpr int steps = 12;
    auto& input = eng::ins<eng::Input>();
    auto& root = eng::ins<eng::ui::Ui>().root();
    input.press(root.toScreen(from));
    for (int i = 1; i <= steps; i++) {
        co_await eng::nextFrame();
        input.move(root.toScreen(from + (to - from) * (float(i) / steps)));
    }
    input.release();
    co_await eng::nextFrame();
}

eng::Task<> Visitor::Touch(eng::Vec2 at) {
    auto& input = eng::ins<eng::Input>();
    input.press(at);
    co_await eng::nextFrame();
    input.release();
}

eng::Task<> Visitor::Begin() {
    constexpr int breathMs = 400, patience = 30;
    for (int i = 0; i < patience && eng::ins<eng::Play>().open("Bag").content; ++i) {
        co_await eng::delay(breathMs, eng::Clock::Real);
        if (auto* window = TopWindow(); window && window->name == "Bag") co_await DoNext();
    }
}

// False: there is nothing to do here.
eng::Task<bool> Visitor::DoNext() {
    auto* window = TopWindow();
    const auto name = window ? window->name : "";
    if (!last_.empty() && name != from_) done_[std::exchange(last_, "")] += 1;  // it only leads somewhere
    if (window && !HasSeen(name)) {
        constexpr int openMs = 400;
        co_await eng::delay(openMs, eng::Clock::Real);
        eng::ins<eng::Play>().shot(PictureOf(name));
        window = TopWindow();
    }
    auto& root = eng::ins<eng::ui::Ui>().root();
    auto* chore = isBusy_ && window ? NextDeed(*window) : nullptr;
    if (!chore && isBusy_ && (chore = NextChore(root))) deeds_.clear();
    if (chore) {
        from_ = name;
        done_[last_]++;
        eng::log(eng::Level::Log, "a chore: " + last_);
        co_await Touch(*Reach(*chore));
        co_return true;
    }
    if (!window) co_return false;
    if (name == "Bag") co_await Pack();
    if ((window = TopWindow())) co_await Touch(WayOut(*window));
    co_return true;
}

eng::Task<> Visitor::Go() {
    constexpr int breathMs = 400, enough = 4, patience = 1000;  // a night lasts for 600 breaths
    constexpr double lesson = 4;                                // seconds until the tutorial asks for something
    const auto& play = eng::ins<eng::Play>();
    const auto& guide = MainGame::GuideManager::Ins();
    const auto& time = eng::ins<eng::Time>();
    double ledAt = 0;
    for (int i = 0, calm = 0; i < patience; ++i) {
        co_await eng::delay(breathMs, eng::Clock::Real);
        calm = IsHome() && !guide.IsLeading() ? calm + 1 : 0;
        if (guide.Screen->Asked()) {
            co_await play.actions.run("follow", {});
            ledAt = time.realNow;
        } else if (guide.IsLeading() && time.realNow < ledAt + lesson) {
            continue;
        } else if (calm >= enough || TopWindow()) {
            if (!co_await DoNext() && calm >= enough) co_return;
        }
        if (!IsInBattle()) continue;
        co_await play.actions.run("alone", {"beds"});  // a night does not pass before somebody stands on one
        co_await play.actions.run("sweep", {});
    }
    auto* window = TopWindow();
    throw std::runtime_error(fmt::format("he does not get home: {} stays", window ? window->name : "something"));
}
}

eng::ui::Window* TopWindow() {
    static constexpr std::string_view always[]{"City",  "MainTag", "GM",    "RewardAnim", "TipHud",
                                               "Guide", "GuideBg", "XMain", "XPVPMain",   "SwitchScene"};
    auto& root = eng::ins<eng::ui::Ui>().root();
    for (int i = root.count(); i-- > 0;)
        if (auto* window = dynamic_cast<eng::ui::Window*>(root.at(i));
            window && window->shown() && !std::ranges::count(always, window->name))
            return window;
    return nullptr;
}

eng::Task<> GoHome() {
    Visitor visitor(false);
    co_await visitor.Go();
}

eng::Task<> PackAndBegin() {
    Visitor visitor(false);
    co_await visitor.Begin();
}

eng::Task<> DoChores() {
    Visitor visitor(true);
    co_await visitor.Go();
}
