#include "ui/challenges/RankWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/Numbers.h"
#include "meta/common/Times.h"
#include "meta/player/Friend.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/people/FriendInfoWindow.h"

#include <fmt/format.h>

namespace ZavUroz {
using Main::Module::Services::RankData, Main::Module::Services::RankItem;

WINDOW(Rank, "RankWin", UILayer::PopWin, CacheTime::Max)

namespace {

constexpr std::size_t steps = 3;

// The player as his own game knows him: the server may still have an older name.
RankItem Self(RankItem who) {
    auto& player = PlayerManager::Ins();
    const auto *avatar = player.GetPlayerAvatar(), *frame = player.GetPlayerAvatarFrame();
    who.name = player.GetPlayerName();
    who.icon = avatar ? avatar->ID : 0;
    who.frame = frame ? frame->ID : 0;
    return who;
}

void Fill(eng::ui::Component& row, const RankItem& who, bool isOwn) {
    row.set({{"is_self", isOwn},
             {"no", who.rank ? std::to_string(who.rank) : Text("ArenaLeaderboard_02")},
             {"name", isOwn ? who.name : ShownName(who.name)},
             {"score", CommonTools::FormatNum(who.rank_value)}});
    auto& portrait = row.get<eng::ui::Component>("avatar");
    FillPortrait(portrait, who.icon, who.frame);
    portrait.touchable = !who.frid.empty();
    portrait.click.set([frid = who.frid] { ShowFriendInfo(frid); });
}

RankBoard Sample() {
    RankBoard board{.Label = Text("ArenaLeaderboard_05"),
                    .Title = "Rose Bed",
                    .Icon = "Common/arena_tier_2",
                    .Hint = "The first 5 rise",
                    .Rules = "Rules."};
    board.EndLabel = Text("ArenaMain_02");
    board.End = CommonTools::GetUtcTimeStamp() + 360'000;
    for (const char* name : {"Rowan", "Hazel", "Bartholomew Wigglesworth the Younger", "Bramley", "Tansy", "Yarrow",
                             "Sorrel", "Thistle", "Clover"}) {
        const int rank = int(board.Ranks.rank_list.size()) + 1;
        board.Ranks.rank_list.push_back({.rank_value = 200'000 - rank * 9'000, .rank = rank, .name = name, .frid = ""});
    }
    board.Ranks.rank = 6;
    board.Ranks.rank_value = 146'000;
    board.Rewards = [](int) {};
    return board;
}

}

EXAMPLE(Rank, Sample())

void RankPresenter::OnOpened(RankBoard board) {
    const auto& ranks = board.Ranks;
    view->content->set({{"title/title", board.Title},
                        {"level/title", board.Label},
                        {"icon_rank_level", board.Icon},
                        {"info", board.Hint}});
    view->content->get("level").visible = !board.Label.empty();
    CountDown(*view->clock, {.Left = Until(board.End), .Words = [label = board.EndLabel](std::int64_t left) {
                                 return label + CommonTools::GetRemainFormatTime(left);
                             }});

    std::vector<RankItem> list = ranks.rank_list;
    const auto isOwn = [rank = ranks.rank](const RankItem& who) { return who.rank == rank; };
    for (auto& who : list)
        if (isOwn(who)) who = Self(who);
    for (std::size_t place = 0; place < steps; place++) {
        auto& step = view->content->get<eng::ui::Component>(fmt::format("step{}", place));
        const bool isTaken = place < list.size();
        step.set({{"taken", isTaken}, {"is_self", false}, {"no", std::to_string(place + 1)}});
        if (isTaken) Fill(step, list[place], isOwn(list[place]));
    }
    list.erase(list.begin(), list.begin() + std::ptrdiff_t(std::min(steps, list.size())));
    view->rows->setItems(list, [isOwn](eng::ui::Component& row, const RankItem& who) { Fill(row, who, isOwn(who)); });
    Fill(*view->own, Self({.rank_value = ranks.rank_value, .rank = ranks.rank, .name = "", .frid = ""}), true);
    view->own->set("rank_type", ranks.rank == 1 || ranks.rank == 2 ? ranks.rank - 1 : 3);

    OnTap(*view->rewards, [show = board.Rewards, rank = ranks.rank] { show(rank); });
    ShowRulesOnTap(*view->rules, board.Rules);
}

}
