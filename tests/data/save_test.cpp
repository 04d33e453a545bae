#include "data/LocalDataManager.h"

#include "engine/play/test.h"
#include "TestFolder.h"

#include <nlohmann/json.hpp>

using namespace Tessel;

namespace {

struct Bed {
    int plant{};
    std::string note;
};
FIELDS(Bed, plant, note)

class BarnData : public DataBlock {
public:
    BarnData() : DataBlock("Barn_DB", 1) { Stock.Edit()[7] = 1; }
    Prop<int> Hay{this, "Hay", 5};
    Prop<eng::OrderedMap<int, int>> Stock{this, "Stock"};
    Prop<std::vector<Bed>> Beds{this, "Beds"};

protected:
    bool OnCompatible(const eng::Json& stored, int oldVer) override {
        Hay += 100 * (oldVer + 1);
        return stored.contains("Hay");
    }
};
class FieldData : public DataBlock {
public:
    FieldData() : DataBlock("Field_DB") {}
    Prop<int> Crop{this, "Crop"};
};

struct Save : testing::Test {
    TestFolder folder;
    std::unique_ptr<eng::App> app;

    LocalDataManager& Start() {
        app.reset();  // as if it was killed
        app = std::make_unique<eng::App>(eng::Setup{.data = folder.path, .scene = "", .utc = 1'800'000'000});
        auto& saves = eng::make<LocalDataManager>();
        saves.SetEnabled(true);
        return saves;
    }
    void Wait(float seconds) {
        for (float past = 0; past < seconds; past += 0.05f) app->step(0.05f);
    }
    // Writes rows as another version of the game, or a fault, may have left them.
    void Store(std::vector<eng::Store::Write> rows) {
        app.reset();
        eng::Store store;
        ASSERT_TRUE(store.open(folder.path + "/Q7DBFILEV1") && store.write(rows));
    }
};

TEST_F(Save, ABlockIsOneObjectWithItsOwnNames) {
    auto& barn = Start().GetData<BarnData>();
    EXPECT_FALSE(barn.IsChanged());
    barn.Stock.Edit()[3] = 2;
    barn.Beds.Edit().push_back({506001, "wet"});
    EXPECT_TRUE(barn.IsChanged());
    EXPECT_EQ(barn.ToJSON(), R"({"Name":"Barn_DB","CompatibleVer":1,"Ver":1,"Hay":5,"Stock":{"7":1,"3":2},)"
                             R"("Beds":[{"plant":506001,"note":"wet"}]})");
}

TEST_F(Save, OldPlayersAreKnownOnce) {
    const eng::Setup setup{.data = folder.path, .prefs = folder.path + "/prefs.json", .scene = ""};
    auto begin = [&] {
        app.reset();
        app = std::make_unique<eng::App>(setup);
        return eng::make<LocalDataManager>().CheckOldUser();
    };
    EXPECT_FALSE(begin());  // a new device
    std::filesystem::remove(setup.prefs);
    EXPECT_FALSE(begin());  // it was killed before its first save
    Store({{"Barn_DB", 1, "{}"}});
    std::filesystem::remove(setup.prefs);
    EXPECT_TRUE(begin());  // a save without any version is from before
    EXPECT_FALSE(begin());
}

TEST_F(Save, WritesAllChangesASecondAfterTheFirst) {
    auto* saves = &Start();
    saves->GetData<BarnData>().Hay = 6;
    Wait(0.8f);
    saves->GetData<FieldData>().Crop = 9;
    saves = &Start();
    EXPECT_EQ(saves->GetData<BarnData>().Hay, 5) << "too early";

    saves->GetData<BarnData>().Hay = 6;
    for (int i = 1; i <= 12; i++) {  // never rests
        saves->GetData<FieldData>().Crop = i;
        Wait(0.1f);
    }
    saves = &Start();
    EXPECT_EQ(saves->GetData<BarnData>().Hay, 6);
    EXPECT_GE(saves->GetData<FieldData>().Crop, 9);
}

// The worker writes what is older; whoever can't wait for it finds all of it on the disk, the newest last.
TEST_F(Save, WhoSavesAtOnceWaitsForWhatIsBeingWritten) {
    auto* saves = &Start();
    for (int i = 1; i <= 20; i++) {
        saves->GetData<BarnData>().Hay = i;
        for (float past = 0; past < 1.1f && !saves->IsSaved(); past += 0.05f) {
            app->step(0.05f);
            saves->GetData<FieldData>().Crop += 1;
        }
        const int crop = saves->GetData<FieldData>().Crop;
        ASSERT_TRUE(saves->CheckSave());
        EXPECT_TRUE(saves->IsSaved());
        saves = &Start();
        EXPECT_EQ(saves->GetData<BarnData>().Hay, i);
        EXPECT_EQ(saves->GetData<FieldData>().Crop, crop);
    }
}

TEST_F(Save, WaitsWhileAWaveRunsAndWritesAtTheEnd) {
    auto* saves = &Start();
    saves->SetEnabled(false);
    saves->GetData<FieldData>().Crop = 1;
    Wait(3);
    saves = &Start();
    EXPECT_EQ(saves->GetData<FieldData>().Crop, 0);

    saves->SetEnabled(false);
    saves->GetData<FieldData>().Crop = 2;
    {
        const auto standstill = eng::ins<eng::Time>().pause();
        Wait(3);
    }
    saves = &Start();
    EXPECT_EQ(saves->GetData<FieldData>().Crop, 2);

    saves->SetEnabled(false);
    saves->GetData<FieldData>().Crop = 3;
    saves->focus(false);
    saves = &Start();
    EXPECT_EQ(saves->GetData<FieldData>().Crop, 3);
    saves->GetData<FieldData>().Crop = 4;
    app->quit();
    app->step();
    EXPECT_EQ(Start().GetData<FieldData>().Crop, 4);
}

TEST_F(Save, BringsOldLayoutsUpToDate) {
    Start();
    Store({{"Barn_DB", 0, R"({"Ver":0,"Hay":1,"Stock":{"9":4}})"}});
    auto* barn = &Start().GetData<BarnData>();
    EXPECT_EQ(barn->Hay, 101);
    EXPECT_EQ(barn->Ver(), 1);
    Wait(1.2f);
    barn = &Start().GetData<BarnData>();
    EXPECT_EQ(barn->Hay, 101) << "once is enough";
    EXPECT_EQ(barn->Stock->size(), 1u);
}

TEST_F(Save, ABadMemberCostsOnlyItself) {
    Start();
    Store({{"Barn_DB", 1, R"({"Hay":"much","Stock":{"9":4},"Unknown":[1],"Beds":null})"}});
    const auto& barn = Start().GetData<BarnData>();
    EXPECT_EQ(barn.Hay, 5);
    EXPECT_EQ(*barn.Stock->find(9), 4);
}

TEST_F(Save, AnUnreadableRowIsKeptAndTheOlderOneServes) {
    EXPECT_TRUE(Start().NeedsCloudCopy()) << "a new device";
    Store({{"Barn_DB", 0, R"({"Hay":1})"}, {"Barn_DB", 1, R"({"Hay":)"}, {"Field_DB", 0, R"({"Crop":3})"}});
    auto* saves = &Start();
    EXPECT_FALSE(saves->NeedsCloudCopy());
    EXPECT_EQ(saves->GetFieldByName("Barn_DB", "Hay"), 1);
    EXPECT_EQ(saves->GetFieldByName("Barn_DB", "Straw"), 0);
    EXPECT_EQ(saves->GetData<BarnData>().Hay, 101);
    Wait(1.2f);
    app.reset();
    eng::Store store;
    ASSERT_TRUE(store.open(folder.path + "/Q7DBFILEV1"));
    EXPECT_EQ(store.read("Barn_DB.unreadable", 1), R"({"Hay":)");
    store.close();

    Store({{"Field_DB", 0, R"({"Crop")"}});
    EXPECT_TRUE(Start().NeedsCloudCopy()) << "nothing of it is left here";
}

TEST_F(Save, ADamagedDatabaseIsMovedAside) {
    Start().GetData<FieldData>().Crop = 1;
    Wait(1.2f);
    app.reset();
    folder.Write("Q7DBFILEV1/data.mdb", std::string(20000, 'x'));
    auto& saves = Start();
    EXPECT_TRUE(saves.NeedsCloudCopy());
    EXPECT_EQ(saves.GetData<FieldData>().Crop, 0);
    saves.GetData<FieldData>().Crop = 2;
    EXPECT_TRUE(saves.CheckSave());
    int kept = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder.path))
        kept += entry.path().string().find("damaged") != std::string::npos;
    EXPECT_EQ(kept, 1);
}

TEST_F(Save, TheCloudCopyTakesThePlaceOfAllRows) {
    auto* saves = &Start();
    Store({{"Barn_DB", 1, R"({"Hay":1})"}, {"Field_DB", 0, R"({"Crop":1})"}});
    saves = &Start();
    const auto copy = eng::parseJson(
        R"({"currTS":1,"data":{"Barn_DB":"{\"Ver\":0,\"Hay\":7}","tsLogin":1800000000123,)"
        R"("Broken":"{\"a\"","Field_DB":null,"Odd":"{\"Ver\":-3}","Word":"plain","SaveToServerFlag":"{\"IsSaving\":1}"}})");
    ASSERT_TRUE(saves->SyncToDB(copy));
    EXPECT_EQ(saves->GetData<BarnData>().Hay, 107);
    EXPECT_EQ(saves->GetData<FieldData>().Crop, 1);
    EXPECT_EQ(saves->Flag().IsSaving, 0);
    app.reset();
    eng::Store store;
    ASSERT_TRUE(store.open(folder.path + "/Q7DBFILEV1"));
    EXPECT_EQ(store.read("tsLogin", 0), "1800000000123");
    EXPECT_EQ(store.read("Word", 0), "plain");
    EXPECT_FALSE(store.read("Broken", 0));
}

TEST_F(Save, RemembersTheVersionBeforeThisOne) {
    auto* saves = &Start();
    EXPECT_EQ(saves->GetSavedAppVer(), "");
    saves->SetAppVer("3.1.7");
    saves->GetData<FieldData>().Crop = 1;
    Wait(1.2f);
    saves = &Start();
    saves->SetAppVer("3.10.0");
    EXPECT_EQ(saves->GetSavedAppVer(), "3.1");
    EXPECT_EQ(*saves->Flag().AppVersion, "3.10.0");
    saves->SetAppVer("3.2.0");
    EXPECT_EQ(*saves->Flag().AppVersion, "3.10.0");
}

TEST_F(Save, NothingComesBackAfterItWasDeleted) {
    auto* saves = &Start();
    saves->GetData<FieldData>().Crop = 1;
    Wait(1.2f);
    saves->GetData<FieldData>().Crop = 2;
    saves->CleanLocalData();
    Wait(2);
    app->quit();
    app->step();
    EXPECT_EQ(Start().GetData<FieldData>().Crop, 0);
}

TEST(AppVersion, IsNewerByMajorAndMinorOnly) {
    struct {
        const char *current, *other;
        bool isNewer;
    } cases[] = {{"", "1.0", true},     {"1.4.1", "1.4.9", false}, {"1.9", "1.10", true},
                 {"2.0", "1.9", false}, {"1.9.9", "2.0", true},    {"one", "2.0", false}};
    eng::App app({.scene = ""});
    for (const auto& [current, other, isNewer] : cases)
        EXPECT_EQ(IsNewVer(current, other), isNewer) << current << ' ' << other;
}

}
