#pragma once

#include "engine/base/Event.h"
#include "platform/Runtime/Core/Threading/PlatformThreading.h"

namespace Harrowen::Platform {

enum class TrackingTransparencyStatus { Pending, Granted, Denied };

/// Whether the player may be tracked for advertising, and under which id. The settings of the device decide, so nobody
/// asks the player; they are read once, on another thread. Main thread only.
class TrackingTransparencyService {
public:
    explicit TrackingTransparencyService(PlatformThreading threading);

    TrackingTransparencyStatus Status() const { return answer->status; }
    /// The nil id when the device has none.
    const std::string& AdvertisementId() const { return answer->advertisementId; }
    /// Calls it once: now, or when the device has answered.
    Engine::Subscription OnStatusResolved(std::function<void(TrackingTransparencyStatus)> handler) const;

private:
    struct Answer {
        TrackingTransparencyStatus status = TrackingTransparencyStatus::Pending;
        std::string advertisementId;
        Engine::Event<TrackingTransparencyStatus> resolved;
    };
    static Engine::Task<> Resolve(std::weak_ptr<Answer> answer, PlatformThreading threading);

    std::shared_ptr<Answer> answer = std::make_shared<Answer>();
};

}  // namespace Harrowen::Platform
