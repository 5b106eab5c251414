#include "screens/hangar/scene/CameraFocusManager.h"

#include "core/audio/AudioManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<CameraFocusManager> registered;
/// The scene's camera leaves it out.
constexpr int UnseenLayer = 31;
constexpr uint32_t ThereSound = AudioEvents::CameraForth, BackSound = AudioEvents::CameraBack;
}  // namespace

void CameraFocusManager::Describe(Engine::Fields& fields) {
    fields("hangarCamera", hangarCamera)("upgradeCamera", upgradeCamera);
    fields("lootboxInventoryCamera", lootboxInventoryCamera);
    fields("lootboxInventoryWithSlot5Camera", lootboxInventoryWithSlot5Camera);
    fields("customizationsCamera", customizationsCamera)("screenshotCamera", screenshotCamera);
    fields("shelf", shelf)("transitionTime", transitionTime)("animationCurve", animationCurve);
}

void CameraFocusManager::OnStart() {
    ChangeFocusToHangar();
}

void CameraFocusManager::FocusOnHangar(bool withShelf) {
    hangarHasShelf = withShelf;
    ChangeFocusTo(*hangarCamera);
    hangarCamera->ResetFov();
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
    lootboxInventoryCamera->SetupCamera();
}

void CameraFocusManager::ChangeFocusToLootboxInventoryWithSlot5() {
    ChangeFocusTo(*lootboxInventoryWithSlot5Camera);
    lootboxInventoryWithSlot5Camera->SetupCamera();
}

void CameraFocusManager::ChangeFocusToScreenshotView() {
    screenshotCamera->GoOnFrom(*hangarCamera);
    ChangeFocusTo(*screenshotCamera);
}

void CameraFocusManager::ChangeFocusTo(MovableCamera& target) {
    if (!states.empty()) {
        if (states.back().camera.Get() == &target) return;
        states.back().View().Transitioning = true;
    }
    StopRoutine(recovering);
    const auto known =
        std::find_if(states.begin(), states.end(), [&](const State& state) { return state.camera.Get() == &target; });
    if (known != states.end()) {
        states.erase(known + 1, states.end());
        AudioManager::SendAudioEvent(BackSound);
        recovering = StartRoutine(Recover(states.back()));
        return;
    }
    if (!states.empty()) {
        states.back().position = Owner().Position();
        states.back().rotation = Owner().Rotation();
        AudioManager::SendAudioEvent(ThereSound);
    }
    states.push_back({&target, {}, {}});
    Get<Engine::Camera>()->nearPlane = states.back().View().NearClipPlane();
    Activate(states.back());
}

void CameraFocusManager::Activate(const State& state) {
    for (MovableCamera* camera : std::initializer_list<MovableCamera*>{
             hangarCamera.Get(), upgradeCamera.Get(), lootboxInventoryCamera.Get(),
             lootboxInventoryWithSlot5Camera.Get(), customizationsCamera.Get(), screenshotCamera.Get()}) {
        if (camera) camera->SetEnabled(camera == state.camera.Get());
    }
    state.View().Transitioning = false;
    const auto* now = state.camera.Get();
    const bool takesPictures = now == customizationsCamera.Get() || now == screenshotCamera.Get();
    ShowShelf(now == hangarCamera.Get() ? hangarHasShelf : !takesPictures);
}

void CameraFocusManager::ShowShelf(bool visible) {
    for (auto& entity : shelf) entity->SetLayer(visible ? 0 : UnseenLayer, true);
}

Engine::Routine CameraFocusManager::Recover(State state) {
    state.View().Transitioning = true;
    auto& camera = *Get<Engine::Camera>();
    const Engine::Vector3 from = Owner().Position();
    const Engine::Quaternion fromRotation = Owner().Rotation();
    for (float time = 0; time < transitionTime; time += GetWorld().Time().Delta()) {
        const float share = animationCurve.At(time / transitionTime);
        MovableCamera::Place(camera, Lerp(from, state.position, share), Lerp(fromRotation, state.rotation, share),
                             state.View().Offset());
        if (time > transitionTime / 2) camera.nearPlane = state.View().NearClipPlane();
        co_await Engine::NextFrame();
    }
    Activate(state);
}

}  // namespace Stratolance
