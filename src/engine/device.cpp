#include "engine/device.h"

#include "engine/codec.h"
#include "engine/fields.h"
#include "engine/screen.h"
#include "engine/text.h"

#include <filesystem>
#include <fmt/format.h>
#include <random>
#include <SDL.h>
#include <spawn.h>

extern char** environ;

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

bool mayOpen(std::string_view url) {
    return url.starts_with("https://") || url.starts_with("http://") || url.starts_with("market://");
}

}

Prefs::Prefs() : path_(App::current().setup().prefs) {
    if (path_.empty()) return;
    auto stored = readFile(path_);
    if (stored && !fromJson(*stored, values_)) log(Level::Error, "unreadable preferences: " + path_);
}

Prefs::~Prefs() { endFrame(); }

int Prefs::number(std::string_view key, int otherwise) const { return parseInt(text(key), otherwise); }

std::string Prefs::text(std::string_view key, std::string otherwise) const {
    auto* value = values_.find(std::string(key));
    return value ? *value : otherwise;
}

void Prefs::set(std::string_view key, int value) { set(key, std::to_string(value)); }

void Prefs::set(std::string_view key, std::string value) {
    std::string& stored = values_[std::string(key)];
    if (stored == value && !value.empty()) return;
    stored = std::move(value);
    changed_ = true;
}

void Prefs::remove(std::string_view key) {
    if (values_.erase(std::string(key))) changed_ = true;
}

void Prefs::endFrame() {
    if (!changed_ || path_.empty()) return;
    changed_ = false;
    if (!writeFile(path_, toJson(values_))) log(Level::Error, "the preferences can't be written: " + path_);
}

Device::Device() {
    auto& setup = App::current().setup();
    screen = {setup.width, setup.height};
    safeArea = setup.safeArea.width > 0 ? setup.safeArea : Rect{0, 0, float(setup.width), float(setup.height)};
    auto& prefs = ins<Prefs>();
    id = prefs.text(deviceIdKey);
    if (!id.empty()) return;
    id = newId();
    prefs.set(deviceIdKey, id);
}

void Device::setResolution(Int2 size, bool fullScreen) { ins<Screen>().resize(size, fullScreen); }

bool Device::openUrl(const std::string& url) {
    if (!mayOpen(url)) {
        log(Level::Error, "not a link that may be opened: " + url);
        return false;
    }
    if (!App::current().setup().window) return true;
    const char* arguments[] = {"xdg-open", url.c_str(), nullptr};
    pid_t child;
    return posix_spawnp(&child, "xdg-open", nullptr, nullptr, const_cast<char**>(arguments), environ) == 0;
}

void Device::copyText(const std::string& text) {
    copied = text;
    if (App::current().setup().window) SDL_SetClipboardText(text.c_str());
}

std::string dataPath(std::string_view file) {
    const fs::path folder = App::current().setup().data;
    if (file.empty()) return folder;
    ins<OwnFiles>().names.emplace(file.substr(0, file.find('/')));
    return folder / file;
}

std::string devicePath(std::string_view file) { return fs::path(App::current().setup().prefs).parent_path() / file; }

bool wipeData() {
    const fs::path folder = App::current().setup().data;
    if (folder.empty() || fs::weakly_canonical(folder) == "/") return false;
    bool good = true;
    for (auto& name : ins<OwnFiles>().names) {
        if (name == "." || name == "..") continue;
        std::error_code error;
        fs::remove_all(folder / name, error);  // of a link it removes the link, not what it leads to
        good = good && !error;
    }
    return good;
}

}
