#pragma once

#include "platform/more/playerjourney/ActionExecutorManager.h"
#include "platform/more/playerjourney/AnalyticsEventsProcessor.h"
#include "platform/more/playerjourney/IPlayerJourneyMetagameAdapter.h"
#include "platform/more/playerjourney/PopupActionExecutor.h"

namespace Harrowen::Platform::Journeys {

/// Leads the player through journeys that the game's team has set up: tells the service what happens in the game, and
/// does what it answers, such as showing a popup. Main thread only.
class PlayerJourneyManager : public Engine::Object {
public:
    struct Services {
        PlayerJourneyApi::Services Api;
        // These outlive it.
        PopupOffers& Popups;
        PlatformApplicationEvents& ApplicationEvents;
        std::shared_ptr<IPlayerJourneyMetagameAdapter> Metagame;
    };
    PlayerJourneyManager(Services services, const LiveOpsOptions& liveOps, const PlayerJourneyOptions& options,
                         const std::filesystem::path& folder);
    ~PlayerJourneyManager() override;

    /// The service said something new, whoever asked.
    Engine::Event<const PlayerJourneys&> OnSyncComplete;
    /// Somebody carries it out.
    Engine::Event<const PlayerJourneyAction&> OnActionTriggered;

    PlayerJourneyApi::Answer<JourneyConfigs> GetJourneyConfigs(std::vector<std::string> journeyIds) const;
    PlayerJourneyApi::Answer<PlayerJourneys> GetPlayerJourneys();
    /// What the game knows of the player, for the journeys' conditions.
    PlayerJourneyApi::Confirmation UpdatePlayerData(
        const Engine::OrderedMap<std::string, std::string>& playerData) const {
        return api.UpdatePlayerData(playerData);
    }
    /// For actions that others carry out.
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
