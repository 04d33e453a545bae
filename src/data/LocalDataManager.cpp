#include "data/LocalDataManager.h"

#include "data/Prompts.h"
#include "data/ServerDataManager.h"
#include "engine/device/device.h"
#include "engine/text.h"
#include "framework/GameFacade.h"

#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <mutex>
#include <nlohmann/json.hpp>
#include <unistd.h>

namespace Tessel {
namespace {

constexpr const char* databaseFolder = "Q7DBFILEV1";
constexpr const char* unreadableSuffix = ".unreadable";
constexpr double saveDelaySeconds = 1;
constexpr double retrySeconds = 5;

void Warn(std::string_view text) { eng::log(eng::Level::Warning, text); }

// What a device remembers whoever's save lies on it.
bool IsOfDevice(std::string_view table) {
    return table == "SaveToServerFlag" || table == "ShippedOrders" || table.ends_with(unreadableSuffix);
}

}

struct LocalDataManager::Row {
    int ver{-1};
    eng::Json json;  // no object: there is none that can be read
    std::vector<eng::Store::Write> unreadable;
};

// One transaction. The worker writes it, or whoever can't wait for him; the other one then finds it done.
struct LocalDataManager::Change {
    struct Part {
        DataBlock* block;
        int changes;  // that are in it
        bool isNews;
    };
    std::vector<Part> parts;
    std::vector<eng::Store::Write> rows;  // of the same blocks
    std::once_flag once;
    bool isWritten{};
};

LocalDataManager::LocalDataManager() { TryOpen(); }

LocalDataManager::~LocalDataManager() {
    if (isQuitting_) CheckSave();  // managers may have changed something in their own quit hooks
    if (lock_ >= 0) close(lock_);
}

LocalDataManager::State LocalDataManager::TryOpen() {
    if (isOpen_) return State::Open;
    const auto place = eng::dataPath(databaseFolder);
    if (std::error_code none; std::filesystem::exists(place, none) && !std::filesystem::is_directory(place, none)) {
        eng::log(eng::Level::Error, "what stands where the save belongs is moved aside: " + place);
        Rename();
    }
    if (!eng::Store::hasRoom(place)) return State::NoRoom;
    if (!LockFolder()) return State::InUse;
    blocks_.clear();
    OpenStore();
    isOpen_ = true;
    hadRows_ = !Disk().tables().empty();
    bool hasBlocks = false;
    for (const auto& table : Disk().tables()) {
        if (IsOfDevice(table)) continue;
        hasBlocks = true;
        const auto newest = Disk().read(table, Disk().greatestKey(table)).value_or("");
        const bool isPlain =
            !newest.empty() && !newest.starts_with('{') && !newest.ends_with('}');  // a word of the cloud
        if (!isPlain && !ReadNewest(table).json.is_object()) needsCloudCopy_ = true;
    }
    if (!hasBlocks) needsCloudCopy_ = true;
    if (Disk().greatestKey(Flag().Name) >= 0) savedAppVer_ = GetVersion(*Flag().AppVersion);
    wasSaving_ = Flag().IsSaving == 1;
    if (Flag().IsLoading == 1) needsCloudCopy_ = true;
    return State::Open;
}

// Two games on one folder would overwrite each other. The lock ends with the process, however that ends, and does not
// pass on to the processes that it starts.
bool LocalDataManager::LockFolder() {
    const std::string file =
        eng::App::current().setup().data + "/in use";  // no file of the game's own: a wipe leaves it
    if (lock_ < 0) lock_ = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    struct flock whole {};
    whole.l_type = F_WRLCK;
    return lock_ >= 0 && fcntl(lock_, F_SETLK, &whole) == 0;
}

// A damaged database is moved aside, never deleted: the player goes on with the copy of the cloud.
void LocalDataManager::OpenStore() {
    const auto folder = eng::dataPath(databaseFolder);
    if (Disk().open(folder)) {
        needsCloudCopy_ = !Disk().existed();
        return;
    }
    eng::log(eng::Level::Error, "the save cannot be opened and is moved aside: " + folder);
    BeginAnew();
}

void LocalDataManager::Rename() {
    const auto folder = eng::dataPath(databaseFolder);
    std::error_code error;
    std::string aside = fmt::format("{}.damaged{}", databaseFolder, eng::ins<eng::Time>().utc());
    while (std::filesystem::exists(eng::dataPath(aside), error)) aside += '+';
    std::filesystem::rename(folder, eng::dataPath(aside), error);
    if (error) eng::log(eng::Level::Error, "it cannot be moved: " + error.message());
}

void LocalDataManager::BeginAnew() {
    needsCloudCopy_ = true;
    Rename();
    if (!Disk().open(eng::dataPath(databaseFolder))) eng::log(eng::Level::Error, "nothing can be saved here");
}

void LocalDataManager::MoveAside() {
    Warn("this save is somebody else's and is moved aside");
    Disk().close();
    blocks_.clear();
    wasSaving_ = false;
    BeginAnew();
}

std::map<std::string, std::string> LocalDataManager::StoredBlocks() {
    std::map<std::string, std::string> blocks;
    for (const auto& table : Disk().tables())
        if (const auto row = IsOfDevice(table) ? Row{} : ReadNewest(table); row.json.is_object())
            blocks[table] = row.json.dump();
    return blocks;
}

int LocalDataManager::GetFieldByName(const std::string& table, const std::string& field) {
    int value = 0;
    const auto row = ReadNewest(table);
    if (!row.json.is_object() || !row.json.contains(field))
        Warn(fmt::format("{} has no {}", table, field));
    else
        eng::readJson(row.json[field], &value, eng::typeOf<int>());
    return value;
}

DataBlock& LocalDataManager::Open(const std::type_info& type, std::unique_ptr<DataBlock> made) {
    auto& block = *made;
    if (GetDataBlockByName(block.Name)) eng::log(eng::Level::Error, "two blocks are named " + block.Name);
    const auto stored = ReadNewest(block.Name);
    if (!stored.unreadable.empty()) Disk().write(stored.unreadable);
    if (stored.json.is_object()) block.Read(stored.json, stored.ver);
    // What was read is written once more, which also gives the cloud a whole copy at each start.
    block.isNews_ = stored.json.is_object() && !block.isLocal_;
    block.changes_ = block.isNews_;
    return *(blocks_[type] = std::move(made));
}

// The newest row that can be read. The writes move those that cannot to a table of their own, before anything takes
// their place.
LocalDataManager::Row LocalDataManager::ReadNewest(const std::string& table) {
    Row row;
    const auto keys = Disk().keys(table);
    for (auto key = keys.rbegin(); key != keys.rend(); ++key) {
        row.ver = *key;
        const auto text = Disk().read(table, row.ver);
        if (!text) continue;
        row.json = eng::parseJson(*text);
        if (row.json.is_object()) break;
        Warn(fmt::format("GetData Wrong ParseString == null: {} {}", table, row.ver));
        row.unreadable.push_back({table + unreadableSuffix, row.ver, text});
        row.unreadable.push_back({table, row.ver, {}});
        row.ver = -1;
    }
    return row;
}

DataBlock* LocalDataManager::GetDataBlockByName(std::string_view name) const {
    for (const auto& [type, block] : blocks_)
        if (block->Name == name) return block.get();
    return nullptr;
}

std::vector<DataBlock*> LocalDataManager::Blocks() const {
    std::vector<DataBlock*> blocks;
    for (const auto& [type, block] : blocks_)
        if (!block->isLocal_) blocks.push_back(block.get());
    return blocks;
}

// What only this device remembers is written along with the next change of the player.
bool LocalDataManager::IsSaved() const {
    return std::ranges::none_of(blocks_,
                                [](const auto& entry) { return entry.second->IsChanged() && !entry.second->isLocal_; });
}

void LocalDataManager::update(float) {
    const auto& time = eng::ins<eng::Time>();
    if (IsSaved())
        dueAt_.reset();
    else if (!dueAt_)
        dueAt_ = time.realNow + saveDelaySeconds;
    else if ((isEnabled_ || time.paused()) && !change_ && time.realNow >= *dueAt_)
        tasks_.start(SaveByItself());
}

// A disk may take longer than a frame, so the worker waits for it.
eng::Task<> LocalDataManager::SaveByItself() {
    dueAt_.reset();
    Collect();
    const auto change = change_;
    if (change) co_await eng::onWorker([this, change] { Write(*change); });
    if (change_ != change) co_return;
    const bool wasFull = std::exchange(isFull_, !Settle());
    if (isFull_) dueAt_ = eng::ins<eng::Time>().realNow + retrySeconds;
    // Who plays on without knowing of it would lose all that.
    if (isFull_ && !wasFull) co_await Prompts::Ins().Notice("Save_No_Room");
}

bool LocalDataManager::CheckSave() {
    if (isDeleted_ || !isOpen_) return false;
    Settle();  // what is older comes first
    Collect();
    return Settle();
}

void LocalDataManager::Collect() {
    if (isDeleted_ || !isOpen_) return;
    const auto isNews = [](const auto& entry) { return entry.second->isNews_ && !entry.second->isLocal_; };
    if (eng::tryIns<ServerDataManager>() && std::ranges::any_of(blocks_, isNews)) Flag().IsSaving = 1;
    auto change = std::make_shared<Change>();
    for (const auto& [type, block] : blocks_) {
        if (!block->IsChanged()) continue;
        change->parts.push_back({block.get(), block->changes_, std::exchange(block->isNews_, false)});
        change->rows.push_back({block->Name, block->Ver(), block->ToJSON()});
    }
    if (!change->rows.empty()) change_ = std::move(change);
}

void LocalDataManager::Write(Change& change) {
    std::call_once(change.once, [&] { change.isWritten = store_.write(change.rows); });
}

bool LocalDataManager::Settle() {
    const auto change = std::exchange(change_, nullptr);
    if (!change) return true;
    Write(*change);
    if (!change->isWritten) Warn("the progress could not be written and stays marked");
    auto* cloud = eng::tryIns<ServerDataManager>();
    for (std::size_t i = 0; i < change->parts.size(); i++) {
        const auto& [block, changes, isNews] = change->parts[i];
        if (change->isWritten && block->changes_ == changes) block->changes_ = 0;
        if (!cloud || block->isLocal_) continue;
        cloud->Add(block->Name, std::move(*change->rows[i].value), isNews);
        if (isNews && Flag().IsSaving == 0) Flag().IsSaving = 1;  // an older batch may have arrived since
    }
    return change->isWritten;
}

eng::Store& LocalDataManager::Disk() {
    Settle();
    return store_;
}

void LocalDataManager::ResaveData(const std::vector<std::string>& names) {
    const auto stored = StoredBlocks();  // also what nobody has opened yet
    for (const auto& name : names)
        if (auto* block = GetDataBlockByName(name))
            block->MarkChanged();
        else if (const auto found = stored.find(name); found != stored.end())
            ServerDataManager::Ins().Add(name, found->second);
    CheckSave();
}

bool LocalDataManager::GiveWay() {
    wasSaving_ = false;
    if (Disk().tables().empty()) return true;
    needsCloudCopy_ = true;
    Flag().IsSaving = 0;
    Flag().IsLoading = 1;
    return CheckSave();
}

bool LocalDataManager::SyncToDB(const eng::Json& snapshot) {
    const auto data = snapshot.find("data");
    if (!Blocks().empty() || data == snapshot.end() || !data->is_object()) return false;
    std::vector<eng::Store::Write> writes;
    for (const auto& table : Disk().tables())  // two saves are never mixed
        if (!IsOfDevice(table) && !data->contains(table)) writes.push_back({table, -1, {}});
    for (const auto& [table, value] : data->items()) {
        if (IsOfDevice(table) || table.empty() || value.is_null()) continue;
        std::string text = value.is_string() ? value.get<std::string>() : value.dump();
        if (text.empty()) continue;
        int ver = 0;
        if (text.starts_with('{')) {
            const auto block = eng::parseJson(text);
            if (!block.is_object()) {
                Warn(fmt::format(" Can not parse json:{}", table));
                continue;
            }
            if (const auto stored = block.find("Ver"); stored != block.end())
                eng::readJson(*stored, &ver, eng::typeOf<int>());
        }
        std::ranges::copy(ReadNewest(table).unreadable, std::back_inserter(writes));
        writes.push_back({table, -1, {}});  // a row of another layout would hide this one
        writes.push_back({table, std::max(ver, 0), std::move(text)});
    }
    if (!Disk().write(writes)) return false;
    needsCloudCopy_ = false;
    return true;
}

bool LocalDataManager::CheckOldUser() {
    constexpr const char* answer = "GET_V31_USER_REWARD";
    auto& prefs = eng::ins<eng::Prefs>();
    const bool isAsked = hadRows_ && prefs.text(answer, "None") == "None";
    prefs.set(answer, std::string(isAsked ? "True" : "NewUser"));
    isOldUser_ = isAsked && (savedAppVer_.empty() || savedAppVer_ == "3.1");
    const std::string old = savedAppVer_.empty() ? "Old True" : "Ver " + savedAppVer_;
    Warn("-------------CheckV3OldUser " + (isAsked ? old : "Is Not Old User"));
    return isOldUser_;
}

void LocalDataManager::SetAppVer(const std::string& version) {
    if (IsNewVer(*Flag().AppVersion, version)) Flag().AppVersion = version;
}

void LocalDataManager::CleanLocalData() {
    Disk().close();
    isDeleted_ = true;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(eng::App::current().setup().data, none))
        if (const std::string name = entry.path().filename();
            name.starts_with(std::string(databaseFolder) + ".damaged"))
            eng::dataPath(name);  // now it belongs to what is deleted
    eng::wipeData();
    eng::ins<eng::Prefs>().set("HOTFIX_VERSION_CODE", 0);
    Warn("-------------CleanLocalData-------------");
}

eng::Task<> LocalDataManager::CleanAll() {
    isDeleted_ = true;
    if (auto* cloud = eng::tryIns<ServerDataManager>()) co_await cloud->DeleteData();
    CleanLocalData();
    eng::log(eng::Level::Log, "Clean UserData Finished");
    GameFacade::Ins().ExitApp(0);
}

void LocalDataManager::focus(bool hasFocus) {
    if (!hasFocus) CheckSave();  // phones end a game in the background without a word
}

void LocalDataManager::quit() {
    CheckSave();
    isQuitting_ = true;
}

std::string GetVersion(std::string_view version) {
    const auto first = version.find('.');
    return std::string(version.substr(0, first == version.npos ? first : version.find('.', first + 1)));
}

bool IsNewVer(std::string_view current, std::string_view other) {
    if (current.empty() || other.empty()) return true;
    const auto parts = [](std::string_view version) {
        const auto text = GetVersion(version);
        const auto dot = text.find('.');
        return std::pair(eng::parseInt(text.substr(0, dot), -1),
                         dot == text.npos ? -1 : eng::parseInt(text.substr(dot + 1), -1));
    };
    const auto from = parts(current), to = parts(other);
    if (from.first >= 0 && from.second >= 0 && to.first >= 0 && to.second >= 0) return from < to;
    eng::log(eng::Level::Error, fmt::format("IsNewVer error:{}  {}", current, other));
    return false;
}

}
