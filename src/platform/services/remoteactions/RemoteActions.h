#pragma once

#include "platform/core/identification/PlatformIdentification.h"
#include "platform/services/popups/IPopupTool.h"
#include "platform/services/remoteactions/Api.h"
#include "platform/services/remoteactions/CriteriaCalculator.h"

namespace Harrowen::Platform::RemoteActions {

/// Acts on what happens in the game as the live-ops service wants it: hears every analytics event, tries the rules for
/// it, and shows the popups of those that hold. Main thread only.
class RemoteActions final : public Engine::Object, private IAnalyticsLogger {
public:
    /// What it refers to outlives it.
    struct Services {
        const PlatformIdentification& Identification;
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        PlatformThreading Threading;
        Popups::PopupOffersAnalyticsHandler Analytics;
        Popups::IPopupTool& PopupTool;
        /// What criteria can ask of the game.
        CriteriaFieldFetcherModules Modules;
    };
    explicit RemoteActions(const Services& services);
    ~RemoteActions() override;

    /// At most every other second; tells whether it did.
    bool SaveCounters();

private:
    static constexpr int TimeToPollGetRulesInSeconds = 600;
    static constexpr double CounterStoreTtl = 2;  // seconds

    /// Of an action that shows a popup.
    struct RemoteActionsPopupAction {
        std::string popupId;
        void Describe(Engine::Fields& fields) { fields("popupId", popupId); }
    };

    void Polling();
    void HandleFetchConfig(const ApiConfig& rules);
    void HandleFetchConfigFailed(const RemoteActionsApiError& error) const;
    void ReadPopupAction(const Action& action);
    void UpdatePopupList() const;
    std::string RuleIds() const;

    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void HandleTrigger(const TriggerEvent& event, const Trigger& trigger);
    bool Holds(const Rule& rule, const Trigger& trigger, const TriggerEvent& event) const;
    void ReportCriteria(const char* event, const Rule& rule, const Trigger& trigger, int criteriaId) const;
    /// False when the popup was refused: then another rule may have its turn.
    bool ExecutePopupAction(int actionId, int ruleId);
    void OnPopupShown(const std::string& popupId);
    void SendEvent(const std::string& name, AnalyticsParameters parameters = {}) const;

    const PlatformLogger logger;
    const PlatformThreading threading;
    const std::string playerId;
    EngineAnalytics analytics;
    Popups::IPopupTool& popupTool;
    CounterManager counters;
    const CriteriaFieldFetcher fieldFetcher;
    const CriteriaCalculator calculator;
    Api api;

    // Rules point into each other by their ids.
    Engine::OrderedMap<std::string, Trigger> triggers;
    std::map<int, Criteria> criteria;
    std::map<int, Action> actions;
    Engine::OrderedMap<int, RemoteActionsPopupAction> popupActions;

    /// Popups that were asked for and not seen yet, by their actions: each counts once, however often it was asked for.
    std::map<int, std::string> waitingActions;
    /// Asking for a popup is an event, too.
    std::set<int> runningActions;
    std::optional<double> lastSaveCounter;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::RemoteActions
