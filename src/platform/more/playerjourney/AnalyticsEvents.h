#pragma once

/// Names of the analytics events about the player's journeys.
namespace Harrowen::Platform::Journeys::AnalyticsEvents {

constexpr const char* SdkInitialized = "player-journey:sdk-initialized";
constexpr const char* SdkInitializationError = "player-journey:sdk-initialization-error";
constexpr const char* DisposeSDK = "player-journey:dispose-sdk";
constexpr const char* RegisteringRoutes = "player-journey:registering-routes";
constexpr const char* UnregisteringRoutes = "player-journey:unregistering-routes";

constexpr const char* SyncStateSuccess = "player-journey:sync-state-success";
constexpr const char* SyncStateFailed = "player-journey:sync-state-failed";
constexpr const char* JourneyConfigsFailed = "player-journey:journey-configs-failed";
constexpr const char* SendEvaluateRequest = "player-journey:send-evaluate-request";
constexpr const char* EvaluateRequestSuccess = "player-journey:evaluate-request-success";
constexpr const char* EvaluateRequestFailed = "player-journey:evaluate-request-failed";
constexpr const char* SendActionConfirmedRequest = "player-journey:send-action-confirmed-request";
constexpr const char* ActionConfirmedRequestFailed = "player-journey:action-confirmed-request-failed";
constexpr const char* ActionConfirmedRequestSuccess = "player-journey:action-confirmed-request-success";

constexpr const char* ActionTypeNull = "player-journey:action-type-null";
constexpr const char* ActionTypeNotOnList = "player-journey:action-type-not-available";
constexpr const char* ActionPayloadNull = "player-journey:action-payload-null";
constexpr const char* ActionConversionError = "player-journey:action-conversion-error";
constexpr const char* ActionExecuted = "player-journey:action-executed";
constexpr const char* ActionExecutedFailed = "player-journey:action-execution-failed";

constexpr const char* ExecuteNullPopup = "player-journey:execute-null-popup";
constexpr const char* PopupConvertActionSuccess = "player-journey:popup-convert-action-success";
constexpr const char* PopupActionAlreadyExecuted = "player-journey:popup-action-already-executed";
constexpr const char* PopupActionsExecutedListLoaded = "player-journey:popup-actions-executed-list-loaded";
constexpr const char* PopupLoadCacheConfirm = "player-journey:popup-load-cache-confirm";
constexpr const char* PopupOnConfirmQueue = "player-journey:popup-on-confirm-queue";
constexpr const char* PopupNotInExecuteState = "player-journey:popup-not-in-execute-state";
constexpr const char* PopupCantRetry = "player-journey:popup-cant-retry";
constexpr const char* PopupQueueIsEmpty = "player-journey:popup-queue-empty";
constexpr const char* PopupConfirmActionAlreadyQueued = "player-journey:popup-confirm-action-already-queued";
constexpr const char* PopupEnqueueActionToConfirm = "player-journey:popup-enqueue-action-to-confirm";
constexpr const char* PopupEnqueueActionToShow = "player-journey:popup-enqueue-action-to-show";
constexpr const char* PopupIdSendToPopupTool = "player-journey:popup-id-send-to-popup-tool";

}  // namespace Harrowen::Platform::Journeys::AnalyticsEvents
