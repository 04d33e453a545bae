#pragma once

#include "engine/app.h"
#include "engine/task.h"
#include "framework/Names.h"

#include <deque>
#include <map>

namespace Tessel {

// What a pool hands out again and again. Each time it is taken a new life begins; release ends the tasks of the old
// one, but who holds a handle can still read the dead until then.
class Pooled : public eng::Tracked {
public:
    std::uint32_t Life() const { return life_; }
    eng::Scope Tasks;

protected:
    virtual void OnGet() {}      // a life begins
    virtual void OnRelease() {}  // it ends: hide, let go of what belongs to it

private:
    template <class T> friend class MultiPlePool;
    void Begin() {
        life_++;
        OnGet();
    }
    void End() {
        Tasks.cancel();
        OnRelease();
    }

    std::uint32_t life_{};
};

// One life of a pooled thing: reads none once the thing is used again.
template <class T> class Handle {
public:
    Handle() = default;
    Handle(T& thing) : thing_(thing), life_(thing.Life()) {}
    T* get() const { return thing_ && thing_->Life() == life_ ? thing_.get() : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get(); }
    bool operator==(const Handle&) const = default;

private:
    eng::Ref<T> thing_;
    std::uint32_t life_{};
};

// Keeps released things by key, for example by the object file they were made from, and hands out the oldest first.
// The capacity counts all keys together; what comes back beyond it is destroyed.
template <class T> class MultiPlePool {
public:
    using Create = std::function<std::unique_ptr<T>(const std::string& key)>;
    explicit MultiPlePool(Create create, std::size_t capacity = 1000, bool newestFirst = false)
        : create_(std::move(create)), capacity_(capacity), newestFirst_(newestFirst) {}

    T* Get(const std::string& key) {
        auto& resting = resting_[key];
        std::unique_ptr<T> thing;
        if (resting.empty()) {
            thing = create_(key);
            if (!thing) return nullptr;
        } else {
            thing = std::move(newestFirst_ ? resting.back() : resting.front());
            newestFirst_ ? resting.pop_back() : resting.pop_front();
            count_--;
        }
        T* taken = thing.get();
        out_[taken] = {key, std::move(thing)};
        static_cast<Pooled*>(taken)->Begin();
        return taken;
    }

    // A second release of the same life does nothing.
    void Release(T& thing) {
        auto out = out_.find(&thing);
        if (out == out_.end()) return;
        auto [key, owned] = std::move(out->second);
        out_.erase(out);
        static_cast<Pooled*>(owned.get())->End();
        if (count_ >= capacity_) {  // it may be in the middle of a call
            eng::App::current().atFrameEnd([last = std::shared_ptr<T>(std::move(owned))] {});
            return;
        }
        resting_[key].push_back(std::move(owned));
        count_++;
    }

    std::size_t AllCount() const { return count_; }  // resting ones
    // Those of one key, the oldest first; null: none
    const std::deque<std::unique_ptr<T>>* GetAllWithKey(const std::string& key) const {
        const auto resting = resting_.find(key);
        return resting == resting_.end() || resting->second.empty() ? nullptr : &resting->second;
    }
    void Clear(const std::string& key) {
        count_ -= resting_[key].size();
        resting_.erase(key);
    }
    void ClearAll() {
        resting_.clear();
        count_ = 0;
    }

private:
    struct Out {
        std::string key;
        std::unique_ptr<T> thing;
    };
    Create create_;
    std::size_t capacity_, count_{};
    bool newestFirst_;
    std::map<std::string, std::deque<std::unique_ptr<T>>> resting_;
    std::map<T*, Out> out_;
};

// The same for things of one kind: the one released last comes out first.
template <class T> class ObjectPool : MultiPlePool<T> {
public:
    explicit ObjectPool(std::function<std::unique_ptr<T>()> create, std::size_t capacity = 1000)
        : MultiPlePool<T>([create = std::move(create)](const std::string&) { return create(); }, capacity, true) {}
    T* GetObject() { return this->Get({}); }
    void Recycle(T& thing) {
        if (CheckObject(thing))
            return eng::log(eng::Level::Warning, "对象池中已有此对象，重复回收无效！ (it rests here already)");
        this->Release(thing);
    }
    std::size_t Count() const { return this->AllCount(); }
    bool CheckObject(const T& thing) const {  // it rests here
        const auto* resting = this->GetAllWithKey({});
        return resting && std::ranges::find(*resting, &thing, &std::unique_ptr<T>::get) != resting->end();
    }
    void Clear() { this->ClearAll(); }
};

}
