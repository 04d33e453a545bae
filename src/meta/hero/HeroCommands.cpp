#include "meta/hero/HeroCommands.h"

#include "data/sdk/TAEvents.h"
#include "data/TableManager.h"
#include "engine/play/play.h"
#include "engine/text.h"
#include "meta/common/GameRules.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroCompose.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/GrowthTables.h"

#include <fmt/format.h>
#include <stdexcept>

namespace ZavUroz {
namespace {

using Words = eng::Play::Words;

int Number(const Words& words, std::size_t at, int otherwise = 0) {
    return words.size() > at ? eng::parseInt(words[at]) : otherwise;
}

HeroData& Hero(const Words& words) {
    auto* hero = HeroSystemData::Ins().EditHero(HeroUid{Number(words, 0)});
    return hero ? *hero : throw std::runtime_error("no such hero");
}

void Expect(bool isDone, const char* otherwise) {
    if (!isDone) throw std::runtime_error(otherwise);
}

void Give(const Words& words) { SimDataManager::Ins().Add(Number(words, 0), Number(words, 1, 1), {Reason::GMItemAdd}); }

// With the materials that the list offers first.
void Compose(const Words& words) {
    const auto list = HeroCompose::CalComposeableList(SortModeType::Quality);
    const auto main = std::ranges::find(list, Hero(words).Uid, &HeroMixInfo::Uid);
    Expect(main != list.end(), "it has no next form");
    HeroMixList materials;
    for (int i : HeroCompose::GetMaterials(list, *main)) materials.push_back(list[i]);
    Expect(HeroCompose::Compose(main->Uid, materials), "materials are missing");
}

const DivineTree& TreeOf(int fruit) {
    const auto* row = TableManager::Ins().Find<DivineTreeFruitCfg>(fruit);
    const auto* tree = row ? DivineTreeManager::Ins().GetTreeByCid(row->TreeID) : nullptr;
    return tree ? *tree : throw std::runtime_error("no such fruit");
}

void Attach(const Words& words) {
    const int fruit = Number(words, 0);
    const int position = DivineTreeManager::Ins().GetPositionFor(fruit);
    Expect(DivineTreeManager::Ins().GetFruitByCid(fruit)->Number > 0 && position != -1, "it cannot hang there");
    DivineTreeManager::Ins().AttachFruit(TreeOf(fruit).Cid, fruit, position);
}

std::string Formation(const Words&) {
    std::vector<int> uids;
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation()) uids.push_back(hero ? int(hero->Uid) : 0);
    return fmt::format("{}", fmt::join(uids, " "));
}

std::string Tree(const Words& words) {
    const auto* tree = DivineTreeManager::Ins().GetTreeByCid(Number(words, 0));
    if (!tree) throw std::runtime_error("no such tree");
    std::vector<int> fruits;
    for (const auto& [position, fruit] : tree->Fruits) fruits.push_back(fruit);
    return fmt::format("{}", fmt::join(fruits, " "));
}

std::string Attribute(const Words& words) {
    const auto type = eng::named<AttrType>(words.at(1));
    if (!type) throw std::runtime_error("no such attribute");
    return eng::number(PeripheryAttr(Hero(words)).GetValueF(*type));
}

// How far he has come, as one line of the log. Heroes are told by their kind, form and level: 506.3/11
void Tally(const Words&) {
    const auto& player = PlayerManager::Ins();
    const auto has = [](int item) { return SimDataManager::Ins().GetResItemNum(item); };
    std::string heroes;
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (hero) heroes += fmt::format(" {}.{}/{}", int(hero->Cid) / 1000, int(hero->Cid) % 1000, hero->Lv);
    eng::log(eng::Level::Log,
             fmt::format("day {}: gold {}, diamonds {}, tickets {}, sap {}, level {}, chapters {}, heroes{}",
                         *player.PlayerData.LoginDays, has(ItemId::Gold), has(ItemId::Diamond), has(ItemId::Ticket),
                         has(ItemId::Gene), player.GetLv(), CommonTools::GetCurPassLv(), heroes));
}

}

void RegisterHeroCommands() {
    auto& play = eng::ins<eng::Play>();
    play.action("tally", Tally);
    play.action("hero KIND [NUMBER]", Give);
    play.action("train HERO [LEVEL]",
                [](const Words& words) { Hero(words).Lv = Number(words, 1, Hero(words).Lv + 1); });
    play.action("place HERO BED", [](const Words& words) {
        Expect(HeroRoleManager::Ins().EquipHero(Hero(words).Uid, Number(words, 1)), "that location is closed");
    });
    play.action("unplace HERO", [](const Words& words) { HeroRoleManager::Ins().UnloadHero(Hero(words).Uid); });
    play.action("compose HERO", Compose);
    play.action("return HERO", [](const Words& words) { HeroCompose::ReturnHero(Hero(words).Uid); });
    play.action("fruit PEAR [NUMBER]", Give);
    play.action("attach PEAR", Attach);
    play.action("detach PEAR", [](const Words& words) {
        const auto& tree = TreeOf(Number(words, 0));
        DivineTreeManager::Ins().DetachFruit(tree.Cid, tree.PositionOf(Number(words, 0)));
    });

    play.value("heroes", [](const Words&) { return std::to_string(HeroSystemData::Ins().AllHeros->size()); });
    play.value("hero HERO", [](const Words& words) { return std::to_string(int(Hero(words).Cid)); });
    play.value("herolevel HERO", [](const Words& words) { return std::to_string(Hero(words).Lv); });
    play.value("formation", Formation);
    play.value("tree TREE", Tree);
    play.value("attribute HERO ATTRIBUTE", Attribute);
}

}
