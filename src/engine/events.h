#pragma once

#include "engine/app.h"

namespace eng {
// The name of an event, a number or a text, that knows what the event carries; void: nothing. Named where it belongs:
//   inline constexpr eng::Event<ItemsFly> OnGoldChange{702};
template <class M = void, class Id = int> struct Event { Id id{}; };
template <class M = void> using TextEvent = Event<M, const char*>;

// Events by key. Handlers run at once, on the sender's stack; they may send, subscribe and unsubscribe. One that is
// added during a send does not hear it, off() takes effect with the next send, and a destroyed Sub is never called
// again.
template <class Key> class Bus {
public:
    explicit Bus(bool newestFirst = false) : newestFirst_(newestFirst) {}

    // The handler takes a const M&, or nothing.
    template <class M, class Id, class F> Sub on(const Event<M, Id>& event, F handler) {
        auto held = std::make_shared<Sub::Held>();
        Handler entry{held, &typeid(M), {}};
        if constexpr (std::is_invocable_v<F&>)
            entry.call = [handler = std::move(handler)](const void*) mutable { handler(); };
        else
            entry.call = [handler = std::move(handler)](const void* message) mutable {
                handler(*static_cast<const M*>(message));
            };
        auto& list = handlers_[event.id];
        List changed = list ? living(*list) : List();
        changed.insert(newestFirst_ ? changed.begin() : changed.end(), std::move(entry));
        list = std::make_shared<const List>(std::move(changed));
        return Sub(std::move(held));
    }
    template <class M, class Id> void send(const Event<M, Id>& event, const std::type_identity_t<M>& message) {
        run(event.id, &message, typeid(M));
    }
    template <class Id> void send(const Event<void, Id>& event) { run(event.id, nullptr, typeid(void)); }

private:
    struct Handler {
        std::shared_ptr<Sub::Held> held;
        const std::type_info* type{};
        std::function<void(const void*)> call;
    };
    using List = std::vector<Handler>;

    static List living(const List& list) {
        List living;
        std::ranges::copy_if(list, std::back_inserter(living),
                             [](const Handler& handler) { return !!handler.held->on; });
        return living;
    }
    void run(const Key& key, const void* message, const std::type_info& type) {
        const auto found = handlers_.find(key);
        if (found == handlers_.end()) return;
        if (!std::ranges::all_of(*found->second, [](const Handler& handler) { return !!handler.held->on; }))
            found->second = std::make_shared<const List>(living(*found->second));
        const auto running = found->second;  // nobody changes it: a handler that subscribes makes a new one
        for (const auto& handler : *running) {
            if (!handler.held->kept) continue;
            if (*handler.type == type)
                guarded([&] { handler.call(message); });
            else  // two events were given the same key
                log(Level::Error, "a handler expects " + typeName(*handler.type) + ", not " + typeName(type));
        }
    }

    bool newestFirst_;
    std::unordered_map<Key, std::shared_ptr<const List>> handlers_;
};

// The numbered events of the whole game, as ins<Events>(). The newest handler runs first.
struct Events : Bus<int> {
    Events() : Bus(true) {}
};
}
