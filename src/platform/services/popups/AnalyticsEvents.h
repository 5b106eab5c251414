#pragma once

#include <memory>

#include "platform/services/popups/PopupOffersAnalyticsHandler.h"

namespace Harrowen::Platform::Popups {

/// Names of the analytics events about popups.
namespace AnalyticsEvents {
constexpr const char* NotSupported = "popupoffers:popups:not-supported";
constexpr const char* SDKInitialized = "popupoffers:popups:sdk-initialized";
constexpr const char* DownloadFailed = "popupoffers:popups:download-requested-failed";
constexpr const char* PopupSuccess = "popupoffers:popups:popup-success";
constexpr const char* GetPopupsSuccess = "popupoffers:popups:get-popups-success";
constexpr const char* CreateRootDirectoryFailed = "popupoffers:popups:create-root-directory-failed";
constexpr const char* SavePopupHTMLFailed = "popupoffers:popups:html-save-failed";
constexpr const char* LoadPopupDisabledByGame = "popupoffers:popups:load-popup-disabled-by-game";
constexpr const char* LoadPopupFailed = "popupoffers:popups:load-popup-failed";
constexpr const char* LoadPopupSuccess = "popupoffers:popups:load-popup-success";
constexpr const char* ShowPopupsSuccess = "popupoffers:popups:show-popups-success";
constexpr const char* ShowPopupsFailed = "popupoffers:popups:show-popups-failed";
constexpr const char* ShowPopupsDisabled = "popupoffers:popups:show-popups-disabled";
constexpr const char* ShowPopupsEnqueued = "popupoffers:popups:show-popups-enqueued";
constexpr const char* ShowPopupRequestAccepted = "popupoffers:popups:show-popup-request-accepted";
constexpr const char* ShowPopupsDequeued = "popupoffers:popups:show-popups-dequeued";
constexpr const char* ShowPopupsFailedCallbackInvoked = "popupoffers:popups:show-popups-failed-callback-invoked";
constexpr const char* CallToActionSuccess = "popupoffers:popups:cta-popups-success";
constexpr const char* CallToActionFailed = "popupoffers:popups:cta-popups-failed";
constexpr const char* PopupDismissed = "popupoffers:popups:popup-dismissed";
constexpr const char* ImageDownloadFailed = "popupoffers:popups:image-download-failed";
constexpr const char* OfferValidationFailed = "popupoffers:popups:offer-validation-failed";
constexpr const char* OfferValidationSuccess = "popupoffers:popups:offer-validation-success";
constexpr const char* PersonalOfferIAPSuccess = "popupoffers:popups:personaloffer-iap-success";
constexpr const char* PersonalOfferIAPFailed = "popupoffers:popups:personaloffer-iap-failed";
constexpr const char* PersonalOfferPriceLocalizationFailed =
    "popupoffers:popups:personaloffer-price-localization-failed";
constexpr const char* DecoyOfferIAPSuccess = "popupoffers:popups:decoyoffer-iap-success";
constexpr const char* DecoyOfferIAPFailed = "popupoffers:popups:decoyoffer-iap-failed";
constexpr const char* DecoyOfferPriceLocalizationFailed = "popupoffers:popups:decoyoffer-price-localization-failed";
constexpr const char* ClickBuyButtonSuccess = "popupoffers:popups:click-buy-button-success";
constexpr const char* ClickBuyButtonFailed = "popupoffers:popups:click-buy-button-failed";
constexpr const char* UnknownPopupTypeFailed = "popupoffers:popups:unknown-popup-type-failed";
constexpr const char* PopupImpressionRequested = "popupoffers:popups:impression-requested";
constexpr const char* PopupDownloadRequestFailed = "popupoffers:popups:popup-download-request-failed";
constexpr const char* PopupDownloadRequest = "popupoffers:popups:popup-download-request";
}  // namespace AnalyticsEvents

/// Names of the parameters of these events.
namespace EventParamKey {
constexpr const char* PopupId = "popup_id";
constexpr const char* ListPopupId = "list_popup_id";
constexpr const char* PopupCategory = "popup_category";
constexpr const char* Impression = "impression";
constexpr const char* Reason = "reason";
constexpr const char* Message = "message";
constexpr const char* Exception = "exception";
constexpr const char* ReloadTriggered = "reload_triggered";
constexpr const char* AddedToWaitingQueue = "added_to_waiting_queue";
constexpr const char* Language = "language";
constexpr const char* SdkVersion = "sdk_version";
constexpr const char* Renderer = "renderer";
constexpr const char* Error = "error";
constexpr const char* Scheme = "scheme";
constexpr const char* Path = "path";
constexpr const char* ImageUrl = "image_url";
constexpr const char* ImageKey = "image_key";
constexpr const char* StatusCode = "status_code";
constexpr const char* QueueTime = "queue_time";
constexpr const char* SystemVersion = "system_version";
constexpr const char* OfferId = "offer_id";
constexpr const char* SKU = "sku";
constexpr const char* Price = "price";
constexpr const char* OrderId = "order_id";
constexpr const char* ImpressionDuration = "impression_duration";
}  // namespace EventParamKey

/// Sends analytics events about popups, and adds the language, the version and the renderer to each. An empty value is
/// sent as "null-" followed by its key.
class AnalyticsController {
public:
    static constexpr const char* SDKVersion = "2.1.4";

    explicit AnalyticsController(PopupOffersAnalyticsHandler handler) : handler(std::move(handler)) {}
    void SendEvent(const std::string& name, AnalyticsParameters parameters = {}) const;

    std::string CurrentLanguage = "en";
    std::string CurrentChosenRenderer;

private:
    PopupOffersAnalyticsHandler handler;
};

}  // namespace Harrowen::Platform::Popups
