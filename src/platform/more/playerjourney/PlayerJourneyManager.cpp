#include "platform/more/playerjourney/PlayerJourneyManager.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "platform/more/playerjourney/AnalyticsEvents.h"
#include "platform/more/playerjourney/CrossPromoActionExecutor.h"

namespace Harrowen::Platform::Journeys {

PlayerJourneyManager::PlayerJourneyManager(Services services, const LiveOpsOptions& liveOps,
                                           const PlayerJourneyOptions& options, const std::filesystem::path& folder)
    : logger(services.Api.Logger.Extend("[PlayerJourney]")),
      analytics(services.Api.Analytics),
      metagame(std::move(services.Metagame)),
      api(services.Api, liveOps.ApiToken),
      executors(
          [&] {
              ActionExecutorManager::Executors all;
              all[ActionsType::Popup] = std::make_unique<PopupActionExecutor>(
                  PopupActionExecutor::Services{api, services.Popups, logger, analytics}, options, folder);
              all[ActionsType::CrossPromoReward] = std::make_unique<CrossPromoActionExecutor>(logger, analytics);
              return all;
          }(),
          logger, analytics, [this](const PlayerJourneyAction& action) { OnActionTriggered(action); }),
      processor(api, analytics, logger, [this](const PlayerJourneys& journeys) { Sync(journeys); }) {
    subscriptions += metagame->OnDisconnected.Subscribe([this] { UnregisterRoute(); });
    subscriptions += metagame->OnConnected.Subscribe([this] {
        RegisterRoute();
        Refresh();
    });
    if (metagame->IsConnected()) {
        RegisterRoute();
        Refresh();
    }
    subscriptions += services.ApplicationEvents.ApplicationEnteredForeground.Subscribe([this] { Refresh(); });
    subscriptions += services.Api.TrackingTransparency.OnStatusResolved([this](auto) { UpdatePlatformData(); });
    logger.LogInfo("SDK Initialized successfully");
    SendEvent(AnalyticsEvents::SdkInitialized);
}

PlayerJourneyManager::~PlayerJourneyManager() {
    if (route) UnregisterRoute();
    SendEvent(AnalyticsEvents::DisposeSDK);
}

void PlayerJourneyManager::SendEvent(const char* name, const AnalyticsParameters& parameters) const {
    analytics->SendEvent(name, parameters, false);
}

void PlayerJourneyManager::RegisterRoute() {
    logger.LogInfo("Registering metagame route");
    route = metagame->Subscribe(MetagameHandleActionRoute, [this](const PlayerJourneys& journeys) {
        logger.LogInfo("Player Journey state updated by metagame push");
        Sync(journeys);
    });
    SendEvent(AnalyticsEvents::RegisteringRoutes);
}

void PlayerJourneyManager::UnregisterRoute() {
    logger.LogInfo("Unregistering metagame route");
    route.Reset();
    SendEvent(AnalyticsEvents::UnregisteringRoutes);
}

Engine::Task<> PlayerJourneyManager::Refresh() {
    logger.LogInfo("Refreshing Player Journeys");
    const Reply<PlayerJourneys, ApiError> journeys = co_await GetPlayerJourneys();
    if (journeys) {
        logger.LogInfo("Player Journey state updated");
    } else {
        logger.LogError(Engine::Format("Failed to get player journeys. Error={0} ({1})", journeys.error->ErrorMessage,
                                       journeys.error->ErrorCode));
    }
}

/// Sends the platform's data about the player again after it may have changed.
Engine::Task<> PlayerJourneyManager::UpdatePlatformData() {
    const std::optional<ApiError> error = co_await UpdatePlayerData({});
    if (error) {
        logger.LogError("Initial player data update failed",
                        {{"error_code", error->ErrorCode}, {"error", error->ErrorMessage}});
        co_return;
    }
    logger.LogInfo("Initial player data updated");
    Refresh();
}

PlayerJourneyApi::Answer<PlayerJourneys> PlayerJourneyManager::GetPlayerJourneys() {
    const Reply<PlayerJourneys, ApiError> journeys = co_await api.GetPlayerJourneys();
    if (journeys) {
        Sync(*journeys);
    } else {
        logger.LogWarning("Failed to sync state journeys",
                          {{"status_code", journeys.error->ErrorCode}, {"error", journeys.error->ErrorMessage}});
        SendEvent(AnalyticsEvents::SyncStateFailed, journeys.error->Parameters());
    }
    co_return journeys;
}

PlayerJourneyApi::Answer<JourneyConfigs> PlayerJourneyManager::GetJourneyConfigs(
    std::vector<std::string> journeyIds) const {
    if (journeyIds.empty()) co_return Reply<JourneyConfigs, ApiError>{{}, ApiError{400, "Invalid parameters"}};
    const Reply<JourneyConfigs, ApiError> configs = co_await api.GetJourneyConfigs(journeyIds);
    if (!configs) {
        logger.LogWarning("Failed to get journey configs");
        SendEvent(AnalyticsEvents::JourneyConfigsFailed, configs.error->Parameters());
    }
    co_return configs;
}

void PlayerJourneyManager::Sync(const PlayerJourneys& journeys) {
    const Engine::Ref self = this;
    logger.LogInfo("Sync executed");
    processor.SyncComplete(journeys);  // before the actions, because they send analytics events as well
    if (journeys.Actions && !journeys.Actions->empty()) executors.Execute(*journeys.Actions);
    if (self) OnSyncComplete(journeys);
    if (!self) return;  // an event handler has destroyed this object
    std::vector<std::string> actions;
    for (const PlayerJourneyAction& action : journeys.Actions.value_or(std::vector<PlayerJourneyAction>())) {
        actions.push_back(action.ToString());
    }
    SendEvent(AnalyticsEvents::SyncStateSuccess,
              {{"ListEvents", journeys.Events ? Engine::Join(*journeys.Events, ",") : "null"},
               {"ListActions", journeys.Actions ? Engine::Join(actions, ",") : "null"}});
}

}  // namespace Harrowen::Platform::Journeys
