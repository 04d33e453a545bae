#pragma once

#include "data/DataBlock.h"
#include "engine/app.h"
#include "engine/store.h"

#include <map>
#include <typeindex>

namespace Tessel {

// What this device remembers about its saved data.
class SaveToServerFlag : public DataBlock {
public:
    SaveToServerFlag() : DataBlock("SaveToServerFlag") { isLocal_ = true; }
    Prop<int> IsSaving{this, "IsSaving"};    // 1: the cloud does not have all of this yet
    Prop<int> IsLoading{this, "IsLoading"};  // 1: the cloud's copy shall take the place of this save
    Prop<int> LastSaveTime{this, "LastSaveTime"};
    Prop<std::string> Owner{this, "Owner"};                       // whose save it is; "": that of whoever logs in
    Prop<std::string> AppVersion{this, "AppVersion", "1.4.1.1"};  // the newest version that ran with this data
    Prop<std::string> DeviceId{this, "DeviceId"};                 // also when the preferences are lost
};

// Keeps the player's progress on this device. It owns all blocks, and one second after the first unsaved change it
// writes every changed one in a single transaction: what was changed together is on disk together, or not at all. What
// was written also goes to the cloud save.
//
//   auto& community = LocalDataManager::Ins().GetData<CommunityData>();
class LocalDataManager : public eng::Module {
public:
    LocalDataManager();
    ~LocalDataManager() override;
    static LocalDataManager& Ins() { return eng::ins<LocalDataManager>(); }

    enum class State {
        Open,
        InUse,   // another game plays with this folder
        NoRoom,  // nothing can be written here: a full disk, a read-only folder
    };
    State TryOpen();  // also again, once there is room

    // The block as it was saved, or a new player's. It lives as long as the app.
    template <class T> T& GetData() {
        const auto found = blocks_.find(typeid(T));
        return static_cast<T&>(found != blocks_.end() ? *found->second : Open(typeid(T), std::make_unique<T>()));
    }
    DataBlock* GetDataBlockByName(std::string_view name) const;
    std::vector<DataBlock*> Blocks() const;  // those that the cloud has too

    // Writes all changed blocks now: whoever grants something that was paid for or earned calls it before showing it.
    // False: the disk is full, say. They stay marked, and are tried again.
    bool CheckSave();
    bool IsSaved() const;
    void SetEnabled(bool isEnabled) { isEnabled_ = isEnabled; }  // while a wave runs, it writes only in pauses
    void ResaveData(const std::vector<std::string>& names);      // the server asks for these again

    // The cloud's copy takes the place of all that is stored. False once any block is in use.
    bool SyncToDB(const eng::Json& snapshot);
    // To be called before that copy is asked for: from then on this device owns the cloud's save, and would overwrite
    // it with the stored one. That is never sent any more, also after a restart. False: it could not be noted.
    bool GiveWay();
    std::map<std::string, std::string> StoredBlocks();  // those that can be read, as they are on the disk
    bool CheckTableExists(const std::string& name) { return GetBlockLastVer(name) >= 0; }
    int GetBlockLastVer(const std::string& name) { return Disk().greatestKey(name); }  // -1: nothing is stored
    int GetFieldByName(const std::string& table, const std::string& field);  // of its newest row; 0: there is none
    void MoveAside();  // the save of somebody else; it is kept, and this player begins without one
    bool NeedsCloudCopy() const { return needsCloudCopy_; }  // no whole save here: a new device, or damage
    bool CheckSaving() const { return wasSaving_; }          // the last run ended before the cloud had all of it

    void SetAppVer(const std::string& version);
    const std::string& GetSavedAppVer() const {
        return savedAppVer_;
    }  // major and minor, from before this start; "": none
    // Once on each device: has this player come from the release line before the garden?
    bool CheckOldUser();
    bool IsOldUser() const { return isOldUser_; }
    SaveToServerFlag& Flag() { return GetData<SaveToServerFlag>(); }

    // Nothing is written any more in this run.
    void CleanLocalData();   // before another account is used here
    eng::Task<> CleanAll();  // in the cloud too; then the game quits

    void update(float) override;
    void focus(bool hasFocus) override;
    void quit() override;

private:
    bool LockFolder();
    void OpenStore();
    void Rename();
    void BeginAnew();
    DataBlock& Open(const std::type_info&, std::unique_ptr<DataBlock>);
    struct Row;
    Row ReadNewest(const std::string& table);

    struct Change;
    eng::Task<> SaveByItself();
    void Collect();       // all changes of now
    void Write(Change&);  // on any thread
    bool Settle();        // what was collected is on disk when this returns. False: it could not be written
    eng::Store& Disk();   // for all but that: nothing is being written to it

    int lock_{-1};      // a file that only one game can hold
    eng::Store store_;  // see Disk
    std::shared_ptr<Change> change_;
    std::map<std::type_index, std::unique_ptr<DataBlock>> blocks_;
    std::optional<double> dueAt_;  // real time
    std::string savedAppVer_;
    bool isOpen_{};
    bool isEnabled_{};
    bool isQuitting_{};
    bool isFull_{};     // the disk, when it was last written to
    bool isDeleted_{};  // nothing is written any more
    bool needsCloudCopy_{};
    bool hadRows_{};  // something was saved before this start
    bool isOldUser_{};
    bool wasSaving_{};
    eng::Scope tasks_;
};

std::string GetVersion(std::string_view version);                 // "1.4.9" -> "1.4"
bool IsNewVer(std::string_view current, std::string_view other);  // by major and minor; a missing one is older

}
