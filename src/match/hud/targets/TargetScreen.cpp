/*
 * Draws the part of the flight display that follows targets: reticles, markers on targets in view,
 * arrows toward others, lead indicators and the lock sign. Setup has to come first, since the
 * frame update returns early until there is a jet with visuals and a camera. OnLateFrame then
 * collects the occupied screen areas, places the reticles and goes through the listed targets,
 * keeping one entry per target in marks. Places are renewed per frame, texts and colours in small
 * batches or when a widget newly appears. When a target is disabled, its entry goes and its
 * borrowed widgets return to their pools.
 */
#include "match/hud/targets/TargetScreen.h"

#include <algorithm>

#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/CloudsData.h"
#include "data/match/JetCameraData.h"
#include "engine/render/Camera.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Tween.h"
#include "libs/localization/LocalizationManager.h"
#include "match/hud/feedback/ToastManager.h"
#include "match/hud/units/UnitUtils.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/weapons/MachineGunSystem.h"

namespace Stratolance::Match {

using Engine::Color;
using Engine::Vector2;
using Engine::Vector3;

namespace {
const Engine::RegisterComponents<TargetScreen> registered;

/// Marks enemies that can't be locked on to.
constexpr Color Yellow{1, 0.92156863f, 0.015686275f, 1};
/// Alpha of markers that only show that somebody is there.
constexpr float Faint = 0.2f;
/// Enemies without information, such as turrets, are fully marked up to this distance in metres.
constexpr float NearEnemy = 1200;
/// Distance in metres beyond which markers of enemies without information shrink.
constexpr float TurretDistance = 300;

/// Hides with alpha instead of deactivating: the widget keeps its place in the draw order, which is cheaper.
void Show(Engine::CanvasGroup& group, bool shown) {
    // Writes the alpha only when it differs, since this is called for the same widgets frame after
    // frame.
    if (group.Alpha() != (shown ? 1 : 0)) group.SetAlpha(shown ? 1 : 0);
}

// Builds a pool of clones of original, placed under parent. The create function holds both by
// reference, so they must outlive its use by the pool. A clone is activated once and starts
// hidden; after that, taking and returning it works through its alpha.
template <class Widget>
Framework::Pool::ObjectPool<Engine::Ref<Widget>> MakePool(Widget& original, Engine::Entity& parent) {
    using Element = Engine::Ref<Widget>;
    Framework::Pool::PoolingStrategy<Element> strategy;
    strategy.create = [&original, &parent] {
        // The template keyword is needed because the type of this expression depends on Widget;
        // without it, the < would be read as a comparison.
        Element copy = original.Owner().Clone(&parent).template Get<Widget>();
        copy->Owner().SetActive(true);
        Show(copy->Canvas(), false);
        return copy;
    };
    strategy.onGet = [](Element& widget) { Show(widget->Canvas(), true); };
    strategy.onRelease = [](Element& widget) {
        if (widget) Show(widget->Canvas(), false);
    };
    strategy.destroy = [](Element& widget) {
        if (widget) widget->Owner().Destroy();
    };
    constexpr int Size = TargetScreen::DefaultPoolMaxSize;
    return {std::move(strategy), Size, Size};
}

// Empties the caller's pointer before the pool gets the widget, so a second call does nothing and
// an entry can't return the same widget twice.
template <class Pool, class Widget>
void GiveBack(Pool& pool, Widget*& widget) {
    if (widget) pool.Release(std::exchange(widget, nullptr));
}

void PlaceAt(Engine::Component& widget, Vector2 place) {
    widget.Owner().SetPosition({place.x, place.y, 0});
}
}  // namespace

void OuterArrowConfig::Describe(Engine::Fields& fields) {
    fields("IgnoreDistance", ignoreDistance)("ShowTargetsInSight", showTargetsInSight);
    fields("DistanceFromCenter", distanceFromCenter)("ArrowScale", arrowScale);
    fields("TargetAngleFromPlayer", targetAngleFromPlayer)("HorizontalDistanceScale", horizontalDistanceScale);
}

void TargetScreen::Describe(Engine::Fields& fields) {
    fields("jetAimReticle", jetAimReticle)("jetAimReticleHorizonTransform", jetAimReticleHorizonTransform);
    fields("jetInnerReticle", jetInnerReticle)("aimHit", aimHit)("aimDefault", aimDefault);
    fields("targetFollowContainer", targetFollowContainer)("outerFollowContainer", outerFollowContainer);
    fields("targetFollowTemplate", targetFollowTemplate)("leadIndicatorTemplate", leadIndicatorTemplate);
    fields("outerFollowTemplate", outerFollowTemplate)("outerTargetsRect", outerTargetsRect);
    fields("aimChargeContainer", aimChargeContainer)("aimCharge", aimCharge)("speedLabel", speedLabel);
    fields("speedAbrLabel", speedAbrLabel)("altitudeLabel", altitudeLabel)("altitudeAbrLabel", altitudeAbrLabel);
    fields("compass", compass)("aimFollowShipUis", aimFollowShipUis);
    fields("InSightColor", inSightColor)("AllyColor", allyColor)("ChargingColor", chargingColor);
    fields("ChargedColor", chargedColor)("ReticleColor", reticleColor);
    fields("defaultOuterArrowConfig", defaultOuterArrowConfig);
}

// Setup

void TargetScreen::Setup(RemoteConfigCollection& configs, PlayerJetComponent& playerJet, Engine::Camera& camera,
                         const ToastManager& messages, const Engine::RectTransform& buttons,
                         std::vector<Engine::Ref<const Engine::RectTransform>> others) {
    jet = playerJet.Get<JetSystemsController>();
    ownTarget = playerJet.Get<TargetableComponent>();
    aim = playerJet.Get<TargetComponent>();
    autoShootSystem = playerJet.Get<AutoShootSystem>();
    mainCamera = &camera;
    toasts = &messages;
    weaponButtons = &buttons;
    instruments = std::move(others);
    // The list type is spelled out because the pointers have different classes, from which a plain
    // braced list could not deduce a common one.
    for (const Engine::Component* own : std::initializer_list<const Engine::Component*>{
             compass.Get(), speedAbrLabel.Get(), speedLabel.Get(), altitudeAbrLabel.Get(), altitudeLabel.Get()}) {
        instruments.emplace_back(&Engine::RectTransform::Of(own->Owner()));
    }
    // Both are kept by address and read in later frames without a check, so the data behind
    // configs must outlive the use of this screen.
    cameraData = &configs.PlayerCamera();
    cloudsData = &configs.CloudsData();
    targetFollowsPool = MakePool(*targetFollowTemplate, *targetFollowContainer);
    leadIndicatorsPool = MakePool(*leadIndicatorTemplate, *targetFollowContainer);
    outerTargetFollowsPool = MakePool(*outerFollowTemplate, *outerFollowContainer);
    currentOuterArrowConfig = defaultOuterArrowConfig;
    for (auto& marker : aimFollowShipUis) Show(marker->Canvas(), false);
    speedAbrLabel->SetText(LocalizationManager::GetLocalizedString("speedAbr"));
    altitudeAbrLabel->SetText(LocalizationManager::GetLocalizedString("altitudeAbr"));
    SetReticleColor(reticleColor);
    // Kept apart from subscriptions, because OnDisable clears those and OnEnable would not renew
    // this one.
    bulletHits = playerJet.Get<MachineGunSystem>()->OnBulletHit.Subscribe([this] { HandleBulletHit(); });
}

void TargetScreen::OnEnable() {
    frame = 0;
    subscriptions +=
        TargetableComponent::OnDisabled().Subscribe([this](TargetableComponent& target) { Unmark(target); });
}

// Unmark erases the entry it is given, so working from the back ends the loop without moving other
// entries. The subscription goes first, so no target disabled from here on calls back into this
// screen.
void TargetScreen::OnDisable() {
    subscriptions.Clear();
    while (!marks.empty()) Unmark(*marks.back().target);
}

void TargetScreen::OnDestroy() {
    targetFollowsPool.Clear();
    leadIndicatorsPool.Clear();
    outerTargetFollowsPool.Clear();
}

// OwnLook and See follow these pointers unchecked, so this must hold before they are called.
bool TargetScreen::ReadyForUpdate() const {
    return jet && jet->GameplayAircraftVisuals() && mainCamera;
}

void TargetScreen::SetReticleColor(Color color) {
    reticleColor = color;
    jetAimReticle->SetColor(color);
    jetInnerReticle->SetColor(color);
    for (auto text : {&speedLabel, &speedAbrLabel, &altitudeLabel, &altitudeAbrLabel}) (*text)->SetColor(color);
}

// Projection and markers

TargetScreen::Seen TargetScreen::See(Vector3 point) const {
    // Markers are kept up to a tenth of the screen beyond its edges, so they slide out instead of
    // vanishing at the border. A point at share 1.05 is in view but not in sight: its marker still
    // follows it, while an arrow may already point to it.
    constexpr float Margin = 0.1f;
    const Vector3 share = mainCamera->WorldToViewport(point);
    const Vector2 screen = Engine::Screen::Of(GetWorld()).Size();
    auto within = [&](float margin) {
        // A point behind the camera can also project to shares between 0 and 1, so its depth has
        // to be checked as well.
        return share.z > 0 && share.x > -margin && share.x < 1 + margin && share.y > -margin && share.y < 1 + margin;
    };
    return {{share.x * screen.x, share.y * screen.y}, within(Margin), within(0)};
}

const Engine::Entity& TargetScreen::OwnLook() const {
    return jet->GameplayAircraftVisuals()->Look();
}

// Prefers the visible model to the target's own position, so that widgets sit on what the player
// sees. For a ship part, place is its local position, which the ship's visuals carry along.
Vector3 TargetScreen::PositionOf(const Marked& marked) const {
    return marked.shown ? marked.shown->TransformPoint(marked.place) : marked.target->Position();
}

float TargetScreen::DistanceTo(const Marked& marked) const {
    return Distance(PositionOf(marked), OwnLook().Position());
}

// Finds the target's entry or adds one, so a target has one entry at most. New entries go to the
// end and removal keeps the order, on which IsTaken and IsCrowded rely: earlier arrows take
// precedence. Don't keep the returned reference while entries are added or removed.
TargetScreen::Marked& TargetScreen::Mark(TargetableComponent& target) {
    for (Marked& marked : marks) {
        if (marked.target == &target) return marked;
    }
    Marked fresh{&target, nullptr, {}, target.Get<Ship>()};
    // Jets, ships and ship parts differ in where their visible model is found. For other targets,
    // or a jet without visuals at this moment, shown stays empty and PositionOf falls back to the
    // target's position.
    if (auto controller = target.Get<JetSystemsController>()) {
        if (auto visuals = controller->GameplayAircraftVisuals()) fresh.shown = &visuals->Look();
    } else if (fresh.ship) {
        fresh.shown = fresh.ship->Visuals();
    } else if (auto part = target.Get<ShipPart>()) {
        fresh.shown = part->OwnerShip()->Visuals();
        fresh.place = target.Owner().LocalPosition();
    }
    marks.push_back(std::move(fresh));
    return marks.back();
}

// Ship markers belong to a fixed list and are merely hidden, while pooled widgets are given back.
// This has to happen before the entry is erased, because it holds the pointers to them. A target
// that was not marked, such as the player's own jet, is ignored.
void TargetScreen::Unmark(TargetableComponent& target) {
    auto place =
        std::find_if(marks.begin(), marks.end(), [&](const Marked& marked) { return marked.target == &target; });
    if (place == marks.end()) return;
    if (place->ship) {
        if (auto marker = MarkerOf(*place->ship)) Show(marker->Canvas(), false);
    }
    GiveBack(targetFollowsPool, place->follow);
    GiveBack(leadIndicatorsPool, place->lead);
    GiveBack(outerTargetFollowsPool, place->arrow);
    marks.erase(place);
}

// A target without a team counts as an enemy. For the others, the player's own team is read
// unchecked, so the own jet must have one.
bool TargetScreen::IsEnemy(const TargetableComponent& target) const {
    return !target.teamComponent || target.teamComponent->team != ownTarget->teamComponent->team;
}

// Ship ids count from 1 and the list from 0, so id 1 gets the first marker. An id of 0 or one
// beyond the list gives null, and callers have to expect that.
AimFollowShipUI* TargetScreen::MarkerOf(const Ship& ship) const {
    const int index = ship.Id() - 1;
    return index >= 0 && size_t(index) < aimFollowShipUis.size() ? aimFollowShipUis[size_t(index)].Get() : nullptr;
}

// Updated in every frame

void TargetScreen::OnLateFrame() {
    if (!ReadyForUpdate()) return;
    const Vector3 corner = weaponButtons->WorldCorners()[1];
    buttonsCorner = Engine::RectTransform::Of(*outerFollowContainer).FromScreen({corner.x, corner.y});
    // The order matters from here on: IsFree reads the areas collected now, and TouchesReticle
    // reads the reticle's place. Both have to be current before markers and arrows are laid out.
    FindInstruments();
    PlaceReticles();
    for (TargetableComponent* target : TargetableComponent::PoolList()) {
        if (target == ownTarget.Get()) continue;
        Marked& marked = Mark(*target);
        // A target without a team gets no marker, though it may get an arrow. The marker goes
        // first, because its arrow's texts depend on onScreen and on where names stand.
        if (target->teamComponent) PlaceMarker(marked);
        PlaceArrow(marked);
    }
    ShowLock();
    compass->SetHeading(OwnLook().Rotation().EulerAngles().y);
    // Nobody could read texts that change in every frame.
    if (frame++ % 3 == 0) ShowNumbers();
    ShowInformation();
}

// Rebuilds the list of areas that texts should avoid, in the coordinates of the marker container.
// Instruments that are inactive or fully transparent are left out, so their room can be used.
void TargetScreen::FindInstruments() {
    const Engine::RectTransform& all = Engine::RectTransform::Of(*targetFollowContainer);
    constexpr Vector2 ScoreSize{860, 110};
    // Also drops the areas of the last frame. The first new one is the score at the top: with a
    // height of 1080 it reaches from -430 to 430 in x and from 430 to 540 in y.
    taken.assign(1, {-ScoreSize.x / 2, all.Height() / 2 - ScoreSize.y, ScoreSize.x, ScoreSize.y});
    for (const auto& instrument : instruments) {
        if (!instrument || !instrument->Owner().ActiveInHierarchy()) continue;
        const auto* group = instrument->Owner().Get<Engine::CanvasGroup>();
        if (group && group->Alpha() == 0) continue;
        const auto corners = instrument->WorldCorners();
        const Vector2 low = all.FromScreen({corners[0].x, corners[0].y}),
                      high = all.FromScreen({corners[2].x, corners[2].y});
        taken.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
    }
}

void TargetScreen::PlaceReticles() {
    const Engine::Entity& model = OwnLook();
    // Both reticles mark points on the line along the jet's nose. When the camera is off that
    // line, different distances land on different places of the screen.
    auto ahead = [&](float distance) { return See(model.Position() + model.Forward() * distance).place; };
    PlaceAt(*jetAimReticle, ahead(cameraData->RemoteConfig().outerReticleDistance));
    // Turning against the camera's roll keeps this part level with the horizon: a roll of 20
    // degrees gives a rotation of -20.
    const float roll = mainCamera->Owner().Rotation().EulerAngles().z;
    jetAimReticleHorizonTransform->Owner().SetLocalRotation(Engine::Quaternion::AngleAxis(-roll, Vector3::Forward));
    const float inner = cameraData->RemoteConfig().innerReticleDistance;
    jetInnerReticle->SetEnabled(inner > 0);
    if (inner > 0) PlaceAt(*jetInnerReticle, ahead(inner));
}

// Sets onScreen, on which the text methods depend, and moves the marker. A ship uses its fixed
// marker and is done early; another target borrows one from the pool at first need and keeps it
// until Unmark, even while out of view.
void TargetScreen::PlaceMarker(Marked& marked) {
    const Seen seen = See(PositionOf(marked));
    const bool appears = seen.inView && !marked.onScreen;
    marked.onScreen = seen.inView;
    if (marked.ship) {
        AimFollowShipUI* marker = MarkerOf(*marked.ship);
        if (!marker) return;
        PlaceAt(*marker, seen.place);
        Show(marker->Canvas(), seen.inView);
        if (appears) UpdateTexts(marked);
        return;
    }
    if (!marked.follow) {
        const bool enemy = IsEnemy(*marked.target);
        marked.follow = targetFollowsPool.Get().Get();
        marked.follow->Initialize(enemy, marked.target->nameComponent.Get(), enemy ? "Enemy" : "Ally");
    }
    // Placing comes before the texts, because IsHidden compares the current positions of markers.
    if (seen.inView) PlaceAt(*marked.follow, seen.place);
    if (appears) UpdateTexts(marked);  // its texts are outdated
    Show(marked.follow->Canvas(), seen.inView);
    if (seen.inView && marked.follow->IsInfoShown()) HideCoveredTexts(*marked.follow);
    if (marked.target->showLeadingIndicator) PlaceLead(marked, seen.inView);
}

// Tests name, health and distance separately, so one covered text doesn't take the others with it.
// Name and distance also keep clear of the aim reticle; the health bar is not tested against it.
void TargetScreen::HideCoveredTexts(AimFollowUI& marker) const {
    const Vector3 place = marker.Owner().LocalPosition();
    const auto isFree = [&](float above, Vector2 size) { return IsFree({place.x, place.y + above}, size); };
    const auto isBeside = [&](float above, Vector2 size) { return !TouchesReticle({place.x, place.y + above}, size); };
    constexpr float Name = AimFollowUI::NameAbove, Distance = -AimFollowUI::DistanceBelow;
    marker.SetNameVisible(isFree(Name, AimFollowUI::NameSize) && isBeside(Name, AimFollowUI::NameSize));
    marker.SetHealthVisible(isFree(AimFollowUI::HealthAbove, AimFollowUI::HealthSize));
    marker.SetDistanceVisible(isFree(Distance, AimFollowUI::DistanceSize) &&
                              isBeside(Distance, AimFollowUI::DistanceSize));
}

// The indicator is borrowed just while the target is in view and the machine gun can shoot at it.
// Otherwise it goes back to the pool, which does nothing if there was none.
void TargetScreen::PlaceLead(Marked& marked, bool inView) {
    if (!inView || !autoShootSystem->CanShootMachineGun(*marked.target))
        return GiveBack(leadIndicatorsPool, marked.lead);
    if (!marked.lead) marked.lead = leadIndicatorsPool.Get().Get();
    // The gap between the visible model and the target's own position. Adding it shifts the
    // indicator in the same way as the marker, so the two fit together.
    const Vector3 lag = PositionOf(marked) - marked.target->Position();
    PlaceAt(*marked.lead, See(autoShootSystem->GetLeadingPosition(*marked.target) + lag).place);
}

void TargetScreen::PlaceArrow(Marked& marked) {
    const OuterArrowConfig& config = currentOuterArrowConfig;
    const TargetableComponent& target = *marked.target;
    const Engine::Entity &model = OwnLook(), &eye = mainCamera->Owner();
    const Vector3 position = PositionOf(marked), way = position - model.Position();
    // The minimum of outerFollowDistance acts as an upper limit here: farther targets get an arrow
    // only through ignoreDistance or alwaysShowOuterFollow. The angle is measured from the jet's
    // nose, while See judges by the camera.
    const bool shown = target.showDirection && (config.showTargetsInSight || !See(position).inSight) &&
                       Engine::Angle(model.Forward(), way) >= config.targetAngleFromPlayer &&
                       (config.ignoreDistance || target.alwaysShowOuterFollow ||
                        Length(way) < cameraData->RemoteConfig().outerFollowDistance.min);
    if (!shown) return GiveBack(outerTargetFollowsPool, marked.arrow);
    if (!marked.arrow) {
        // A pooled arrow may still carry the distance, colour and scale of an earlier target, so
        // it is updated at once instead of waiting for its turn in ShowInformation.
        marked.arrow = outerTargetFollowsPool.Get().Get();
        UpdateTexts(marked);
    }
    // Direction as seen through the camera
    const Vector3 fromEye = position - eye.Position();
    // Depth along the view is left out, so this works for targets behind the camera too. A target
    // to the right gives 0 and one straight up a quarter turn.
    const float angle = std::atan2(Dot(fromEye, eye.Up()), Dot(fromEye, eye.Right()));
    float turned = angle;
    Vector3 place = ArrowPlace(turned, marked.ship);
    // Moves on along the ellipse in steps of 0.05 radians while an earlier arrow is in the way.
    // After 20 steps, about 57 degrees, the last place is used even if it is taken. The rotation
    // below uses the original angle, so a moved arrow still shows the target's direction.
    for (int i = 0; i < 20 && IsTaken(marked, place); ++i) place = ArrowPlace(turned += 0.05f, marked.ship);
    marked.arrow->Owner().SetLocalPosition(place);
    marked.arrow->SetRotation(angle * Engine::RadiansToDegrees);
    marked.arrow->SetDistanceVisible(!IsCrowded(marked));
}

// Starts on an ellipse around outerTargetsRect and then applies the limits in turn: the compass
// for ships, the weapon buttons, the jet's flames. The flames come last because they depend on the
// x that the buttons may have changed.
Vector3 TargetScreen::ArrowPlace(float angle, bool isShip) const {
    const OuterArrowConfig& config = currentOuterArrowConfig;
    Vector3 place =
        outerTargetsRect->Owner().LocalPosition() +
        Vector3{std::cos(angle) * config.horizontalDistanceScale, std::sin(angle), 0} * config.distanceFromCenter;
    constexpr float BelowCompass = 298;
    if (isShip) place.y = std::min(place.y, BelowCompass);
    // Farther up, the arrows gradually return to the ellipse, without a jump.
    constexpr float HalfWidth = 55, DistanceBelow = 78, Return = 3.5f;
    // With the buttons' corner at (600, -200), an arrow at y -122 or lower is held at x 545 or
    // less. At y -102, 20 units higher, the limit is already 545 + 20 * 3.5 = 615.
    const float above = std::max(place.y - DistanceBelow - buttonsCorner.y, 0.0f);
    place.x = std::min(place.x, buttonsCorner.x - HalfWidth + above * Return);
    // Straight below, the flames of the player's own jet would hide the arrow.
    constexpr float BelowFlames = -400, JetHalfWidth = 180;
    constexpr Vector2 ArrowSize{34, 34};
    if (place.y < 0 && std::abs(place.x) < JetHalfWidth) {
        // The push is full in the middle and fades to nothing at the sides, so an arrow passing by
        // doesn't jump: from y -200, x 0 gives -400, x 90 gives -300 and x 180 stays at -200.
        const float lower = Engine::Lerp(BelowFlames, place.y, std::abs(place.x) / JetHalfWidth);
        if (IsFree({place.x, lower}, ArrowSize)) place.y = std::min(place.y, lower);
    }
    return place;
}

bool TargetScreen::IsTaken(const Marked& marked, Vector3 arrowPlace) const {
    constexpr float Size = 64;
    for (const Marked& other : marks) {
        // Later entries have not been placed in this frame yet, so the search ends at the arrow's
        // own entry. Of two arrows the later one gives way, and they can't push each other back
        // and forth. Two arrows may overlap if neither belongs to a ship.
        if (&other == &marked) break;
        if ((other.ship || marked.ship) && other.arrow &&
            Distance(other.arrow->Owner().LocalPosition(), arrowPlace) < Size)
            return true;
    }
    return false;
}

void TargetScreen::ShowLock() {
    const TargetableComponent* target = aim->CurrentTarget();
    Show(*aimChargeContainer, target != nullptr);
    if (!target) return aim->SetLockedIn(false);
    // The current target may have no entry in marks, in which case its own position has to do.
    auto marked = std::find_if(marks.begin(), marks.end(), [&](const Marked& one) { return one.target == target; });
    PlaceAt(*aimChargeContainer, See(marked == marks.end() ? target->Position() : PositionOf(*marked)).place);
    if (aim->timeToLock > aim->timeLocking) {
        constexpr float FullRotation = 360;
        // With timeLocking 0.5 and timeToLock 2, a share of 0.75 is left and the sign is turned by
        // 270 degrees. It winds back to 0 as the lock completes.
        const float left = 1 - aim->timeLocking / aim->timeToLock;
        aimCharge->Owner().SetLocalRotation(Engine::Quaternion::AngleAxis(left * FullRotation, Vector3::Forward));
        aimCharge->SetColor(chargingColor);
        return aim->SetLockedIn(false);
    }
    aimCharge->SetColor(chargedColor);
    // Lets the jump in size play once per lock. Later frames stop here until the target is lost or
    // the charge starts again, which resets the flag.
    if (aim->LockedIn()) return;
    aimCharge->Owner().SetLocalRotation({});
    Engine::PunchScale(aimCharge->Owner(), {1.2f, 1.2f, 1.2f}, 0.1f, 1, 1);
    aim->SetLockedIn(true);
}

void TargetScreen::HandleBulletHit() {
    Engine::Entity& reticle = jetAimReticle->Owner();
    // Further hits are dropped while the reticle is still moving. Otherwise rapid fire would start
    // overlapping tweens, and the first to finish would put the default picture back too early.
    if (Engine::IsTweening(reticle)) return;
    jetAimReticle->SetPicture(aimHit);
    Engine::PunchScale(reticle, {0.5f, 0.5f, 0.5f}, 0.25f).OnComplete([this] {
        jetAimReticle->SetPicture(aimDefault);
    });
}

// Updated less often

void TargetScreen::ShowNumbers() {
    auto write = [](Engine::Text& label, std::string value) {
        if (label.GetText() != value) label.SetText(std::move(value));
    };
    write(*speedLabel, UnitUtils::FormatSpeed(Settings::DistanceUnit, ownTarget->physicsComponent->velocity));
    write(*altitudeLabel, UnitUtils::FormatAltitude(Settings::DistanceUnit, OwnLook().Position().y));
}

// Continues where the last frame stopped, so the work per frame stays limited however many targets
// there are. Unmark can shrink the list below nextToUpdate, which is why the index is checked
// right before its use. With few entries, one may be updated twice in a frame.
void TargetScreen::ShowInformation() {
    for (int i = 0; i < TargetUpdateBatchSize && !marks.empty(); ++i) {
        if (nextToUpdate >= marks.size()) nextToUpdate = 0;
        UpdateTexts(marks[nextToUpdate++]);
    }
}

void TargetScreen::UpdateTexts(Marked& marked) {
    const TargetableComponent& target = *marked.target;
    const float distance = DistanceTo(marked);
    const bool isAlly = !IsEnemy(target);
    // Arrows come before the early return, because they also serve targets without a team or
    // outside the view.
    if (marked.arrow) {
        const float scale = currentOuterArrowConfig.arrowScale;
        marked.arrow->Owner().SetLocalScale({scale, scale, scale});
        marked.arrow->SetDistance(distance);
        marked.arrow->SetShip(marked.ship, isAlly);
        marked.arrow->SetColor(isAlly);
    }
    if (!target.teamComponent || !marked.onScreen) return;
    const FloatRange range = cameraData->RemoteConfig().reticleInfoDistance;
    // With a range of 1000 to 1500 and a multiplier of 1, a distance of 1250 gives a visibility of
    // 0.5. A multiplier of 2 moves the fade to 2000 to 2500: its start shifts but its length
    // stays. The lower bound of 1 avoids dividing by zero when both ends are equal.
    const float near = range.min * aim->maxDistanceMultiplier;
    const float visibility = 1 - Engine::Clamp01((distance - near) / std::max(range.max - range.min, 1.0f));
    if (marked.ship) return UpdateShipTexts(marked, distance, visibility);
    if (marked.follow) UpdateJetTexts(marked, distance, visibility);
}

// Tells whether the distance text below the arrow lacks room because of an instrument, a toast, a
// marker's name or an earlier arrow within 90 units. Later arrows are not considered, so two close
// arrows don't both lose their texts to each other. The entry must have an arrow.
bool TargetScreen::IsCrowded(const Marked& marked) const {
    constexpr float TextWidth = 90;
    const Vector3 place = marked.arrow->Owner().LocalPosition();
    const float below = marked.ship ? AimOuterFollow::ShipDistanceBelow : AimOuterFollow::DistanceBelow;
    const Vector2 text{place.x, place.y - below};
    if (!IsFree(text, AimOuterFollow::DistanceSize) || LiesOnName(text, AimOuterFollow::DistanceSize)) return true;
    for (const Marked& other : marks) {
        if (&other == &marked) return false;
        if (other.arrow && Distance(other.arrow->Owner().LocalPosition(), place) < TextWidth) return true;
    }
    return false;
}

bool TargetScreen::LiesOnName(Vector2 middle, Vector2 size) const {
    return std::ranges::any_of(marks, [&](const Marked& marked) {
        if (!marked.follow || !marked.onScreen || !marked.follow->IsInfoShown()) return false;
        const Vector3 place = marked.follow->Owner().LocalPosition();
        // Two boxes overlap when their middles are closer than half the sum of their sizes, on
        // both axes. Doubling the distance saves halving the sizes.
        return std::abs(place.x - middle.x) * 2 < size.x + AimFollowUI::NameSize.x &&
               std::abs(place.y + AimFollowUI::NameAbove - middle.y) * 2 < size.y + AimFollowUI::NameSize.y;
    });
}

void TargetScreen::UpdateShipTexts(const Marked& marked, float distance, float visibility) {
    AimFollowShipUI* marker = MarkerOf(*marked.ship);
    if (!marker) return;
    const bool isEnemy = IsEnemy(*marked.target);
    if (!marker->Initialized()) marker->Initialize(isEnemy, marked.ship->ShipLabel());
    constexpr Vector2 InfoSize{130, 50};
    constexpr float InfoBelow = 52;
    const Vector3 place = marker->Owner().LocalPosition();
    const bool hasRoom = IsFree({place.x, place.y - InfoBelow}, InfoSize) && !IsCovered(*marker, marked, distance);
    // Without room, the information disappears at once instead of fading. The values below are
    // still kept current for the moment it returns.
    marker->SetDynamicInfoVisibility(hasRoom ? visibility : 0);
    marker->SetHpFill(marked.ship->ShipParts());
    marker->SetDistanceToPlayer(distance);
    marker->SetShipIcon(marked.ship->GetShipIcon(!isEnemy));
}

bool TargetScreen::IsCovered(const AimFollowShipUI& marker, const Marked& marked, float distance) const {
    constexpr float Width = 130, Ring = 46, InfoBelow = 72;
    const TargetableComponent* target = aim->CurrentTarget();
    const ShipPart* part = target ? target->Get<ShipPart>() : nullptr;
    const Ship* aimed = part ? part->OwnerShip() : nullptr;
    // The ship whose part is being aimed at keeps its information, whatever stands nearby. Without
    // such a target, aimed is null and the nearer ship has priority.
    if (marked.ship == aimed) return false;
    const Vector3 place = marker.Owner().LocalPosition();
    return std::any_of(marks.begin(), marks.end(), [&](const Marked& other) {
        const AimFollowShipUI* its =
            other.ship && &other != &marked && other.onScreen ? MarkerOf(*other.ship) : nullptr;
        if (!its) return false;
        const Vector3 way = its->Owner().LocalPosition() - place;
        if (std::abs(way.x) > Width) return false;
        // A marker between 23 and 95 units lower stands on this one's information and covers it at
        // whatever distance. One at about the same height counts only while its own information is
        // shown, and then the aimed or nearer ship wins.
        const bool standsBelow = way.y < -Ring / 2 && way.y > -InfoBelow - Ring / 2;
        const bool speaksBeside = std::abs(way.y) < Ring && its->IsInfoShown();
        return standsBelow || (speaksBeside && (other.ship == aimed || DistanceTo(other) < distance));
    });
}

void TargetScreen::UpdateJetTexts(const Marked& marked, float distance, float visibility) {
    const TargetableComponent& target = *marked.target;
    const HealthComponent* health = target.healthComponent.Get();
    AimFollowUI& marker = *marked.follow;
    // Targets without information get a smaller reticle instead of texts: 600 metres give 300 /
    // 600 = half size, and from 1200 metres on it stays at a quarter.
    if (!target.showInfo) {
        // Shrinks markers with distance, because a ship's turrets are close together.
        marker.SetReticleScale(Engine::Clamp(TurretDistance / std::max(distance, 1.0f), 0.25f, 1.0f));
        marker.SetInfoVisibility(0);
    } else if (health) {
        marker.SetInfoVisibility(IsHidden(marked, distance) ? 0 : visibility);
        // A maximum of zero gives an empty bar instead of a division by zero.
        marker.SetHpFill(health->maxHealth > 0 ? health->health / health->maxHealth : 0);
        marker.SetDistanceToPlayer(distance);
    }
    marker.EnableLockImmune(target.lockImmune);
    marker.EnableRevenge(target.idComponent && IsEnemy(target) &&
                         target.idComponent->jetIndex == ownTarget->healthComponent->LastKillerJetIndex());
    marker.SetTargetColor(ReticleColorOf(marked, distance));
}

bool TargetScreen::IsHidden(const Marked& marked, float distance) const {
    constexpr Vector2 InfoSize{230, 130};
    // The current target keeps its information and takes precedence over markers close to it.
    // Among the others the nearer one wins. Whether the other marker's information is shown at the
    // moment is not asked, so a hidden marker can still hide one farther away.
    if (aim->CurrentTarget() == marked.target) return false;
    const Vector3 place = marked.follow->Owner().LocalPosition();
    return std::any_of(marks.begin(), marks.end(), [&](const Marked& other) {
        if (&other == &marked || !other.follow || !other.onScreen || !other.target->showInfo) return false;
        const Vector3 way = other.follow->Owner().LocalPosition() - place;
        return std::abs(way.x) < InfoSize.x && std::abs(way.y) < InfoSize.y &&
               (aim->CurrentTarget() == other.target || DistanceTo(other) < distance);
    });
}

// Expects the middle of the text in the same coordinates as the areas in taken. Toasts are not
// part of that list and are asked separately.
bool TargetScreen::IsFree(Vector2 middle, Vector2 size) const {
    const Engine::Rect wanted{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    return std::ranges::none_of(taken, [&](const Engine::Rect& area) { return area.Overlaps(wanted); }) &&
           !toasts->Covers(middle, size);
}

// For a text 100 units wide, the middles have to be less than (100 + 330) / 2 = 215 units apart
// sideways, and close enough in height as well.
bool TargetScreen::TouchesReticle(Vector2 middle, Vector2 size) const {
    constexpr Vector2 ReticleSize{330, 92};
    const Vector3 reticle = jetAimReticle->Owner().LocalPosition();
    return std::abs(reticle.x - middle.x) * 2 < size.x + ReticleSize.x &&
           std::abs(reticle.y - middle.y) * 2 < size.y + ReticleSize.y;
}

// Being inside a cloud is not enough; the time allowed there must have run out too.
bool TargetScreen::CloudsHide(const TargetableComponent& target) const {
    return target.insideCloud && target.TimeInsideCloudToLoseTargetHasExpired(*cloudsData);
}

Color TargetScreen::ReticleColorOf(const Marked& marked, float distance) const {
    const TargetableComponent& target = *marked.target;
    const bool isEnemy = IsEnemy(target);
    Color color = isEnemy ? inSightColor : allyColor;
    // Later choices replace earlier ones. Yellow covers the enemy colour, also when a cloud hides
    // the player's own jet, and the lock colours of the current target cover yellow.
    if (isEnemy && (target.lockImmune || CloudsHide(target) || CloudsHide(*ownTarget))) color = Yellow;
    if (aim->CurrentTarget() == &target) color = aim->timeToLock > aim->timeLocking ? chargingColor : chargedColor;
    // From here on just the opacity is decided. Allies are faint if they have information and
    // invisible otherwise, even as the current target.
    if (!isEnemy) return color.WithAlpha(target.showInfo ? Faint : 0);
    if (target.showInfo || target.reticleAlwaysVisible) {
        auto& visible = autoShootSystem->VisibleTargets();
        const bool isVisible = std::find(visible.begin(), visible.end(), &target) != visible.end();
        return isVisible ? color : color.WithAlpha(Faint);
    }
    const FloatRange range = cameraData->RemoteConfig().reticleInfoDistance;
    // Full up to 1200 metres, then fading over the length of the information range: with a length
    // of 500, 1450 metres give 0.5.
    return color.WithAlpha(1 - Engine::Clamp01((distance - NearEnemy) / std::max(range.max - range.min, 1.0f)));
}

// UnitsPerDegree divides by degreesShown, so it must not be zero. A smaller value spreads the
// marks farther apart.
void CompassStrip::Describe(Engine::Fields& fields) {
    fields("strip", strip)("degreesShown", degreesShown);
}

}  // namespace Stratolance::Match
