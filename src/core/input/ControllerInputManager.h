#pragma once

#include <array>

#include "core/input/PlayerInputActions.h"
#include "core/preferences/Settings.h"
#include "libs/singletons/SingleInstance.h"

namespace Stratolance {

class ControllerInputData;

/// The maps of PlayerInputActions.
enum class ActionMap { Dialogue, Metagame, Gameplay, GameplayUI };

/// Decides which of the player's actions can be triggered, and finds gamepads as they come and go. Gamepads are looked
/// for every two seconds, once Initialize has run and while the configuration and the player's settings allow it.
class ControllerInputManager final : public Dravo::AutoCreateManager<ControllerInputManager> {
public:
    /// At each start of the game. Gamepads that are there already are announced anew.
    static void Initialize(const ControllerInputData& controllerInputData);

    bool HasControllerConnected() const { return !deviceList.empty(); }
    /// Of the one used last; None when there is none.
    ControllerType GetConnectedControllerType() const;
    static ControllerType GetConnectedControllerType(const Engine::GamepadInfo& device);
    /// Also when one of several is disconnected: ask HasControllerConnected.
    Engine::Event<> OnControllerConnected, OnControllerDisconnected;

    Stratolance::PlayerInputActions& PlayerInputActions() { return *playerInputActions; }
    ActionMap CurrentActionMap() const { return currentActionMap; }
    /// Enables that map and no other; for gamepads as soon as they are supported.
    void SwitchCurrentActionMap(ActionMap map);
    /// The player's choice. Without support there are no gamepads.
    void ChangeControllerSupportSetting(bool isOn);

    // For those who tell others
    using Devices = std::vector<Engine::GamepadInfo>;
    Engine::Event<const Devices&> OnDevicesConnected, OnDevicesDisconnected;
    /// A text for the player.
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
