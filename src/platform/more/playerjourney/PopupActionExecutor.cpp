/*
 * Turns journey actions into popup requests and confirms the shown ones to the service. Execute
 * converts an action, drops repeats and puts a new one in showQueue; ShowAll moves it to
 * acceptedActions and starts Show, which ends in OnShown or OnFailed. A shown popup enters the
 * executed list and then the confirm queue, which ConfirmAll works off. Both are kept in files, so
 * the constructor can carry on with confirmations from the previous run. ShowAll and ConfirmAll
 * each run as a single loop, guarded by isShowing and isConfirming.
 */
#include "platform/more/playerjourney/PopupActionExecutor.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "platform/more/playerjourney/AnalyticsEvents.h"
#include "platform/services/popups/PopupOffers.h"

namespace Harrowen::Platform::Journeys {
namespace {

/// Payload of an action that shows a popup.
struct PopupPayload {
    std::string Id;
    void Describe(Engine::Fields& f) { f("id", Id); }
};

AnalyticsParameters ParametersOf(const PopupAction& action) {
    return {{"action-id", action.Id}, {"popup-id", action.PopupId}};
}

// Equality compares Id and PopupId but not Execute, so an action that comes again with another
// Execute value still counts as the same one.
template <class Actions>
bool Contains(const Actions& actions, const PopupAction& action) {
    return std::ranges::find(actions, action) != actions.end();
}

}  // namespace

PopupActionExecutor::PopupActionExecutor(const Services& services, const PlayerJourneyOptions& options,
                                         const std::filesystem::path& folder)
    : api(services.Api),
      popups(services.Popups),
      logger(services.Logger.Extend("[PopupActionExecutor]")),
      analytics(services.Analytics),
      retryTimeout(Engine::TimeSpan::FromSeconds(options.PopupRetryTimeoutInSeconds)),
      confirmFile(folder / "pj_ConfirmActionFile.bin", logger),
      executedFile(folder / "pj_ActionExecutedList.bin", logger) {
    confirm = confirmFile.LoadFile().value_or(ConfirmActionFile());
    SendEvent(AnalyticsEvents::PopupLoadCacheConfirm, {{"cache-queue", std::to_string(confirm.ConfirmQueue.size())}});
    const Engine::DateTime oldest =
        Engine::World::Current().Time().UtcNow() - Engine::TimeSpan::FromDays(options.ActionsCachingWindowInDays);
    for (const auto& [id, details] : executedFile.LoadFile().value_or(ActionExecutedList()).ActionsExecuted) {
        // With a window of 7 days, an action executed 8 days ago is forgotten here and could be
        // shown again if the service still sent it. The old entry leaves the file at the next save
        // in OnShown.
        if (details.DateExecution > oldest) executed.ActionsExecuted[id] = details;
    }
    SendEvent(AnalyticsEvents::PopupActionsExecutedListLoaded);
    // Sends what the previous run left unconfirmed, so it must come after the queue has been
    // loaded.
    ConfirmAll();
}

void PopupActionExecutor::SendEvent(const char* name, const AnalyticsParameters& parameters) const {
    analytics->SendEvent(name, parameters, false);
}

// Returns nothing if the action id is empty, the payload can't be parsed or it holds no popup id.
// Each case is logged and sent to analytics here, so the caller needn't know the cause.
std::optional<PopupAction> PopupActionExecutor::Convert(const PlayerJourneyAction& action) const {
    const auto fail = [&](const std::string& problem, const std::string& logged) {
        logger.LogError(logged);
        SendEvent(AnalyticsEvents::ActionConversionError,
                  {{"action-executor", "popup-action-executor"}, {"error", problem}});
        return std::nullopt;
    };
    if (action.ActionId.empty()) return fail("the action id is null", "the action id is null");
    try {
        const auto payload = Engine::FromJson<PopupPayload>(action.Payload);
        if (payload.Id.empty()) {
            return fail("json is null or empty",
                        "[Convert] PopupId is null or empty after deserialization - ActionType: " + action.ActionType +
                            ", Payload: " + action.Payload);
        }
        SendEvent(AnalyticsEvents::PopupConvertActionSuccess);
        return PopupAction{payload.Id, action.ActionId, action.Execute};
    } catch (const Engine::JsonError& error) {
        return fail(error.what(), std::string("Error to convert payload to popup format: ") + error.what() +
                                      ", Payload: " + action.Payload);
    }
}

// The order of the checks matters. An action that was already shown is recognised before its
// Execute flag is read, so its confirmation is repeated even if the service no longer wants it
// executed.
void PopupActionExecutor::Execute(const PlayerJourneyAction& given) {
    const std::optional<PopupAction> action = Convert(given);
    if (!action) {
        logger.LogError("Popup is null");
        return SendEvent(AnalyticsEvents::ExecuteNullPopup);
    }
    if (Contains(confirm.ConfirmQueue, *action)) {
        logger.LogWarning("Popup already on confirm queue");
        SendEvent(AnalyticsEvents::PopupOnConfirmQueue);
    } else if (executed.ActionsExecuted.contains(action->Id)) {
        // The service missed the confirmation, so it is sent again.
        logger.LogError("Popup Action id: " + action->Id + " already executed");
        SendEvent(AnalyticsEvents::PopupActionAlreadyExecuted);
        EnqueueToConfirm(*action);
    } else if (!action->Execute) {
        logger.LogWarning("Popup not in execute state");
        SendEvent(AnalyticsEvents::PopupNotInExecuteState);
    } else if (!Contains(showQueue, *action) && !Contains(acceptedActions, *action)) {
        logger.LogInfo("enqueuing action id: " + action->Id + " popup id: " + action->PopupId);
        showQueue.push_back(*action);
        SendEvent(AnalyticsEvents::PopupEnqueueActionToShow, ParametersOf(*action));
        ShowAll();
    }
}

// Showing

Engine::Task<> PopupActionExecutor::ShowAll() {
    // A second call returns at once; the running loop finds the new action in showQueue.
    if (std::exchange(isShowing, true)) co_return;
    while (!showQueue.empty()) {
        // Listed as accepted before Show starts, so that Execute can recognise the action while
        // its popup is pending.
        acceptedActions.push_back(showQueue.front());
        showQueue.pop_front();
        Show(acceptedActions.back());
        co_await Engine::Yield();
    }
    isShowing = false;
    logger.LogInfo("Queue is empty");
    SendEvent(AnalyticsEvents::PopupQueueIsEmpty);
}

// Takes the action by value, because its element in acceptedActions can move or be erased while
// the popup is awaited.
Engine::Task<> PopupActionExecutor::Show(PopupAction action) {
    logger.LogInfo("Show popup id: " + action.PopupId);
    const std::optional<Popups::PopupOffersError> error = co_await popups.TryShowingPopupById(action.PopupId);
    // After a failure no list holds the action any longer, so Execute accepts it again when the
    // service repeats it.
    std::erase(acceptedActions, action);
    error ? OnFailed(action, error->ErrorMessage) : OnShown(action);
}

void PopupActionExecutor::OnShown(const PopupAction& action) {
    SendEvent(AnalyticsEvents::PopupIdSendToPopupTool, ParametersOf(action));
    logger.LogInfo("popup show success action id: " + action.Id + " popup id: " + action.PopupId);
    SendEvent(AnalyticsEvents::ActionExecuted, {{"action-id", action.Id}});
    executed.ActionsExecuted[action.Id] = {Engine::World::Current().Time().UtcNow()};
    // Saved before the confirmation is queued. If the game ends in between, the next run knows
    // that the popup was shown and just confirms it when the action comes again.
    executedFile.SaveFile(executed);
    EnqueueToConfirm(action);
}

/// A failed popup is tried again only if the service sends its action again.
void PopupActionExecutor::OnFailed(const PopupAction& action, const std::string& error) const {
    logger.LogError("Failed to show popup", {{"popup_id", action.PopupId}, {"error", error}});
    logger.LogError("popup show error action id: " + action.Id + " popup id: " + action.PopupId);
    AnalyticsParameters parameters = ParametersOf(action);
    parameters["reason"] = error;
    SendEvent(AnalyticsEvents::ActionExecutedFailed, parameters);
    SendEvent(AnalyticsEvents::PopupCantRetry, {{"popup-id", action.PopupId}, {"error", error}});
}

// Confirming

void PopupActionExecutor::EnqueueToConfirm(const PopupAction& action) {
    if (Contains(confirm.ConfirmQueue, action)) {
        logger.LogInfo("popup already on the confirm action queue");
        return SendEvent(AnalyticsEvents::PopupConfirmActionAlreadyQueued, ParametersOf(action));
    }
    logger.LogInfo("enqueuing action to confirm id: " + action.Id + " popup id: " + action.PopupId);
    confirm.ConfirmQueue.push_back(action);
    // Saved before the request is sent, so a confirmation without an answer survives a restart.
    confirmFile.SaveFile(confirm);
    SendEvent(AnalyticsEvents::PopupEnqueueActionToConfirm, ParametersOf(action));
    ConfirmAll();
}

// Sends one confirmation at a time. With A and B queued, a passing error on A gives the order B,
// A, and B is sent after retryTimeout. An error that won't pass drops the action; if the service
// sends it again, Execute finds it in the executed list and queues it anew.
Engine::Task<> PopupActionExecutor::ConfirmAll() {
    if (std::exchange(isConfirming, true)) co_return;
    while (!confirm.ConfirmQueue.empty()) {
        // A copy, because the element is removed before its last use. It stays in the queue during
        // the request, so that Execute finds it there and a save in the meantime still includes
        // it.
        const PopupAction action = confirm.ConfirmQueue.front();
        const std::optional<ApiError> error = co_await api.ConfirmActionById(action.Id);
        // If a retry may succeed, the action moves to the end of the queue.
        confirm.ConfirmQueue.pop_front();
        const bool isAskedAgain = error && error->MayPass();
        if (isAskedAgain) confirm.ConfirmQueue.push_back(action);
        confirmFile.SaveFile(confirm);
        ReportConfirmation(action, error);
        if (!isAskedAgain) continue;
        co_await Engine::DelayScaled(retryTimeout);
    }
    // Nothing is awaited between the last look at the queue and this line, so no action can be
    // added unnoticed in between.
    isConfirming = false;
    logger.LogInfo("no popup actions to confirm.");
}

// Analytics hears of every failed try, but the warning is logged only for an error that ends the
// retries.
void PopupActionExecutor::ReportConfirmation(const PopupAction& action, const std::optional<ApiError>& error) const {
    SendEvent(error ? AnalyticsEvents::ActionConfirmedRequestFailed : AnalyticsEvents::ActionConfirmedRequestSuccess,
              {{"action-id", action.Id}});
    if (!error) {
        logger.LogInfo("Popup Id: " + action.PopupId + " Action id: " + action.Id + " confirmed with success");
    } else if (!error->MayPass()) {
        logger.LogWarning(
            Engine::Format("error to confirm action actionId: {0} popupId: {1}, StatusCode:{2} Description:{3}",
                           action.Id, action.PopupId, error->ErrorCode, error->ErrorMessage));
    }
}

}  // namespace Harrowen::Platform::Journeys
