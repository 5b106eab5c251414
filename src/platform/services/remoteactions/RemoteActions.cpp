/*
 * Fetches rules at regular intervals, listens to analytics events and requests popups for the
 * rules whose criteria are met. Polling asks the API for rules, and HandleFetchConfig indexes the
 * answer by event name and id. LogEvent then looks up the event and passes it through
 * HandleTrigger, AreCriteriaMet and ExecutePopupAction. A requested action waits in waitingActions
 * until the popup tool reports its popup as shown, and only then is it counted. Events and new
 * rules can arrive in the middle of this work, hence the copies and the set runningActions.
 */
#include "platform/services/remoteactions/RemoteActions.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "platform/services/popups/AnalyticsEventNames.h"

namespace Harrowen::Platform::RemoteActions {
namespace {

namespace EventNames = Popups::AnalyticsEventNames;

constexpr const char* ActionTypePopup = "liveops-popup";

/// Returns JSON that is easier to read for people, who see it in the analytics.
std::string ConvertDictionaryToJson(const Engine::OrderedMap<std::string, Engine::Json>& values) {
    std::vector<std::string> entries;
    for (const auto& [key, value] : values) entries.push_back("\"" + key + "\" : " + Engine::JsonText(value));
    return "{" + Engine::Join(entries, ",") + "}";
}

template <class Map>
std::string JoinedKeys(const Map& map) {
    std::vector<std::string> keys;
    for (const auto& entry : map) keys.push_back(std::to_string(entry.first));
    return Engine::Join(keys, ",");
}

}  // namespace

// The members are built in the order of their declaration: the calculator needs the field fetcher,
// which needs the counters and analytics. Polling starts only in the body, because its answer
// fills rule maps that are declared after the API.
RemoteActions::RemoteActions(const Services& services)
    : logger(services.Logger.Extend("[RemoteActions]")),
      threading(services.Threading),
      playerId(services.Identification.Player().AccountId()),
      analytics(services.Analytics),
      popupTool(services.PopupTool),
      counters(Engine::World::Current().Options().data, logger),
      fieldFetcher(counters, analytics, logger, services.Identification.BundleId(), services.Modules),
      calculator(fieldFetcher, analytics),
      api(
          services.Networking, logger, {services.Identification.TenantId(), playerId},
          [this](const ApiConfig& rules) { HandleFetchConfig(rules); },
          [this](const RemoteActionsApiError& error) { HandleFetchConfigFailed(error); }) {
    SendEvent(EventNames::InitStartEvent, {{"rc_enabled_rules", ""}});
    Engine::World& world = Engine::World::Current();
    subscriptions += popupTool.OnShowSuccess.Subscribe([this](const auto& shown) { OnPopupShown(shown.PopupId); });
    subscriptions += world.OnPause.Subscribe([this](bool) { SaveCounters(); });
    subscriptions += world.OnQuit.Subscribe([this] { counters.Save(); });
    analytics.Handler().AddLogger(*this);
    Polling();
    SendEvent(EventNames::InitFinishEvent);
    SendEvent(EventNames::EnableAPIEvent);
}

RemoteActions::~RemoteActions() {
    // Deregister first, so that no event, including the one sent below, reaches an object that is
    // being destroyed.
    analytics.Handler().RemoveLogger(*this);
    counters.Save();
    SendEvent(EventNames::DisposeEvent);
}

// Adds the player's id, read once in the constructor, to a copy of the parameters. Events sent
// directly through analytics don't get it.
void RemoteActions::SendEvent(const std::string& name, AnalyticsParameters parameters) const {
    parameters["player_public_id"] = playerId.empty() ? "NULL" : playerId;
    analytics.SendEvent(name, parameters);
}

bool RemoteActions::SaveCounters() {
    const Engine::Clock& clock = Engine::World::Current().Time();
    const double now = clock.RealSinceStart();
    // The first call finds no earlier time and saves. After a save at 10.0 s, a call at 11.5 s
    // returns false and one at 12.0 s saves again.
    if (lastSaveCounter && now - *lastSaveCounter < CounterStoreTtl) return false;
    counters.Save();
    lastSaveCounter = now;
    const auto milliseconds = int64_t((clock.RealSinceStart() - now) * 1000);
    analytics.SendEvent(EventNames::CounterSaveEvent, {{"duration", std::to_string(milliseconds)}});
    return true;
}

// Rules

void RemoteActions::Polling() {
    api.GetRules();
    popupTool.ReloadOffers();
    // Scheduled whatever the request leads to, so a failed fetch is followed by another after 600
    // * 1000 ms, which is ten minutes.
    threading.DispatchAfter(*this, TimeToPollGetRulesInSeconds * 1000, [this] { Polling(); });
}

void RemoteActions::HandleFetchConfig(const ApiConfig& rules) {
    analytics.SendEvent(EventNames::GetRulesSuccessEvent);
    // The new rules replace the old ones completely. waitingActions is kept, so a popup requested
    // under the old rules is still counted when it appears.
    triggers.clear();
    criteria.clear();
    actions.clear();
    popupActions.clear();
    for (const Trigger& trigger : rules.triggers) triggers[trigger.event_name] = trigger;
    for (const Criteria& one : rules.criteria) criteria[one.id] = one;
    for (const Action& action : rules.actions) {
        actions[action.id] = action;
        if (action.type == ActionTypePopup) ReadPopupAction(action);
    }
    SendEvent(EventNames::GetRulesSuccessEvent, {{"rule_ids", RuleIds()}});
    UpdatePopupList();
}

void RemoteActions::ReadPopupAction(const Action& action) {
    try {
        if (popupActions.contains(action.id)) throw std::runtime_error("there is another action with this id");
        // The payload is read before the map gets an entry, so an unreadable one leaves none, and
        // ExecutePopupAction later finds no popup for this action.
        popupActions[action.id] = Engine::FromJson<RemoteActionsPopupAction>(action.payload);
    } catch (const std::exception& error) {
        logger.LogError(std::string("Cannot deserialize popup payload, please check the payload, Message: ") +
                        error.what());
        analytics.SendEvent(EventNames::PopupFailedDeserializationEvent,
                            {{"error", error.what()}, {"action_id", std::to_string(action.id)}});
    }
}

// Removes duplicates within a trigger but not across triggers. If one trigger lists rules 4, 4, 7
// and the next lists 4, the result is "4,7,4".
std::string RemoteActions::RuleIds() const {
    std::vector<std::string> ids;
    for (const auto& [name, trigger] : triggers) {
        if (!trigger.rules) continue;
        std::set<int> listed;
        for (const Rule& rule : *trigger.rules) {
            if (listed.insert(rule.id).second) ids.push_back(std::to_string(rule.id));
        }
    }
    return Engine::Join(ids, ",");
}

void RemoteActions::UpdatePopupList() const {
    std::vector<std::string> popupIds;
    for (const auto& [id, action] : popupActions) popupIds.push_back(action.popupId);
    if (!popupIds.empty()) return popupTool.UpdatePopupList(popupIds);
    logger.LogWarning("the popup list is null or empty");
    SendEvent(EventNames::EmptyPopupList,
              {{"rc_enabled_rules", ""}, {"action_ids", JoinedKeys(actions)}, {"rule_ids", RuleIds()}});
}

// Leaves the rules of the last successful fetch in use, as only HandleFetchConfig clears them.
void RemoteActions::HandleFetchConfigFailed(const RemoteActionsApiError& error) const {
    logger.LogWarning("remote-actions failed to get config; will be disabled for this session");
    if (!error.Exception.empty()) logger.LogWarning("The rules can't be read: " + error.Exception);
    analytics.SendEvent(EventNames::GetRulesFailedEvent, {{"statusCode", std::to_string(error.StatusCode)},
                                                          {"error", error.Description},
                                                          {"exception", error.Exception}});
}

// Events

void RemoteActions::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) {
    // Events about the rules come back to this logger as well. Without this check, each would be
    // looked up as a trigger and could cause further ones without end.
    if (analytics.IsSending()) return;
    // Pass a copy, because the actions may lead to new rules.
    if (const Trigger* found = triggers.Find(eventId)) HandleTrigger({eventId, parameters}, Trigger(*found));
}

void RemoteActions::HandleTrigger(const TriggerEvent& event, const Trigger& trigger) {
    if (!trigger.rules) return logger.LogDebug("ignoring event " + event.EventName + ": no rule defined");
    Engine::OrderedMap<std::string, Engine::Json> eligibleRules, executedActions;
    std::set<int> listed;
    bool isOver = false;
    for (const Rule& rule : *trigger.rules) {
        const std::string id = std::to_string(rule.id);
        const auto found = actions.find(rule.action.id);
        // The insertion also marks the rule as seen, so the first entry of a repeated id counts.
        // The action is tested first, so a rule without a known one isn't marked.
        if (found == actions.end() || !listed.insert(rule.id).second) {
            logger.LogWarning("ignoring rule " + id + ": its action is unknown, or it is listed twice");
            continue;
        }
        // A copy, because showing the popup may lead to new rules, which clear the map, and the
        // action is still needed afterwards.
        const Action action = found->second;
        // At most one matching action that isn't composable runs per pass, while composable ones
        // run regardless. If rules A (not composable), B (composable) and C (not composable) would
        // all match, A and B run, and C is neither checked nor reported.
        if (isOver && !action.composable) continue;
        const bool match = AreCriteriaMet(rule, trigger, event);
        eligibleRules[id] = {{"CriteriaMatch", match}, {"RuleEnabled", true}};
        if (!match) continue;
        logger.LogDebug(Engine::Format("Executing rule {0}, trigger = {1}", id, trigger.event_name));
        if (action.type == ActionTypePopup) ExecutePopupAction(action.id, rule.id);
        executedActions[id] = {{"ActionId", action.id}, {"ActionType", action.type}};
        logger.LogDebug(Engine::Format("remote-actions executed action ({0}) for rule ({1})", action.id, id));
        isOver |= !action.composable;
    }
    AnalyticsParameters parameters{{"trigger_id", std::to_string(trigger.id)}, {"trigger_event", trigger.event_name}};
    parameters["rules"] = ConvertDictionaryToJson(eligibleRules);
    SendEvent(EventNames::EligibleRulesEvent, parameters);
    if (executedActions.empty()) return;
    parameters.erase("rules");
    parameters["actions"] = ConvertDictionaryToJson(executedActions);
    SendEvent(EventNames::ActionsExecutedEvent, parameters);
}

/// Returns whether all criteria are met. Unknown and malformed ones count as met.
bool RemoteActions::AreCriteriaMet(const Rule& rule, const Trigger& trigger, const TriggerEvent& event) const {
    bool match = true;
    // A rule without criteria matches. The loop goes on after a criterion that isn't met, so that
    // unknown ones behind it are still reported, but it calculates nothing more.
    for (const Id& reference : rule.criteria) {
        const auto found = criteria.find(reference.id);
        if (found == criteria.end()) {
            logger.LogError(
                Engine::Format("remote-actions unknown criteria ({0}) for rule ({1})", reference.id, rule.id));
            ReportCriteria(EventNames::MissingCriteriaErrorEvent, rule, trigger, reference.id);
            continue;
        }
        try {
            // An exception skips the assignment, so match stays true. A met and a malformed
            // criterion together give true; a third that isn't met turns it into false.
            if (match) match = calculator.Calculate(event, found->second.operation);
        } catch (const MalformedCriteriaException& error) {
            logger.LogError(Engine::Format("remote-actions failed to calculate criteria ({0}) for rule ({1}): {2}",
                                           reference.id, rule.id, error.what()));
            ReportCriteria(EventNames::MalformedCriteriaErrorEvent, rule, trigger, reference.id);
        }
    }
    return match;
}

void RemoteActions::ReportCriteria(const char* event, const Rule& rule, const Trigger& trigger, int criteriaId) const {
    analytics.SendEvent(event, {{"trigger_id", std::to_string(trigger.id)},
                                {"trigger_event", trigger.event_name},
                                {"rule_id", std::to_string(rule.id)},
                                {"criteria_id", std::to_string(criteriaId)}});
}

void RemoteActions::ExecutePopupAction(int actionId, int ruleId) {
    const RemoteActionsPopupAction* action = popupActions.Find(actionId);
    if (!action) return logger.LogWarning(Engine::Format("Popup action not found with the id:{0}", actionId));
    // A copy, because popupActions may be cleared by new rules while the popup is being requested.
    const std::string popupId = action->popupId;
    if (popupId.empty()) {
        return logger.LogDebug(Engine::Format("Popup id is null or empty action id:{0}", actionId));
    }
    if (!runningActions.insert(actionId).second) return;
    logger.LogDebug("Executing Popup Action id: " + popupId);
    analytics.SendEvent(std::string(EventNames::RuleExecutedEvent) + "-" + std::to_string(ruleId));
    // Entered before the request, so that OnPopupShown finds the action even if the popup appears
    // during ShowPopup.
    waitingActions[actionId] = popupId;
    try {
        popupTool.ShowPopup(popupId);
    } catch (const std::exception& error) {
        logger.LogError(std::string("Error on show popup: ") + error.what());
        analytics.SendEvent(EventNames::ErrorOnShowPopup, {{"message", error.what()}});
    }
    runningActions.erase(actionId);
}

void RemoteActions::OnPopupShown(const std::string& popupId) {
    // Removing the entry keeps a second showing from being counted without a new request. If
    // actions 3 and 8 both wait for this popup, one showing counts both. Popups that no rule
    // requested match nothing and change no counter.
    const size_t counted = std::erase_if(waitingActions, [&](const auto& waiting) {
        if (waiting.second != popupId) return false;
        counters.Actions.Store(std::to_string(waiting.first));
        return true;
    });
    // Save immediately: a popup that is meant to appear once a day must not appear again after a crash.
    if (counted > 0) counters.Save();
}

}  // namespace Harrowen::Platform::RemoteActions
