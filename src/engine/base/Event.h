#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace Engine {

namespace Detail {
struct HandlerList {
    virtual ~HandlerList() = default;
    virtual void Remove(const void* handler) = 0;
};
}  // namespace Detail

/// Keeps one handler subscribed to an Event: destroy or Reset it and exactly that handler is gone. May outlive the
/// event.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<Detail::HandlerList> list, const void* handler)
        : list(std::move(list)), handler(handler) {}
    Subscription(Subscription&& other) noexcept
        : list(std::move(other.list)), handler(std::exchange(other.handler, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            Reset();
            list = std::move(other.list);
            handler = std::exchange(other.handler, nullptr);
        }
        return *this;
    }
    ~Subscription() { Reset(); }

    void Reset() {
        // The handler may own whoever holds this subscription: nothing of it is touched after Remove.
        auto alive = std::exchange(list, {}).lock();
        const void* removed = std::exchange(handler, nullptr);
        if (alive && removed) alive->Remove(removed);
    }
    explicit operator bool() const { return handler && !list.expired(); }

private:
    std::weak_ptr<Detail::HandlerList> list;
    const void* handler = nullptr;
};

/// Several subscriptions that end together, such as those of a presented screen.
class Subscriptions {
public:
    Subscriptions& operator+=(Subscription subscription) {
        all.push_back(std::move(subscription));
        return *this;
    }
    void Clear() { auto ended = std::exchange(all, {}); }
    bool Empty() const { return all.empty(); }

private:
    std::vector<Subscription> all;
};

/// Several handlers, called in order of subscription. A handler added while the event is raised is first called the
/// next time; one removed meanwhile is not called any more. One that throws is logged and the next ones still run.
/// Belongs to one thread.
template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    /// Handlers belong to the object that they were subscribed to, so a copy starts without any.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }
    Event(Event&&) noexcept = default;
    Event& operator=(Event&&) noexcept = default;

    Subscription Subscribe(Handler handler) {
        const void* key = Insert(std::move(handler));
        return {list, key};
    }
    /// A handler that stays as long as this event does.
    void Add(Handler handler) { Insert(std::move(handler)); }

    void Raise(Args... args) const {
        if (!list || list->entries.empty()) return;
        auto keep = list;  // a handler may destroy this event
        ++keep->raising;
        for (std::size_t i = 0, count = keep->entries.size(); i < count; ++i) {
            Entry& entry = *keep->entries[i];
            if (entry.removed) continue;
            try {
                entry.handler(args...);
            } catch (...) {
                LogCurrentException("in an event handler");
            }
        }
        if (--keep->raising == 0 && keep->removals) keep->Sweep();
    }
    void operator()(Args... args) const { Raise(std::forward<Args>(args)...); }

    bool HasHandlers() const {
        if (list) {
            for (auto& entry : list->entries) {
                if (!entry->removed) return true;
            }
        }
        return false;
    }
    void Clear() {
        if (!list) return;
        for (auto& entry : list->entries) entry->removed = true;
        list->removals = true;
        if (list->raising == 0) list->Sweep();
    }

private:
    struct Entry {
        Handler handler;
        bool removed = false;
    };
    struct List final : Detail::HandlerList {
        std::vector<std::unique_ptr<Entry>> entries;
        int raising = 0;
        bool removals = false;

        void Remove(const void* handler) override {
            for (auto& entry : entries) {
                if (entry.get() != handler || entry->removed) continue;
                entry->removed = true;
                removals = true;
                if (raising == 0) Sweep();
                return;
            }
        }
        void Sweep() {
            removals = false;
            // What a handler holds may unsubscribe others while it is destroyed: take the dead ones out first.
            std::vector<std::unique_ptr<Entry>> dead, alive;
            for (auto& entry : entries) (entry->removed ? dead : alive).push_back(std::move(entry));
            entries = std::move(alive);
        }
    };
    const void* Insert(Handler handler) {
        if (!list) list = std::make_shared<List>();
        list->entries.push_back(std::make_unique<Entry>(Entry{std::move(handler)}));
        return list->entries.back().get();
    }

    std::shared_ptr<List> list;
};

}  // namespace Engine
