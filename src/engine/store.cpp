#include "engine/store.h"

#include "engine/codec.h"

#include <csignal>
#include <cstring>
#include <filesystem>

#include <lmdb.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace eng {
namespace {
constexpr std::size_t mapBytes = 256 << 20;
constexpr unsigned mostTables = 256;

// A view of one moment of the database, or a change of it that counts only when committed.
class Transaction {
public:
    Transaction(MDB_env* env, bool writes) {
        if (env && mdb_txn_begin(env, nullptr, writes ? 0 : MDB_RDONLY, &txn_)) txn_ = nullptr;
    }
    Transaction(const Transaction&) = delete;
    ~Transaction() {
        if (txn_) mdb_txn_abort(txn_);
    }
    bool commit() { return mdb_txn_commit(std::exchange(txn_, nullptr)) == 0; }
    MDB_txn* get() const { return txn_; }

    std::optional<MDB_dbi> table(const std::string& name, bool create = false) const {
        MDB_dbi table{};
        const unsigned flags = MDB_INTEGERKEY | (create ? MDB_CREATE : 0);
        if (!txn_ || mdb_dbi_open(txn_, name.c_str(), flags, &table)) return {};
        return table;
    }

    // Calls visit(key, value) for all rows, or only for the last one. False = the database is damaged.
    template <class F> bool rows(MDB_dbi table, F visit, bool lastOnly = false) const {
        MDB_cursor* cursor{};
        if (!txn_ || mdb_cursor_open(txn_, table, &cursor)) return false;
        MDB_val key{}, value{};
        int state = mdb_cursor_get(cursor, &key, &value, lastOnly ? MDB_LAST : MDB_FIRST);
        for (; state == 0; state = lastOnly ? MDB_NOTFOUND : mdb_cursor_get(cursor, &key, &value, MDB_NEXT))
            visit(textOf(key), textOf(value));
        mdb_cursor_close(cursor);
        return state == MDB_NOTFOUND;
    }
    static std::string_view textOf(const MDB_val& value) { return {static_cast<char*>(value.mv_data), value.mv_size}; }

private:
    MDB_txn* txn_{};
};

constexpr MDB_dbi tableNames = 1;  // always open

MDB_env* openEnvironment(const std::string& folder, unsigned flags = 0) {
    MDB_env* env{};
    if (mdb_env_create(&env)) return nullptr;
    mdb_env_set_maxdbs(env, mostTables);
    mdb_env_set_mapsize(env, mapBytes);
    if (mdb_env_open(env, folder.c_str(), flags, 0644) == 0) return env;
    mdb_env_close(env);
    return nullptr;
}

// Reads every row, writes it anew and keeps that.
bool canRewrite(MDB_env* env) {
    Transaction trial(env, true);
    std::vector<std::string> names;
    bool good = trial.rows(tableNames, [&](std::string_view name, std::string_view) { names.emplace_back(name); });
    for (const auto& name : names) {
        const auto table = trial.table(name);
        std::vector<std::pair<std::string, std::string>> rows;
        good &= table && trial.rows(*table, [&](std::string_view key, std::string_view value) {
            rows.emplace_back(key, value);
        });
        for (auto& [key, value] : rows) {
            MDB_val row{key.size(), key.data()}, text{value.size(), value.data()};
            good &=
                mdb_del(trial.get(), *table, &row, nullptr) == 0 && mdb_put(trial.get(), *table, &row, &text, 0) == 0;
        }
    }
    return good && trial.commit();
}

// Tries a copy in memory. Its lists of free pages are read when a change is kept, more of them each time.
bool works(const std::string& folder) {
    const auto bytes = readFile(folder + "/data.mdb");
    const int copy = memfd_create("trial", 0);
    if (!bytes || write(copy, bytes->data(), bytes->size()) != static_cast<ssize_t>(bytes->size())) return false;
    MDB_env* env = openEnvironment("/proc/self/fd/" + std::to_string(copy), MDB_NOSUBDIR | MDB_NOLOCK | MDB_NOSYNC);
    bool good = env;
    for (int times = 0; good && times < 8; times++) good = canRewrite(env);
    return good;
}

// The library trusts its file, and a damaged page can end the process. So it is tried in a process of its own first.
bool undamaged(const std::string& folder) {
    const pid_t trial = fork();
    if (trial == 0) {
        for (const int fault : {SIGSEGV, SIGBUS, SIGABRT, SIGFPE, SIGILL}) signal(fault, SIG_DFL);
        constexpr rlimit noCore{0, 0};
        setrlimit(RLIMIT_CORE, &noCore);
        constexpr rlimit mostSeconds{5, 5};  // of processor time: a damaged file can lead in circles
        setrlimit(RLIMIT_CPU, &mostSeconds);
        _exit(works(folder) ? 0 : 1);
    }
    int state = 0;
    while (trial > 0 && waitpid(trial, &state, 0) < 0 && errno == EINTR) {
    }
    return state == 0;
}
}

// A full disk ends the process that has mapped a file on it, so this is found out by writing something first.
bool Store::hasRoom(const std::string& folder) {
    const std::string trial = folder + "/trial";
    const bool isWritten = writeFile(trial, std::string(1 << 18, '0'));
    std::error_code error;
    std::filesystem::remove(trial, error);
    return isWritten;
}

bool Store::open(const std::string& folder) {
    close();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    existed_ = std::filesystem::exists(folder + "/data.mdb", error);
    if (existed_ && !undamaged(folder)) return false;
    folder_ = folder;
    env_ = openEnvironment(folder);
    return env_;
}

void Store::close() {
    if (env_) mdb_env_close(std::exchange(env_, nullptr));
    folder_.clear();
}

std::vector<std::string> Store::tables() const {
    const Transaction view(env_, false);
    std::vector<std::string> names;
    view.rows(tableNames, [&](std::string_view name, std::string_view) {
        MDB_stat size{};
        const auto table = view.table(std::string(name));
        if (table && mdb_stat(view.get(), *table, &size) == 0 && size.ms_entries) names.emplace_back(name);
    });
    return names;
}

std::optional<std::string> Store::read(std::string_view name, int key) const {
    const Transaction view(env_, false);
    const auto table = view.table(std::string(name));
    MDB_val row{sizeof key, &key}, value{};
    if (!table || mdb_get(view.get(), *table, &row, &value)) return {};
    return std::string(Transaction::textOf(value));
}

int Store::greatestKey(std::string_view name) const {
    const Transaction view(env_, false);
    int greatest = -1;
    const auto last = [&](std::string_view key, std::string_view) {
        std::memcpy(&greatest, key.data(), sizeof greatest);
    };
    if (const auto table = view.table(std::string(name))) view.rows(*table, last, true);
    return greatest;
}

std::vector<int> Store::keys(std::string_view name) const {
    const Transaction view(env_, false);
    std::vector<int> all;
    const auto add = [&](std::string_view key, std::string_view) {
        std::memcpy(&all.emplace_back(), key.data(), sizeof(int));
    };
    if (const auto table = view.table(std::string(name))) view.rows(*table, add);
    return all;
}

bool Store::write(std::span<const Write> writes) {
    const auto apply = [this](std::span<const Write> writes) {
        Transaction change(env_, true);
        for (const auto& [name, key, value] : writes) {
            const auto table = change.table(name, value.has_value());
            if (!table && !value) continue;  // nothing to delete
            if (!table || (value && key < 0)) return false;

            int number = key;
            MDB_val row{sizeof number, &number}, text{};
            if (value) text = {value->size(), const_cast<char*>(value->data())};
            const int state = value     ? mdb_put(change.get(), *table, &row, &text, 0)
                              : key < 0 ? mdb_drop(change.get(), *table, 0)
                                        : mdb_del(change.get(), *table, &row, nullptr);
            if (state && state != MDB_NOTFOUND) return false;
        }
        return change.get() && change.commit();
    };
    if (apply(writes)) return true;
    if (folder_.empty()) return false;
    // After some failures the library refuses all further writes until it is opened anew.
    if (env_) mdb_env_close(env_);
    env_ = openEnvironment(folder_);
    // What the last change has left in the file is free for the next but one: on a full disk that may be all there is.
    const Write nothing[] = {{"turn", 0, ""}, {"turn", 0, {}}};
    return apply(nothing) && apply(writes);
}
}
