#pragma once

#include <array>

#include "core/input/PlayerInputActions.h"
#include "core/preferences/Settings.h"
#include "libs/singletons/SingleInstance.h"

namespace Stratolance {

class ControllerInputData;

/// The groups of actions in PlayerInputActions.
enum class ActionMap { Dialogue, Metagame, Gameplay, GameplayUI };

/// Decides which of the player's actions are enabled, and detects gamepads that are connected or disconnected. It
/// searches for gamepads every two seconds, unless the configuration or the player's settings turn them off. Gamepads
/// that it finds before Initialize work, but it doesn't report them.
///
/// Instance is null only while the world is destroyed: AppDelegate creates the manager before anything uses it.
class ControllerInputManager final : public Dravo::AutoCreateManager<ControllerInputManager> {
public:
    /// Call it at each start of the game. Gamepads that are connected already are reported again.
    static void Initialize(const ControllerInputData& controllerInputData);

    bool HasControllerConnected() const { return !deviceList.empty(); }
    /// Returns the type of the gamepad that was used last, or None if none is connected.
    ControllerType GetConnectedControllerType() const;
    static ControllerType GetConnectedControllerType(const Engine::GamepadInfo& device);
    /// Raised when the number of gamepads changes. After a disconnection, other gamepads may remain: check
    /// HasControllerConnected.
    Engine::Event<> OnControllerConnected, OnControllerDisconnected;

    Stratolance::PlayerInputActions& PlayerInputActions() { return *playerInputActions; }
    ActionMap CurrentActionMap() const { return currentActionMap; }
    /// Enables this map and disables all others. For gamepads, enables it only if they aren't turned off.
    void SwitchCurrentActionMap(ActionMap map);
    /// Applies the player's setting. Turning it off disconnects all gamepads.
    void ChangeControllerSupportSetting(bool isOn);

    // Like OnControllerConnected and OnControllerDisconnected, but with the affected gamepads.
    using Devices = std::vector<Engine::GamepadInfo>;
    Engine::Event<const Devices&> OnDevicesConnected, OnDevicesDisconnected;
    /// Raised with a message to show to the player.
    Engine::Event<const std::string&> OnToast;

    void OnCreate() override;
    void OnFrame() override;

private:
    static constexpr float UpdateInterval = 2;

    void DetectController();
    void DisableAllActionMaps();
    std::array<Stratolance::PlayerInputActions::Map*, 4> Maps();

    const ControllerInputData* controllerInputData = nullptr;
    float timeElapsed = 0;
    Devices deviceList;
    std::unique_ptr<Stratolance::PlayerInputActions> playerInputActions;
    ActionMap currentActionMap = ActionMap::Metagame;
    bool controllerSupportSetting = false;
};

}  // namespace Stratolance
