#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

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

/// What popups, offers, audiences and the player's journey are known by.
struct LiveOpsOptions {
    /// Of the game at these services.
    int GameId = 0;
    /// A secret: never log or show it.
    std::string ApiToken;
};

/// Something in a popup that the game does when the player touches it.
struct PopupAction {
    std::string Name;
    std::map<std::string, std::string> Metadata;
    std::string Scheme;
};

/// The game's say in what the popups do.
class IPopupGameHandler {
public:
    virtual ~IPopupGameHandler() = default;
    virtual void ExecutePopupClickAction(const PopupAction& action) = 0;
    /// Asked before every popup.
    virtual bool MayGameShowPopups() const = 0;
    /// Whether this may be offered. There may be no popup for it.
    virtual bool ValidatePopup(const Popups::Popup* popup, const Popups::Offer& offer) const = 0;
};

struct PopupOffersOptions {
    /// The game's fonts, by the names that popups use.
    std::map<std::string, std::string> PopupFonts;
    std::shared_ptr<IPopupGameHandler> PopupGameHandler;
    /// A secret, as the other one.
    std::string OffersManagerApiToken;
    /// For elements of a page that name one.
    std::map<std::string, std::shared_ptr<Popups::ICustomObjectRenderer>> PopupCustomObjectRenderers;
};

struct ConfigurationOptions {
    /// Hears how the first fetch ended.
    std::function<void(const std::exception_ptr& error)> Initialized;
    std::string DefaultScope = "client-config";
    bool DisableFetchOnInit = false;
    float DefaultTimeoutInSeconds = 3;
};

/// Of the older configuration service: JSON texts that count while the game is developed.
struct RemoteConfigOptions {
    std::string DefaultDebugConfig;
    std::vector<std::string> DebugConfigs;
};

struct MailboxOptions {
    /// Whose mailbox it is; empty for that of this game and environment.
    std::string MailboxProjectIdOverride;
};

struct PlayerJourneyOptions {
    /// Between attempts to tell the service of a popup.
    int PopupRetryTimeoutInSeconds = 15;
    /// The same action shows its popup again afterwards.
    int ActionsCachingWindowInDays = 7;
    /// The game's own connection to its server; null for the platform's.
    std::shared_ptr<Journeys::IPlayerJourneyMetagameAdapter> PlayerJourneyMetagameAdapter;
};

struct FriendshipStarted {
    /// These two have never been friends before.
    bool IsFirstTime = false;
};

struct FriendsOptions {
    /// Hears how it ended whenever the player opened a friend's invitation.
    std::function<void(const Result<FriendshipStarted>&)> OnInviteClaimed;
};

class ClansCenter;

struct ClansOptions {
    /// Hears how the service's start ended: the centre, or a ClanError.
    std::function<void(ClansCenter* clans, const std::exception_ptr& error)> Initialized;
};

/// What the older attribution service was told to be; nothing of it counts any more.
struct AdjustOptions {
    std::string Token;
    struct PreInstallTracker {
        std::string Manufacturer, Tracker;
    };
    std::vector<PreInstallTracker> PreInstallTrackers;
};

struct WalletOptions {
    /// Hears how each start of the wallet ended: with the wallet, or why it failed.
    std::function<void(Wallet* wallet, const std::optional<WalletError>& error)> Initialized;
};

namespace Store {

struct StoreOptions {
    // Null: the wallet's when the game has one, else one that does nothing
    std::shared_ptr<ICharger> Charger;
    std::shared_ptr<ICurrencyConverter> CurrencyConverter;
    // Null: one that does nothing
    std::shared_ptr<IContentGiver> ContentGiver;
    std::shared_ptr<ICallIapToAcquireCurrencyHook> CallIapToAcquireCurrencyHook;
    std::shared_ptr<IConversionConfirmationHook> ConversionConfirmationHook;
    /// Hears once how the initialization ended: the store, or why there is none.
    std::function<void(IStore* store, const std::optional<Utilities::Error>& error)> StoreInitialized;
};

}  // namespace Store

}  // namespace Harrowen::Platform
