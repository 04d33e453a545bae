#include "meta/guide/GuideCommands.h"

#include "engine/play/play.h"
#include "engine/text.h"
#include "meta/common/GameConfig.h"
#include "meta/guide/GuideManager.h"

#include <stdexcept>

namespace MainGame {
using Words = eng::Play::Words;

void RegisterGuideCommands() {
    auto& play = eng::ins<eng::Play>();
    play.action("guide on|off|STEP", [](const Words& words) {
        if (words.at(0) == "on" || words[0] == "off")
            eng::ins<ZavUroz::CommonConfig>().isGuide = words[0] == "on";
        else if (!GuideManager::Ins().DoGuide(eng::parseInt(words[0])))
            throw std::runtime_error("there is no such step, or another one is shown");
    });
    play.value("guide", [](const Words&) { return std::to_string(GuideManager::Ins().Shown()); });
}

}
