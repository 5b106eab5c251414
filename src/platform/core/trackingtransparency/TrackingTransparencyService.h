#pragma once

#include "engine/base/Event.h"
#include "platform/core/threading/PlatformThreading.h"

namespace Harrowen::Platform {

enum class TrackingTransparencyStatus { Pending, Granted, Denied };

struct TrackingTransparencyOptions {
    /// Asks the player as soon as it is clear that he may not be tracked.
    bool AutoShowConsentPopup = false;
    /// Of the device's own popup; empty for the usual one.
    std::string CustomStoryboardName;
};

/// Whether the player may be tracked for advertising, and under which id. The settings of the device decide; they are
/// read once, on another thread. Main thread only.
class TrackingTransparencyService {
public:
    explicit TrackingTransparencyService(PlatformThreading threading, TrackingTransparencyOptions options = {});

    TrackingTransparencyStatus Status() const { return answer->status; }
    /// The nil id when the device has none.
    const std::string& AdvertisementId() const { return answer->advertisementId; }
    /// Calls it once: now, or when the device has answered.
    Engine::Subscription OnStatusResolved(std::function<void(TrackingTransparencyStatus)> handler) const;
    /// Lets the device ask the player. False where it has no such question, as here: its settings are the answer.
    static bool ShowConsentPopup(const std::string& customStoryboardName = {});

private:
    /// Copies of the service share it, and may outlive the platform that asked.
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
