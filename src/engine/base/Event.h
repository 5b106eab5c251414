#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace Engine {

namespace Detail {

/// Lets a Subscription unsubscribe without knowing the event's argument types.
struct HandlerList {
    virtual ~HandlerList() = default;
    virtual void Remove(uint64_t handler) = 0;
    /// Unsubscribes the handler from later raises, but lets a running raise still call it. Returns false and does
    /// nothing if no raise is running: call Remove then.
    virtual bool Leave(uint64_t handler) = 0;
};

/// The handlers of one event, independent of the event's argument types.
class EventHandlers final : public HandlerList {
public:
    class Entry {
    public:
        virtual ~Entry() = default;

    private:
        friend class EventHandlers;
        static constexpr uint64_t Stays = UINT64_MAX;
        uint64_t key = 0;
        /// Number of the last raise that may call this handler.
        uint64_t lastRaise = Stays;
    };

    /// Iterates over the handlers that one raise calls, in order of subscription. Shares ownership of the list, because
    /// a handler may destroy the event.
    class Raise {
    public:
        explicit Raise(const std::shared_ptr<EventHandlers>& list);
        ~Raise();
        Raise(const Raise&) = delete;
        Raise& operator=(const Raise&) = delete;
        /// Returns the next handler to call; null after the last one.
        Entry* Next();

    private:
        std::shared_ptr<EventHandlers> list;
        uint64_t number = 0;
        std::size_t next = 0, count = 0;
    };

    EventHandlers();
    ~EventHandlers() override;
    /// Adds a handler and returns its key. Creates the list if it is null.
    static uint64_t Add(std::shared_ptr<EventHandlers>& list, std::unique_ptr<Entry> entry);
    void Remove(uint64_t key) override;
    bool Leave(uint64_t key) override;
    bool HasHandlers() const;
    void Clear();

private:
    Entry* Find(uint64_t key) const;
    /// Deletes the handlers that no raise will call again.
    void Sweep();

    std::vector<std::unique_ptr<Entry>> entries;
    uint64_t keys = 0, raises = 0;
    int raising = 0;
    bool removals = false;
};

/// While an object of this class exists, Subscription::Reset and Subscriptions::Clear on this thread unsubscribe at
/// once. The engine creates one while it destroys a scene object, so that no handler is called on a half-destroyed
/// object.
class EndOfOwner {
public:
    EndOfOwner();
    ~EndOfOwner();
    EndOfOwner(const EndOfOwner&) = delete;
    EndOfOwner& operator=(const EndOfOwner&) = delete;
};

}  // namespace Detail

/// Keeps one handler subscribed to an Event. May outlive the event.
///
/// Destroying the subscription, or assigning to it, removes the handler at once. Reset lets a raise that is already
/// running still call the handler, so that the result doesn't depend on the order of the handlers.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<Detail::HandlerList> list, uint64_t handler) : list(std::move(list)), handler(handler) {}
    Subscription(Subscription&& other) noexcept
        : list(std::move(other.list)),
          handler(std::exchange(other.handler, 0)),
          left(std::exchange(other.left, false)) {}
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { End(); }

    void Reset();
    explicit operator bool() const { return handler && !left && !list.expired(); }

private:
    friend class Subscriptions;

    /// Unsubscribes like Reset, but does nothing and returns false if the event isn't being raised. Call End then.
    bool Leave();
    /// Removes the handler at once.
    void End();

    std::weak_ptr<Detail::HandlerList> list;
    uint64_t handler = 0;
    /// True after Reset was called during a raise: the handler is only kept for that raise.
    bool left = false;
};

/// Several subscriptions that end together, such as those of a presented screen.
class Subscriptions {
public:
    Subscriptions& operator+=(Subscription subscription);
    /// Unsubscribes all, like Subscription::Reset: a raise that is running still calls the handlers.
    void Clear();
    /// Removes all handlers at once, even from a raise that is running.
    void End();
    bool Empty() const;

private:
    std::vector<Subscription> all;
};

/// Notifies other code: Raise calls the subscribed handlers in order of subscription. Handlers that are added during a
/// raise are first called by the next one. If Subscription::Reset is called during a raise, that raise still calls the
/// handler; only destroying the Subscription removes the handler at once. If a handler throws, the exception is logged
/// and the next handler is called. Use it from one thread only.
template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    /// A copy starts without handlers, because they subscribed to the original object.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }
    Event(Event&&) noexcept = default;
    Event& operator=(Event&&) noexcept = default;

    Subscription Subscribe(Handler handler) {
        const uint64_t key = Insert(std::move(handler));
        return {list, key};
    }
    /// Subscribes a handler for the whole life of the event.
    void Add(Handler handler) { Insert(std::move(handler)); }

    void Raise(Args... args) const {
        if (!list) return;
        Detail::EventHandlers::Raise raise(list);
        while (auto* entry = static_cast<Entry*>(raise.Next())) {
            try {
                entry->handler(args...);
            } catch (...) {
                LogCurrentException("in an event handler");
            }
        }
    }
    void operator()(Args... args) const { Raise(std::forward<Args>(args)...); }

    bool HasHandlers() const { return list && list->HasHandlers(); }
    void Clear() {
        if (list) list->Clear();
    }

private:
    struct Entry final : Detail::EventHandlers::Entry {
        explicit Entry(Handler handler) : handler(std::move(handler)) {}
        Handler handler;
    };
    uint64_t Insert(Handler handler) {
        // Don't use make_unique<Entry> here: a separate unique_ptr type for every kind of event would slow down
        // compilation.
        return Detail::EventHandlers::Add(list,
                                          std::unique_ptr<Detail::EventHandlers::Entry>(new Entry(std::move(handler))));
    }

    std::shared_ptr<Detail::EventHandlers> list;
};

// These common events are compiled once, in Event.cpp.
extern template class Event<>;
extern template class Event<bool>;
extern template class Event<int>;
extern template class Event<const std::string&>;

}  // namespace Engine
