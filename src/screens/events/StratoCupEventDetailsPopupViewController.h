#pragma once

#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class StratoCupEventDetailsPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, goToEventPageButton;

    /// Shows a countdown to the end.
    void Setup(const std::string& bulletPoints, Engine::DateTime end);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Text> bulletPointsText, timeLeftText;
    Engine::DateTime endTime;
};

/// Explains what scores points for the cup in one game mode, and leads to the cup's page.
class StratoCupEventDetailsPopupViewController final
    : public ViewControllerImplementation<StratoCupEventDetailsPopupView>,
      ScreenServices {
public:
    StratoCupEventDetailsPopupViewController(const ScreenServices& services, std::string gameModeKey)
        : ScreenServices(services), gameModeKey(std::move(gameModeKey)) {}

private:
    void Present() override;

    std::string gameModeKey;
};

}  // namespace Stratolance
