#pragma once

#include "platform/more/store/IStore.h"

namespace Harrowen::Platform::Store {

/// A purchase with the game's currencies that was delivered, but not yet accepted by the store service.
struct UnansweredPurchase {
    /// Identifies the purchase, so that the player pays only once if the request is repeated.
    std::string Key;
    std::string Player;
    Store::Product Product;
    Engine::OrderedMap<std::string, std::string> CustomMetadata;

    void Describe(Engine::Fields& fields);
};

/// Stores unanswered purchases in the preferences, so that they survive a restart.
struct UnansweredPurchases {
    static std::vector<UnansweredPurchase> Load();
    static void Add(UnansweredPurchase purchase);
    static void Remove(const std::string& key);
};

}  // namespace Harrowen::Platform::Store
