#pragma once

#include "core/preferences/Settings.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// What one thing that a pilot does is done with.
class ControlRow final : public Engine::Component {
public:
    /// Names of gamepad buttons; the keys are those of the first action.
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

/// Shows which buttons of that kind of gamepad, and which keys, do what during a flight.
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
