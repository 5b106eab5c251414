#pragma once

#include "platform/api/IAnalytics.h"

namespace Harrowen::Platform::Popups {

/// The one door through which popups, offers and the rules behind them reach the analytics.
class PopupOffersAnalyticsHandler {
public:
    explicit PopupOffersAnalyticsHandler(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    void SendStartInitEvent();
    /// An empty message: nothing went wrong.
    void SendFinishInitEvent(const std::string& errorMessage) const;
    void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}, bool oneTime = false) const {
        analytics->SendEvent(name, parameters, oneTime);
    }
    /// Stays the caller's, who removes it before it ends.
    void AddLogger(IAnalyticsLogger& logger) const { analytics->AddLogger(logger); }
    void RemoveLogger(IAnalyticsLogger& logger) const { analytics->RemoveLogger(logger); }

private:
    std::shared_ptr<IAnalytics> analytics;
    std::string initFlowId;
    int64_t initStartTime = 0;
};

}  // namespace Harrowen::Platform::Popups
