#include "screens/hangar/scene/FocusCameras.h"

#include "engine/input/Input.h"
#include "engine/ui/text/ContentText.h"
#include "screens/hangar/scene/HangarRoom.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarCamera, ScreenshotCamera, UpgradeCamera, CustomizationsCamera,
                                 LootboxInventoryCamera>
    registered;
/// Degrees a frame that a finger can turn the view.
constexpr float FastestTurn = 30;
/// Degrees a second with a gamepad's stick fully pushed.
constexpr float StickSpeed = 110;
/// Of the picture, for each metre by which an aircraft is longer than the places were made for.
constexpr Engine::Vector3 BackForLength{0, 0, 0.55f};

/// How little room the panels of a screen leave between them: 1 at 16:9, 0 from 20:9 on.
float Narrowness(const Engine::Camera& camera) {
    constexpr float Narrow = 16.0f / 9, Wide = 20.0f / 9;
    return Engine::Clamp01((Wide - camera.Aspect()) / (Wide - Narrow));
}
}  // namespace

using Engine::Curve, Engine::Entity, Engine::Quaternion, Engine::Ref, Engine::Routine, Engine::Vector3;

// MovableCamera

void MovableCamera::Describe(Engine::Fields& fields) {
    fields("nearPlane", nearPlane)("delta", delta)("animationCurve", animationCurve)("camOffset", camOffset);
    fields("jet", jet);
}

float MovableCamera::JetLongerBy() const {
    constexpr float Usual = 13;
    return jet ? std::max(jet->Length() - Usual, 0.0f) : 0;
}

void MovableCamera::Place(Engine::Camera& camera, Vector3 position, Quaternion rotation, Vector3 offset) {
    camera.Owner().SetPlace(position, rotation);
    camera.SetView(std::nullopt);
    if (offset != Vector3()) camera.SetView(Engine::Matrix4::Translation(offset) * camera.View());
}

Routine MovableCamera::MoveCamera(Ref<Entity> to) {
    if (!to || !cameraObject) co_return;
    const Vector3 fromPosition = Owner().Position(), toPosition = to->Position();
    const Quaternion fromRotation = Owner().Rotation(), toRotation = to->Rotation();
    for (float time = 0; time < delta; time += GetWorld().Time().Delta()) {
        const float share = animationCurve.At(time / delta);
        Place(*cameraObject, Lerp(fromPosition, toPosition, share), Lerp(fromRotation, toRotation, share), camOffset);
        co_await Engine::NextFrame();
    }
    Place(*cameraObject, toPosition, toRotation, camOffset);
}

Routine MovableCamera::ChangeCameraFov(float to) {
    const float from = cameraObject->fieldOfView;
    for (float time = 0; time < delta; time += GetWorld().Time().Delta()) {
        cameraObject->fieldOfView = Engine::Lerp(from, to, animationCurve.At(time / delta));
        co_await Engine::NextFrame();
    }
    cameraObject->fieldOfView = to;
}

// OrbitableCamera

void OrbitableCamera::Describe(Engine::Fields& fields) {
    MovableCamera::Describe(fields);
    fields("distanceMin", distanceMin)("distanceMax", distanceMax)("yMinLimit", yMinLimit)("yMaxLimit", yMaxLimit);
    fields("yMinOffset", yMinOffset)("drag", drag)("zoom", zoom)("posOffset", posOffset);
    fields("visualOffset", visualOffset);
}

float OrbitableCamera::ClampPitch(float pitch) const {
    return std::clamp(pitch, yMinLimit + yMinOffset, yMaxLimit);
}

void OrbitableCamera::SetTarget(Entity& newTarget) {
    target = &newTarget;
    currentPitch = targetPitch = ClampPitch(yMinLimit);
    currentYaw = targetYaw = 0;
}

void OrbitableCamera::CopyOrbitableParams(const OrbitableCamera& other) {
    target = other.target;
    currentPitch = targetPitch = other.currentPitch;
    currentYaw = targetYaw = other.currentYaw;
    stepBack = other.stepBack;
}

void OrbitableCamera::SetOrbit(float yaw, float pitch) {
    targetPitch = ClampPitch(pitch);
    targetYaw = yaw;
}

void OrbitableCamera::FollowOrbit() {
    if (!target || !cameraObject) return;
    const float follow = std::clamp(GetWorld().Time().Delta() * drag, 0.f, 1.f);
    const auto turn = [&](float& current, float goal) {
        const float way = Engine::Repeat(goal - current, 360);
        current += follow * (way > 180 ? way - 360 : way);
    };
    turn(currentPitch, targetPitch);
    turn(currentYaw, targetYaw);
    const float height =
        zoom ? std::clamp((currentPitch - yMinLimit) / std::max(yMaxLimit - yMinLimit, 1.f), 0.f, 1.f) : 1;
    const Quaternion rotation = Quaternion::Euler(currentPitch, currentYaw, 0);
    const Vector3 away = rotation * Vector3{0, 0, -Engine::Lerp(distanceMin, distanceMax, height) - stepBack};
    Place(*cameraObject, target->Position() + away + posOffset, rotation, visualOffset);
}

// HangarCamera

void HangarCamera::Describe(Engine::Fields& fields) {
    OrbitableCamera::Describe(fields);
    fields("initialCamRotation", initialCamRotation)("initialCamHeight", initialCamHeight)("touchDrag", touchDrag);
    fields("cameraTarget", cameraTarget)("fovMin", fovMin)("fovMax", fovMax);
    fields("deltaTimeToTransition", deltaTimeToTransition)("allowAutoOrbit", allowAutoOrbit);
    fields("autoOrbitDelay", autoOrbitDelay);
}

void HangarCamera::OnStart() {
    SetTarget(*cameraTarget);
    SetOrbit(initialCamRotation, initialCamHeight);
    currentYaw = targetYaw;
    currentPitch = targetPitch;
    fov = cameraObject->fieldOfView;
}

void HangarCamera::OnLateFrame() {
    if (Transitioning) return;
    MakeRoomForJet();
    FollowOrbit();
    StayInTheHall();
    cameraObject->nearPlane = nearPlane;
    const float seconds = GetWorld().Time().Delta();
    const auto& fingers = touchDrag->Fingers();
    if (fingers.size() >= 2) {
        Pinch(fingers[0], fingers[1]);
    } else if (fingers.size() == 1) {
        Turn({2 * fingers[0].inputDelta.x, fingers[0].inputDelta.y});
    } else if (const Engine::Gamepad* gamepad = Engine::Input::Current().CurrentGamepad()) {
        const Engine::Vector2 stick = gamepad->sticks[size_t(Engine::GamepadStick::RightStick)];
        if (Length(stick) > 0.2f) Turn(stick * (StickSpeed * seconds));
    }
    const Engine::MouseState& mouse = Engine::Input::Current().Mouse();
    if (mouse.scroll.y != 0 && !TouchDrag::UIClick(mouse.position)) Zoom(mouse.scroll.y);
    idleTimer += seconds;
    if (!allowAutoOrbit || idleTimer <= autoOrbitDelay) return;
    SetOrbit(targetYaw + seconds, targetPitch);
}

void HangarCamera::MakeRoomForJet() {
    constexpr float ForAMetre = 0.6f;
    if (!jet || jet->Length() == 0) return;
    // Who reads from the right has the chat where the nose points to.
    const float moreWhereNarrow = Engine::ReadsFromRight(GetWorld()) ? 0.45f : 0.25f;
    const float wanted = JetLongerBy() * (ForAMetre + moreWhereNarrow * Narrowness(*cameraObject));
    const float share = std::exchange(hasSeenJet, true) ? std::min(1.0f, drag * GetWorld().Time().Delta()) : 1;
    stepBack = Engine::Lerp(stepBack, wanted, share);
}

void HangarCamera::StayInTheHall() {
    const Engine::Matrix4 eye = Inverse(cameraObject->View());
    const Vector3 forward = Normalized(eye.Axis(2));
    const float away = Dot(cameraTarget->Position() - eye.Position(), forward);
    float nearer = 0;
    while (nearer < away / 2 && !HangarRoom::Holds(eye.Position() + forward * nearer)) nearer += 0.1f;
    if (nearer > 0) cameraObject->SetView(Engine::Matrix4::Translation({0, 0, -nearer}) * cameraObject->View());
    const float half = std::tan(fov / 2 * Engine::DegreesToRadians) * away / (away - nearer);
    cameraObject->fieldOfView = 2 * std::atan(half) * Engine::RadiansToDegrees;
}

void HangarCamera::Turn(Engine::Vector2 delta) {
    SetOrbit(targetYaw + std::clamp(delta.x, -FastestTurn, FastestTurn),
             targetPitch - std::clamp(delta.y, -FastestTurn, FastestTurn));
    idleTimer = 0;
}

void HangarCamera::Pinch(const TouchDrag::Finger& first, const TouchDrag::Finger& second) {
    const float before = Length(first.lastPosition - second.lastPosition);
    const float after = Length(first.lastPosition + first.inputDelta - second.lastPosition - second.inputDelta);
    const float range = std::max(fovMax - fovMin, 0.1f);
    fov = std::clamp(fov + (before - after) * std::abs(range - fov) / (2 * range), fovMin, fovMax);
}

void HangarCamera::Zoom(float steps) {
    constexpr float DegreesAStep = 2;
    fov = std::clamp(fov - steps * DegreesAStep, fovMin, fovMax);
}

void HangarCamera::ResetFov() {
    // Also while another view still has the camera: its object runs the routine.
    StopRoutine(fovChange);
    fovChange = StartRoutine(EaseFov());
}

Routine HangarCamera::EaseFov() {
    const Curve curve = Curve::EaseInOut(0, 0, deltaTimeToTransition, 1);
    const float from = Enabled() ? fov : cameraObject->fieldOfView;
    for (float time = 0; time < deltaTimeToTransition; time += GetWorld().Time().Delta()) {
        cameraObject->fieldOfView = fov = Engine::Lerp(from, fovMax, curve.At(time));
        co_await Engine::NextFrame();
    }
    cameraObject->fieldOfView = fov = fovMax;
}

void HangarCamera::ChangeVisualState(Vector3 to) {
    StopRoutine(offsetChange);
    offsetChange = StartRoutine(EaseOffset(to));
}

Routine HangarCamera::EaseOffset(Vector3 to) {
    const Curve curve = Curve::EaseInOut(0, 0, deltaTimeToTransition, 1);
    const Vector3 from = visualOffset;
    for (float time = 0; time < deltaTimeToTransition; time += GetWorld().Time().Delta()) {
        visualOffset = Lerp(from, to, curve.At(time));
        co_await Engine::NextFrame();
    }
    visualOffset = to;
}

// ScreenshotCamera

void ScreenshotCamera::GoOnFrom(const HangarCamera& other) {
    CopyOrbitableParams(other);
    fov = other.Fov();
}

// UpgradeCamera

void UpgradeCamera::Describe(Engine::Fields& fields) {
    MovableCamera::Describe(fields);
    fields("narrowOffset", narrowOffset);
}

void UpgradeCamera::SetPartView(const std::string& partName) {
    const auto find = [&](const char* group) {
        Entity* all = GetWorld().FindEntity(group);
        return all ? all->Find(partName) : nullptr;
    };
    if (currentExtraPart) currentExtraPart->SetActive(false);
    currentExtraPart = find("ExtraViewProps");
    if (currentExtraPart) currentExtraPart->SetActive(true);
    if (!wideOffset) wideOffset = camOffset;
    camOffset = *wideOffset + narrowOffset * Narrowness(*cameraObject) + BackForLength * JetLongerBy();
    // Beside the list of parts, which stands where the player begins to read
    if (Engine::ReadsFromRight(GetWorld())) camOffset.x = -camOffset.x;
    StopRoutine(move);
    move = StartRoutine(MoveCamera(Ref<Entity>(find("ViewPositions"))));
}

// CustomizationsCamera

void CustomizationsCamera::Describe(Engine::Fields& fields) {
    MovableCamera::Describe(fields);
    fields("targetDecals", targetDecals)("targetPaintJobs", targetPaintJobs)("fov", fov);
    fields("decalsBesideRightPanel", decalsBesideRightPanel)("paintJobsBesideRightPanel", paintJobsBesideRightPanel);
}

void CustomizationsCamera::Show(Ref<Entity> besideLeftPanel, Ref<Entity> besideRightPanel) {
    camOffset = BackForLength * JetLongerBy();
    StopRoutine(move);
    StopRoutine(fovChange);
    move = StartRoutine(MoveCamera(Engine::ReadsFromRight(GetWorld()) ? besideRightPanel : besideLeftPanel));
    fovChange = StartRoutine(ChangeCameraFov(fov));
}

// LootboxInventoryCamera

void LootboxInventoryCamera::Describe(Engine::Fields& fields) {
    MovableCamera::Describe(fields);
    fields("target", target)("fieldOfViewMultiplier", fieldOfViewMultiplier);
}

float LootboxInventoryCamera::FieldOfView() const {
    return fieldOfViewMultiplier / cameraObject->Aspect();
}

void LootboxInventoryCamera::SetupCamera() {
    StopRoutine(move);
    StopRoutine(fovChange);
    move = StartRoutine(MoveCamera(target));
    fovChange = StartRoutine(ChangeCameraFov(FieldOfView()));
}

}  // namespace Stratolance
