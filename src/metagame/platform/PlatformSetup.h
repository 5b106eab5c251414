#pragma once

#include "engine/base/Event.h"
#include "engine/world/Task.h"
#include "platform/api/PlayerInfoFromProvider.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {
class HarrowenPlatform;
}

namespace Stratolance {

/// Creates and holds the game's only instance of the studio's platform SDK. The game also works without it, so failures
/// are only logged. Main thread only.
class PlatformSetup {
public:
    /// Null before the first call of InitializePlatform, or if it failed.
    static Harrowen::Platform::HarrowenPlatform* Instance();
    /// Creates the instance for the player set with SetPlayerId, or for an account of this installation if none was
    /// set. Destroys an existing instance first. Pass false if the metagame server hasn't given the player an account
    /// yet: the services would otherwise register one that nobody ever plays with.
    static void InitializePlatform(bool hasAccount = true);
    /// Raised after each InitializePlatform. Subscribers must then get the services of the new instance.
    static Engine::Event<>& Built();
    /// Raised when the purchase of an offer in one of the platform's popups has failed.
    static Engine::Event<Harrowen::Platform::PurchaseErrorType>& PopupPurchaseFailed();
    /// Sets the function that decides whether the player can buy the product with a SKU in a popup. Without it, they
    /// can buy every product.
    static void SetPurchaseCheck(std::function<Engine::Task<bool>(std::string sku)> canBuy);
    /// Sets the id that the player has on the metagame server. Takes effect at the next InitializePlatform.
    static void SetPlayerId(const std::string& playerId);
    /// Like SetPlayerId, but takes effect immediately: creates a new instance if the current one is for another player.
    static void FollowPlayer(const std::string& playerId);

    // The following functions set what is for sale. Changes take effect at the next InitializePlatform. The platform's
    // popups are only enabled if there are products.

    /// Sets the SKUs of the real-money products. Returns the products in the platform's format.
    static const std::vector<Harrowen::Platform::ProductConfiguration>& ConfigureProducts(
        const std::vector<std::string>& consumableSkus, const std::vector<std::string>& subscriptionSkus);
    /// Sets data that is sent with every purchase. The caller can keep the pointer and change the data later.
    /// Null keeps the data that was set before.
    static void ConfigureCustomPayload(std::shared_ptr<Harrowen::Platform::PurchaseMetadata> payload);

    /// Returns whether LoginWithGooglePlayGames is available on this device.
    static bool HasGooglePlayGames();
    /// Signs the player in to the games service of their phone. The result has an error if there is none.
    static Engine::Task<Harrowen::Platform::ProviderLogin> LoginWithGooglePlayGames();

    /// Requests the player's age range from the device and sends it as an analytics event. Call it once per start.
    static void RequestAgeAssurance();
};

}  // namespace Stratolance
