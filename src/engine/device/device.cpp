#include "engine/device/device.h"

#include "engine/codec.h"
#include "engine/device/screen.h"
#include "engine/fields.h"
#include "engine/text.h"

#include <filesystem>
#include <fmt/format.h>
#include <random>
#include <SDL.h>
#include <set>
#include <sys/utsname.h>

namespace eng {
namespace fs = std::filesystem;
namespace {

constexpr const char* deviceIdKey = "DEVICE_ID";

std::string newId() {
    std::random_device chance;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance());
}

// What the game asked for in its data folder, by the first part of the name.
struct OwnFiles {
    std::set<std::string, std::less<>> names;
};

// What the player's machine says of itself. A run without a window is the same everywhere.
void readMachine(Device& device) {
    utsname machine{};
    if (uname(&machine) == 0) {
        device.model = machine.machine;
        device.name = machine.nodename;
    }
    SDL_Locale* first = SDL_GetPreferredLocales();
    if (first && first->language) {
        device.language = first->language;
        device.country = first->country ? first->country : "";
        const bool traditional = device.country == "TW" || device.country == "HK" || device.country == "MO";
        if (device.language == "zh")
            device.language = traditional ? "zh-Hant" : "zh-Hans";
        else if (!device.country.empty())
            device.language += "-" + device.country;
    }
    SDL_free(first);
}

bool mayOpen(std::string_view url) {
    return url.starts_with("https://") || url.starts_with("http://") || url.starts_with("market://");
}

}

Prefs::Values& Prefs::values() const {
    if (values_) return *values_;
    values_.emplace();
    const auto& path = App::current().setup().prefs;
    const auto stored = readFile(path);
    if (stored && !fromJson(*stored, *values_)) log(Level::Warning, "unreadable preferences: " + path);
    return *values_;
}

int Prefs::number(std::string_view key, int otherwise) const { return parseInt(text(key), otherwise); }

std::string Prefs::text(std::string_view key, std::string otherwise) const {
    auto* value = values().find(std::string(key));
    return value ? *value : otherwise;
}

void Prefs::set(std::string_view key, int value) { set(key, std::to_string(value)); }

void Prefs::set(std::string_view key, std::string value) {
    auto* stored = values().find(std::string(key));
    if (stored && *stored == value) return;
    values()[std::string(key)] = std::move(value);
    changed_ = true;
}

void Prefs::remove(std::string_view key) {
    if (values().erase(std::string(key))) changed_ = true;
}

void Prefs::note(std::string_view key, int value) {
    values()[std::string(key)] = std::to_string(value);
    noted_ = true;
}

void Prefs::focus(bool isHere) {
    if (isHere) return;
    changed_ |= noted_;
    endFrame();
}

void Prefs::endFrame() {
    const auto& path = App::current().setup().prefs;
    if (!std::exchange(changed_, false) || path.empty()) return;
    noted_ = false;
    if (!writeFile(path, toJson(*values_))) log(Level::Error, "the preferences can't be written: " + path);
}

Device::Device() {
    auto& setup = App::current().setup();
    screen = {setup.width, setup.height};
    safeArea = setup.safeArea;
    if (setup.window) readMachine(*this);
    auto& prefs = ins<Prefs>();
    id = prefs.text(deviceIdKey);
    if (!id.empty()) return;
    rename(newId());
}

void Device::rename(std::string other) {
    id = std::move(other);
    ins<Prefs>().set(deviceIdKey, id);
}

void Device::setResolution(Int2 size, bool fullScreen) { ins<Screen>().resize(size, fullScreen); }

bool Device::openUrl(const std::string& url) {
    if (!mayOpen(url)) {
        log(Level::Error, "not a link that may be opened: " + url);
        return false;
    }
    return !App::current().setup().window || SDL_OpenURL(url.c_str()) == 0;
}

void Device::copyText(const std::string& text) {
    copied = text;
    if (App::current().setup().window) SDL_SetClipboardText(text.c_str());
}

Rect safeBetween(Int2 screen, int top, int bottom) {
    if (top <= 0 && bottom <= 0) return {};
    return {0, float(bottom), float(screen.x), float(std::max(screen.y - top - bottom, 1))};
}

std::string dataPath(std::string_view file) {
    const fs::path folder = App::current().setup().data;
    if (file.empty()) return folder;
    const auto name = file.substr(0, file.find('/'));
    if (!name.empty() && name != "." && name != "..") ins<OwnFiles>().names.emplace(name);
    return folder / file;
}

std::string devicePath(std::string_view file) { return fs::path(App::current().setup().prefs).parent_path() / file; }

bool wipeData() {
    const fs::path folder = App::current().setup().data;
    std::error_code error;
    if (folder.empty() || fs::weakly_canonical(folder, error) == "/" || error) {
        log(Level::Error, "not a data folder: " + folder.string());
        return false;
    }
    bool good = true;
    for (auto& name : ins<OwnFiles>().names)
        for (const char* ending : {"", unfinished}) {
            fs::remove_all(folder / (name + ending), error);  // of a link it removes the link, not what it leads to
            good = good && !error;
        }
    return good;
}

}
