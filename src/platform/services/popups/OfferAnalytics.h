#pragma once

#include "platform/services/popups/PopupOffersAnalyticsHandler.h"

namespace Harrowen::Platform::Popups {

/// Sends analytics events about offers that the game shows outside of popups, with the version of the offers module.
class OfferAnalytics {
public:
    // Events about the initialization
    static constexpr const char* SDKInitializing = "popupoffers:offers:sdk_start_initialization";
    static constexpr const char* TimeToInitializeLiveopsModule = "popupoffers:offers:time_to_initialize_liveops_module";
    static constexpr const char* TimeToInitializeLiveopsSDK = "popupoffers:offers:time_to_initialize_liveops_sdk";
    static constexpr const char* BuilderCreatedWithSuccess = "popupoffers:offers:builder_created_with_success";
    static constexpr const char* OffersModuleCreatedWithSuccess =
        "popupoffers:offers:offers_module_created_with_success";
    static constexpr const char* OffersGameExecutorNull = "popupoffers:offers:offers_game_executor_null";
    static constexpr const char* SdkCreatedWithSuccess = "popupoffers:offers:sdk_created_with_success";

    explicit OfferAnalytics(PopupOffersAnalyticsHandler handler) : handler(std::move(handler)) {}

    void SendEvent(const std::string& name, AnalyticsParameters parameters = {}) const;
    /// Reports whether an offer may be shown. If not, `message` is the reason.
    void SendOfferValid(const std::string& offerId, bool isEnabled, bool isValid, const std::string& message) const;
    void SendGetOffersSuccess(const std::string& message, int count) const;
    void SendGetOffersError(const std::string& message) const;
    void SendGetOfferSuccess(const std::string& offerId) const;

private:
    PopupOffersAnalyticsHandler handler;
};

}  // namespace Harrowen::Platform::Popups
