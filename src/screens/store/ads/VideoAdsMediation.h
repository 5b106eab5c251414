#pragma once

#include <functional>
#include <vector>

#include "engine/device/Device.h"
#include "engine/world/Task.h"
#include "libs/settings/ModuleData.h"
#include "screens/store/ads/IAdsMediation.h"

namespace Stratolance {

class MetagamePlayerCache;
class RemoteConfigCollection;

/// This build's settings for the provider of videos.
struct VideoAdsSettings : Dravo::ModuleData<VideoAdsSettings> {
    /// Name of the platform's class that shows the videos, called through Engine::Device. Devices without this class
    /// have no videos.
    std::string deviceClass;
    /// Used if the server's configuration names no key.
    std::string defaultAppKey;
    void Describe(Engine::Fields& fields) { fields("deviceClass", deviceClass)("defaultAppKey", defaultAppKey); }
};

/// Shows the videos of the device's provider, one at a time.
class VideoAdsMediation final : public Engine::Object, public IAdsMediation {
public:
    /// Conditions for the first video, such as the player's consent. Initialization waits until all of them are true.
    using Dependencies = std::vector<std::function<bool()>>;

    /// Starts the provider. Call it once the player's account is known. Does nothing if the server has switched videos
    /// off, or if it was called before.
    void Initialize(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                    Dependencies dependencies);

    bool IsInitialized() const override;
    void SetApplicationPaused(bool pause) override;
    bool HasVideoAvailable(const IAdsPlacement& placement) const override;
    void ShowVideo(IAdsPlacement& placement) override;
    /// Raised when videos become available or unavailable.
    Engine::Event<> OnAvailabilityChanged;

private:
    Engine::Task<> WaitForDependenciesAndInitialize(const RemoteConfigCollection& configs,
                                                    const MetagamePlayerCache& player, Dependencies dependencies);
    static Engine::Json Call(std::string_view method, const std::vector<Engine::Json>& arguments = {},
                             const Engine::DeviceListener& listener = {});
    void HandleVideoEvent(std::string_view method, const Engine::Json& facts);

    bool started = false;
    /// Placement of the video that is being shown.
    Engine::Ref<IAdsPlacement> shown;
    bool isShowing = false, isRewardAvailable = false;
};

}  // namespace Stratolance
