/*
 * Connects the game to the attribution library: it starts the library with the credentials for the
 * environment, keeps the player's id up to date there, and sends events and revenue both to it and
 * to the game's analytics. The constructor loads the stored attribution and subscribes to reports
 * before it initializes the library. The Facebook and Firebase ids are obtained separately and are
 * added as global properties when they are known.
 */
#include "platform/services/singular/PlatformSingular.h"

namespace Harrowen::Platform {

PlatformSingular::PlatformSingular(PlatformIdentification& identification, const PlatformLogger& parent,
                                   const UserAcquisition::Facebook& network, std::shared_ptr<IAnalytics> events)
    : logger(parent.Extend("[Singular]")),
      analytics(std::move(events)),
      library(logger),
      attribution(logger, analytics),
      facebook(network) {
    const SingularCredentials& known = SingularCredentials::Data();
    const bool isProduction = identification.Environment() == PlatformEnvironment::Production;
    // Any environment other than Production uses the development credentials.
    const SingularCredentials::Pair& credentials = isProduction ? known.Production : known.Development;
    SingularSettings settings{credentials.ApiKey, credentials.ApiSecret};
    // Without an app id, Facebook isn't initialized here and no ConfigureFBAnon event is sent.
    if (const auto appId = facebook.AppId()) {
        settings.FacebookAppId = *appId;
        facebook.Init([self = Engine::Ref(this)] {
            if (self) self->SendFacebookAnonIdEvent();
        });
    }
    // Not awaited, so the constructor goes on without the id.
    ConfigureFirebaseAppInstanceId();

    // Load first: a new report is compared with the stored one, so a report repeated from an
    // earlier run doesn't raise AttributionChanged, and old data can't replace newer data.
    attribution.LoadFromPrefs();
    subscriptions += library.DeviceAttribution().Subscribe(
        [this](const Engine::Json& report) { attribution.OnDataReceived(report); });
    subscriptions += library.SdidReceived().Subscribe(
        [this](const std::string& id) { logger.LogInfo("Singular Device ID (SDID): " + id); });
    library.SetGlobalProperty("iu", identification.CurrentInstall().gameInstallId, true);
    library.SetGlobalProperty("fiu", identification.DeviceId(), true);
    analytics.SendInitializeEvent();
    library.InitializeSingularSDK(settings);
    SetPlayer(identification.Player());
    subscriptions +=
        identification.PlayerUpdated.Subscribe([this](const PlatformPlayer& player) { SetPlayer(player); });
    logger.LogInfo("Initialized.");
}

void PlatformSingular::SetPlayer(const PlatformPlayer& player) const {
    library.UnsetCustomUserId();
    library.SetCustomUserId(player.AccountId());
}

// This and the next function send their events even if there is no id.
void PlatformSingular::SendFacebookAnonIdEvent() const {
    const std::string id = library.GetAnonymousID();
    logger.LogDebug("Loaded Facebook Anonymous ID: " + (id.empty() ? "null" : id));
    // Set before the event below, so that the property is in place when the library receives the
    // event.
    if (!id.empty()) library.SetGlobalProperty("fbAnon", id, true);
    analytics.SendConfigureFBAnonEvent(id);
    library.Event("ConfigureFBAnon");
}

Engine::Task<> PlatformSingular::ConfigureFirebaseAppInstanceId() const {
    const std::string id = co_await library.GetFirebaseAppInstanceID();
    logger.LogDebug("Loaded Firebase App Instance ID: " + (id.empty() ? "null" : id));
    if (!id.empty()) library.SetGlobalProperty("firebaseAppInstanceId", id, true);
    analytics.SendConfigureFirebaseAppInstanceIdEvent(id);
    library.Event("ConfigureFirebaseAppInstanceId");
}

void PlatformSingular::SendEvent(const std::string& name) const {
    analytics.SendSingularEvent(name);
    library.Event(name);
}

void PlatformSingular::SendCustomRevenueEvent(const std::string& eventName, const std::string& currency,
                                              double amount) const {
    analytics.SendCustomRevenueEvent(eventName, currency, amount);
    library.CustomRevenue(eventName, currency, amount);
}

}  // namespace Harrowen::Platform
