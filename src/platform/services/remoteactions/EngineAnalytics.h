#pragma once

#include "platform/services/popups/PopupOffersAnalyticsHandler.h"

namespace Harrowen::Platform::RemoteActions {

/// Sends the rules engine's own events, and tells them from those that it has to act upon.
class EngineAnalytics {
public:
    explicit EngineAnalytics(Popups::PopupOffersAnalyticsHandler handler) : handler(std::move(handler)) {}

    void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const {
        const bool before = std::exchange(isSending, true);
        handler.SendEvent(name, parameters);
        isSending = before;
    }
    /// What loggers hear now is its own.
    bool IsSending() const { return isSending; }
    const Popups::PopupOffersAnalyticsHandler& Handler() const { return handler; }

private:
    Popups::PopupOffersAnalyticsHandler handler;
    mutable bool isSending = false;
};

}  // namespace Harrowen::Platform::RemoteActions
