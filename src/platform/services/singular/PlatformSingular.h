#pragma once

#include "libs/settings/ModuleData.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/useracquisition/Facebook.h"
#include "platform/services/singular/SingularAttribution.h"

namespace Harrowen::Platform {

/// How the game is known to the attribution service.
struct SingularCredentials : Dravo::ModuleData<SingularCredentials> {
    struct Pair {
        std::string ApiKey, ApiSecret;
        void Describe(Engine::Fields& f) { f("ApiKey", ApiKey)("ApiSecret", ApiSecret); }
    };
    Pair Production, Development;
    void Describe(Engine::Fields& f) { f("Production", Production)("Development", Development); }
};

/// Tells the attribution service how far the players get that its campaigns brought, and the game which campaign it
/// was.
class PlatformSingular : public Engine::Object {
public:
    PlatformSingular(PlatformIdentification& identification, const PlatformLogger& logger,
                     const UserAcquisition::Facebook& facebook, std::shared_ptr<IAnalytics> analytics);

    void SendEvent(const std::string& name) const;
    void SendCustomRevenueEvent(const std::string& eventName, const std::string& currency, double amount) const;

    // Which campaign brought the player; empty while unknown
    const std::string& AttributionCampaign() const { return attribution.Campaign(); }
    const std::string& AttributionSource() const { return attribution.Source(); }
    const std::string& AttributionCreative() const { return attribution.Creative(); }
    const std::string& AttributionData() const { return attribution.RawData(); }
    Engine::Event<>& AttributionChanged() { return attribution.AttributionChanged; }

    /// The service's library, for its global properties and links. DeepLinkService is the better way to links.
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
