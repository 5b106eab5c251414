#pragma once

#include "core/preferences/Settings.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Row that shows the gamepad buttons and keys for one function of the jet.
class ControlRow final : public Engine::Component {
public:
    /// buttonNames are the gamepad's buttons. Next to them, the row shows the keys for the actions, or Escape if there
    /// are no actions.
    void Setup(std::string_view nameKey, ControllerType gamepad, const std::vector<std::string>& buttonNames,
               const std::vector<std::string>& actions);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> nameText, keysText;
    std::vector<Engine::Ref<Engine::Image>> buttons;
};

class ControllerInputDetailsView final : public TopBarView {
public:
    void Setup(ControllerType gamepad);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> rowHolder;
    Engine::Ref<ControlRow> rowTemplate;
};

/// Screen that shows what each gamepad button and key does during a flight.
class ControllerInputDetailsViewController final
    : public TopBarViewControllerImplementation<ControllerInputDetailsView> {
public:
    ControllerInputDetailsViewController(const ScreenServices& services, ControllerType gamepad)
        : TopBarViewControllerImplementation(services, "settingsTitle"), gamepad(gamepad) {}

private:
    void Present() override;

    ControllerType gamepad;
};

}  // namespace Stratolance
