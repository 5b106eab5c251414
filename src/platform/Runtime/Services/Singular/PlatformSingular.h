#pragma once

#include "libs/modules/ModuleData.h"
#include "platform/Runtime/Core/Identification/PlatformIdentification.h"
#include "platform/Runtime/Core/UserAcquisition/Facebook.h"
#include "platform/Runtime/Services/Singular/SingularAttribution.h"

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
class PlatformSingular {
public:
    PlatformSingular(PlatformIdentification& identification, const PlatformLogger& logger,
                     const UserAcquisition::Facebook& facebook, std::shared_ptr<IAnalytics> analytics);

    void SendEvent(const std::string& name) const;
    void SendCustomRevenueEvent(const std::string& eventName, const std::string& currency, double amount) const;

    SingularAttribution& Attribution() { return attribution; }
    /// The service's library, for its global properties and links.
    const SingularWrapper& Library() const { return library; }

private:
    void SendFacebookAnonIdEvent() const;
    static Engine::Task<> ConfigureFirebaseAppInstanceId(std::weak_ptr<PlatformSingular*> service,
                                                         Engine::Task<std::string> asked);
    /// One of the ids that the service's partners know the player by. It is reported also when there is none.
    void Configure(const std::string& step, const char* property, const char* parameter, const std::string& id) const;
    void SetPlayer(const PlatformPlayer& player) const;

    const PlatformLogger logger;
    const SingularAnalytics analytics;
    const SingularWrapper library;
    SingularAttribution attribution;
    UserAcquisition::Facebook facebook;
    Engine::Subscriptions subscriptions;
    const std::shared_ptr<PlatformSingular*> self = std::make_shared<PlatformSingular*>(this);
};

}  // namespace Harrowen::Platform
