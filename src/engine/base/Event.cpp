/*
 * Keeps the handlers of an event and lets them come and go while it is being raised. Each raise
 * gets a number, and each entry records the last raise that may call it, so unsubscribing only
 * lowers that record. Sweep deletes such entries once no raise is running. Subscription::Reset
 * first tries Leave, which spares running raises, and falls back to End, which stops further calls
 * at once.
 */
#include "engine/base/Event.h"

#include <algorithm>

namespace Engine {

namespace Detail {

namespace {
int& EndingOwners() {
    thread_local int count = 0;
    return count;
}
}  // namespace

EndOfOwner::EndOfOwner() {
    ++EndingOwners();
}

EndOfOwner::~EndOfOwner() {
    --EndingOwners();
}

// The count is fixed here, so entries that a handler appends wait for the next raise. Without
// handlers, the list stays null and Next returns null right away.
EventHandlers::Raise::Raise(const std::shared_ptr<EventHandlers>& raised) : count(raised->entries.size()) {
    if (count == 0) return;
    list = raised;
    ++list->raising;
    number = ++list->raises;
}

EventHandlers::Raise::~Raise() {
    // Only the outermost of nested raises sweeps, because the others still rely on positions in
    // the list.
    if (list && --list->raising == 0 && list->removals) list->Sweep();
}

EventHandlers::Entry* EventHandlers::Raise::Next() {
    while (next < count) {
        Entry& entry = *list->entries[next++];
        if (entry.lastRaise >= number) return &entry;
    }
    return nullptr;
}

EventHandlers::EventHandlers() = default;
EventHandlers::~EventHandlers() = default;

uint64_t EventHandlers::Add(std::shared_ptr<EventHandlers>& list, std::unique_ptr<Entry> entry) {
    if (!list) list = std::make_shared<EventHandlers>();
    entry->key = ++list->keys;
    list->entries.push_back(std::move(entry));
    return list->keys;
}

EventHandlers::Entry* EventHandlers::Find(uint64_t key) const {
    for (auto& entry : entries) {
        if (entry->key == key) return entry.get();
    }
    return nullptr;
}

bool EventHandlers::Leave(uint64_t key) {
    Entry* entry = raising > 0 ? Find(key) : nullptr;
    if (!entry) return false;
    // If raises is 5, running raises may still call the entry, but raise 6 won't. The minimum
    // keeps an entry that Remove has set to 0 from being called again.
    entry->lastRaise = std::min(entry->lastRaise, raises);
    removals = true;
    return true;
}

void EventHandlers::Remove(uint64_t key) {
    Entry* entry = Find(key);
    if (!entry) return;
    // Raise numbers start at 1, so 0 bars even a running raise.
    entry->lastRaise = 0;
    removals = true;
    if (raising == 0) Sweep();
}

bool EventHandlers::HasHandlers() const {
    return std::any_of(entries.begin(), entries.end(),
                       [](const auto& entry) { return entry->lastRaise == Entry::Stays; });
}

void EventHandlers::Clear() {
    for (auto& entry : entries) entry->lastRaise = std::min(entry->lastRaise, raises);
    removals = true;
    if (raising == 0) Sweep();
}

void EventHandlers::Sweep() {
    removals = false;
    // Destroying a handler may unsubscribe other handlers. So the dead ones leave the list before they are destroyed.
    std::vector<std::unique_ptr<Entry>> dead, alive;
    for (auto& entry : entries) (entry->lastRaise == Entry::Stays ? alive : dead).push_back(std::move(entry));
    entries = std::move(alive);
}

}  // namespace Detail

Subscription& Subscription::operator=(Subscription&& other) noexcept {
    if (this != &other) {
        // Destroyed at the end of the block, when this object already holds its new state, because
        // removing the old handler may run code that reaches this object.
        Subscription old = std::move(*this);
        list = std::move(other.list);
        handler = std::exchange(other.handler, 0);
        left = std::exchange(other.left, false);
    }
    return *this;
}

void Subscription::Reset() {
    if (!Leave()) End();
}

bool Subscription::Leave() {
    auto alive = list.lock();
    left = alive && handler && Detail::EndingOwners() == 0 && alive->Leave(handler);
    return left;
}

void Subscription::End() {
    // Remove may destroy this subscription, because the handler may own the object that holds it. Don't touch any
    // member afterwards.
    auto alive = std::exchange(list, {}).lock();
    const uint64_t removed = std::exchange(handler, 0);
    if (alive && removed) alive->Remove(removed);
}

Subscriptions& Subscriptions::operator+=(Subscription subscription) {
    all.push_back(std::move(subscription));
    return *this;
}

void Subscriptions::Clear() {
    auto ended = std::exchange(all, {});
    for (Subscription& one : ended) {
        // Those that left are kept, so that End can still cut them off during the raise. The
        // others are removed when ended is destroyed.
        if (one.Leave()) all.push_back(std::move(one));
    }
}

void Subscriptions::End() {
    // The destructors remove the handlers, and the member is already empty if that leads back
    // here.
    auto ended = std::exchange(all, {});
}

bool Subscriptions::Empty() const {
    return std::none_of(all.begin(), all.end(), [](const Subscription& one) { return bool(one); });
}

template class Event<>;
template class Event<bool>;
template class Event<int>;
template class Event<const std::string&>;

}  // namespace Engine
