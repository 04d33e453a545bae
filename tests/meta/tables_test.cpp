#include "data/TableReader.h"
#include "engine/play/test.h"
#include "engine/time.h"
#include "framework/GameFacade.h"
#include "meta/activities/Define.h"
#include "meta/hero/HeroTool.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tables/CommonTables.h"
#include "meta/tables/GlobalConfig.h"
#include "meta/tables/GrowthTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/LevelTables.h"
#include "meta/tables/ModeTables.h"
#include "meta/tables/ShopTables.h"
#include "meta/tables/SkillTables.h"
#include "meta/tables/TextTables.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <set>
#include <sstream>

using namespace ZavUroz;
using namespace Tessel;

namespace {

const std::filesystem::path folder = "Assets/GameRes/Table";

TEST(Tables, HaveOnlyColumnsAndCellsThatTheGameCanRead) {
    eng::App app({.scene = ""});
    for (const auto& [name, type] : Tables()) TableManager::Ins().ReadNow(*type);
    for (const auto level : {eng::Level::Error, eng::Level::Warning})
        for (const auto& line : eng::logged(level)) ADD_FAILURE() << line;

    for (const auto& file : std::filesystem::directory_iterator(folder))
        EXPECT_TRUE(Tables().contains(file.path().stem())) << file.path() << " is read by nothing";
}

// The second line of a table says what its cells hold. Where that is the key of another table, a text or a reward, it
// must be there:
//   XMapCfg                      every number is a row of XMap; 0 is none
//   [waves won, DropCfg]         so is the second one of each group, and each group has two; "..." leaves that open
//   XWaveCfg.WaveID              a value of that column
//   item, count                  the first one is an item
//   text key                     a text in Language
//   text key Campaign_Says_      the text whose key begins so and ends with the cell
//   picture                      a line in pictures.txt
//   sound of each hit            a file in the folder Sound
class Promises {
public:
    void Check(const std::string& name) {
        const auto& lines = Sheet(name);
        for (std::size_t column = 0; column < lines[0].size(); column++) {
            if (column >= lines[1].size() || (column == 0 && lines[1][0].empty())) continue;
            const auto& says = lines[1][column];
            const auto parts = Split(Head(says), ", ");
            const bool isFixed = says.starts_with('[') && says.find("...") == says.npos && says.find("],") == says.npos;
            for (std::size_t line = 2; line < lines.size(); line++)
                for (const auto& group : Split(lines[line].at(column), "|")) {
                    const auto items = Split(group, ";");
                    if (isFixed && !group.empty() && items.size() != parts.size())
                        ADD_FAILURE() << (folder / name).string() << ".csv:" << line + 1 << ' ' << lines[0][column]
                                      << ": " << group << " is no " << says;
                    for (std::size_t i = 0; i < items.size(); i++) {
                        const auto& promise = parts.size() == 1 ? parts[0] : i < parts.size() ? parts[i] : "";
                        if (!Holds(promise, items[i]))
                            ADD_FAILURE() << (folder / name).string() << ".csv:" << line + 1 << ' ' << lines[0][column]
                                          << ": no " << promise << ' ' << items[i];
                    }
                }
        }
    }

private:
    using Lines = std::vector<std::vector<std::string>>;
    const Lines& Sheet(const std::string& name) {
        auto& lines = sheets_[name];
        if (!lines.empty()) return lines;
        std::ifstream file(folder / (name + ".csv"));
        lines = eng::readCells((std::ostringstream() << file.rdbuf()).str(), '^');
        for (std::size_t i = 0; i < lines.size(); i++) {
            const bool isHeading = lines[i].front().starts_with("# ");
            if (!isHeading && lines[i].size() < lines[0].size())
                ADD_FAILURE() << (folder / name).string() << ".csv:" << i + 1 << ": fewer cells than columns";
            lines[i].resize(lines[0].size());
            if (isHeading) lines[i].assign(lines[0].size(), "");
        }
        return lines;
    }

    static std::vector<std::string> Split(const std::string& text, const std::string& separator) {
        std::vector<std::string> parts;
        for (std::size_t from = 0, to = 0; to != text.npos; from = to + separator.size())
            parts.push_back(text.substr(from, (to = text.find(separator, from)) - from));
        return parts;
    }
    static std::string Head(const std::string& promise) {
        if (promise.starts_with('[')) return promise.substr(1, promise.find(']') - 1);
        return promise.substr(0, promise.find_first_of(":;"));
    }

    bool Holds(const std::string& promise, const std::string& value) {
        static const std::regex row(R"((\w+)Cfg(\.(\w+))?( .*)?)");
        if (value.empty() || value == "0") return true;
        std::smatch found;
        if (std::regex_match(promise, found, row)) return Has(found[1], found[3], value);
        if (promise == "reward")
            return Has("Items", "", value) || Has("Hero", "", value) || Has("DivineTreeFruit", "", value);
        if (promise == "item" || promise.starts_with("item ")) return Has("Items", "", value);
        if (promise.starts_with("sound"))
            return value.starts_with("M_") || exists(folder / "../Sound" / (value + ".ogg"));
        if (promise == "text key of the tasks") return Has("TaskLanguage", "Key", value);
        if (promise == "text key of the tutorial") return Has("GuideLanguage", "Key", value);
        if (promise == "text key of the stories") return Has("StoryLanguage", "Key", value);
        if (promise.starts_with("text key ") && promise.ends_with('_'))
            return Has("Language", "Key", promise.substr(9) + value);
        if (promise == "picture") return HasPicture(value);
        return !promise.starts_with("text key") || Has("Language", "Key", value);
    }
    bool HasPicture(const std::string& name) {
        std::ifstream pictures(folder / "../pictures.txt");
        for (std::string line; std::getline(pictures, line);)
            if (line.starts_with(name + ' ')) return true;
        return false;
    }
    bool Has(const std::string& name, const std::string& column, const std::string& value) {
        const auto& lines = Sheet(name);
        auto& values = values_[name + '.' + column];
        if (values.empty() && lines.size() > 2) {
            const auto at = column.empty() ? 0 : std::ranges::find(lines[0], column) - lines[0].begin();
            for (std::size_t i = 2; i < lines.size(); i++) values.insert(lines[i].at(at));
        }
        return values.contains(value);
    }

    std::map<std::string, Lines> sheets_;
    std::map<std::string, std::set<std::string>> values_;
};

TEST(Tables, NameOnlyWhatExists) {
    Promises promises;
    for (const auto& [name, type] : Tables()) promises.Check(name);
}

// Each text stands in all languages of the settings, with the same places for numbers and names, and in no others.
template <class Row> void CheckTexts() {
    static const std::regex place(R"(\{\d+\}|<br>|\[/?[a-z]+)");
    const auto places = [](const std::string& text) {
        return std::multiset<std::string>(std::sregex_token_iterator(text.begin(), text.end(), place), {});
    };
    int offered = 0;
    for (const auto& column : eng::fieldsOf<Row>()) {
        if (column.name.ends_with("ID") || column.name == "Key") continue;
        const bool isOffered = eng::named<LanguageEnum>(column.name).has_value();
        offered += isOffered;
        for (const Row& row : TableManager::Ins().Rows<Row>()) {
            const std::string text = eng::getText(eng::memberOf(&row, column), column.type());
            const std::string wanted = isOffered ? row.English : "";
            EXPECT_TRUE(text.empty() == wanted.empty() && places(text) == places(wanted))
                << row.Key << " in " << column.name << ": " << text << " / " << wanted;
        }
    }
    EXPECT_EQ(offered, languageCount);
}

TEST(Tables, HoldEachTextInEveryLanguageThatIsOffered) {
    eng::App app({.scene = ""});
    CheckTexts<LanguageCfg>();
    CheckTexts<TaskLanguageCfg>();
    CheckTexts<GuideLanguageCfg>();
    CheckTexts<StoryLanguageCfg>();
}

// A level without its price would end a hero's growth below what his page promises.
TEST(Tables, PriceEachLevelOfEachHero) {
    eng::App app({.scene = ""});
    for (const auto& hero : TableManager::Ins().Rows<HeroCfg>())
        for (int level = 1; level < hero.HeroLv; level++)
            EXPECT_TRUE(HeroTool::GetHeroCost(hero, level)) << hero.ID << ", level " << level;
}

// Three normal technologies make a tier of the tree. A special one stands beside the tier of its level, or nowhere.
TEST(Tables, GiveEachTechnologyItsPlaceInTheTree) {
    eng::App app({.scene = ""});
    std::map<int, int> tiers;  // by their level
    const auto& all = TableManager::Ins().Rows<TechnologyCfg>();
    for (const auto& tech : all) tiers[tech.UnlockLevel] += tech.Type == 1;
    for (const auto& tech : all) EXPECT_EQ(tiers[tech.UnlockLevel], 3) << tech.ID;
}

// A wave calls its pests by their place in a list of its level. Whoever has no place there would never come.
TEST(Tables, LetWavesCallOnlyPestsOfTheirLevel) {
    eng::App app({.scene = ""});
    const auto check = [](int set, const Ints& pests, int layer = 0) {
        for (const auto& wave : TableManager::Ins().Rows<XWaveCfg>()) {
            if (wave.WaveID != set || (layer && wave.Layer != layer)) continue;
            for (const auto* calls : {&wave.CreatRate, &wave.FormationCreat})
                for (const Ints& call : *calls)
                    EXPECT_TRUE(call.at(1) >= 1 && call.at(1) <= std::ssize(pests))
                        << "XWave " << wave.ID << " calls pest " << call.at(1) << " of " << pests.size();
        }
    };
    for (const auto& level : TableManager::Ins().Rows<XLevelCfg>()) check(level.WaveId, level.MonsterID);
    for (const auto& war : TableManager::Ins().Rows<FightPastChallengeCfg>())
        for (std::size_t i = 0; i < war.Wave.size(); i++) check(war.Wave[i], war.Monster.at(i));
    for (const auto& day : TableManager::Ins().Rows<FightDayCfg>())
        for (const Ints& pests : day.Monster) check(day.WaveID, pests);
    for (const auto& night : TableManager::Ins().Rows<ActiveDemonCfg>())
        check(night.WaveID, night.MonsterID, night.Layer);
}

// Of two rounds at a time one would never be seen. Wheel and hunt take turns, and only the gift chain and the encore of
// the imps take a rest.
TEST(Tables, LetTheRoundsOfAnEventFollowEachOther) {
    eng::App app({.scene = ""});
    std::map<EActivityType, std::map<std::int64_t, const ActiveCenterCfg*>> calendar;  // by their first day
    for (const auto& round : TableManager::Ins().Rows<ActiveCenterCfg>()) {
        const auto begin = eng::parseDate(round.Time, "yyyyMMddHHmm");
        ASSERT_TRUE(begin) << round.ID;
        auto type = EActivityType(round.ActiveType);
        if (type == EActivityType::DragonTreasure) type = EActivityType::ActiveFindTreasure;
        EXPECT_TRUE(calendar[type].emplace(eng::toUnix(*begin) / 86400, &round).second) << round.ID;
    }
    for (const auto& [type, rounds] : calendar)
        for (auto next = std::next(rounds.begin()); next != rounds.end(); next++) {
            const auto& [day, last] = *std::prev(next);
            const auto rest = next->first - day - last->Duration;
            const bool mayRest = type == EActivityType::EndlessGift || type == EActivityType::ActiveMix;
            EXPECT_TRUE(mayRest ? rest >= 0 : rest == 0) << next->second->ID << ": " << rest;
        }
}

TEST(Tables, HoldEverySettingOfTheRules) {
    eng::App app({.scene = ""});
    std::map<std::string, int> rows;
    for (const auto& row : TableManager::Ins().Rows<GlobalCfg>()) rows[row.Key]++;
    for (int key = 0; !eng::nameOf(GlobalConfig(key)).empty(); key++)
        EXPECT_EQ(rows[std::string(eng::nameOf(GlobalConfig(key)))], 1) << eng::nameOf(GlobalConfig(key));
}

}
