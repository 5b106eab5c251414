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

/// What the server sends a list of.
template <class Message>
using MessageList = google::protobuf::RepeatedPtrField<Message>;

/// Base of what the client knows of one side of the player's account: class MetagameFooCache : public
/// MetagameCache<MetagameFooCache>. Whoever changes it makes it notify; screens observe it.
template <class Cache>
class MetagameCache : public Engine::Object {
public:
    using Observer = std::function<void(const Cache&)>;

    /// Calls back now, and in a later frame after every change. With addOnly only after changes.
    Engine::Subscription AddCacheObserverCallback(Observer cacheChanged, bool addOnly = false) {
        if (addOnly) return changed.Subscribe(std::move(cacheChanged));
        Engine::Subscription subscription = changed.Subscribe(cacheChanged);
        cacheChanged(Self());
        return subscription;
    }

    /// Holds notifications back until it ends, and then sends one for all of them.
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
    /// Transactions of one cache don't nest: the first to end ends them all.
    Transaction StartTransaction() { return Transaction(*this); }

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
