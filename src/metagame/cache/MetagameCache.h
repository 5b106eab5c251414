#pragma once

#include <functional>
#include <utility>

#include "engine/base/Event.h"
#include "engine/world/Ref.h"
#include "libs/dispatch/ThreadDispatcher.h"

namespace google::protobuf {
template <class Message>
class RepeatedPtrField;
}

namespace Stratolance {

/// A repeated field of a server message.
template <class Message>
using MessageList = google::protobuf::RepeatedPtrField<Message>;

/// Base of the caches, each of which holds one part of the player's account. Declare one as `class MetagameFooCache :
/// public MetagameCache<MetagameFooCache>`. Functions that change it must call NotifyObservers.
template <class Cache>
class MetagameCache : public Engine::Object {
public:
    using Observer = std::function<void(const Cache&)>;

    /// Calls the observer once immediately, and in a later frame after each change. If addOnly is true, skips the
    /// immediate call.
    Engine::Subscription AddCacheObserverCallback(Observer cacheChanged, bool addOnly = false) {
        if (addOnly) return changed.Subscribe(std::move(cacheChanged));
        Engine::Subscription subscription = changed.Subscribe(cacheChanged);
        cacheChanged(Self());
        return subscription;
    }

    /// Delays notifications until it is destroyed or committed, then sends a single one.
    class [[nodiscard]] Transaction {
    public:
        explicit Transaction(MetagameCache& cache) : cache(&cache) { cache.inTransaction = true; }
        Transaction(Transaction&& other) noexcept : cache(std::exchange(other.cache, nullptr)) {}
        Transaction& operator=(Transaction&&) = delete;
        ~Transaction() { CommitAndNotify(); }
        void CommitAndNotify() {
            if (auto open = std::exchange(cache, nullptr)) open->CommitAndNotify();
        }

    private:
        MetagameCache* cache;
    };
    /// Don't nest transactions of the same cache: the first one to end ends all of them.
    Transaction StartTransaction() { return Transaction(*this); }

    /// Calls the observers in a later frame. During a transaction, they are called once it ends.
    void NotifyObservers() {
        if (inTransaction || !changed.HasHandlers()) return;
        Dravo::Modules::Interface::MainThreadDispatcher::Dispatch([cache = Engine::Ref<MetagameCache>(this)] {
            if (cache) cache->changed(cache->Self());
        });
    }

private:
    void CommitAndNotify() {
        inTransaction = false;
        NotifyObservers();
    }
    const Cache& Self() const { return static_cast<const Cache&>(*this); }

    Engine::Event<const Cache&> changed;
    bool inTransaction = false;
};

}  // namespace Stratolance
