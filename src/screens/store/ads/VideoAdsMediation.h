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

/// How this build reaches the provider of videos.
struct VideoAdsSettings : Dravo::ModuleData<VideoAdsSettings> {
    /// The device's class that shows them; a device without it has no videos.
    std::string deviceClass;
    /// For servers that name no other.
    std::string defaultAppKey;
    void Describe(Engine::Fields& fields) { fields("deviceClass", deviceClass)("defaultAppKey", defaultAppKey); }
};

/// Videos of the device. One shows at a time.
class VideoAdsMediation final : public Engine::Object, public IAdsMediation {
public:
    /// What has to be ready before the first video, such as the player's consent.
    using Dependencies = std::vector<std::function<bool()>>;

    /// Once the player is known. Nothing happens when the server has switched videos off, or the second time.
    void Initialize(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                    Dependencies dependencies);

    bool IsInitialized() const override;
    void SetApplicationPaused(bool pause) override;
    bool HasVideoAvailable(const IAdsPlacement& placement) const override;
    void ShowVideo(IAdsPlacement& placement) override;
    /// There is a video now, or there is none any more.
    Engine::Event<> OnAvailabilityChanged;

private:
    Engine::Task<> WaitForDependenciesAndInitialize(const RemoteConfigCollection& configs,
                                                    const MetagamePlayerCache& player, Dependencies dependencies);
    static Engine::Json Call(std::string_view method, const std::vector<Engine::Json>& arguments = {},
                             const Engine::DeviceListener& listener = {});
    void HandleVideoEvent(std::string_view method, const Engine::Json& facts);

    bool started = false;
    /// Of the video that is being shown.
    Engine::Ref<IAdsPlacement> shown;
    bool isShowing = false, isRewardAvailable = false;
};

}  // namespace Stratolance
