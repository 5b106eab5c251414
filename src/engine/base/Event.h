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

struct HandlerList {
    virtual ~HandlerList() = default;
    virtual void Remove(uint64_t handler) = 0;
    /// Takes the handler out of later raises. False when none is under way that could still reach it.
    virtual bool Leave(uint64_t handler) = 0;
};

/// The handlers of one event, whatever it tells them.
class EventHandlers final : public HandlerList {
public:
    class Entry {
    public:
        virtual ~Entry() = default;

    private:
        friend class EventHandlers;
        static constexpr uint64_t Stays = UINT64_MAX;
        uint64_t key = 0;
        /// The number of the last raise that it takes part in.
        uint64_t lastRaise = Stays;
    };

    /// One raise: names the handlers that take part, in their order. Keeps the list, as a handler may destroy the
    /// event.
    class Raise {
    public:
        explicit Raise(const std::shared_ptr<EventHandlers>& list);
        ~Raise();
        Raise(const Raise&) = delete;
        Raise& operator=(const Raise&) = delete;
        /// Null after the last.
        Entry* Next();

    private:
        std::shared_ptr<EventHandlers> list;
        uint64_t number = 0;
        std::size_t next = 0, count = 0;
    };

    EventHandlers();
    ~EventHandlers() override;
    /// Makes the list when the first handler comes.
    static uint64_t Add(std::shared_ptr<EventHandlers>& list, std::unique_ptr<Entry> entry);
    void Remove(uint64_t key) override;
    bool Leave(uint64_t key) override;
    bool HasHandlers() const;
    void Clear();

private:
    Entry* Find(uint64_t key) const;
    void Sweep();

    std::vector<std::unique_ptr<Entry>> entries;
    uint64_t keys = 0, raises = 0;
    int raising = 0;
    bool removals = false;
};

/// While an object is being destroyed, nothing that it unsubscribes reaches it any more.
class EndOfOwner {
public:
    EndOfOwner();
    ~EndOfOwner();
    EndOfOwner(const EndOfOwner&) = delete;
    EndOfOwner& operator=(const EndOfOwner&) = delete;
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
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { End(); }

    void Reset();
    explicit operator bool() const { return handler && !left && !list.expired(); }

private:
    friend class Subscriptions;

    /// Whether a raise may still reach the handler.
    bool Leave();
    void End();

    std::weak_ptr<Detail::HandlerList> list;
    uint64_t handler = 0;
    /// Only until the raise is over.
    bool left = false;
};

/// Several subscriptions that end together, such as those of a presented screen.
class Subscriptions {
public:
    Subscriptions& operator+=(Subscription subscription);
    /// As of the next raise, like Subscription::Reset.
    void Clear();
    /// At once.
    void End();
    bool Empty() const;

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
        // Not make_unique<Entry>: a unique_ptr for every kind of event takes long to compile.
        return Detail::EventHandlers::Add(list,
                                          std::unique_ptr<Detail::EventHandlers::Entry>(new Entry(std::move(handler))));
    }

    std::shared_ptr<Detail::EventHandlers> list;
};

// The most common ones are compiled once, in Event.cpp.
extern template class Event<>;
extern template class Event<bool>;
extern template class Event<int>;
extern template class Event<const std::string&>;

}  // namespace Engine
