#pragma once

#include <vector>

#include "engine/device/Device.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "engine/world/Ref.h"
#include "libs/settings/ModuleData.h"

namespace Stratolance {

struct LocalVideosData : Dravo::ModuleData<LocalVideosData> {
    /// Name of the Engine::Device class that the game calls for its videos.
    std::string deviceClass;
    /// Length of a video in seconds.
    float seconds = 15;
    /// Addresses of the pictures that are shown instead of videos, in turn.
    std::vector<std::string> pictures;

    void Describe(Engine::Fields& fields) {
        fields("deviceClass", deviceClass)("seconds", seconds);
        fields.As<Dravo::WholeList<std::string>>("pictures", pictures);
    }
};

/// Shows a picture over everything else for as long as a video would take. If the player closes it earlier, they get no
/// reward.
class VideoCard final : public Engine::Component, public Engine::IKeyFocus {
public:
    Engine::Event<> OnRewarded, OnClosed;

    void Play(const std::string& picture, float seconds);
    /// Does the same as a click on the close button.
    void Close();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;
    bool OnKey(const Engine::KeyEvent& key) override;

private:
    Engine::Ref<Engine::Image> picture, progressFill;
    Engine::Ref<Engine::Text> timeText;
    Engine::Ref<Engine::Button> closeButton;
    float length = 1, elapsed = 0;
    bool rewarded = false;
};

/// Local replacement for the provider of rewarded videos.
class LocalVideos : public Engine::Object {
public:
    LocalVideos();

private:
    Engine::Json OnCall(std::string_view method, const std::vector<Engine::Json>& arguments,
                        const Engine::DeviceListener& newListener);
    void Show(const std::string& placement);

    Engine::DeviceListener listener;
    /// Counts the pictures. Begins with a random number, so that not every start of the game shows the same ones first.
    size_t shownVideos;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
