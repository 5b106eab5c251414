#pragma once

#include "engine/base/Event.h"
#include "platform/core/threading/PlatformThreading.h"

namespace Harrowen::Platform {

enum class TrackingTransparencyStatus { Pending, Granted, Denied };

struct TrackingTransparencyOptions {
    /// Asks the player for permission as soon as it turns out that they may not be tracked.
    bool AutoShowConsentPopup = false;
    /// Name of a custom layout for the device's popup. Empty for the default one.
    std::string CustomStoryboardName;
};

/// Whether the player may be tracked for advertising, and their advertising id. Both come from the device's settings,
/// which are read once, on a worker thread. Main thread only.
class TrackingTransparencyService {
public:
    explicit TrackingTransparencyService(PlatformThreading threading, TrackingTransparencyOptions options = {});

    TrackingTransparencyStatus Status() const { return answer->status; }
    /// The nil UUID if the device has no advertising id, or hasn't answered yet.
    const std::string& AdvertisementId() const { return answer->advertisementId; }
    /// Calls the handler once: immediately if the status is known, else when the device has answered.
    Engine::Subscription OnStatusResolved(std::function<void(TrackingTransparencyStatus)> handler) const;
    /// Lets the device ask the player for permission. Returns false if it has no such popup, as on Linux.
    static bool ShowConsentPopup(const std::string& customStoryboardName = {});

private:
    /// Shared by all copies of the service, which may outlive the platform.
    struct Answer {
        TrackingTransparencyStatus status = TrackingTransparencyStatus::Pending;
        std::string advertisementId;
        Engine::Event<TrackingTransparencyStatus> resolved;
    };
    static Engine::Task<> Resolve(std::weak_ptr<Answer> answer, PlatformThreading threading,
                                  TrackingTransparencyOptions options);

    std::shared_ptr<Answer> answer = std::make_shared<Answer>();
};

}  // namespace Harrowen::Platform
