#include "app/Commands.h"
#include "app/Launcher.h"
#include "engine/play/script.h"
#include "framework/GameFacade.h"
#include "meta/common/GameConfig.h"
#include "meta/items/LedgerBook.h"
#include "meta/settings/Languages.h"
#include "ui/city/Arrival.h"

#include <string_view>
#include <vector>

int main(int argc, char** argv) {
    bool isTesting = false;  // testers get a panel that gives and skips whatever they need
    std::optional<Tessel::LanguageEnum> language;
    std::vector<char*> others;  // options that the engine knows, or nobody
    for (int i = 0; i < argc; i++) {
        const std::string_view option = argv[i];
        const auto wanted = option == "--language" && i + 1 < argc ? MainGame::LanguageOf(argv[i + 1]) : std::nullopt;
        if (wanted)
            language = wanted, i++;
        else if (option == "--testers")
            isTesting = true;
        else
            others.push_back(argv[i]);
    }
    const auto open = [isTesting, language] {
        auto& settings = Tessel::GameFacade::Ins().Settings;
        if (isTesting) settings.IsOpenGM = true;
        if (language) settings.IsUseInitLanguage = true, settings.Language = *language;
        eng::make<MainGame::Launcher>();
        RegisterCommands();
        if (eng::tryIns<eng::Script>()) eng::make<ZavUroz::LedgerBook>();
        // A script leads the player itself, unless it asks for the tutorial, and for what he is offered.
        const bool isLed = eng::tryIns<eng::Script>();
        auto& config = eng::ins<ZavUroz::CommonConfig>();
        config.isGuide = settings.IsOpenGuide && !isLed;
        config.isGreeted = eng::ins<ZavUroz::Arrival>().HasOffers = !isLed;
    };
    return eng::play(int(others.size()), others.data(), open, "--testers  --language en|zh|ms|vi|th|id");
}
