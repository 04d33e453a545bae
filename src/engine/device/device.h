#pragma once

#include "engine/app.h"

namespace eng {

// Small values that the device keeps for the game, outside the data folder: they survive a wipe of it. Written at the
// end of each frame in which one changed, and when the App ends. Without a file (Setup::prefs) they are forgotten then.
class Prefs : public EngineModule {
public:
    ~Prefs() override { focus(false); }

    int number(std::string_view key, int otherwise = 0) const;
    std::string text(std::string_view key, std::string otherwise = {}) const;
    void set(std::string_view key, int);
    void set(std::string_view key, std::string);
    void remove(std::string_view key);
    // For a clock and the like, for which no frame shall wait for the disk: written along with the next change, or when
    // the game is hidden or ends.
    void note(std::string_view key, int);

    void focus(bool) override;
    void endFrame() override;

private:
    using Values = OrderedMap<std::string, std::string>;
    Values& values() const;  // read from the file on first use

    mutable std::optional<Values> values_;
    bool changed_{}, noted_{};
};

enum class DeviceKind { Unknown, Handheld, Console, Desktop };

// What the game runs on, as plain values: a test or a developer panel sets them.
struct Device {
    Device();

    std::string version;  // of the game, as the system knows it
    std::string id;       // drawn at the first start and kept
    std::string model, name;
    std::string language{"en"};  // as a tag: "en", "zh-Hans", "zh-Hant", "ms-MY"
    std::string country;
    DeviceKind kind{DeviceKind::Desktop};
    Int2 screen;         // pixels
    Rect safeArea;       // pixels from the bottom left; empty = the whole screen
    std::string copied;  // the clipboard

    void rename(std::string id);  // for good
    void setResolution(Int2, bool fullScreen);
    bool openUrl(const std::string&);  // http, https and market links only, without a shell
    void copyText(const std::string&);
};

Rect safeBetween(Int2 screen, int top, int bottom);  // without so many pixels at its ends

// Where the game keeps its own files. Each name that was asked for counts as the game's.
std::string dataPath(std::string_view file = {});
std::string devicePath(std::string_view file);  // beside the preferences: what is the device's and survives a wipe

// Deletes the game's own files in the data folder, and nothing else there. Follows no links, and refuses "" and "/".
bool wipeData();

}
