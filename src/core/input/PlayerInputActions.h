#pragma once

#include "engine/input/InputActions.h"

namespace Stratolance {

/// The player's actions by name, for gamepad, keyboard and mouse: playerInputActions.Gameplay.FireMissile.OnPerformed.
/// content/settings/PlayerInputActions.json assigns keys and buttons to them. ControllerInputManager owns the only
/// instance and enables one map at a time: always for the keyboard, and for gamepads while one is connected.
class PlayerInputActions {
public:
    explicit PlayerInputActions(Engine::Input& input);

    /// A group of actions that are enabled and disabled together.
    class Map {
    public:
        /// Name of the control group for keyboard and mouse.
        static constexpr std::string_view Keys = "Keyboard&Mouse";

        Map(Engine::InputActions& actions, std::string_view name);
        // Enables the actions for gamepads only.
        void Enable() { SetEnabled(true); }
        void Disable() { SetEnabled(false); }
        bool Enabled() const { return enabled; }
        /// Enables or disables the actions for keyboard and mouse.
        void SetKeysEnabled(bool value) { value ? map.Enable(Keys) : map.Disable(Keys); }

    protected:
        Engine::InputAction& Action(std::string_view name);

    private:
        void SetEnabled(bool value);

        Engine::InputActionMap& map;
        bool enabled = false;
    };
    /// Actions in the menus, where a gamepad moves a cursor that works like a finger.
    struct MetagameActions : Map {
        using Map::Map;
        Engine::InputAction& MoveCrosshair = Action("MoveCrosshair");
        Engine::InputAction& Select = Action("Select");
        Engine::InputAction& Back = Action("Back");
        Engine::InputAction& Scroll = Action("Scroll");
        Engine::InputAction& TakeUIAction_Alternative = Action("TakeUIAction_Alternative");
    };
    struct GameplayActions : Map {
        using Map::Map;
        Engine::InputAction& MoveAircraft = Action("MoveAircraft");
        Engine::InputAction& AccelerateAircraft = Action("AccelerateAircraft");
        Engine::InputAction& ReleaseHoldAcceleration = Action("ReleaseHoldAcceleration");
        Engine::InputAction& FireMachineGun = Action("FireMachineGun");
        Engine::InputAction& FireMissile = Action("FireMissile");
        Engine::InputAction& ChangeMissile = Action("ChangeMissile");
        Engine::InputAction& UseCountermeasure = Action("UseCountermeasure");
        Engine::InputAction& UseEnhancement1 = Action("UseEnhancement1");
        Engine::InputAction& UseEnhancement2 = Action("UseEnhancement2");
        Engine::InputAction& UseEnhancement3 = Action("UseEnhancement3");
        Engine::InputAction& ShowMap = Action("ShowMap");
        /// Shows the scores as long as the key is held.
        Engine::InputAction& ShowScores = Action("ShowScores");
        Engine::InputAction& Quit = Action("Quit");
    };
    /// Buttons of the screens that appear during a match or the tutorial.
    struct GameplayUIActions : Map {
        using Map::Map;
        Engine::InputAction& TakeUIAction = Action("TakeUIAction");
        Engine::InputAction& TakeUIAction_Alternative = Action("TakeUIAction_Alternative");
        Engine::InputAction& SelectLeft = Action("SelectLeft");
        Engine::InputAction& SelectRight = Action("SelectRight");
    };
    struct DialogueActions : Map {
        using Map::Map;
        Engine::InputAction& Select = Action("Select");
    };

    Engine::InputActions Asset;
    MetagameActions Metagame{Asset, "Metagame"};
    GameplayActions Gameplay{Asset, "Gameplay"};
    GameplayUIActions GameplayUI{Asset, "Gameplay-UI"};
    DialogueActions Dialogue{Asset, "Dialogue"};
};

}  // namespace Stratolance
