#include "ui/battle/PPVEPanel.h"

#include "battle/modes/PPVE.h"
#include "framework/PathConfig.h"
#include "meta/common/Numbers.h"
#include "meta/modes/TeamUpManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Cells.h"
#include "ui/common/Text.h"

#include <cmath>
#include <fmt/format.h>

namespace DAded {
using PathDF::Common;

void PPVEPanel::Open(eng::ui::Component& hud) {
    hud_ = &hud;
    shown_ = -1;
    passed_ = 0;
    FillOwnPortrait(hud.get<eng::ui::Component>("MyStatistics/avatar"));
    hud.set("MyStatistics/name", PlayerManager::Ins().GetPlayerName());
    const auto* helper = TeamUpManager::Ins().GetTeamUpFriend();
    auto& other = hud.get<eng::ui::Component>("FriendStatistics");
    hud.set("alone", !helper);
    if (!helper) return;
    FillPortrait(other.get<eng::ui::Component>("avatar"), helper->Avatar, helper->AvatarFrame);
    other.set("name", helper->Nickname);
}

void PPVEPanel::Show(const BaseBattle& battle, const eng::ui::Node& wall) {
    if (!hud_) return;
    constexpr float below = 4;
    const auto& bar = battle.map.isShared ? wall : hud_->get("PPVEStage");  // alone, his heroes stand close to the wall
    for (const char* row : {"MyStatistics", "FriendStatistics"})
        hud_->get(row).y = bar.toRoot({0, bar.height}).y + below;
    const std::int64_t all = battle.result.points;
    if (std::exchange(shown_, all) == all) return;
    const auto stage = PPVE::GetStage(all);
    if (!stage.row) return;
    if (std::exchange(passed_, stage.passed) < stage.passed) {
        SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
        hud_->transition("chest").play();
    }
    auto& panel = hud_->get<eng::ui::Component>("PPVEStage");
    panel.set({{"stageNum", eng::fill(Text("Fight_Group_09"), stage.row->ID)},
               {"strip/hpfg1", stage.before ? Common + stage.before->HPPicture : ""},
               {"strip/hpfg2", Common + stage.row->HPPicture},
               {"box", Common + stage.row->StageChest},
               {"boxCount", fmt::format("x{}", stage.passed)}});
    panel.get("strip/hpfg2").width = panel.get("strip/hpfg1").width * stage.share;

    const auto ofFriend = std::int64_t(battle.result.ofFriend);
    const double share = all ? std::nearbyint(double(all - ofFriend) * 1000 / double(all)) / 10 : 0;
    const auto fill = [this, all](const char* name, std::int64_t damage, double percent) {
        auto& row = hud_->get<eng::ui::Component>(name);
        row.set({{"desc", "⚔️ " + CommonTools::FormatNum(damage)},
                 {"bar/percent", all ? fmt::format("{:.1f}%", percent) : "0%"}});
        row.get<eng::ui::Progress>("bar").to(percent, .3f);
    };
    fill("MyStatistics", all - ofFriend, share);
    fill("FriendStatistics", ofFriend, all ? 100 - share : 0);
}

}
