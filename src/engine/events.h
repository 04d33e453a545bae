#pragma once

#include "engine/app.h"

namespace eng {
// Messages by key. Handlers run at once, on the sender's stack; they may send, subscribe and unsubscribe. One that is
// added during a send does not hear it, off() takes effect with the next send, and a destroyed Sub is never called
// again.
template <class Key> class Bus {
public:
    explicit Bus(bool newestFirst = false) : newestFirst_(newestFirst) {}

    // handler(const M*); null = sent without a message. One that expects another type than the one sent is skipped.
    template <class M, class F> Sub on(const Key& key, F handler) {
        auto entry = std::make_shared<Handler>();
        entry->type = &typeid(M);
        entry->call = [handler = std::move(handler)](const void* message) mutable {
            handler(static_cast<const M*>(message));
        };
        auto& list = current(key);
        list.insert(newestFirst_ ? list.begin() : list.end(), entry);
        return Sub(entry);
    }
    template <class M> void send(const Key& key, const M& message) { run(key, &message, &typeid(M)); }
    void send(const Key& key) { run(key, nullptr, nullptr); }

private:
    struct Handler : Sub::Held {
        const std::type_info* type{};
        std::function<void(const void*)> call;
    };
    using List = std::vector<std::shared_ptr<Handler>>;

    List& current(const Key& key) {
        List& list = handlers_[key];
        std::erase_if(list, [](auto& handler) { return !handler->on; });
        return list;
    }
    void run(const Key& key, const void* message, const std::type_info* type) {
        if (!handlers_.contains(key)) return;
        List running = current(key);
        for (auto& handler : running) {
            if (!handler->kept) continue;
            if (type && *handler->type != *type) {
                log(Level::Error, "a handler expects " + typeName(*handler->type) + ", not " + typeName(*type));
                continue;
            }
            guarded([&] { handler->call(message); });
        }
    }

    bool newestFirst_;
    std::unordered_map<Key, List> handlers_;
};

// The numbered events of the whole game, as ins<Events>(). The newest handler runs first.
struct Events : Bus<int> {
    Events() : Bus(true) {}
};
}
