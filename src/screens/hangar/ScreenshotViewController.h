#pragma once

#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// Nothing but the aircraft and whose it is.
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
    /// The close button comes and goes.
    bool isAnimating = false;
    Engine::Subscription click;
};

/// Lets the player take a picture of his aircraft. A root screen: the camera begins to move when it is made, and goes
/// back with the new home screen.
class ScreenshotViewController final : public ViewControllerImplementation<ScreenshotView>, private ScreenServices {
public:
    explicit ScreenshotViewController(const ScreenServices& services);

    void Back() override;

private:
    void Present() override;
};

}  // namespace Stratolance
