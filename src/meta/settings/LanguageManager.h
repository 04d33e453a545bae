#pragma once

#include "framework/BaseManager.h"
#include "framework/GameFacade.h"

#include <array>
#include <unordered_map>

namespace MainGame {

// The game's texts by their keys, in the player's language. A key without a text shows itself with an error mark, so
// that whoever sees the screen sees the gap. It answers from its creation on, before there is any data of the player.
class LanguageManager : public BaseManager<LanguageManager> {
public:
    using Language = LanguageEnum;

    LanguageManager();

    std::string GetString(std::string_view key);
    std::string GetString(std::string_view key, Language);
    std::string GetTaskString(std::string_view key);
    std::string GetGuideString(std::string_view key);
    std::string GetStoryString(std::string_view key);

    void Init() override;
    void EnterScene(BaseScene*) override;  // from here on in the language that the player has chosen since

private:
    using Texts = std::array<std::string_view, languageCount>;  // they stand in the rows of the table
    using Book = std::unordered_map<std::string_view, Texts>;
    template <class Row> static void Read(Book&);
    template <class Row> std::string Find(Book&, std::string_view key, Language, bool isLogged = true);

    Book texts_, tasks_, guide_, stories_;
    Language language_{};
};

}
