#include "meta/player/Friend.h"

#include "data/TableManager.h"
#include "engine/text.h"
#include "meta/tables/HeroTables.h"

#include <nlohmann/json.hpp>

namespace ZavUroz {

Friend Convert2Friend(const Main::Module::Services::FriendMsg& player) {
    Friend made{player.frid, ShownName(player.name), player.icon, player.frame, player.lv, {}, player.v};
    if (player.friend_db.empty()) return made;
    const auto save = eng::parseJson(player.friend_db);
    const auto place = "/Data/DressHeros"_json_pointer;
    const auto heroes = save.contains(place) ? save.at(place) : eng::Json();
    if (save.contains(place) && heroes.is_null()) return made;  // he has none
    if (!heroes.is_array() || !eng::fromJson(heroes, made.DressHeros, true)) {
        eng::log(eng::Level::Error, "好友数据解析错误: (unreadable friends) " + player.friend_db);
        made.DressHeros.clear();
    }
    std::erase_if(made.DressHeros,
                  [](const HeroData& hero) { return !TableManager::Ins().Find<HeroCfg>(int(hero.Cid)); });
    return made;
}

std::string ShownName(std::string_view name) {
    constexpr int most = 12;  // letters, as many as our own names have
    std::string shown = eng::validUtf8(name);
    for (char& letter : shown)
        if (static_cast<unsigned char>(letter) < ' ') letter = ' ';
    int letters = 0;
    for (std::size_t i = 0; i < shown.size(); i++) {
        const bool isFirstByte = (shown[i] & 0xC0) != 0x80;
        if (isFirstByte && ++letters > most) return shown.substr(0, i) + "…";
    }
    return shown;
}

}
