#pragma once

#include "core/input/PlayerInputActions.h"

namespace Stratolance::Match {

/// Reads what steers the player's jet besides a finger on the screen. One device holds the stick at a time: a gamepad
/// or a key for as long as it is pushed, otherwise the mouse. The mouse begins in the middle whenever it takes the
/// stick, so nothing that it did before, or while the player didn't fly, turns the jet.
class PilotInput {
public:
    enum class Device { None, Gamepad, Keys, Mouse };

    /// Distance that the mouse moves from the middle to the stick's edge, as a share of the screen's height.
    static constexpr float MouseReach = 0.32f;

    PilotInput(const Engine::Input& input, const PlayerInputActions::GameplayActions& actions)
        : input(input), actions(actions) {}

    /// A gamepad flies as soon as it is connected, until the player touches keys or mouse.
    void SetGamepadConnected(bool value);
    /// Reads the devices; call it once a frame. mouseIsFree: the player needs the mouse for buttons on the display.
    void Update(float seconds, bool flies, bool mouseIsFree);
    /// Puts the stick in the middle. Whatever is still pushed takes it again with the next update.
    void LetGo() { movementInput = hand = {}; }
    /// Does the same, but only if the mouse holds the stick.
    void LetGoOfMouse() {
        if (device == Device::Mouse) LetGo();
    }

    /// The device that the player has touched last. None at the beginning.
    Device Used() const { return device; }
    /// Position of the stick: to the right and up, at most 1 from the middle.
    Engine::Vector2 Stick() const { return movementInput; }
    /// Where the mouse holds the stick. Stick() makes small movements smaller.
    Engine::Vector2 Hand() const { return hand; }
    /// Position of a gamepad's throttle, from -1 to 1.
    float Lever() const { return leverInput; }
    /// How far keys have moved the lever in this frame.
    float LeverStep() const { return leverStep; }

private:
    void ChooseDevice(bool mouseMaySteer);
    bool GamepadIsPushed() const;
    Engine::Vector2 WantedStick() const;

    const Engine::Input& input;
    const PlayerInputActions::GameplayActions& actions;
    Device device = Device::None;
    bool hasGamepad = false;
    Engine::Vector2 movementInput, hand;
    float leverInput = 0, leverStep = 0;
};

}  // namespace Stratolance::Match
