/*
 * Reports an impression by requesting the link's view URL. An analytics event is sent before the
 * request and a second one only if the request fails, so views are counted whether or not the
 * partner could be reached. The helpers at the top give events and log records the same names and
 * values.
 */
#include "platform/more/crosspromo/CrossPromoImpressionTracker.h"

namespace Harrowen::Platform {
namespace {

// Replaces an empty id, so that the parameter is still present in the event and has a value.
std::string Known(const std::string& id) {
    return id.empty() ? "unknown" : id;
}

}  // namespace

AnalyticsParameters ParametersOf(const CrossPromoClickLink& link) {
    return {{"click_link_id", Known(link.Id)}, {"campaign_id", Known(link.CampaignId)}};
}

LogFields LogFieldsOf(const CrossPromoClickLink& link) {
    const AnalyticsParameters parameters = ParametersOf(link);
    return {parameters.begin(), parameters.end()};
}

// Takes the link by value, because the coroutine goes on after its caller has returned.
// CrossPromoService::OnView doesn't wait for it and may pass a reference into a map that changes
// meanwhile.
Engine::Task<> CrossPromoImpressionTracker::TrackImpressionAsync(CrossPromoClickLink clickLink) const {
    const PlatformLogger log = logger.Extend("", LogFieldsOf(clickLink));
    if (clickLink.MMPViewUrl.empty()) {
        log.LogWarning("TrackImpressionAsync called with empty MMPViewUrl");
        co_return;
    }
    AnalyticsParameters parameters = ParametersOf(clickLink);
    parameters["target_tenant_id"] = Known(clickLink.TargetTenantId);
    analytics->SendEvent("cross-promo:view", parameters, false);
    log.LogDebug("Tracking impression for campaign " + clickLink.CampaignId, {{"mmp_view_url", clickLink.MMPViewUrl}});

    // MaxRetries + 1 = 3 attempts: the first request and two retries.
    const PlatformResponse response = co_await networking.Send(
        {clickLink.MMPViewUrl}, PlatformNetworkingOptions{.RequestTimeoutInSeconds = TimeoutSeconds,
                                                          .ExponentialBackoffMaxAttempts = MaxRetries + 1,
                                                          .MaxRetryIntervalInSeconds = 2});
    if (!response.Error) {
        log.LogDebug("Impression tracked successfully", {{"status_code", response.StatusCode}});
        co_return;
    }
    log.LogError("Impression tracking failed: " + *response.Error,
                 {{"status_code", response.StatusCode}, {"error", *response.Error}});
    // Starts again from the link's two ids, so the failure event has no target_tenant_id.
    parameters = ParametersOf(clickLink);
    parameters["error"] = *response.Error;
    analytics->SendEvent("cross-promo:view-failed", parameters, false);
}

}  // namespace Harrowen::Platform
