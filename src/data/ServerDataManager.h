#pragma once

#include "engine/app.h"
#include "framework/Names.h"

#include <map>

namespace Tessel {

// Keeps a copy of the player's progress on the game server, so that a new phone finds it. What the local store writes
// is collected here and sent in one batch, at most every five seconds and never two at a time. A batch that failed is
// sent again, with what has become newer since.
class ServerDataManager : public eng::Module {
public:
    static ServerDataManager& Ins() { return eng::ins<ServerDataManager>(); }

    void SetServerUrl(std::string url, std::string cipherKey);  // 32 characters, from the build's settings

    // Called by the local store for each block that it writes. What is no news waits for some.
    void Add(const std::string& name, std::string json, bool isNews = true);
    void SaveImmediately();     // what was just paid for must not wait
    eng::Task<bool> SaveNow();  // false: the server did not get all of this in some seconds
    void SaveAllToServer();
    bool IsSaved() const { return !hasNews_ && !isSending_ && !isRefused_; }  // the server has all of it
    void Start() { isEnabled_ = true; }
    void Stop() { isEnabled_ = false; }  // until a battle is left
    void StopSaveToServer();             // nothing is sent any more in this run

    struct Loaded {
        int code{101};          // of the server; 1001: it does not know this player yet
        bool ok{};              // this device may go on with what it has now
        bool IsTooOld() const;  // a newer version of the game has saved since
    };
    eng::Task<Loaded> LoadData();  // the server's copy takes the place of the stored one

    // Before another save takes its place: what is stored here goes to its owner, once. Not ok: no answer came, the
    // server is in trouble, or this version is too old. A refusal is an answer: another phone has played on since.
    eng::Task<Loaded> SendStored(std::string owner);

    struct Clock {
        bool ok{};
        std::int64_t seconds{};  // Unix; of the device when the server did not answer
    };
    eng::Task<Clock> GetServerTime();

    eng::Task<> DeleteData();  // from now on nothing is sent in this run

    void update(float) override;

private:
    using Batch = std::map<std::string, std::string>;  // block, JSON
    eng::Task<> Send();
    eng::Task<bool> Post(const Batch&, int last);
    eng::Task<std::optional<struct TSaveRsp>> Ask(std::string owner, const Batch&);
    eng::Task<Loaded> RequestSave();
    bool StoreCopy(std::string_view secret);

    std::string url_;
    std::string key_;
    Batch pending_;
    int added_{}, arrived_{};  // how often a block was added, and how many of these the server has for certain
    double sentAt_{};          // real time
    bool hasNews_{};           // is among what is pending
    bool isEnabled_{true};
    bool isSending_{};
    bool isRefused_{};  // this device or login no longer owns the save, it was deleted, or saving was stopped for good
    eng::Scope tasks_;
};

}
