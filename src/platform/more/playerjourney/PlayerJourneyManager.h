#pragma once

#include "platform/more/playerjourney/ActionExecutorManager.h"
#include "platform/more/playerjourney/AnalyticsEventsProcessor.h"
#include "platform/more/playerjourney/IPlayerJourneyMetagameAdapter.h"
#include "platform/more/playerjourney/PopupActionExecutor.h"

namespace Harrowen::Platform::Journeys {

/// Leads the player through journeys that the game's team has configured. Reports events of the game to the journey
/// service and executes the actions that it returns, such as showing a popup. Use it only on the main thread.
class PlayerJourneyManager : public Engine::Object {
public:
    struct Services {
        PlayerJourneyApi::Services Api;
        // Popups and ApplicationEvents must outlive this object.
        PopupOffers& Popups;
        PlatformApplicationEvents& ApplicationEvents;
        std::shared_ptr<IPlayerJourneyMetagameAdapter> Metagame;
    };
    PlayerJourneyManager(Services services, const LiveOpsOptions& liveOps, const PlayerJourneyOptions& options,
                         const std::filesystem::path& folder);
    ~PlayerJourneyManager() override;

    /// Raised each time the service has sent a new state of the journeys, whatever caused it.
    Engine::Event<const PlayerJourneys&> OnSyncComplete;
    /// Raised for each action that has an executor.
    Engine::Event<const PlayerJourneyAction&> OnActionTriggered;

    PlayerJourneyApi::Answer<JourneyConfigs> GetJourneyConfigs(std::vector<std::string> journeyIds) const;
    PlayerJourneyApi::Answer<PlayerJourneys> GetPlayerJourneys();
    /// Sends the game's data about the player, which the conditions of journeys can use.
    PlayerJourneyApi::Confirmation UpdatePlayerData(
        const Engine::OrderedMap<std::string, std::string>& playerData) const {
        return api.UpdatePlayerData(playerData);
    }
    /// Confirms to the journey service that another service has executed an action.
    PlayerJourneyApi::Confirmation ConfirmActionById(const std::string& actionId) const {
        return api.ConfirmActionById(actionId);
    }

private:
    static constexpr const char* MetagameHandleActionRoute = "dorizazezerezirur.playerjourney.clientpush";

    void RegisterRoute();
    void UnregisterRoute();
    Engine::Task<> Refresh();
    Engine::Task<> UpdatePlatformData();
    void Sync(const PlayerJourneys& journeys);
    void SendEvent(const char* name, const AnalyticsParameters& parameters = {}) const;

    const PlatformLogger logger;
    const std::shared_ptr<IAnalytics> analytics;
    const std::shared_ptr<IPlayerJourneyMetagameAdapter> metagame;
    const PlayerJourneyApi api;
    ActionExecutorManager executors;
    AnalyticsEventsProcessor processor;
    Engine::Subscription route;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Journeys
