#pragma once

#include <string>

namespace Stratolance {

/// A place of the game where a video can be watched, and what becomes of it. Exactly one of the others is called for
/// each video, once it is over.
class IAdsPlacement {
public:
    virtual ~IAdsPlacement() = default;
    virtual std::string GetName() const = 0;
    virtual void HandleSuccess() = 0;
    virtual void HandleFailureBeforeDisplay() = 0;
    virtual void HandleFailureAfterDisplay() = 0;
    virtual void HandleExitedBeforeFinishing() = 0;
};

/// Shows videos for a reward.
class IAdsMediation {
public:
    virtual ~IAdsMediation() = default;
    virtual bool IsInitialized() const = 0;
    virtual void SetApplicationPaused(bool pause) = 0;
    virtual bool HasVideoAvailable(const IAdsPlacement& placement) const = 0;
    /// The placement must live until the video is over.
    virtual void ShowVideo(IAdsPlacement& placement) = 0;
};

/// For games without videos.
class NullAdsMediation final : public IAdsMediation {
public:
    bool IsInitialized() const override { return false; }
    void SetApplicationPaused(bool) override {}
    bool HasVideoAvailable(const IAdsPlacement&) const override { return false; }
    void ShowVideo(IAdsPlacement&) override {}
};

}  // namespace Stratolance
