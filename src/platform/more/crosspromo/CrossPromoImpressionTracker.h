#pragma once

#include "platform/api/CrossPromo.h"
#include "platform/api/IAnalytics.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// Returns the link's data as parameters of an analytics event. LogFieldsOf returns it as fields of a log record.
AnalyticsParameters ParametersOf(const CrossPromoClickLink& link);
LogFields LogFieldsOf(const CrossPromoClickLink& link);

/// Reports to the advertising partner that the player has seen an advertisement.
class CrossPromoImpressionTracker : public Engine::Object {
public:
    CrossPromoImpressionTracker(const PlatformNetworking& networking, PlatformLogger logger,
                                std::shared_ptr<IAnalytics> analytics)
        : networking(networking), logger(std::move(logger)), analytics(std::move(analytics)) {}

    Engine::Task<> TrackImpressionAsync(CrossPromoClickLink clickLink) const;

private:
    static constexpr int MaxRetries = 2, TimeoutSeconds = 5;

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const std::shared_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform
