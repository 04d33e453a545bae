#include "ui/battle/WallBar.h"

#include "engine/tween.h"

namespace DAded {

void WallBar::Show(const Fighter& wall, eng::ui::Progress& bar) {
    const int most = wall.Value(AttrType::MaxHP), health = wall.Value(AttrType::HP),
              shield = wall.Value(AttrType::ShieldHP);
    const auto share = [most](int part) { return most ? std::min(part * 100. / most, 100.) : 100; };
    const bool isOther = std::exchange(most_, most) != most;
    if (std::exchange(health_, health) != health || isOther) {
        bar.to(share(health), .1f).ease(eng::Ease::Linear);
        bar.set("hpText", health);
    }
    if (std::exchange(shield_, shield) != shield || isOther) {
        bar.set({{"armorBar", most ? share(shield) : 0}, {"armorText", shield}});
        bar.get("armorText").visible = bar.get("armorIcon").visible = shield > 0;
    }
}

}
