/*
 * Shows which gamepad buttons and keys belong to each function of the jet. The controller hands
 * the gamepad type to the view, which goes through a fixed table and makes a row from the template
 * for each entry. The row then turns the names of buttons and actions into pictures and key names.
 */
#include "screens/settings/ControllerInputDetailsViewController.h"

#include "match/hud/controls/ControlNames.h"

namespace Stratolance {

const Engine::RegisterComponents<ControllerInputDetailsView, ControlRow> registered;

void ControlRow::Describe(Engine::Fields& fields) {
    fields("nameText", nameText)("keysText", keysText)("buttons", buttons);
}

void ControlRow::Setup(std::string_view nameKey, ControllerType gamepad, const std::vector<std::string>& buttonNames,
                       const std::vector<std::string>& actions) {
    nameText->SetText(Dravo::LocalizationManager::GetLocalizedString(nameKey));
    // The layout decides how many images a row has. Those without a button are hidden: with three
    // images and one name, the last two disappear. Names beyond the number of images aren't shown.
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->Owner().SetActive(i < buttonNames.size());
        if (i >= buttonNames.size()) continue;
        // Button "East" of an Xbox gamepad gives the picture "gamepad-Xbox-East".
        buttons[i]->SetPicture("gamepad-" + std::string(Engine::EnumName(gamepad)) + "-" + buttonNames[i]);
    }
    std::string keys;
    // Two spaces separate the keys, with none before the first: "1  2  3".
    for (const std::string& action : actions) keys += (keys.empty() ? "" : "  ") + Match::DesktopControlName(action);
    // The menu has no action of its own here, because its key works on every screen.
    keysText->SetText(actions.empty() ? Match::KeyName("Escape") : keys);
}

void ControllerInputDetailsView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("rowHolder", rowHolder)("rowTemplate", rowTemplate);
}

void ControllerInputDetailsView::Setup(ControllerType gamepad) {
    struct Control {
        const char* nameKey;
        std::vector<std::string> buttons, actions;
    };
    // The button names become part of picture names, and the actions are looked up by
    // DesktopControlName, so a name changed here must also be changed there.
    const Control controls[] = {
        {"controlsSteer", {"LeftStickPress"}, {"MoveAircraft"}},
        {"controlsSpeed", {"RightStickPress"}, {"AccelerateAircraft"}},
        {"machineGun", {"LeftTrigger"}, {"FireMachineGun"}},
        {"missile", {"RightTrigger"}, {"FireMissile"}},
        {"controlsOtherMissile", {"East"}, {"ChangeMissile"}},
        {"countermeasure", {"West"}, {"UseCountermeasure"}},
        {"enhancements", {"Right", "Up", "Left"}, {"UseEnhancement1", "UseEnhancement2", "UseEnhancement3"}},
        {"controlsMap", {"North"}, {"ShowMap"}},
        {"controlsScores", {"Select"}, {"ShowScores"}},
        {"controlsMenu", {"Start"}, {}}};
    for (const Control& control : controls) {
        ControlRow& row = AddRow(*rowTemplate, *rowHolder);
        row.Setup(control.nameKey, gamepad, control.buttons, control.actions);
    }
}

void ControllerInputDetailsViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->topBar->ShowOnlyTitle();
    view->Setup(gamepad);
}

}  // namespace Stratolance
