#pragma once

#include "platform/api/IAnalytics.h"

namespace Harrowen::Platform::Popups {

/// Sends the analytics events of popups, offers and the rules that show them.
class PopupOffersAnalyticsHandler {
public:
    explicit PopupOffersAnalyticsHandler(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    void SendStartInitEvent();
    /// errorMessage is empty if the initialization succeeded.
    void SendFinishInitEvent(const std::string& errorMessage) const;
    void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}, bool oneTime = false) const {
        analytics->SendEvent(name, parameters, oneTime);
    }
    /// The caller keeps ownership of the logger, and must remove it before destroying it.
    void AddLogger(IAnalyticsLogger& logger) const { analytics->AddLogger(logger); }
    void RemoveLogger(IAnalyticsLogger& logger) const { analytics->RemoveLogger(logger); }

private:
    std::shared_ptr<IAnalytics> analytics;
    std::string initFlowId;
    int64_t initStartTime = 0;
};

}  // namespace Harrowen::Platform::Popups
