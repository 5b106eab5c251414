#pragma once

/// Names of the analytics events about rules, and about the start of popups and offers.
namespace Harrowen::Platform::Popups::AnalyticsEventNames {

constexpr const char* RuleExecutedEvent = "popupoffers:ra:rule-action-executed";
constexpr const char* GetRulesFailedEvent = "popupoffers:ra:get-rules-failed";
constexpr const char* GetRulesSuccessEvent = "popupoffers:ra:get-rules-success";
constexpr const char* MissingCriteriaErrorEvent = "popupoffers:ra:error-missing-criteria";
constexpr const char* MalformedCriteriaErrorEvent = "popupoffers:ra:error-malformed-criteria";
constexpr const char* CounterSaveEvent = "popupoffers:ra:counter-save";
constexpr const char* ActionsExecutedEvent = "popupoffers:ra:actions-executed";
constexpr const char* EligibleRulesEvent = "popupoffers:ra:eligible-rules";
constexpr const char* InitStartEvent = "popupoffers:ra:sdk-initialization-start";
constexpr const char* InitFinishEvent = "popupoffers:ra:sdk-initialization-finish";
constexpr const char* EnableAPIEvent = "popupoffers:ra:enable-api-requests";
constexpr const char* DisposeEvent = "popupoffers:ra:dispose-sdk";
constexpr const char* EmptyPopupList = "popupoffers:ra:empty-popup-list";
constexpr const char* PopupFailedDeserializationEvent = "popupoffers:ra:popup-failed-deserialization";
constexpr const char* ErrorOnShowPopup = "popupoffers:ra:show-popup-error";
constexpr const char* OffersPollingFetchFailedEvent = "popupoffers:ra:polling-fetch-offers-failure";
constexpr const char* OffersPollingFetchSucceededEvent = "popupoffers:ra:polling-fetch-offers-success";

}  // namespace Harrowen::Platform::Popups::AnalyticsEventNames
