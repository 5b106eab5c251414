/*
 * Computes where the hangar's camera stands in each view and moves it there. In every late frame,
 * MovableCamera asks the view for its Goal, blends towards it while a move is running and writes
 * the result to the camera. The orbiting views first let their angles glide to the wanted ones,
 * and player input changes only those wanted angles and the field of view. Goals are computed anew
 * each frame, so a move also follows a goal that changes on the way.
 */
#include "screens/hangar/scene/FocusCameras.h"

#include "core/preferences/Settings.h"
#include "engine/input/Input.h"
#include "engine/ui/Screen.h"
#include "engine/ui/text/ContentText.h"
#include "screens/hangar/scene/HangarRoom.h"
#include "screens/hangar/scene/TurnsView.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarCamera, ScreenshotCamera, UpgradeCamera, CustomizationsCamera,
                                 LootboxInventoryCamera>
    registered;
/// The most degrees per second by which a finger can turn the view.
constexpr float FastestTurn = 1800;
/// Degrees per second with a fully pushed stick of a gamepad.
constexpr float StickSpeed = 110;
/// Shift of the picture for each metre by which an aircraft is longer than those for which the views were designed.
constexpr Engine::Vector3 BackForLength{0, 0, 0.55f};

/// Returns how little room a screen's panels leave between them: 1 at 16:9, 0 from 20:9.
float Narrowness(const Engine::Camera& camera) {
    constexpr float Narrow = 16.0f / 9, Wide = 20.0f / 9;
    // An aspect of 2:1 gives 0.5. Screens narrower than 16:9 stay at 1.
    return Engine::Clamp01((Wide - camera.Aspect()) / (Wide - Narrow));
}
}  // namespace

using Engine::Curve, Engine::Entity, Engine::Quaternion, Engine::Ref, Engine::Routine, Engine::Vector3;

// Viewpoint

Viewpoint Viewpoint::Of(const Engine::Camera& camera) {
    return {camera.Owner().Position(), camera.Owner().Rotation(), camera.fieldOfView, camera.nearPlane};
}

void Viewpoint::ApplyTo(Engine::Camera& camera) const {
    camera.Owner().SetPlace(position, rotation);
    camera.fieldOfView = fieldOfView;
    camera.nearPlane = nearPlane;
}

Viewpoint Viewpoint::WithPictureShifted(Vector3 offset) const {
    // Moving the eye one way shifts the picture the other way. A positive z therefore moves the
    // eye back, along its own axes and not the world's.
    return {position - rotation * offset, rotation, fieldOfView, nearPlane};
}

Viewpoint Lerp(const Viewpoint& a, const Viewpoint& b, float t) {
    const Quaternion &from = a.rotation, &to = b.rotation;
    // Blends the four components and restores the length. Both rotations must have the same sign,
    // which OnLateFrame ensures: halfway between q and -q, the same rotation, all components would
    // be 0.
    const Quaternion rotation = Normalized(Quaternion{Engine::Lerp(from.x, to.x, t), Engine::Lerp(from.y, to.y, t),
                                                      Engine::Lerp(from.z, to.z, t), Engine::Lerp(from.w, to.w, t)});
    return {Lerp(a.position, b.position, t), rotation, Engine::Lerp(a.fieldOfView, b.fieldOfView, t),
            Engine::Lerp(a.nearPlane, b.nearPlane, t)};
}

/// Moves a camera that would be outside of the hall forward, and widens its view so that things at this distance don't
/// look larger.
static Viewpoint InsideHall(Viewpoint eye, float distance) {
    constexpr int Halvings = 12;
    constexpr float Closest = 0.9f;  // share of the distance after which the camera is inside for certain
    // distance must be positive. It is measured along the view direction to the thing that should
    // keep its size.
    if (HangarRoom::Holds(eye.position)) return eye;
    const Vector3 forward = eye.rotation * Vector3{0, 0, 1};
    float outside = 0, inside = Closest * distance;
    // Halves the stretch between a point outside and one inside. After 12 steps it is 0.9 *
    // distance / 4096 long, about 3 mm at 14 m.
    for (int i = 0; i < Halvings; ++i) {
        const float middle = (outside + inside) / 2;
        (HangarRoom::Holds(eye.position + forward * middle) ? inside : outside) = middle;
    }
    // Uses the inner end of the stretch, so the eye never lands on the outer side. At least a
    // tenth of the distance remains, which keeps the division below away from 0.
    eye.position = eye.position + forward * inside;
    // The visible width at this distance stays the same. At 60 degrees, moving 2 m of 10 m forward
    // multiplies the tangent by 1.25 and gives about 71.6 degrees.
    const float half = std::tan(eye.fieldOfView / 2 * Engine::DegreesToRadians) * distance / (distance - inside);
    eye.fieldOfView = 2 * std::atan(half) * Engine::RadiansToDegrees;
    return eye;
}

// MovableCamera

void MovableCamera::Describe(Engine::Fields& fields) {
    fields("nearPlane", nearPlane)("delta", delta)("animationCurve", animationCurve)("camOffset", camOffset);
    fields("jet", jet);
}

void MovableCamera::MoveCamera(float seconds) {
    if (!cameraObject) return;
    const Viewpoint from = Viewpoint::Of(*cameraObject);
    // Starts from where the camera is now, so a move can replace an unfinished one without a jump.
    // The start's rotation serves as the first goal to compare signs with.
    move = Move{from, from.rotation, seconds};
}

void MovableCamera::OnLateFrame() {
    if (!cameraObject) return;
    // Comes before Goal, which uses jetLongerBy in several views.
    FollowJet();
    Viewpoint seen = Goal();
    if (move) {
        move->time += GetWorld().Time().Delta();
        // A duration of 0 arrives in the first frame, so the division below is never reached with
        // it.
        const bool arrived = move->time >= move->duration;
        // The move begins on the shorter way and stays on it, even if the goal turns past the opposite of the start.
        Quaternion& goal = seen.rotation;
        // A quaternion and its negative are the same rotation, but blending towards one or the
        // other turns opposite ways. Comparing with the last frame's goal keeps the sign steady.
        if (Dot(move->goal, goal) < 0) goal = {-goal.x, -goal.y, -goal.z, -goal.w};
        move->goal = goal;
        if (!arrived) seen = OnTheWay(seen, animationCurve.At(move->time / move->duration));
        if (arrived) move.reset();
    }
    // Ends together with the move. It is never switched on here.
    Transitioning = Transitioning && move;
    seen.ApplyTo(*cameraObject);
}

Viewpoint MovableCamera::OnTheWay(const Viewpoint& goal, float share) {
    const Viewpoint& from = move->from;
    Viewpoint eye = Lerp(from, goal, share);
    if (!jet) return eye;
    const Vector3 aircraft = jet->Owner().Position();
    const auto forward = [](const Viewpoint& one) { return one.rotation * Vector3{0, 0, 1}; };
    const auto distance = [&](const Viewpoint& one) { return Dot(aircraft - one.position, forward(one)); };
    // Distances are measured along the view direction, so a negative one means that the aircraft
    // is behind the camera.
    const float before = distance(from), after = distance(goal);
    // Decided once for each move, in its first frame, so that the path can't change its kind
    // halfway.
    if (!move->isAround) move->isAround = before > 0 && after > 0;
    if (!*move->isAround) return eye;
    // Blends the point looked at and the distance to it instead of the eye's position. Between two
    // views from opposite sides, 10 m away each, a straight path would run through the aircraft,
    // while this one stays 10 m away.
    const Vector3 seen = Lerp(from.position + forward(from) * before, goal.position + forward(goal) * after, share);
    const float away = Engine::Lerp(before, after, share);
    eye.position = seen - forward(eye) * away;
    return InsideHall(eye, away);
}

void MovableCamera::FollowJet() {
    constexpr float Usual = 13, SharePerSecond = 4;
    if (!jet || jet->Length() == 0) return;
    // The first known length applies at once. Later changes ease in, by about 7% of the rest per
    // frame at 60 frames per second.
    const float share = std::exchange(knowsJet, true) ? SharePerSecond * GetWorld().Time().Delta() : 1;
    // Only the part above 13 m counts: an aircraft of 16 m gives 3, one of 10 m gives 0.
    jetLongerBy = Engine::Lerp(jetLongerBy, std::max(jet->Length() - Usual, 0.0f), share);
}

Viewpoint MovableCamera::SeenFrom(const Ref<Entity>& place, float fieldOfView) const {
    if (!place) return Viewpoint::Of(*cameraObject);
    constexpr float LowestEye = 0.8f, ToAircraft = 14;
    const Viewpoint there{place->Position(), place->Rotation(), fieldOfView, NearClipPlane()};
    Viewpoint eye = there.WithPictureShifted(Offset());
    const float missing = LowestEye - eye.position.y;
    if (missing <= 0) return eye;
    // The floor leaves too little room to shift the picture upwards, so the camera looks down instead.
    eye.position.y = LowestEye;
    // Turns down by the angle that the missing height has at 14 m: 0.7 m gives about 2.9 degrees.
    eye.rotation = eye.rotation * Quaternion::Euler(std::atan(missing / ToAircraft) * Engine::RadiansToDegrees, 0, 0);
    return eye;
}

// OrbitableCamera

void OrbitableCamera::Describe(Engine::Fields& fields) {
    MovableCamera::Describe(fields);
    fields("distanceMin", distanceMin)("distanceMax", distanceMax)("yMinLimit", yMinLimit)("yMaxLimit", yMaxLimit);
    fields("yMinOffset", yMinOffset)("drag", drag)("zoom", zoom)("posOffset", posOffset);
    fields("visualOffset", visualOffset);
}

float OrbitableCamera::ClampPitch(float pitch) const {
    // yMinLimit + yMinOffset must not exceed yMaxLimit, as std::clamp requires.
    return std::clamp(pitch, yMinLimit + yMinOffset, yMaxLimit);
}

void OrbitableCamera::SetTarget(Entity& newTarget) {
    target = &newTarget;
    // Sets current and wanted angles alike, so the view jumps to the new target's lowest angle
    // without gliding.
    currentPitch = targetPitch = ClampPitch(yMinLimit);
    currentYaw = targetYaw = 0;
}

void OrbitableCamera::CopyOrbitableParams(const OrbitableCamera& other) {
    target = other.target;
    // Takes the other view's current angles for both, so the rest of its glide is dropped and the
    // picture stands still.
    currentPitch = targetPitch = other.currentPitch;
    currentYaw = targetYaw = other.currentYaw;
}

void OrbitableCamera::SetOrbit(float yaw, float pitch) {
    // Changes only the wanted angles. OnLateFrame brings the current ones after them.
    targetPitch = ClampPitch(pitch);
    targetYaw = Engine::Repeat(yaw, 360);
}

void OrbitableCamera::OnLateFrame() {
    // The limit of 1 keeps a long frame from overshooting the goal.
    const float follow = std::clamp(GetWorld().Time().Delta() * drag, 0.f, 1.f);
    const auto turn = [&](float& current, float goal) {
        const float way = Engine::Repeat(goal - current, 360);
        // Takes the shorter way around: from 350 to 10 degrees it turns by 20, and from 10 to 350
        // by -20.
        current += follow * (way > 180 ? way - 360 : way);
    };
    turn(currentPitch, targetPitch);
    turn(currentYaw, targetYaw);
    // Only the yaw is wrapped. Goal compares the pitch with its limits, and -5 degrees must not
    // become 355.
    currentYaw = Engine::Repeat(currentYaw, 360);
    MovableCamera::OnLateFrame();
}

Viewpoint OrbitableCamera::Goal() const {
    if (!target) return Viewpoint::Of(*cameraObject);
    const float height =
        zoom ? std::clamp((currentPitch - yMinLimit) / std::max(yMaxLimit - yMinLimit, 1.f), 0.f, 1.f) : 1;
    const Quaternion rotation = Quaternion::Euler(currentPitch, currentYaw, 0);
    const Vector3 away = rotation * Vector3{0, 0, -Engine::Lerp(distanceMin, distanceMax, height) - StepBack()};
    const Viewpoint orbit{target->Position() + away + posOffset, rotation, Fov(), NearClipPlane()};
    return orbit.WithPictureShifted(Offset());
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
    // Must follow SetTarget, which resets the angles. Copying the wanted angles to the current
    // ones then avoids a glide at the start.
    SetOrbit(initialCamRotation, initialCamHeight);
    currentYaw = targetYaw;
    currentPitch = targetPitch;
    fov = cameraObject->fieldOfView;
}

void HangarCamera::OnLateFrame() {
    OrbitableCamera::OnLateFrame();
    // While the camera returns to this view, input is ignored, so it can't shift the goal.
    if (!Transitioning) FollowPlayer();
}

void HangarCamera::FollowPlayer() {
    const float seconds = GetWorld().Time().Delta();
    const auto& fingers = touchDrag->Fingers();
    if (fingers.size() >= 2) {
        Pinch(fingers[0], fingers[1]);
    } else if (fingers.size() == 1) {
        // The yaw turns twice as far as the pitch for the same swipe.
        Turn({2 * fingers[0].inputDelta.x, fingers[0].inputDelta.y});
    } else if (const Engine::Gamepad* gamepad = Engine::Input::Current().CurrentGamepad();
               gamepad && Settings::ControllerSupportOn) {
        const Engine::Vector2 stick = gamepad->sticks[size_t(Engine::GamepadStick::RightStick)];
        // Ignores the small deflections of a stick at rest.
        if (Length(stick) > 0.2f) Turn(stick * (StickSpeed * seconds));
    }
    const Engine::Vector2 keys = HeldKeys();
    if (keys != Engine::Vector2{}) Turn(keys * (StickSpeed * seconds));
    const Engine::MouseState& mouse = Engine::Input::Current().Mouse();
    if (mouse.scroll.y != 0 && TurnsView::IsAt(mouse.position)) Zoom(mouse.scroll.y);
    idleTimer += seconds;
    if (!allowAutoOrbit || idleTimer <= autoOrbitDelay) return;
    // Turns by one degree per second. Turn sets idleTimer back, while Pinch and Zoom leave it
    // alone.
    SetOrbit(targetYaw + seconds, targetPitch);
}

float HangarCamera::StepBack() const {
    constexpr float ForAMetre = 0.6f;
    // In languages that are read from right to left, the chat would cover the aircraft's nose.
    const float moreWhereNarrow = Engine::ReadsFromRight(GetWorld()) ? 0.45f : 0.25f;
    // For an aircraft 3 m longer than usual, this is 2.55 m at 16:9, or 3.15 m when read from
    // right to left, and 1.8 m from 20:9.
    return jetLongerBy * (ForAMetre + moreWhereNarrow * Narrowness(*cameraObject));
}

Viewpoint HangarCamera::Goal() const {
    const Viewpoint eye = OrbitableCamera::Goal();
    if (!cameraTarget) return eye;
    // The distance is that to the target along the view direction, so the aircraft keeps its size
    // when the hall's wall forces the eye forward.
    return InsideHall(eye, Dot(cameraTarget->Position() - eye.position, eye.rotation * Vector3{0, 0, 1}));
}

void HangarCamera::Turn(Engine::Vector2 delta) {
    // At 60 frames per second this is 30 degrees a frame.
    const float most = FastestTurn * GetWorld().Time().Delta();
    // Adds to the wanted yaw, not the current one, so input that comes during a glide isn't lost.
    SetOrbit(targetYaw + std::clamp(delta.x, -most, most), targetPitch - std::clamp(delta.y, -most, most));
    idleTimer = 0;
}

void HangarCamera::Pinch(const TouchDrag::Finger& first, const TouchDrag::Finger& second) {
    const float before = Length(first.lastPosition - second.lastPosition);
    const float after = Length(first.lastPosition + first.inputDelta - second.lastPosition - second.inputDelta);
    const float range = fovMax - fovMin;
    // Fingers that move apart make after the larger value, so the field of view shrinks and the
    // aircraft looks larger.
    fov = std::clamp(fov + (before - after) * std::abs(range - fov) / (2 * range), fovMin, fovMax);
}

void HangarCamera::Zoom(float steps) {
    constexpr float DegreesAStep = 2;
    fov = std::clamp(fov - steps * DegreesAStep, fovMin, fovMax);
}

void HangarCamera::ResetFov() {
    // Two of these routines at once would overwrite each other's fov.
    StopRoutine(fovChange);
    fovChange = StartRoutine(EaseFov());
}

Routine HangarCamera::EaseFov() {
    const Curve curve = Curve::EaseInOut(0, 0, deltaTimeToTransition, 1);
    const float from = fov;
    for (float time = 0; time < deltaTimeToTransition; time += GetWorld().Time().Delta()) {
        // Starts from the stored value each time, so a zoom by the player during this routine is
        // overwritten.
        fov = Engine::Lerp(from, fovMax, curve.At(time));
        co_await Engine::NextFrame();
    }
    // The loop ends with a value short of the goal. With a transition time of 0 it doesn't run at
    // all, and this line alone sets the result.
    fov = fovMax;
}

void HangarCamera::ChangeVisualState(Vector3 to) {
    StopRoutine(offsetChange);
    offsetChange = StartRoutine(EaseOffset(to));
}

// Takes its parameter by value, because the routine outlives the call that starts it and a
// reference could dangle.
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
    // With the same angles and field of view, the picture goes on from the hangar view without a
    // turn.
    CopyOrbitableParams(other);
    fov = other.Fov();
}

Engine::Vector2 ScreenshotCamera::HeldKeys() const {
    if (!TurnsView::IsAt(Engine::Screen::Of(GetWorld()).Size() / 2)) return {};  // a popup uses the keys
    const auto axis = [&input = Engine::Input::Of(GetWorld())](Engine::Key low, Engine::Key high) {
        // Opposite keys held together cancel out: 1 - 1 = 0.
        return float(input.Held(high)) - float(input.Held(low));
    };
    return {axis(Engine::Key::LeftArrow, Engine::Key::RightArrow), axis(Engine::Key::DownArrow, Engine::Key::UpArrow)};
}

// UpgradeCamera

void UpgradeCamera::Describe(Engine::Fields& fields) {
    MovableCamera::Describe(fields);
    fields("narrowOffset", narrowOffset)("fov", fov);
}

Vector3 UpgradeCamera::Offset() const {
    Vector3 offset = camOffset + narrowOffset * Narrowness(*cameraObject) + BackForLength * jetLongerBy;
    // Mirrors the offset in languages that are read from right to left, where the list of parts is on the other side.
    if (Engine::ReadsFromRight(GetWorld())) offset.x = -offset.x;
    return offset;
}

void UpgradeCamera::SetPartView(const std::string& partName) {
    const auto find = [&](const char* group) {
        Entity* all = GetWorld().FindEntity(group);
        return all ? all->Find(partName) : nullptr;
    };
    // Hides the old part before showing the new one, so choosing the same part again leaves it
    // visible.
    if (currentExtraPart) currentExtraPart->SetActive(false);
    currentExtraPart = find("ExtraViewProps");
    if (currentExtraPart) currentExtraPart->SetActive(true);
    // An unknown name keeps the previous viewpoint, whereas the extra part is gone by then.
    if (Entity* found = find("ViewPositions")) part = found;
    MoveCamera(delta);
}

// CustomizationsCamera

void CustomizationsCamera::Describe(Engine::Fields& fields) {
    MovableCamera::Describe(fields);
    fields("targetDecals", targetDecals)("targetPaintJobs", targetPaintJobs)("fov", fov);
    fields("decalsBesideRightPanel", decalsBesideRightPanel)("paintJobsBesideRightPanel", paintJobsBesideRightPanel);
}

Vector3 CustomizationsCamera::Offset() const {
    return camOffset + BackForLength * jetLongerBy;
}

void CustomizationsCamera::Show(const Ref<Entity>& besideLeftPanel, const Ref<Entity>& besideRightPanel) {
    // Swaps the viewpoint instead of mirroring the offset as UpgradeCamera does, so both need to
    // be set up in the scene.
    target = Engine::ReadsFromRight(GetWorld()) ? besideRightPanel : besideLeftPanel;
    MoveCamera(delta);
}

// LootboxInventoryCamera

void LootboxInventoryCamera::Describe(Engine::Fields& fields) {
    // Without this call the fields shared by all views, such as delta and camOffset, would be
    // missing here.
    MovableCamera::Describe(fields);
    fields("target", target)("fieldOfViewMultiplier", fieldOfViewMultiplier);
}

}  // namespace Stratolance
