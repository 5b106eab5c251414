#pragma once

#include "platform/core/identification/PlatformIdentification.h"
#include "platform/services/popups/IPopupTool.h"
#include "platform/services/remoteactions/Api.h"
#include "platform/services/remoteactions/CriteriaCalculator.h"

namespace Harrowen::Platform::RemoteActions {

/// Applies the rules of the live-ops service. For every analytics event, checks the event's rules and shows the popups
/// of the rules whose criteria are met. Main thread only.
class RemoteActions final : public Engine::Object, private IAnalyticsLogger {
public:
    /// All references must outlive this object.
    struct Services {
        const PlatformIdentification& Identification;
        const PlatformNetworking& Networking;
        const PlatformLogger& Logger;
        PlatformThreading Threading;
        Popups::PopupOffersAnalyticsHandler Analytics;
        Popups::IPopupTool& PopupTool;
        /// Provide values of the game to criteria.
        CriteriaFieldFetcherModules Modules;
    };
    explicit RemoteActions(const Services& services);
    ~RemoteActions() override;

    /// Saves the counters at most every two seconds. Returns whether it did.
    bool SaveCounters();

private:
    static constexpr int TimeToPollGetRulesInSeconds = 600;
    static constexpr double CounterStoreTtl = 2;  // seconds

    /// Parameters of an action that shows a popup.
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
    bool AreCriteriaMet(const Rule& rule, const Trigger& trigger, const TriggerEvent& event) const;
    void ReportCriteria(const char* event, const Rule& rule, const Trigger& trigger, int criteriaId) const;
    void ExecutePopupAction(int actionId, int ruleId);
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

    // Rules refer to criteria and actions by their ids.
    Engine::OrderedMap<std::string, Trigger> triggers;
    std::map<int, Criteria> criteria;
    std::map<int, Action> actions;
    Engine::OrderedMap<int, RemoteActionsPopupAction> popupActions;

    /// Popups that were requested but haven't been seen yet, by action id. Each is counted once, however often it was
    /// requested.
    std::map<int, std::string> waitingActions;
    /// Actions that are being performed. Requesting a popup sends analytics events, which could start the same action
    /// again.
    std::set<int> runningActions;
    std::optional<double> lastSaveCounter;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::RemoteActions
