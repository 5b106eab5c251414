#pragma once

#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// Shows nothing but the name of the aircraft and its owner.
class ScreenshotView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton;

    void Setup(const std::string& playerName, const std::string& clanTag, bool hasDivAduz, const Engine::Sprite& flag,
               const std::string& rankText, const Engine::Sprite& rankSprite, const std::string& aircraft);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowCloseButton();

    Engine::Ref<Engine::CanvasGroup> closeButtonCanvas;
    Engine::Ref<Engine::Button> transparentButton;
    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<Engine::Text> rankName, aircraftName;
    /// True while the close button is visible or fading.
    bool isAnimating = false;
    Engine::Subscription click;
};

/// Lets the player take a picture of their aircraft. Present it as a root screen: the camera begins to move when this
/// screen is created, and returns when a new hangar screen replaces it.
class ScreenshotViewController final : public ViewControllerImplementation<ScreenshotView>, private ScreenServices {
public:
    explicit ScreenshotViewController(const ScreenServices& services);

    void Back() override;

private:
    void Present() override;
    void Dismiss() override;
};

}  // namespace Stratolance
