#pragma once

#include <string>

#include "engine/world/Ref.h"

namespace Stratolance {

/// A place in the game where the player can watch a video. When a video is over, exactly one of the Handle functions is
/// called.
class IAdsPlacement : public Engine::Object {
public:
    virtual std::string GetName() const = 0;
    virtual void HandleSuccess() = 0;
    virtual void HandleFailureBeforeDisplay() = 0;
    virtual void HandleFailureAfterDisplay() = 0;
    virtual void HandleExitedBeforeFinishing() = 0;
};

/// Shows videos for which the player gets a reward.
class IAdsMediation {
public:
    virtual ~IAdsMediation() = default;
    virtual bool IsInitialized() const = 0;
    virtual void SetApplicationPaused(bool pause) = 0;
    virtual bool HasVideoAvailable(const IAdsPlacement& placement) const = 0;
    /// Shows a video. If the placement is destroyed before the video ends, its Handle functions aren't called.
    virtual void ShowVideo(IAdsPlacement& placement) = 0;
};

/// Used if the game has no videos.
class NullAdsMediation final : public IAdsMediation {
public:
    bool IsInitialized() const override { return false; }
    void SetApplicationPaused(bool) override {}
    bool HasVideoAvailable(const IAdsPlacement&) const override { return false; }
    void ShowVideo(IAdsPlacement&) override {}
};

}  // namespace Stratolance
