#pragma once

#include "libs/settings/ModuleData.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/useracquisition/Facebook.h"
#include "platform/services/singular/SingularAttribution.h"

namespace Harrowen::Platform {

/// Credentials of the game at the attribution service.
struct SingularCredentials : Dravo::ModuleData<SingularCredentials> {
    struct Pair {
        std::string ApiKey, ApiSecret;
        void Describe(Engine::Fields& f) { f("ApiKey", ApiKey)("ApiSecret", ApiSecret); }
    };
    Pair Production, Development;
    void Describe(Engine::Fields& f) { f("Production", Production)("Development", Development); }
};

/// Reports the progress of players to the attribution service, which measures advertising campaigns. Also provides the
/// campaign through which the player found the game.
class PlatformSingular : public Engine::Object {
public:
    PlatformSingular(PlatformIdentification& identification, const PlatformLogger& logger,
                     const UserAcquisition::Facebook& facebook, std::shared_ptr<IAnalytics> analytics);

    void SendEvent(const std::string& name) const;
    void SendCustomRevenueEvent(const std::string& eventName, const std::string& currency, double amount) const;

    // The advertising campaign through which the player found the game. Empty if unknown.
    const std::string& AttributionCampaign() const { return attribution.Campaign(); }
    const std::string& AttributionSource() const { return attribution.Source(); }
    const std::string& AttributionCreative() const { return attribution.Creative(); }
    const std::string& AttributionData() const { return attribution.RawData(); }
    Engine::Event<>& AttributionChanged() { return attribution.AttributionChanged; }

    /// Returns the service's library, for its global properties and links. DeepLinkService is better suited for links.
    const SingularWrapper& Library() const { return library; }

private:
    void SendFacebookAnonIdEvent() const;
    Engine::Task<> ConfigureFirebaseAppInstanceId() const;
    void SetPlayer(const PlatformPlayer& player) const;

    const PlatformLogger logger;
    const SingularAnalytics analytics;
    const SingularWrapper library;
    SingularAttribution attribution;
    UserAcquisition::Facebook facebook;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
