#include "data/LocalDataManager.h"
#include "data/ServerDataManager.h"

#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/events.h"
#include "engine/http.h"
#include "engine/play/test.h"
#include "framework/GameFacade.h"
#include "TestFolder.h"

#include <deque>
#include <nlohmann/json.hpp>

using namespace Tessel;

namespace {

constexpr const char* key = "0123456789ABCDEF0123456789ABCDEF";

class FieldData : public DataBlock {
public:
    FieldData() : DataBlock("Field_DB") {}
    Prop<int> Crop{this, "Crop"};
};
class BarnData : public DataBlock {
public:
    BarnData() : DataBlock("Barn_DB") {}
    Prop<int> Hay{this, "Hay"};
};

struct Cloud : testing::Test {
    TestFolder folder;
    std::vector<eng::Json> batches;  // as they arrived
    std::deque<eng::Reply> answers;  // then success
    std::vector<std::string> asked;
    eng::App app{eng::Setup{.data = folder.path,
                            .prefs = folder.path + "/prefs.json",
                            .scene = "",
                            .utc = 1'800'000'000,
                            .server = [this](const eng::Request& request) { return Answer(request); }}};
    LocalDataManager& saves = eng::make<LocalDataManager>();
    ServerDataManager& cloud = eng::make<ServerDataManager>();

    Cloud() {
        GameFacade::Ins().UID = "ada & eve";
        GameFacade::Ins().DevID = "phone";
        GameFacade::Ins().DataVer = "3";
        cloud.SetServerUrl("https://garden.example", key);
        saves.SetEnabled(true);
    }
    eng::Reply Answer(const eng::Request& request) {
        asked.push_back(request.url);
        if (request.url.ends_with("/saveData"))
            batches.push_back(eng::parseJson(*eng::gunzip(*eng::unaes(*eng::unbase64(request.body), key))));
        if (answers.empty()) return {.status = 200, .body = R"({"code":0,"message":"","data":""})"};
        const auto answer = answers.front();
        answers.pop_front();
        return answer;
    }
    void Wait(float seconds) {
        for (float past = 0; past < seconds; past += 0.05f) app.step(0.05f);
    }
    template <class T> T Get(eng::Task<T> task) {
        std::optional<T> result;
        app.tasks.start([](eng::Task<T> task, std::optional<T>& result) -> eng::Task<> {
            result = co_await std::move(task);
        }(std::move(task), result));
        EXPECT_TRUE(app.stepUntil([&] { return result.has_value(); }));
        return result.value_or(T{});
    }
    static std::string Copy(const std::string& snapshot) { return eng::base64(eng::aes(eng::gzip(snapshot), key)); }
};

TEST_F(Cloud, GetsTheNewestOfEachBlockInOneBatch) {
    for (int i = 1; i <= 3; i++) {
        saves.GetData<FieldData>().Crop = i;
        saves.GetData<BarnData>().Hay = i;
        Wait(1.2f);
    }
    Wait(4);
    ASSERT_EQ(batches.size(), 1u);
    const auto& batch = batches[0];
    EXPECT_EQ(batch["uid"], "ada & eve");
    EXPECT_EQ(batch["v"], "3");
    EXPECT_EQ(batch["dev"], "phone");
    EXPECT_EQ(batch["data"].size(), 2u);
    EXPECT_EQ(batch["data"]["Field_DB"], saves.GetData<FieldData>().ToJSON());
    EXPECT_TRUE(cloud.IsSaved());

    saves.GetData<FieldData>().Crop = 4;
    cloud.SaveImmediately();
    Wait(0.2f);
    ASSERT_EQ(batches.size(), 2u) << "what was paid for does not wait";
    EXPECT_EQ(batches[1]["data"].size(), 1u);
}

TEST_F(Cloud, GetsNotesAlongWithTheNextChange) {
    Wait(1);
    for (int minute = 1; minute <= 5; minute++) {
        saves.GetData<FieldData>().Crop.Note(minute);
        Wait(60);
    }
    EXPECT_TRUE(saves.IsSaved()) << "on the device";
    EXPECT_TRUE(cloud.IsSaved());
    EXPECT_TRUE(batches.empty());
    saves.GetData<BarnData>().Hay = 1;
    Wait(7);
    ASSERT_EQ(batches.size(), 1u);
    EXPECT_EQ(eng::parseJson(batches[0]["data"]["Field_DB"].get<std::string>())["Crop"], 5);
}

TEST_F(Cloud, SendsAFailedBatchAgainWithWhatIsNewer) {
    answers = {{.status = 500}, {.status = 200, .body = R"({"code":77})"}};
    saves.GetData<FieldData>().Crop = 1;
    saves.GetData<BarnData>().Hay = 1;
    cloud.SaveImmediately();
    Wait(0.2f);
    EXPECT_FALSE(cloud.IsSaved());
    EXPECT_EQ(saves.Flag().IsSaving, 1);
    saves.GetData<FieldData>().Crop = 2;
    Wait(12);
    ASSERT_EQ(batches.size(), 3u);
    EXPECT_EQ(eng::parseJson(batches[2]["data"]["Field_DB"].get<std::string>())["Crop"], 2);
    EXPECT_EQ(batches[2]["data"].size(), 2u);
    EXPECT_TRUE(cloud.IsSaved());
    EXPECT_EQ(saves.Flag().IsSaving, 0);
}

TEST_F(Cloud, SendsAgainWhatTheServerMisses) {
    ASSERT_TRUE(saves.SyncToDB(eng::parseJson(R"({"data":{"Shed_DB":"{\"Rakes\":2}"}})")));  // nobody opens it
    saves.GetData<FieldData>();
    saves.GetData<BarnData>().Hay = 1;
    answers = {{.status = 200,
                .body = R"({"code":1004,"message":"","data":"{\"db_name\":[\"Field_DB\",\"Shed_DB\",\"Nothing\"]}"})"}};
    cloud.SaveImmediately();
    Wait(6);
    ASSERT_EQ(batches.size(), 2u);
    EXPECT_EQ(batches[1]["data"].size(), 2u);
    EXPECT_TRUE(batches[1]["data"].contains("Field_DB"));
    EXPECT_EQ(batches[1]["data"]["Shed_DB"], R"({"Rakes":2})");

    answers = {{.status = 200, .body = R"({"code":1004,"message":"","data":"{\"db_name\":[\"Nothing\"]}"})"}};
    saves.GetData<BarnData>().Hay = 2;
    EXPECT_TRUE(Get(cloud.SaveNow())) << "it has all that there is";
}

TEST_F(Cloud, StopsWhenAnotherDeviceOwnsTheSave) {
    int code = 0;
    const auto heard = eng::ins<eng::Events>().on(TesselEventConfig::ExitApplication,
                                                  [&](const auto& event) { code = event.ErrorCode; });
    answers = {{.status = 200, .body = R"({"code":1002,"message":"","data":""})"}};
    saves.GetData<FieldData>().Crop = 1;
    Wait(7);
    saves.GetData<FieldData>().Crop = 2;
    Wait(7);
    EXPECT_EQ(code, 1002);
    EXPECT_EQ(batches.size(), 1u);
    EXPECT_EQ(eng::ins<eng::Prefs>().text("GAME_SETTING_LOAD_SERVER"), "true");
}

TEST_F(Cloud, GivesTheSaveToANewDevice) {
    eng::ins<eng::Prefs>().set("GAME_SETTING_LOAD_SERVER", std::string("true"));
    const std::string snapshot = R"({"currTS":1800000000999,"data":{"Field_DB":"{\"Ver\":0,\"Crop\":8}"}})";
    answers = {{.status = 200, .body = R"({"code":0,"message":"","data":")" + Copy(snapshot) + "\"}"}};
    EXPECT_TRUE(Get(cloud.LoadData()).ok);
    EXPECT_EQ(asked.back(), "https://garden.example/api/data/loadData?uid=ada%20%26%20eve&v=3&dev=phone&ts=1800000000");
    EXPECT_EQ(saves.GetData<FieldData>().Crop, 8);
    EXPECT_EQ(eng::ins<eng::Prefs>().text("GAME_SETTING_LOAD_SERVER"), "false");
}

TEST_F(Cloud, AnswersOfALoadThatCannotBeUsed) {
    const std::string snapshot = R"({"currTS":1,"data":{"Field_DB":"{\"Crop\":8}"}})";
    const std::string good = R"({"code":0,"message":"","data":")" + Copy(snapshot) + "\"}";
    struct {
        const char* what;
        eng::Reply reply;
        int code;
        bool ok;
    } cases[] = {
        {"a new player", {.status = 200, .body = R"({"code":1001,"message":"","data":""})"}, 1001, true},
        {"a refusal", {.status = 200, .body = R"({"code":9,"message":"no","data":""})"}, 9, false},
        {"no cipher text", {.status = 200, .body = R"({"code":0,"message":"","data":"?"})"}, 0, false},
        {"another key",
         {.status = 200, .body = R"({"code":0,"message":"","data":")" + eng::base64(std::string(32, 'x')) + "\"}"},
         0,
         false},
        {"a login page", {.status = 200, .body = "<html>"}, 101, false},
        {"too late", {.status = 200, .body = good, .delay = 7}, 101, false},
    };
    for (const auto& [what, reply, code, ok] : cases) {
        answers = {reply};
        const auto loaded = Get(cloud.LoadData());
        EXPECT_EQ(loaded.code, code) << what;
        EXPECT_EQ(loaded.ok, ok) << what;
    }
    Wait(3);
    EXPECT_EQ(saves.GetData<FieldData>().Crop, 0) << "the late answer changed the save of a running game";
}

TEST_F(Cloud, TellsTheTime) {
    answers = {{.status = 200, .body = R"({"code":0,"data":{"ts":1800000123999}})"},
               {.status = 200, .body = R"({"code":3})"},
               {.status = 200, .body = R"({"code":0,"data":{"ts":2147483648}})"},
               {.status = 200, .body = R"({"code":0,"data":{"ts":2840000000000}})"},
               {.status = 200, .body = R"({"code":0,"data":{"ts":9223372036854775807}})"}};
    auto time = Get(cloud.GetServerTime());
    EXPECT_TRUE(time.ok);
    EXPECT_EQ(time.seconds, 1800000123);
    time = Get(cloud.GetServerTime());
    EXPECT_FALSE(time.ok) << "a refusal is no time";
    EXPECT_GE(time.seconds, 1800000000);
    for (const auto* when : {"1970", "2060, which no save can hold", "the end of all times"})
        EXPECT_FALSE(Get(cloud.GetServerTime()).ok) << when;
}

TEST_F(Cloud, IsSilentAfterItsCopyWasDeleted) {
    answers = {{.error = eng::NetError::NoConnection}};  // the batch waits for its next attempt
    saves.GetData<FieldData>().Crop = 1;
    Wait(5.5f);
    ASSERT_EQ(asked.size(), 1u);
    saves.GetData<FieldData>().Crop = 2;
    app.tasks.start(saves.CleanAll());
    Wait(8);
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked.back(), "https://garden.example/api/data/deleteData?uid=ada%20%26%20eve&v=1");
}

}
