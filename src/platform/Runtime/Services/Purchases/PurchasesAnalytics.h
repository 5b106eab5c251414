#pragma once

#include "engine/base/Uuid.h"
#include "libs/analytics/Analytics.h"
#include "platform/Runtime/Services/Purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// Reports how the start of the purchases goes.
class PurchasesAnalytics {
public:
    void SendStartInitEvent();
    void SendSuccessInitEvent();
    void SendFailedInitEvent(const PurchaseError& error);
    /// An operation that needs what was never started.
    void SendNotInitEvent(const std::string& method);

private:
    Dravo::AnalyticsParameters Finished() const;

    std::string flowId;
    int64_t startTime = 0;  // Unix milliseconds
};

}  // namespace Harrowen::Platform
