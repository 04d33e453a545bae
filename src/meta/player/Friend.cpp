#include "meta/player/Friend.h"

#include <nlohmann/json.hpp>

namespace ZavUroz {

Friend Convert2Friend(const Main::Module::Services::FriendMsg& player) {
    Friend made{player.frid, player.name, player.icon, player.frame, player.lv, {}, player.v};
    if (player.friend_db.empty()) return made;
    const auto save = eng::parseJson(player.friend_db);
    const auto place = "/Data/DressHeros"_json_pointer;
    const auto heroes = save.contains(place) ? save.at(place) : eng::Json();
    if (!heroes.is_array() || !eng::fromJson(heroes, made.DressHeros, true)) {
        eng::log(eng::Level::Error, "好友数据解析错误: (unreadable friends) " + player.friend_db);
        made.DressHeros.clear();
    }
    return made;
}

}
