#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/world/Task.h"
#include "platform/api/Error.h"
#include "platform/api/Result.h"

namespace Harrowen::Platform {

namespace Journeys {
class IPlayerJourneyMetagameAdapter;
}
namespace Popups {
class ICustomObjectRenderer;
struct Offer;
struct Popup;
}  // namespace Popups
namespace Store {
class ICallIapToAcquireCurrencyHook;
class ICharger;
class IContentGiver;
class IConversionConfirmationHook;
class ICurrencyConverter;
class IStore;
}  // namespace Store
class Wallet;
struct WalletError;

/// Credentials of the game for the live-ops services: popups, offers, audiences and the player journey.
struct LiveOpsOptions {
    /// Id of the game at the live-ops services.
    int GameId = 0;
    /// Secret: never log or show it.
    std::string ApiToken;
};

/// An action that the game performs when the player taps an element of a popup.
struct PopupAction {
    std::string Name;
    std::map<std::string, std::string> Metadata;
    std::string Scheme;
};

/// Implemented by the game: performs the actions of popups and decides which popups may be shown.
class IPopupGameHandler {
public:
    virtual ~IPopupGameHandler() = default;
    virtual void ExecutePopupClickAction(const PopupAction& action) = 0;
    /// Called before each popup. Returns whether the game allows popups at the moment.
    virtual bool MayGameShowPopups() const = 0;
    /// Returns whether the offer may be shown to the player. `popup` is null if the offer is checked on its own.
    virtual bool ValidatePopup(const Popups::Popup* popup, const Popups::Offer& offer) const = 0;
    /// Called when the player wants to buy the product with this SKU in a popup. If it returns false, for example
    /// because the player has the product already, nothing is paid.
    virtual Engine::Task<bool> CanBuy(std::string /*sku*/) { co_return true; }
};

struct PopupOffersOptions {
    /// The game's font files, by the font family names that popups use.
    std::map<std::string, std::string> PopupFonts;
    std::shared_ptr<IPopupGameHandler> PopupGameHandler;
    /// Secret: never log or show it.
    std::string OffersManagerApiToken;
    /// The game's renderers for custom elements of popups, by the names that the pages use for them.
    std::map<std::string, std::shared_ptr<Popups::ICustomObjectRenderer>> PopupCustomObjectRenderers;
};

struct ConfigurationOptions {
    /// Called after the first fetch. The error is null if the fetch succeeded.
    std::function<void(const std::exception_ptr& error)> Initialized;
    std::string DefaultScope = "client-config";
    bool DisableFetchOnInit = false;
    float DefaultTimeoutInSeconds = 3;
};

/// Options of the older configuration service. They have no effect.
struct RemoteConfigOptions {
    std::string DefaultDebugConfig;
    std::vector<std::string> DebugConfigs;
};

struct MailboxOptions {
    /// Project whose mailbox is used. Empty to use this game's own.
    std::string MailboxProjectIdOverride;
};

struct PlayerJourneyOptions {
    /// Seconds between attempts to notify the service that a popup was shown.
    int PopupRetryTimeoutInSeconds = 15;
    /// An action doesn't show its popup again for this number of days.
    int ActionsCachingWindowInDays = 7;
    /// Connection to the game's server. Null to use the platform's MetagameConnection.
    std::shared_ptr<Journeys::IPlayerJourneyMetagameAdapter> PlayerJourneyMetagameAdapter;
};

struct FriendshipStarted {
    /// True if these two players have never been friends before.
    bool IsFirstTime = false;
};

struct FriendsOptions {
    /// Called with the result whenever the player has opened a friend's invitation.
    std::function<void(const Result<FriendshipStarted>&)> OnInviteClaimed;
};

class ClansCenter;

struct ClansOptions {
    /// Called when the service has started or failed to start. After a failure, `clans` is null and `error` holds a
    /// ClanError.
    std::function<void(ClansCenter* clans, const std::exception_ptr& error)> Initialized;
};

/// Options of the retired attribution service. They have no effect.
struct AdjustOptions {
    std::string Token;
    struct PreInstallTracker {
        std::string Manufacturer, Tracker;
    };
    std::vector<PreInstallTracker> PreInstallTrackers;
};

struct WalletOptions {
    /// Called after each attempt to start the wallet. `error` is empty if it succeeded; after a failure, the wallet may
    /// be null.
    std::function<void(Wallet* wallet, const std::optional<WalletError>& error)> Initialized;
};

namespace Store {

struct StoreOptions {
    // If the charger or the converter is null, the wallet's is used. Without a wallet, everything that costs game
    // currency is free, and currencies can't be converted.
    std::shared_ptr<ICharger> Charger;
    std::shared_ptr<ICurrencyConverter> CurrencyConverter;
    // If the content giver or a hook is null, one that does nothing is used
    std::shared_ptr<IContentGiver> ContentGiver;
    std::shared_ptr<ICallIapToAcquireCurrencyHook> CallIapToAcquireCurrencyHook;
    std::shared_ptr<IConversionConfirmationHook> ConversionConfirmationHook;
    /// Called after each attempt to start the store. `store` is null if it failed. On a device without billing, it
    /// fails as well, but OptionalServices::Store still sells for the game's currencies: its IsInitialized returns
    /// true.
    std::function<void(IStore* store, const std::optional<Utilities::Error>& error)> StoreInitialized;
};

}  // namespace Store

}  // namespace Harrowen::Platform
