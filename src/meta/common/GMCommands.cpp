#include "data/LocalDataManager.h"
#include "data/sdk/ISSDK.h"
#include "data/sdk/RUVURA.h"
#include "data/sdk/TAEvents.h"
#include "data/TableManager.h"
#include "engine/device/device.h"
#include "engine/text.h"
#include "engine/ui/ui.h"
#include "framework/GameFacade.h"
#include "meta/common/Displays.h"
#include "meta/common/GameConfig.h"
#include "meta/common/GMCommand.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/LedgerCommands.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"

// What testers can do in the city: grant anything, go to any level, change clocks and accounts.
namespace ZavUroz {
namespace {

constexpr const char* city = SceneConfig::SimSceneName;

void Give(int id, int count) {
    const auto& screen = eng::ins<eng::ui::Ui>().root();
    SimDataManager::Ins().Add(
        id, count, {.reason = Reason::GMItemAdd, .fly = true, .from = {screen.width / 2, screen.height / 2, 0}});
}

template <class Row> void GiveFive() {
    std::vector<int> ids;
    for (const auto& row : TableManager::Ins().Rows<Row>())
        if (row.ID >= GameConfig::IdArea::HeroMin) ids.push_back(row.ID);  // below is the hero who only tests skills
    for (int i = 0; i < 5; i++) {
        const int id = ids.at(std::size_t(eng::ins<eng::LookRandom>().number(0, int(ids.size()))));
        SimDataManager::Ins().Add(id, 1, {.reason = Reason::GMItemAdd, .reveal = false});
    }
}

// "100001-500": an id, and how many.
IdAndCount Typed(const std::string& typed, int usualCount) {
    const auto dash = typed.find('-');
    const int id = eng::parseInt(typed.substr(0, dash));
    if (id < 1) throw std::runtime_error("a number is missing");
    return {id, dash == typed.npos ? usualCount : eng::parseInt(typed.substr(dash + 1), usualCount)};
}

// 0: back to the first one
void Pass(const std::string& typed) { PassLevel(typed == "0" ? 0 : Typed(typed, 1).id); }

void GiveDrop(const std::string& typed) {
    const auto [drop, times] = Typed(typed, 1);
    ShowRewardStruct show;
    for (int i = 0; i < times; i++)
        for (const auto& [id, count] : RewardTools::RollDrop(drop).items) show.RewardDic[id] += count;
    show.IsMerge = show.IsAddRwd = true;
    SimTools::ShowReward(show, Reason::GMItemAdd);
}

// The next start plays as somebody else, from his cloud save.
void PlayAs(const std::string& uid) {
    const std::string device = GameFacade::Ins().DevID;
    LocalDataManager::Ins().CleanLocalData();
    auto& prefs = eng::ins<eng::Prefs>();
    prefs.set("GM_TEST_USERID", uid.substr(0, uid.find(',')));
    prefs.set("GM_TEST_DEVID", uid.empty() ? "" : device);
    eng::App::current().quit();
}

struct Skip {
    bool isOn{true};
    Skip() {
        SDK::Ads::ISSDK::Ins().Spare([this] { return isOn; }, Show);
    }
    static eng::Task<> Show() {
        if (const auto show = Displays::Ins().SkippedFilm) co_await show();
        Tip tip;
        tip.Content = "GM:ad success";
        Displays::Ins().ShowTip(tip);
    }
};

const Listed<GMCommand> commands[] = {
    Listed{GMCommand{
        .Place = 0, .Label = "增加金币", .Scene = city, .Run = [](auto&) { Give(ItemId::Gold, 100'000'000); }}},
    Listed{
        GMCommand{.Place = 1, .Label = "增加钻石", .Scene = city, .Run = [](auto&) { Give(ItemId::Diamond, 10'000); }}},
    Listed{GMCommand{.Place = 2, .Label = "增加经验10000", .Run = [](auto&) { Give(ItemId::Exp, 10'000); }}},
    Listed{GMCommand{.Place = 3, .Label = "增加经验100", .Run = [](auto&) { Give(ItemId::Exp, 100); }}},
    Listed{GMCommand{.Place = 4,
                     .Label = "增加资源",
                     .IsLast = true,
                     .Run =
                         [](auto&) {
                             if (!SimTools::IsInCity()) return;
                             for (const auto& [id, count] : GameConfig::GMcode::ResList)
                                 if (TableManager::Ins().Find<ItemsCfg>(id)) Give(id, count);
                         }}},
    Listed{GMCommand{.Place = 5, .Label = "增加角色", .Scene = city, .Run = [](auto&) { GiveFive<HeroCfg>(); }}},
    Listed{GMCommand{
        .Place = 6, .Label = "增加果实", .Scene = city, .Run = [](auto&) { GiveFive<DivineTreeFruitCfg>(); }}},
    Listed{GMCommand{.Place = 9,
                     .Label = "时间切换",
                     .Run =
                         [](auto&) {
                             eng::ins<eng::Prefs>().set("IsLocalTime", TimeManager::IsLocalTime() ? 0 : 1);
                             TimeManager::Ins().GetServerSceonds();
                         },
                     .State = [] { return std::string(TimeManager::IsLocalTime() ? "本地" : "服务器"); }}},
    Listed{GMCommand{.Place = 19,
                     .Label = "广告集成测试助手",
                     .IsLast = true,
                     .Run = [](auto&) { SDK::Ads::ISSDK::Ins().LaunchTestSuite(); }}},
    Listed{GMCommand{.Place = 20,
                     .Label = "主动补单",
                     .IsLast = true,
                     .Run = [](auto&) { SDK::OrbikG::RUVURA::Ins().ReplenishmentOrder(); }}},
    Listed{GMCommand{.Place = 21,
                     .Label = "跳过广告",
                     .Run = [](auto&) { eng::ins<Skip>().isOn = !eng::ins<Skip>().isOn; },
                     .State = [] { return std::string(eng::ins<Skip>().isOn ? "开" : "关"); }}},
    Listed{GMCommand{.Place = 22,
                     .Label = "跳转应用市场",
                     .Run =
                         [](auto&) {
                             eng::ins<eng::Device>().openUrl("market://details?id=" +
                                                             GameFacade::Ins().Settings.SDK.PackageName);
                         }}},
    Listed{GMCommand{.Place = 23,
                     .Label = "清除数据",
                     .IsLast = true,
                     .Run =
                         [](auto&) {
                             eng::log(eng::Level::Log, "---------清除数据---------- (all data is deleted)");
                             for (const char* other : {"GM_TEST_USERID", "GM_TEST_DEVID"})
                                 eng::ins<eng::Prefs>().set(other, std::string());
                             eng::App::current().tasks.start(LocalDataManager::Ins().CleanAll());
                         }}},
    Listed{
        GMCommand{.Place = 30, .Label = "通关指定关卡", .Scene = city, .IsTyped = true, .IsLast = true, .Run = Pass}},
    Listed{
        GMCommand{.Place = 31, .Label = "获取Drop", .Scene = city, .IsTyped = true, .IsLast = true, .Run = GiveDrop}},
    Listed{GMCommand{.Place = 32,
                     .Label = "加道具",
                     .IsTyped = true,
                     .Run =
                         [](auto& typed) {
                             const auto [id, count] = Typed(typed, 100);
                             Give(id, count);
                         }}},
    Listed{GMCommand{.Place = 33,
                     .Label = "加果子",
                     .Scene = city,
                     .IsTyped = true,
                     .Run = [](auto& typed) { Give(Typed(typed, 1).id, 1); }}},
    Listed{GMCommand{.Place = 34, .Label = "切换账号", .IsTyped = true, .Run = PlayAs}},
};

}
}
