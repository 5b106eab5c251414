#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace Engine {

namespace Detail {

struct HandlerList {
    virtual ~HandlerList() = default;
    virtual void Remove(uint64_t handler) = 0;
    /// Takes the handler out of later raises. False when none is under way that could still reach it.
    virtual bool Leave(uint64_t handler) = 0;
};

/// While an object is being destroyed, nothing that it unsubscribes reaches it any more.
class EndOfOwner {
public:
    EndOfOwner() { ++Depth(); }
    ~EndOfOwner() { --Depth(); }
    EndOfOwner(const EndOfOwner&) = delete;
    EndOfOwner& operator=(const EndOfOwner&) = delete;
    static bool IsNow() { return Depth() > 0; }

private:
    static int& Depth() {
        thread_local int depth = 0;
        return depth;
    }
};

}  // namespace Detail

/// Keeps one handler subscribed to an Event; may outlive it.
///
/// Reset unsubscribes, as of the next raise: one that is under way reaches everybody who was there when it began, so
/// that it doesn't matter who heard it first. Destroy the subscription, or assign to it, and its handler is gone at
/// once.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<Detail::HandlerList> list, uint64_t handler) : list(std::move(list)), handler(handler) {}
    Subscription(Subscription&& other) noexcept
        : list(std::move(other.list)),
          handler(std::exchange(other.handler, 0)),
          left(std::exchange(other.left, false)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            Subscription old = std::move(*this);
            list = std::move(other.list);
            handler = std::exchange(other.handler, 0);
            left = std::exchange(other.left, false);
        }
        return *this;
    }
    ~Subscription() { End(); }

    void Reset() {
        if (!Leave()) End();
    }
    explicit operator bool() const { return handler && !left && !list.expired(); }

private:
    friend class Subscriptions;

    /// Whether a raise may still reach the handler.
    bool Leave() {
        auto alive = list.lock();
        left = alive && handler && !Detail::EndOfOwner::IsNow() && alive->Leave(handler);
        return left;
    }
    void End() {
        // The handler may own whoever holds this subscription: nothing of it is touched after Remove.
        auto alive = std::exchange(list, {}).lock();
        const uint64_t removed = std::exchange(handler, 0);
        if (alive && removed) alive->Remove(removed);
    }

    std::weak_ptr<Detail::HandlerList> list;
    uint64_t handler = 0;
    /// Only until the raise is over.
    bool left = false;
};

/// Several subscriptions that end together, such as those of a presented screen.
class Subscriptions {
public:
    Subscriptions& operator+=(Subscription subscription) {
        all.push_back(std::move(subscription));
        return *this;
    }
    /// As of the next raise, like Subscription::Reset.
    void Clear() {
        auto ended = std::exchange(all, {});
        for (Subscription& one : ended) {
            if (one.Leave()) all.push_back(std::move(one));
        }
    }
    /// At once.
    void End() { auto ended = std::exchange(all, {}); }
    bool Empty() const {
        return std::none_of(all.begin(), all.end(), [](const Subscription& one) { return bool(one); });
    }

private:
    std::vector<Subscription> all;
};

/// Several handlers, called in order of subscription. Who is called is settled when the event is raised: subscribing
/// and unsubscribing meanwhile count from the next time; only a handler whose subscription is destroyed is left out at
/// once. One that throws is logged and the next ones still run. Belongs to one thread.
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
        const uint64_t key = Insert(std::move(handler));
        return {list, key};
    }
    /// A handler that stays as long as this event does.
    void Add(Handler handler) { Insert(std::move(handler)); }

    void Raise(Args... args) const {
        if (!list || list->entries.empty()) return;
        auto keep = list;  // a handler may destroy this event
        ++keep->raising;
        const uint64_t number = ++keep->raises;
        for (std::size_t i = 0, count = keep->entries.size(); i < count; ++i) {
            Entry& entry = *keep->entries[i];
            if (entry.lastRaise < number) continue;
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
                if (entry->lastRaise == Entry::Stays) return true;
            }
        }
        return false;
    }
    void Clear() {
        if (!list) return;
        for (auto& entry : list->entries) entry->lastRaise = std::min(entry->lastRaise, list->raises);
        list->removals = true;
        if (list->raising == 0) list->Sweep();
    }

private:
    struct Entry {
        static constexpr uint64_t Stays = UINT64_MAX;
        uint64_t key;
        Handler handler;
        /// The number of the last raise that it takes part in.
        uint64_t lastRaise = Stays;
    };
    struct List final : Detail::HandlerList {
        std::vector<std::unique_ptr<Entry>> entries;
        uint64_t keys = 0, raises = 0;
        int raising = 0;
        bool removals = false;

        Entry* Find(uint64_t key) const {
            for (auto& entry : entries) {
                if (entry->key == key) return entry.get();
            }
            return nullptr;
        }
        bool Leave(uint64_t key) override {
            Entry* entry = raising > 0 ? Find(key) : nullptr;
            if (!entry) return false;
            entry->lastRaise = std::min(entry->lastRaise, raises);
            removals = true;
            return true;
        }
        void Remove(uint64_t key) override {
            Entry* entry = Find(key);
            if (!entry) return;
            entry->lastRaise = 0;
            removals = true;
            if (raising == 0) Sweep();
        }
        void Sweep() {
            removals = false;
            // What a handler holds may unsubscribe others while it is destroyed: take the dead ones out first.
            std::vector<std::unique_ptr<Entry>> dead, alive;
            for (auto& entry : entries) (entry->lastRaise == Entry::Stays ? alive : dead).push_back(std::move(entry));
            entries = std::move(alive);
        }
    };
    uint64_t Insert(Handler handler) {
        if (!list) list = std::make_shared<List>();
        const uint64_t key = ++list->keys;
        list->entries.push_back(std::make_unique<Entry>(Entry{key, std::move(handler)}));
        return key;
    }

    std::shared_ptr<List> list;
};

}  // namespace Engine
