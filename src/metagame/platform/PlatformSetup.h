#pragma once

#include "engine/base/Event.h"
#include "engine/world/Task.h"
#include "platform/api/PlayerInfoFromProvider.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {
class HarrowenPlatform;
}

namespace Stratolance {

/// The game's one instance of the maker's platform. Nothing waits for it, and no failure of it keeps the game from
/// starting. Main thread only.
class PlatformSetup {
public:
    /// Null before the first build and when none succeeded.
    static Harrowen::Platform::HarrowenPlatform* Instance();
    /// For the player that was set last, else for the account of this installation. An instance that is there ends
    /// first.
    static void InitializePlatform();
    /// Another instance is there, with other services.
    static Engine::Event<>& Built();
    /// A popup of the platform could not sell what the player wanted.
    static Engine::Event<Harrowen::Platform::PurchaseErrorType>& PopupPurchaseFailed();
    /// From the next InitializePlatform on, testers can log in to the platform by an e-mail address that they type.
    static void LetTestersLogIn();
    /// The player as the metagame server knows him; counts from the next InitializePlatform on.
    static void SetPlayerId(const std::string& playerId);
    /// Another account than that of the instance means another instance.
    static void FollowPlayer(const std::string& playerId);
    /// Links the platform's account to the identity that the player has connected the game to, so that his other
    /// devices find both. By itself it does so after each login.
    static void LinkIdentity();

    // What is sold for real money. It counts from the next InitializePlatform on, and the platform's popups with it.

    /// The same in the platform's words.
    static const std::vector<Harrowen::Platform::ProductConfiguration>& ConfigureProducts(
        const std::vector<std::string>& consumableSkus, const std::vector<std::string>& subscriptionSkus);
    /// Goes with every purchase; whoever keeps the map can change it later.
    static void ConfigureCustomPayload(std::shared_ptr<Harrowen::Platform::PurchaseMetadata> payload);

    /// Whether LoginWithGooglePlayGames makes sense on this device.
    static bool HasGooglePlayGames();
    /// Signs the player in to the games service of his phone, as far as there is one.
    static Engine::Task<Harrowen::Platform::ProviderLogin> LoginWithGooglePlayGames();

    /// Tells the analytics what the device knows of the player's age. Once for each start.
    static void RequestAgeAssurance();
};

}  // namespace Stratolance
