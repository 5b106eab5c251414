#pragma once

#include "platform/more/store/IStore.h"

namespace Harrowen::Platform::Store {

/// Bought for the game's currencies: the player has it, but the store service hasn't said yet whether it agrees.
struct UnansweredPurchase {
    /// By which the service knows it again.
    std::string Key;
    std::string Player;
    Store::Product Product;
    Engine::OrderedMap<std::string, std::string> CustomMetadata;

    void Describe(Engine::Fields& fields);
};

/// This installation remembers them, whatever ends in between.
struct UnansweredPurchases {
    static std::vector<UnansweredPurchase> Load();
    static void Add(UnansweredPurchase purchase);
    static void Remove(const std::string& key);
};

}  // namespace Harrowen::Platform::Store
