/*
 * Puts one of the hangar's views in charge of the camera and hands over to another on request. The
 * public methods lead to ChangeFocusTo, which keeps the path of views and starts the camera's
 * move, and to Activate, which enables only the chosen view. The hangar and customization methods
 * add their own setup afterwards, which also takes effect if the view was already the current one.
 */
#include "screens/hangar/scene/CameraFocusManager.h"

#include "core/audio/AudioManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<CameraFocusManager> registered;
/// A layer that the scene's camera doesn't render.
constexpr int UnseenLayer = 31;
constexpr uint32_t ThereSound = AudioEvents::CameraForth, BackSound = AudioEvents::CameraBack;
}  // namespace

void CameraFocusManager::Describe(Engine::Fields& fields) {
    fields("hangarCamera", hangarCamera)("upgradeCamera", upgradeCamera);
    fields("lootboxInventoryCamera", lootboxInventoryCamera);
    fields("lootboxInventoryWithSlot5Camera", lootboxInventoryWithSlot5Camera);
    fields("customizationsCamera", customizationsCamera)("screenshotCamera", screenshotCamera);
    fields("shelf", shelf)("transitionTime", transitionTime);
}

void CameraFocusManager::OnStart() {
    ChangeFocusToHangar();
}

void CameraFocusManager::FocusOnHangar(bool withShelf) {
    // Must be set before ChangeFocusTo, because Activate reads it.
    hangarHasShelf = withShelf;
    ChangeFocusTo(*hangarCamera);
    hangarCamera->ResetFov();
    // Needed when switching between hangar and aircraft list: both use hangarCamera, so
    // ChangeFocusTo returns early and Activate doesn't run.
    ShowShelf(withShelf);
}

void CameraFocusManager::ChangeFocusToCustomizationsDecal() {
    ChangeFocusTo(*customizationsCamera);
    customizationsCamera->SetupCameraDecal();
}

void CameraFocusManager::ChangeFocusToCustomizationsPaintJob() {
    ChangeFocusTo(*customizationsCamera);
    customizationsCamera->SetupCameraPaintJob();
}

void CameraFocusManager::ChangeFocusToLootboxInventory() {
    ChangeFocusTo(*lootboxInventoryCamera);
}

void CameraFocusManager::ChangeFocusToLootboxInventoryWithSlot5() {
    ChangeFocusTo(*lootboxInventoryWithSlot5Camera);
}

void CameraFocusManager::ChangeFocusToScreenshotView() {
    // Only a newly opened view takes over the hangar's angle. It has to happen before
    // ChangeFocusTo, which enables the view and would make this check fail.
    if (!screenshotCamera->Enabled()) screenshotCamera->GoOnFrom(*hangarCamera);
    ChangeFocusTo(*screenshotCamera);
}

void CameraFocusManager::ChangeFocusTo(MovableCamera& target) {
    if (!states.empty() && states.back() == &target) return;
    const bool isFirst = states.empty();
    const auto known = std::ranges::find(states, &target);
    const bool returns = known != states.end();
    if (returns) {
        // Going back drops everything after the view: from hangar, upgrades, screenshot back to
        // hangar, only hangar is left.
        states.erase(known + 1, states.end());
    } else {
        states.push_back(&target);
    }
    Activate(target);
    // The first view has nothing to come from, so it appears without sound or movement.
    if (isFirst) return;
    AudioManager::SendAudioEvent(returns ? BackSound : ThereSound);
    target.Transitioning = returns;
    target.MoveCamera(returns ? transitionTime : target.delta);
}

void CameraFocusManager::Activate(const MovableCamera& view) {
    for (MovableCamera* camera : std::initializer_list<MovableCamera*>{
             hangarCamera.Get(), upgradeCamera.Get(), lootboxInventoryCamera.Get(),
             lootboxInventoryWithSlot5Camera.Get(), customizationsCamera.Get(), screenshotCamera.Get()}) {
        // Views that aren't set are skipped.
        if (camera) camera->SetEnabled(camera == &view);
    }
    const bool takesPictures = &view == customizationsCamera.Get() || &view == screenshotCamera.Get();
    ShowShelf(&view == hangarCamera.Get() ? hangarHasShelf : !takesPictures);
}

void CameraFocusManager::ShowShelf(bool visible) {
    // The entities stay active and only change their layer. Showing them puts them on layer 0,
    // whichever layer they had before.
    for (auto& entity : shelf) entity->SetLayer(visible ? 0 : UnseenLayer, true);
}

}  // namespace Stratolance
