#pragma once

#include "platform/services/popups/PopupOffersAnalyticsHandler.h"

namespace Harrowen::Platform::RemoteActions {

/// Sends analytics events about the rules themselves. While one is being sent, IsSending() returns true, so that no
/// rule reacts to it.
class EngineAnalytics {
public:
    explicit EngineAnalytics(Popups::PopupOffersAnalyticsHandler handler) : handler(std::move(handler)) {}

    void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const {
        const bool before = std::exchange(isSending, true);
        handler.SendEvent(name, parameters);
        isSending = before;
    }
    /// Returns true while an event about the rules is being sent.
    bool IsSending() const { return isSending; }
    const Popups::PopupOffersAnalyticsHandler& Handler() const { return handler; }

private:
    Popups::PopupOffersAnalyticsHandler handler;
    mutable bool isSending = false;
};

}  // namespace Harrowen::Platform::RemoteActions
