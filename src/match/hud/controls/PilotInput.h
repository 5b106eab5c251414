#pragma once

#include "core/input/PlayerInputActions.h"

namespace Stratolance::Match {

/// Reads the devices that steer the player's jet, except touch. Only one device controls the stick at a time: a gamepad
/// or key while it is pressed, otherwise the mouse once it moves. The mouse then starts from the centre, so that its
/// earlier movements don't turn the jet. It keeps the stick while the player doesn't fly, for example after a crash.
class PilotInput {
public:
    enum class Device { None, Gamepad, Keys, Mouse };

    /// Mouse movement from the middle to the stick's edge, as a fraction of the screen's height.
    static constexpr float MouseReach = 0.32f;

    PilotInput(const Engine::Input& input, const PlayerInputActions::GameplayActions& actions)
        : input(input), actions(actions) {}

    /// Call it when a gamepad is connected or disconnected. A connected gamepad steers until the player uses keys or
    /// mouse.
    void SetGamepadConnected(bool value);
    /// Reads the devices; call it once a frame. If flies is false, the stick stays centred. If mouseIsFree is true, the
    /// mouse doesn't steer, because the player needs it for buttons on the HUD or steers with a finger.
    void Update(float seconds, bool flies, bool mouseIsFree);
    /// Centres the stick. A device that is still pushed moves it again in the next update.
    void LetGo() { movementInput = hand = {}; }
    /// Centres the stick if the mouse controls it.
    void LetGoOfMouse() {
        if (device == Device::Mouse) LetGo();
    }

    /// Call it when a finger takes the stick on the screen. The other devices then wait until they are used again.
    void YieldToFinger() {
        device = Device::None;
        LetGo();
    }

    /// Device that the player used last. None at the beginning, or if a finger has steered since.
    Device Used() const { return device; }
    /// Position of the stick: right and up are positive, at most 1 from the middle.
    Engine::Vector2 Stick() const { return movementInput; }
    /// Stick position that corresponds to the mouse movement. Unlike Stick(), doesn't reduce small movements.
    Engine::Vector2 Hand() const { return hand; }
    /// Position of a gamepad's throttle, from -1 to 1.
    float Lever() const { return leverInput; }
    /// Distance by which keys have moved the lever in this frame.
    float LeverStep() const { return leverStep; }

private:
    void ChooseDevice();
    bool GamepadIsPushed() const;
    Engine::Vector2 WantedStick() const;

    const Engine::Input& input;
    const PlayerInputActions::GameplayActions& actions;
    Device device = Device::None;
    bool hasGamepad = false;
    /// True if the mouse controlled the stick in the last update.
    bool mouseSteered = false;
    Engine::Vector2 movementInput, hand;
    /// Movement of the mouse in about the last tenth of a second, in pixels. Zero while the mouse may not steer.
    Engine::Vector2 recentMouse;
    float leverInput = 0, leverStep = 0;
};

}  // namespace Stratolance::Match
