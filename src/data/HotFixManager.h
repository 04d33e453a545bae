#pragma once

#include "data/services/ServiceBase.h"

namespace Tessel::Scripts::Modules::HotFix {

enum class UserDataStatus { Pass, Lock, Reload, Ban };

// An archive of config tables that take the place of the shipped ones.
struct HotFixConfig {
    std::string md5;
    std::string url;
    int version{};
};
FIELDS(HotFixConfig, md5, url, version)

// What the server tells every start.
struct SysInitConfig {
    bool need_upd{};  // this client is too old
    bool snrw{};      // some entries are to be hidden
    HotFixConfig hot_fix;
    UserDataStatus user_data_status{};
    std::string frid;  // the player's id among friends
    bool once{};       // what arrives twice under one request_id counts once
};
FIELDS(SysInitConfig, need_upd, snrw, hot_fix, user_data_status, frid, once)

// Asks for the start-up configuration once a start and brings the folder of newer config tables up to date. The few
// tables that were needed before that are read anew.
class HotFixManager : Tessel::Service::ServiceBase {
public:
    static HotFixManager& Ins() { return eng::ins<HotFixManager>(); }

    void ForgetOtherVersions();  // tables for an older build of the game; before anything is shown

    // Throws a ServerException when the server gives no configuration. A failed hot-fix is no failure: the shipped
    // tables are used.
    eng::Task<SysInitConfig> UpdateSysInitConfigAndHotFix();

    bool IsNeedUpdate() const { return config_.need_upd; }
    bool IsNeedSnrw() const { return config_.snrw; }
    UserDataStatus GetUserDataStatus() const { return config_.user_data_status; }
    const std::string& FriendId() const { return config_.frid; }
    bool IsRepeatSafe() const { return config_.once || config_.frid.empty(); }  // or the server has told nothing yet
    int HotFixVersion() const;  // of the tables in use; 0 = the shipped ones

private:
    void ClearHotfixDir();
    eng::Task<> CheckAndDownloadTableZip(HotFixConfig);

    SysInitConfig config_;
};

}
