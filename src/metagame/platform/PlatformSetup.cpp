/*
 * Builds the platform SDK from the service settings and connects it with the game's consent,
 * popups, purchases and analytics. The setters only store values in one shared state, which
 * InitializePlatform reads, so the player's id, the products and the payload must be set before
 * it. It destroys the old instance, builds a new one, and raises Built even if the building
 * failed, so everything that uses the instance must cope with null. Age assurance runs separately,
 * with its own manager.
 */
#include "metagame/platform/PlatformSetup.h"

#include "analytics/AnalyticsEvent.h"
#include "analytics/MMPAttributionManager.h"
#include "analytics/sending/AnalyticsPlatformAdapter.h"
#include "core/utilities/SceneNames.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Uuid.h"
#include "engine/net/WebAddress.h"
#include "libs/installation/GDPRHelper.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/ageassurance/AgeAssuranceManager.h"
#include "platform/core/networking/PlatformServices.h"
#include "platform/services/popups/PopupOffers.h"
#include "platform/services/singular/PlatformSingular.h"

namespace Stratolance {
namespace {

constexpr const char* GameAtPlatform = "stratolance";

// What the setters store here outlives the instance, so a rebuild for another player keeps the
// products, the payload and the purchase check.
struct PlatformOfThisRun {
    std::string playerId;
    std::vector<Harrowen::Platform::ProductConfiguration> productConfigurations;
    // Never null, because ConfigureCustomPayload ignores null. InitializePlatform relies on this
    // when it calls empty().
    std::shared_ptr<Harrowen::Platform::PurchaseMetadata> customPayload =
        std::make_shared<Harrowen::Platform::PurchaseMetadata>();
    std::unique_ptr<Harrowen::Platform::HarrowenPlatform> instance;
    Engine::Event<> built;
    Engine::Event<Harrowen::Platform::PurchaseErrorType> popupPurchaseFailed;
    std::function<Engine::Task<bool>(std::string sku)> canBuy;
    Engine::Subscription popupPurchases, consents;
};
const Engine::WorldLocal<PlatformOfThisRun> platformOfThisRun;

/// Logs a warning for operators. The game's own logger only reports errors.
void Warn(const std::string& message) {
    Engine::Log(Engine::LogLevel::Warning, message);
}

/// Warns about invalid addresses. Requests to them would fail without a message.
void WarnOfAddresses(const Harrowen::Platform::PlatformServiceHosts& hosts) {
    const Engine::Json all = Engine::ToJson(hosts);
    for (const auto& [name, address] : all.items()) {
        const std::string url = address.get<std::string>();
        constexpr std::string_view Broker = "ChatBrokerHost";  // the chat broker is no web server
        if (url.empty() || name == Broker || !Engine::HostOfUrl(url).empty()) continue;
        Warn(Engine::Format("{0} in PlatformServices.json must begin with http:// or https://", name));
    }
    if (hosts.PopupsHost.empty() && !(hosts.OffersManagerHost.empty() && hosts.RemoteActionsHost.empty())) {
        Warn("There are no popups: PlatformServices.json names no PopupsHost");
    }
}

void OnPlatformLogin(Harrowen::Platform::HarrowenPlatform& platform,
                     const Harrowen::Platform::PlatformAuthenticationResult& result) {
    // Without an authentication host no login can succeed, as when InitializePlatform has blanked
    // it for a player without an account. The error is then expected and stays out of the log.
    if (!result.Error || platform.NetworkClient().Hosts().AuthenticationHost.empty()) return;
    Warn(Engine::Format("The platform's account is not logged in: {0}", result.Error->Message));
}

/// Copies the player's decision to the platform. The game itself asks the player and saves it.
void CopyConsentToPlatform(Dravo::ConsentStatus decision) {
    Harrowen::Platform::HarrowenPlatform* platform = PlatformSetup::Instance();
    if (!platform) return;
    if (decision == Dravo::ConsentStatus::ConsentGranted) platform->PlayerConsent().ConsentToDataCollection();
    if (decision == Dravo::ConsentStatus::ConsentNotGranted) platform->PlayerConsent().ForbidDataCollection();
}

/// Lets the platform show popups only in the hangar, and sell only what the metagame server sells to the player.
class PopupGameHandler final : public Harrowen::Platform::IPopupGameHandler {
public:
    void ExecutePopupClickAction(const Harrowen::Platform::PopupAction&) override {}
    bool MayGameShowPopups() const override {
        const Engine::Scene& scene = Engine::World::Current().GetScenes().Active();
        // The name alone isn't enough, because popups must also wait until the scene has finished
        // loading.
        return scene.Name() == Scenes::HangarScene && scene.Loaded();
    }
    bool ValidatePopup(const Harrowen::Platform::Popups::Popup*,
                       const Harrowen::Platform::Popups::Offer&) const override {
        return true;
    }
    Engine::Task<bool> CanBuy(std::string sku) override {
        // Read at each purchase, so SetPurchaseCheck takes effect without a rebuild of the
        // platform. Without a function, the interface's own answer applies.
        const auto& canBuy = platformOfThisRun->canBuy;
        return canBuy ? canBuy(std::move(sku)) : IPopupGameHandler::CanBuy(std::move(sku));
    }
};

const Engine::WorldLocal<Harrowen::AgeAssurance::AgeAssuranceManager> ageAssurance;

/// Returns an event that has every parameter, so that those without a value are sent empty.
AnalyticsEvent AgeAssuranceEvent(bool isAvailable) {
    AnalyticsEvent event("AgeAssuranceData");
    event("isAgeVerificationAvailable", isAvailable);
    for (const char* name : {"ageUpper", "ageLower", "ageVerificationStatus", "resolutionStatus", "error", "code"}) {
        event(name, "");
    }
    return event;
}

}  // namespace

Harrowen::Platform::HarrowenPlatform* PlatformSetup::Instance() {
    return platformOfThisRun->instance.get();
}

void PlatformSetup::InitializePlatform(bool hasAccount) {
    using namespace Harrowen::Platform;
    PlatformOfThisRun& run = *platformOfThisRun;
    // Removes the old instance before building, so that a failure below leaves Instance() null
    // instead of keeping the former player's platform.
    run.instance.reset();
    // CopyConsentToPlatform looks up the instance at the time of each decision, so it can be
    // subscribed before one exists.
    run.consents = Dravo::GDPRHelper::OnConsentResolvedAction().Subscribe(CopyConsentToPlatform);
    try {
        const auto& services = Harrowen::Platform::Settings::PlatformServices::Data();
        TelemetryOptions telemetry;
        telemetry.SamplingRate = services.telemetrySamplingRate;
        HarrowenPlatformBuilder builder(
            {.ProjectId = services.projectId.empty() ? GameAtPlatform : services.projectId});
        // Checks the addresses from the settings before two of them may be blanked, so that only
        // configured values are judged.
        WarnOfAddresses(services.hosts);
        PlatformServiceHosts hosts = services.hosts;
        // Changes only the local copy. The settings keep both hosts for the next call with an
        // account.
        if (!hasAccount) hosts.AuthenticationHost = hosts.DeepLinkHost = "";
        builder.WithServiceHosts(hosts)
            .WithDeepLink()
            .WithUserReport()
            .WithAnalytics(std::make_shared<Dravo::AnalyticsPlatformAdapter>())
            .WithSingular()
            .WithTelemetry(telemetry)
            .WithAuthenticationResultHandler(OnPlatformLogin)
            .WithPlayer(run.playerId);
        // Popups are added only together with purchases and live ops. With an empty product list,
        // none of the three is registered.
        if (!run.productConfigurations.empty()) {
            constexpr int GameAtLiveOps = 42;
            builder.WithPurchases({run.productConfigurations, run.customPayload})
                .WithLiveOps({GameAtLiveOps, services.liveOpsToken})
                // Popup styles may write font names in lower case. Texts without a font use the default one.
                .WithPopupOffers({{{"Default", "Arial.ttf"}, {"default", "Arial.ttf"}, {"pricefont", "Arial.ttf"}},
                                  std::make_shared<PopupGameHandler>(),
                                  services.offersToken});
        }
        if (run.productConfigurations.empty() && !run.customPayload->empty()) {
            Engine::Log(Engine::LogLevel::Info, "No popups are shown, because nothing is sold for real money");
        }
        run.instance = builder.Build();
        if (const auto& popups = run.instance->Services().PopupOffers) {
            // The handler refers to the shared state, not to the instance, so subscribers of
            // PopupPurchaseFailed stay subscribed when the instance is replaced.
            run.popupPurchases = popups->Tool().OnPurchaseError.Subscribe(
                [&run](const auto& error) { run.popupPurchaseFailed(PurchaseErrorType(error.ErrorCode)); });
        }
    } catch (...) {
        Engine::LogCurrentException("while building the platform");
    }
    // Looks up the instance for each event instead of capturing it, because a later call may
    // destroy the current one. Events are dropped while there is no instance or it has no Singular
    // service.
    MMPAttributionManager::SetService([](const std::string& eventName) {
        const auto* platform = Instance();
        if (platform && platform->Services().Singular) platform->Services().Singular->SendEvent(eventName);
    });
    // Comes after the try block, and so after a failure too. Subscribers must check Instance() for
    // null.
    run.built();
}

Engine::Event<>& PlatformSetup::Built() {
    return platformOfThisRun->built;
}

Engine::Event<Harrowen::Platform::PurchaseErrorType>& PlatformSetup::PopupPurchaseFailed() {
    return platformOfThisRun->popupPurchaseFailed;
}

void PlatformSetup::SetPurchaseCheck(std::function<Engine::Task<bool>(std::string sku)> canBuy) {
    platformOfThisRun->canBuy = std::move(canBuy);
}

// An id in another format leaves the former id in place.
void PlatformSetup::SetPlayerId(const std::string& playerId) {
    // The platform only accepts UUIDs.
    if (Engine::IsUuid(playerId)) platformOfThisRun->playerId = playerId;
}

// Rebuilds only when needed: the id of the current account changes nothing, while another id, or a
// missing instance, leads to InitializePlatform with an account. An id that isn't a UUID is
// ignored and the current player stays.
void PlatformSetup::FollowPlayer(const std::string& playerId) {
    if (!Engine::IsUuid(playerId)) return;
    SetPlayerId(playerId);
    if (!Instance() || Instance()->Identification().Player().AccountId() != playerId) {
        InitializePlatform();
    }
}

const std::vector<Harrowen::Platform::ProductConfiguration>& PlatformSetup::ConfigureProducts(
    const std::vector<std::string>& consumableSkus, const std::vector<std::string>& subscriptionSkus) {
    using Harrowen::Platform::ProductType;
    auto& products = platformOfThisRun->productConfigurations;
    // A repeated call replaces the list rather than extending it. The returned reference is to the
    // stored list, so the next call changes what it shows.
    products.clear();
    for (const std::string& sku : consumableSkus) products.push_back({sku});
    for (const std::string& sku : subscriptionSkus) products.push_back({sku, ProductType::Subscription});
    return products;
}

void PlatformSetup::ConfigureCustomPayload(std::shared_ptr<Harrowen::Platform::PurchaseMetadata> payload) {
    if (payload) platformOfThisRun->customPayload = std::move(payload);
}

bool PlatformSetup::HasGooglePlayGames() {
    return Instance() && Instance()->Account().IsProviderEnabled(Harrowen::Platform::ProviderType::GooglePlayGames);
}

// Turns both a missing platform and a refused login into a result with a message and an empty
// player.
Engine::Task<Harrowen::Platform::ProviderLogin> PlatformSetup::LoginWithGooglePlayGames() {
    using namespace Harrowen::Platform;
    if (!Instance()) co_return ProviderLogin{{}, "The platform isn't there"};
    const auto login = co_await Instance()->Account().LoginWithProvider(ProviderType::GooglePlayGames);
    if (const auto* error = std::get_if<PlatformAccountError>(&login)) co_return ProviderLogin{{}, error->Message};
    co_return ProviderLogin{std::get<PlayerInfoFromProvider>(login), {}};
}

// Asks in two steps: first whether age verification is available, then for the signals. Each
// outcome sends an AgeAssuranceData event. Its flag is false if the first step says no or fails,
// and true even if the second step is refused.
void PlatformSetup::RequestAgeAssurance() {
    using namespace Harrowen::AgeAssurance;
    AgeAssuranceManager& manager =
        ageAssurance.Replace(Engine::World::Current(), std::make_unique<AgeAssuranceManager>());
    manager.Initialize();
    auto answered = [&manager](const RequestAgeSignalsResponse& age) {
        AgeAssuranceEvent(true)("ageUpper", age.AgeUpper)("ageLower", age.AgeLower)(
            "ageVerificationStatus", Engine::EnumName(manager.VerificationStatus()))(
            "resolutionStatus", Engine::EnumName(manager.ResolutionStatus()))
            .Send();
    };
    // A refusal fills only error and code; the ages and statuses go out empty.
    auto refused = [](const RequestAgeSignalsError& error) {
        AgeAssuranceEvent(true)("error", error.Message)("code", error.Code).Send();
    };
    manager.CheckAgeVerificationAvailability(
        [&](bool isAvailable) {
            if (isAvailable)
                manager.RequestAgeSignals(answered, refused);
            else
                AgeAssuranceEvent(false).Send();
        },
        [](const std::string& error) { AgeAssuranceEvent(false)("error", error).Send(); });
}

}  // namespace Stratolance
