/*
 * Notices when gamepads come and go, tells the listeners, and switches the action maps that turn
 * input into actions. OnFrame calls DetectController at intervals, which compares the gamepads
 * found now with deviceList from the last time. SwitchCurrentActionMap remembers the wanted map
 * even while gamepads are off, so it can be enabled later. Both the player's setting and the
 * configuration must allow gamepads, and both detection and enabling check this through
 * IsSupported.
 */
#include "core/input/ControllerInputManager.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/match/ControllerInputData.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {
/// The ControllerType that was detected last. The player may have chosen the signs of another one.
constexpr Preference<int> DetectedControllerType{"detectedControllerType"};

/// Returns the devices in a that are missing in b.
ControllerInputManager::Devices Without(const ControllerInputManager::Devices& a,
                                        const ControllerInputManager::Devices& b) {
    ControllerInputManager::Devices rest;
    std::copy_if(a.begin(), a.end(), std::back_inserter(rest), [&](const auto& device) {
        // Devices are matched by id alone; other differences in their data don't make them count
        // as new.
        return std::none_of(b.begin(), b.end(), [&](const auto& other) { return other.id == device.id; });
    });
    return rest;
}

/// Shows the signs of a new gamepad, unless it is of the same kind as the last one: then the player's own choice
/// remains.
void ChooseSigns(ControllerType type) {
    if (DetectedControllerType == int(type)) return;
    DetectedControllerType = int(type);
    Settings::PreferredControllerType = type;
    Settings::Save();
}

/// Until the configuration is known, it counts as allowing gamepads.
bool IsSupported(bool setting, const ControllerInputData* configuration) {
    return setting && (!configuration || configuration->Enabled());
}

std::string ToastText(const char* key) {
    return "<sprite name=\"icon-controller\"> " + LocalizationManager::GetLocalizedString(key);
}
}  // namespace

void ControllerInputManager::Initialize(const ControllerInputData& controllerInputData) {
    ControllerInputManager* manager = Instance();
    manager->controllerInputData = &controllerInputData;
    // With an empty list, the next detection treats gamepads that are already connected as new and
    // reports them.
    const Devices before = std::exchange(manager->deviceList, {});
    // The next frame adds its time to this and so exceeds the interval, which makes detection run
    // at once instead of after a full wait.
    manager->timeElapsed = UpdateInterval;
    // The new configuration may allow or forbid gamepads, so the map is enabled or disabled again.
    // This must follow the assignment of controllerInputData, which IsSupported reads.
    manager->SwitchCurrentActionMap(manager->currentActionMap);
    // If the configuration forbids gamepads, OnFrame no longer detects any, so the loss of the
    // known ones has to be reported here.
    if (!before.empty() && !controllerInputData.Enabled()) manager->OnControllerDisconnected();
}

void ControllerInputManager::OnCreate() {
    AutoCreateManager::OnCreate();
    // Must exist before SwitchCurrentActionMap is called below, because Maps dereferences it.
    playerInputActions = std::make_unique<Stratolance::PlayerInputActions>(Engine::Input::Of(GetWorld()));
    // This copy is what the later checks use; ChangeControllerSupportSetting keeps it current.
    controllerSupportSetting = Settings::ControllerSupportOn;
    timeElapsed = UpdateInterval;
    SwitchCurrentActionMap(ActionMap::Metagame);
}

void ControllerInputManager::OnFrame() {
    if (!IsSupported(controllerSupportSetting, controllerInputData)) return;
    timeElapsed += GetWorld().Time().Delta();
    if (timeElapsed <= UpdateInterval) return;
    timeElapsed = 0;
    DetectController();
}

void ControllerInputManager::DetectController() {
    Devices found;
    for (const Engine::Gamepad& gamepad : Engine::Input::Of(GetWorld()).Gamepads()) found.push_back(gamepad.info);
    // The list is replaced before any listener is called, so code that asks for the connected
    // devices during an event sees the new state.
    Devices before = std::exchange(deviceList, found);
    if (found.size() < before.size()) {
        OnDevicesDisconnected(Without(before, found));
        OnToast(ToastText("inputDeviceDisconnectedToast"));
        // Going from two gamepads to one leaves the current map enabled; only the loss of the last
        // one disables the maps.
        if (deviceList.empty()) DisableAllActionMaps();
        OnControllerDisconnected();
    } else if (found.size() > before.size()) {
        // Initialize reports these gamepads again.
        const bool isReported = controllerInputData;
        if (isReported) OnDevicesConnected(Without(found, before));
        ChooseSigns(GetConnectedControllerType());
        if (isReported) OnToast(ToastText("inputDeviceConnectedToast"));
        // Enables the current map again, since losing the last gamepad had disabled it.
        SwitchCurrentActionMap(currentActionMap);
        OnControllerConnected();
    }
}

ControllerType ControllerInputManager::GetConnectedControllerType() const {
    const Engine::Gamepad* current = Engine::Input::Of(GetWorld()).CurrentGamepad();
    return HasControllerConnected() && current ? GetConnectedControllerType(current->info) : ControllerType::None;
}

ControllerType ControllerInputManager::GetConnectedControllerType(const Engine::GamepadInfo& device) {
    switch (device.family) {
        case Engine::GamepadFamily::Xbox:
            return ControllerType::Xbox;
        case Engine::GamepadFamily::Playstation:
            return ControllerType::Playstation;
        default:
            return ControllerType::Generic;
    }
}

/// The order is that of ActionMap.
std::array<PlayerInputActions::Map*, 4> ControllerInputManager::Maps() {
    auto& actions = *playerInputActions;
    return {&actions.Dialogue, &actions.Metagame, &actions.Gameplay, &actions.GameplayUI};
}

void ControllerInputManager::SwitchCurrentActionMap(ActionMap map) {
    currentActionMap = map;
    auto* current = Maps().at(size_t(map));
    // Keys follow the current map whether or not gamepads are supported. Enable below, in
    // contrast, is called only if they are.
    for (auto* one : Maps()) one->SetKeysEnabled(one == current);
    DisableAllActionMaps();
    if (IsSupported(controllerSupportSetting, controllerInputData)) current->Enable();
}

void ControllerInputManager::DisableAllActionMaps() {
    for (auto* map : Maps()) map->Disable();
}

void ControllerInputManager::ChangeControllerSupportSetting(bool isOn) {
    controllerSupportSetting = isOn;
    // Turning support on needs no more here: OnFrame resumes detection, finds the connected
    // gamepads missing from the list and enables the map.
    if (isOn) return;
    // Emptied so that gamepads that stay plugged in are found as new when support is turned on
    // again.
    deviceList.clear();
    OnControllerDisconnected();
    DisableAllActionMaps();
}

}  // namespace Stratolance
