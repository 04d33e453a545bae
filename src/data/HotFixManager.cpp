#include "data/HotFixManager.h"

#include "engine/codec.h"
#include "engine/device/device.h"
#include "framework/GameFacade.h"

#include <algorithm>
#include <filesystem>

namespace Tessel::Scripts::Modules::HotFix {
namespace fs = std::filesystem;
namespace {

constexpr const char* versionFlag = "HOTFIX_VERSION_FLAG";  // the app version that the folder was filled for
constexpr const char* versionCode = "HOTFIX_VERSION_CODE";

constexpr const char* refusedArchive = "HOTFIX_REFUSED";

std::string folder() { return eng::dataPath("hotfix"); }
std::string archive() { return folder() + "/hotfix.zip"; }

// It vanishes at once or not at all: a part of it would pass for the whole.
void discard(const std::string& place) {
    const std::string old = eng::dataPath("hotfix.old");
    fs::remove_all(old);
    if (fs::exists(place)) fs::rename(place, old);
    fs::remove_all(old);
}

bool hasDigest(const std::string& file, std::string md5) {
    std::ranges::transform(md5, md5.begin(), [](unsigned char c) { return std::tolower(c); });
    return eng::md5File(file) == md5;
}

}

int HotFixManager::HotFixVersion() const { return eng::ins<eng::Prefs>().number(versionCode); }

void HotFixManager::ClearHotfixDir() {
    try {
        discard(folder());
    } catch (const fs::filesystem_error& failure) {
        eng::log(eng::Level::Error, std::string("The hot-fix folder stays: ") + failure.what());
    }
    eng::ins<eng::Prefs>().set(versionCode, 0);
}

void HotFixManager::ForgetOtherVersions() {
    const std::string& version = GameFacade::Ins().Settings.AppVer;
    auto& prefs = eng::ins<eng::Prefs>();
    if (prefs.text(versionFlag) == version) return;
    prefs.set(versionFlag, version);
    ClearHotfixDir();
}

eng::Task<SysInitConfig> HotFixManager::UpdateSysInitConfigAndHotFix() {
    const auto config = co_await Service::OrNone(Read<SysInitConfig>(Get("/config/sys_init")), eng::Level::Warning);
    config_ = config.value_or(SysInitConfig{});
    if (!config) throw Service::ServerException(-1, "sys init failed");
    const HotFixConfig& hotFix = config_.hot_fix;
    if (!config_.need_upd && !hotFix.md5.empty() && !hotFix.url.empty()) co_await CheckAndDownloadTableZip(hotFix);
    co_return config_;
}

eng::Task<> HotFixManager::CheckAndDownloadTableZip(HotFixConfig hotFix) {
    // The folder takes its name when it is whole, archive included. So a matching archive means that all is there.
    const std::string fresh = eng::dataPath("hotfix.new"), download = eng::dataPath("hotfix.zip");
    if (eng::ins<eng::Prefs>().text(refusedArchive) == hotFix.md5) co_return ClearHotfixDir();  // whole, but of no use
    try {
        if (!hasDigest(archive(), hotFix.md5)) {
            co_await Download(hotFix.url, download);
            if (!hasDigest(download, hotFix.md5)) throw std::runtime_error("The hot-fix archive is damaged");
            fs::remove_all(fresh);
            if (!co_await eng::onWorker([=] { return eng::unzip(download, fresh); }))
                throw std::runtime_error("The hot-fix archive cannot be unpacked");
            fs::rename(download, fresh + "/hotfix.zip");
            discard(folder());
            fs::rename(fresh, folder());
        }
        eng::ins<eng::Prefs>().set(versionCode, hotFix.version);
    } catch (const std::exception& failure) {
        eng::log(eng::Level::Error, failure.what());
        std::error_code none;
        // On a full disk nothing is the archive's fault.
        const auto disk = fs::space(eng::App::current().setup().data, none);
        const bool hadRoom = !none && disk.available > eng::mostUnpacked;
        if (hadRoom && hasDigest(download, hotFix.md5)) eng::ins<eng::Prefs>().set(refusedArchive, hotFix.md5);
        fs::remove(download, none);
        ClearHotfixDir();
    }
}

}
