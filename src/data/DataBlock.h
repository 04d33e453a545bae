#pragma once

#include "engine/fields.h"
#include "framework/Names.h"

namespace Tessel {

// A part of the player's progress that is saved as a whole: the items, the roster, the campaign … Its properties mark
// it changed by themselves, and the local store writes all changed blocks together soon after. What they are called
// there is final from the first day.
//
//   class CommunityData : public DataBlock {
//   public:
//       CommunityData() : DataBlock("Community") {}
//       Prop<int> HasSubmitFeedback{this, "HasSubmitFeedback"};
//       Prop<OrderedMap<int, int>> Times{this, "Times"};
//   };
//
// The constructor gives a new player's values. Blocks are made by LocalDataManager::GetData.
class DataBlock {
public:
    DataBlock(const DataBlock&) = delete;
    DataBlock& operator=(const DataBlock&) = delete;
    virtual ~DataBlock() = default;

    const std::string Name;   // its table in the store, and its key in the cloud
    const int CompatibleVer;  // layout that this class expects; below 0: there has been only one
    int Ver() const { return ver_; }

    void MarkChanged() { changes_++, isNews_ = true; }
    bool IsChanged() const { return changes_ > 0; }  // until it is on disk
    std::string ToJSON() const;

protected:
    explicit DataBlock(std::string name, int compatibleVer = -1);

    // Called after a save of an older layout was read into the properties: bring them up to date. False: it stays old.
    virtual bool OnCompatible(const eng::Json& /*stored*/, int /*oldVer*/) { return true; }

    bool isLocal_{};  // belongs to this device and is never sent to the cloud

private:
    template <class T> friend class Prop;
    friend class LocalDataManager;
    struct Member {
        std::string name;
        const eng::Type& type;
        void* value;
    };
    void Read(const eng::Json&, int ver);

    std::vector<Member> members_;
    int ver_;
    int changes_{};  // that the disk lacks
    bool isNews_{};  // one of them is more than a note
};

// A saved value. It reads like the value itself; to assign or Edit it marks the block.
//
//   block.HasSubmitFeedback = 1;
//   block.Times.Edit()[7]++;
//   for (const auto& [id, times] : *block.Times) …
template <class T> class Prop {
public:
    // `alias`: older games look for it under that name, too. Where a save has both, `name` counts.
    Prop(DataBlock* block, std::string name, T initial = {}, std::string alias = {})
        : block_(*block), value_(std::move(initial)) {
        if (!alias.empty()) block_.members_.push_back({std::move(alias), eng::typeOf<T>(), &value_});
        block_.members_.push_back({std::move(name), eng::typeOf<T>(), &value_});
    }
    Prop(const Prop&) = delete;

    operator const T&() const { return value_; }
    const T& operator*() const { return value_; }
    const T* operator->() const { return &value_; }
    template <class U> bool operator==(const U& other) const { return value_ == other; }

    Prop& operator=(T value) {
        Edit() = std::move(value);
        return *this;
    }
    Prop& operator=(const Prop& other) { return *this = other.value_; }
    template <class U> Prop& operator+=(const U& more) {
        Edit() += more;
        return *this;
    }
    template <class U> Prop& operator-=(const U& less) {
        Edit() -= less;
        return *this;
    }

    // For a clock and the like: it is on disk soon, but goes to the cloud only along with the next real change.
    void Note(T value) {
        block_.changes_++;
        value_ = std::move(value);
    }

    // To change it in place. Finish with it before you wait for anything.
    T& Edit() {
        block_.MarkChanged();
        return value_;
    }

private:
    DataBlock& block_;
    T value_;
};

}
