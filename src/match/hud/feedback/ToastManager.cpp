/*
 * Shows short messages about events and lasting warnings about dangers, and colours two glows.
 * Events reach Play, which runs one toast at a time through tweenSequence. Dangers are polled in
 * OnFrame, where each Show method sets a flag or reads those set before it, then moves its toast's
 * alpha a step. Toasts of both kinds share the screen, so a danger's toast waits until those
 * ranked above it are Hidden. Call Setup before SetupShips, which needs the team and adds to the
 * subscriptions that Setup clears.
 */
#include "match/hud/feedback/ToastManager.h"

#include "core/utilities/FormatUtils.h"
#include "data/game/GameUtils.h"
#include "data/match/GamemodesUtils.h"
#include "engine/world/EntityLoader.h"
#include "libs/localization/CapitalText.h"
#include "match/hud/controls/ControlNames.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/scene/Easing.h"

namespace Stratolance::Match {

using Engine::Color;

namespace {
const Engine::RegisterComponents<MatchToastView, ToastManager> registered;

// A first kill outranks revenge, and revenge outranks the streak. Streaks of 0 and 1 give
// "enemyDown", 2 to 5 have their own entries, and from 6 on the key is "enemyDownMulti" again. The
// cast turns a negative streak into a huge number, which ends there too.
std::string_view KillKey(int streak, bool revenge, bool firstKill) {
    constexpr std::string_view ByStreak[] = {"enemyDown",       "enemyDown",      "enemyDownDouble",
                                             "enemyDownTriple", "enemyDownMulti", "enemyDownAce"};
    if (firstKill) return "firstKill";
    if (revenge) return "revenge";
    return size_t(streak) < std::size(ByStreak) ? ByStreak[streak] : "enemyDownMulti";
}

void MoveToastAlpha(MatchToastView& toast, float target, float rate) {
    const float alpha = toast.Alpha(), share = HudShare(toast.GetWorld().Time().Delta(), rate);
    // The lerp alone only approaches the target, so the last 0.001 is skipped. Once there, nothing
    // is written.
    if (alpha != target)
        toast.SetAlpha(std::abs(target - alpha) < 0.001f ? target : Engine::Lerp(alpha, target, share));
}

/// Returns the name of the control that makes the jet faster.
std::string FasterControl() {
    const Engine::Json& actions = Engine::ContentJson("settings/PlayerInputActions");
    const auto of = [&](const char* device) { return ControlOf(actions, "Gameplay", "AccelerateAircraft", device); };
    const std::string key = KeyName(of("Keyboard/"));
    if (!ControllerInputManager::Instance()->HasControllerConnected()) return key;
    // With a controller connected both controls are named, the gamepad's first.
    return LocalizationManager::GetLocalizedString("control" + of("Gamepad/")) + " ↑ / " + key;
}

/// Moves a widget's colour a part of the way; call it in each frame. Does nothing once the colour is reached.
template <class Widget>
void MoveColor(Widget& widget, Color target, float rate) {
    const Color now = widget.GetColor();
    if (now == target) return;
    // Only alpha is compared, and only for a target that is fully transparent. What is left of the
    // colour difference then jumps while the widget is almost invisible.
    const bool arrived = std::abs(now.a - target.a) < 0.002f && target.a == 0;
    widget.SetColor(arrived ? target : Lerp(now, target, HudShare(widget.GetWorld().Time().Delta(), rate)));
}
}  // namespace

// MatchToastView

void MatchToastView::Describe(Engine::Fields& fields) {
    fields("canvasGroup", toastGroup)("imageBg", imageBg)("textMessage", textMessage);
    fields("textKey", textKey)("alarm", alarm);
}

void MatchToastView::OnCreate() {
    // Without a textKey, the words have to come from SetText.
    if (!textKey.empty()) SetText(CapitalText(textKey));
    if (!alarm) return;
    imageBg->SetPicture("toast-alarm");
    textMessage->SetStyle("toast-alarm");
}

void MatchToastView::SetText(const std::string& text) {
    if (textMessage->GetText() != text) textMessage->SetText(text);
}

// ToastManager

void ToastManager::Describe(Engine::Fields& fields) {
    fields("destroyedToast", destroyedToast)("missToast", missToast)("warningToast", warningToast);
    fields("stallAlertIndicator", stallAlertIndicator)("hitToast", hitToast)("shipDamagedToast", shipDamagedToast);
    fields("shipDestroyedToast", shipDestroyedToast)("shipSpawnedToast", shipSpawnedToast);
    fields("cautionToast", cautionToast)("evadedToast", evadedToast)("overtimeToast", overtimeToast);
    fields("returnToZoneToast", returnToZoneToast)("wayToZone", wayToZone)("stallHint", stallHint);
    fields("defaultColor", defaultColor)("warningColor", warningColor)("outsideColor", outsideColor);
}

// Clear and Covers go through this list. A toast that is missing here would neither be hidden by
// Clear nor be noticed by Covers.
std::array<MatchToastView*, 12> ToastManager::Toasts() const {
    return {destroyedToast.Get(), missToast.Get(),        warningToast.Get(),       stallAlertIndicator.Get(),
            hitToast.Get(),       shipDamagedToast.Get(), shipDestroyedToast.Get(), shipSpawnedToast.Get(),
            cautionToast.Get(),   evadedToast.Get(),      overtimeToast.Get(),      returnToZoneToast.Get()};
}

void ToastManager::Setup(PlayerJetComponent& playerJet, EdgeGlow& missileGlow, EdgeGlow& outsideGlow) {
    inputComponent = playerJet.Get<InputComponent>();
    missileSystem = playerJet.Get<JetMissileSystem>();
    overtimeSystem = playerJet.Get<JetOvertimeSystem>();
    targetableComponent = playerJet.Get<TargetableComponent>();
    physicsComponent = playerJet.Get<PhysicsComponent>();
    teamComponent = playerJet.Get<TeamComponent>();
    idComponent = playerJet.Get<IdComponent>();
    battleZoneComponent = playerJet.Get<BattleZoneComponent>();
    battleZoneSystem = playerJet.Get<JetBattleZoneSystem>();
    vignette = &missileGlow;
    overlay = &outsideGlow;
    // Comes after the glows are stored, so that they get their resting colours too.
    Clear();

    subscriptions.Clear();
    subscriptions += playerJet.Get<ScoreComponent>()->OnIncrementedKills.Subscribe(
        [this](int streak, bool revenge, bool firstKill) { HandleKill(streak, revenge, firstKill); });
    subscriptions +=
        missileSystem->OnHit.Subscribe([this](TargetableComponent*, const Missile&, const DamageReport& report) {
            // A killing blow is left to HandleKill, which has its own toast.
            if (!report.killingBlow) Play(*hitToast, true);
        });
    subscriptions += missileSystem->OnMissed.Subscribe([this](TargetableComponent*, bool) { Play(*missToast, false); });
    subscriptions += targetableComponent->OnMissileAdded.Subscribe([this](MissileComponent& missile) {
        // Subscribe to the missile itself: when it misses, it has already been removed from targetableComponent.
        incoming[&missile] = missile.OnMissed.Subscribe([this](const TargetableComponent* lost, bool deflected) {
            // Counts only a missile that was deflected and that lost this jet, not another target.
            if (deflected && lost == targetableComponent.Get()) Play(*evadedToast, false);
        });
    });
}

void ToastManager::SetupShips(std::vector<Engine::Ref<Ship>> ships, std::string mode) {
    gamemodeKey = std::move(mode);
    const Team team = teamComponent->team;
    if (gamemodeKey == GamemodesUtils::PayloadKey) shipDestroyedToast->SetText(CapitalText("toastCargoDestroyed"));
    for (auto& ship : ships) {
        if (!ship) continue;
        // The mode, and for two of the toasts also the player's team, decides here which events
        // are heard at all. A later change of team has no effect until SetupShips runs again.
        if (GamemodesUtils::ShowShipSpawnedToast(gamemodeKey)) {
            subscriptions += ship->OnSpawned.Subscribe([this] { Play(*shipSpawnedToast, true); });
        }
        if (GamemodesUtils::ShowShipDamagedToast(gamemodeKey, team)) {
            subscriptions +=
                ship->OnPartDestroyed.Subscribe([this](const DamageSource* source) { HandlePartDestroyed(source); });
        }
        if (GamemodesUtils::ShowShipDestroyedToast(gamemodeKey, team)) {
            subscriptions +=
                ship->OnDestroyed.Subscribe([this](const DamageSource*, const std::string&, const std::string&, Team) {
                    Play(*shipDestroyedToast, true);
                });
        }
    }
}

// Events

void ToastManager::HandleKill(int streak, bool revenge, bool firstKill) {
    destroyedToast->SetText(CapitalText(KillKey(streak, revenge, firstKill)));
    Play(*destroyedToast, true);
}

// The player's own hit is announced as "destroyed", but only on TeamId1. In the other cases,
// including a null source, the ship's damage is reported instead.
void ToastManager::HandlePartDestroyed(const DamageSource* source) {
    const bool own = source && source->jetIndex == idComponent->jetIndex;
    if (teamComponent->team != Team::TeamId1 || !own) return Play(*shipDamagedToast, true);
    destroyedToast->SetText(CapitalText("destroyed"));
    Play(*destroyedToast, true);
}

// While a toast is playing, one that interrupts replaces it and one that doesn't is dropped, not
// queued.
void ToastManager::Play(MatchToastView& toast, bool interrupts) {
    constexpr float FadeSeconds = 0.2f, ShownSeconds = 1.2f;
    if (tweenSequence.IsActive()) {
        if (!interrupts) return;
        // Finishing the old sequence runs it to its last fade, so its toast ends hidden and not
        // half visible.
        tweenSequence.Complete();
    }
    auto fade = [&toast](float alpha) {
        return Engine::Animate(
            toast, [&toast] { return toast.Alpha(); }, [&toast](float value) { toast.SetAlpha(value); }, alpha,
            FadeSeconds);
    };
    // ShownSeconds counts from the start of the sequence. The toast is full at 0.2 seconds, begins
    // to fade at 1.2 and is gone at 1.4.
    tweenSequence = Engine::Sequence().Append(fade(1)).Insert(ShownSeconds, fade(0));
}

void ToastManager::Clear() {
    // Has to stop first, or the running fade would write its toast's alpha again after the loop.
    tweenSequence.Kill();
    for (MatchToastView* toast : Toasts()) {
        if (toast) toast->SetAlpha(0);
    }
    if (wayToZone) wayToZone->SetAlpha(0);
    if (vignette) vignette->SetColor(defaultColor);
    // Keeps the colour and drops only alpha, so ShowGlows has just the alpha left to move.
    if (overlay) overlay->SetColor(outsideColor.WithAlpha(0));
}

// Current dangers

void ToastManager::OnFrame() {
    if (!targetableComponent) return;
    // The order matters. ShowWarning reads isOvertimeOn, ShowCaution also reads isWarningOn,
    // ShowStall reads all three flags and ShowGlows reads isOutOfBattleZoneOn. In another order
    // they would work with the previous frame's values.
    ShowOvertime();
    ShowWayToZone();
    ShowWarning();
    ShowCaution();
    ShowStall();
    ShowGlows();
}

void ToastManager::ShowOvertime() {
    isOvertimeOn = overtimeSystem->IsOvertime();
    MoveToastAlpha(*overtimeToast, isOvertimeOn && Hidden(*evadedToast) ? 1 : 0, 0.1f);
}

void ToastManager::ShowWayToZone() {
    isOutOfBattleZoneOn = battleZoneComponent->IsOutOfBattleZone() && !physicsComponent->paused;
    // This toast and the warning each wait for the other to be Hidden, so the later one gives way.
    // The flag stays set meanwhile, and ShowGlows still colours the overlay.
    const bool shown = isOutOfBattleZoneOn && Hidden(*evadedToast) && Hidden(*overtimeToast) && Hidden(*warningToast);
    if (shown) WriteWayToZone();
    MoveToastAlpha(*returnToZoneToast, shown ? 1 : 0, shown ? 0.1f : 0.5f);
    wayToZone->SetAlpha(returnToZoneToast->Alpha());
}

void ToastManager::ShowWarning() {
    // Runs on without a missile too. The toast and the vignette both take their blink from it and
    // so stay in step.
    blinkTick += GetWorld().Time().Delta();
    isWarningOn = targetableComponent->HasMissile() && !physicsComponent->paused && !isOvertimeOn;
    const bool shown = isWarningOn && Hidden(*evadedToast) && Hidden(*overtimeToast) && Hidden(*returnToZoneToast);
    // Both together make the toast blink without ever becoming too faint to read.
    MoveToastAlpha(*warningToast, shown ? 1 : 0, 0.1f);
    MoveToastAlpha(*warningToast, shown ? Blink() : 0, 0.2f);
}

/// Shows that an enemy has locked on to the player.
void ToastManager::ShowCaution() {
    // A missile in flight outranks a lock, so the caution gives way to the warning.
    isCautionOn = targetableComponent->HasLock() && !isOvertimeOn && !isWarningOn;
    const bool shown = isCautionOn && Hidden(*evadedToast) && Hidden(*overtimeToast) && Hidden(*warningToast) &&
                       Hidden(*returnToZoneToast);
    MoveToastAlpha(*cautionToast, shown ? 1 : 0, 0.2f);
}

void ToastManager::ShowStall() {
    const bool stalls = physicsComponent->stalling && !physicsComponent->paused;
    // Updated even while the toast is held back, so the hint is right when it appears.
    if (stalls) ShowWayOutOfStall();
    const bool shown = stalls && !isOvertimeOn && !isWarningOn && !isCautionOn && Hidden(*evadedToast) &&
                       Hidden(*overtimeToast) && Hidden(*warningToast) && Hidden(*cautionToast) &&
                       Hidden(*returnToZoneToast);
    MoveToastAlpha(*stallAlertIndicator, shown ? 1 : 0, 0.1f);
}

void ToastManager::ShowWayOutOfStall() {
    constexpr float FullThrottle = 0.95f;
    const bool tooHigh = physicsComponent->tooHigh;
    // Below full throttle the hint names the control for more speed. At a thrust of 0.97 that
    // advice is of no use and the hint is hidden, unless the jet is too high.
    const bool helps = tooHigh || inputComponent->buffer.thrust < FullThrottle;
    // Leaves if neither the visibility nor the reason has changed, which spares looking up the
    // control and the text in each frame.
    if (stallHint->Owner().ActiveSelf() == helps && saysTooHigh == tooHigh) return;
    saysTooHigh = tooHigh;
    stallHint->Owner().SetActive(helps);
    if (!helps) return;
    stallHint->SetText(tooHigh ? LocalizationManager::GetLocalizedString("stallHintTooHigh")
                               : LocalizationManager::GetLocalizedString("stallHint", FasterControl()));
}

void ToastManager::WriteWayToZone() {
    const Engine::Entity& jet = physicsComponent->Owner();
    // The battle zone's centre is the origin of the map.
    const Engine::Vector3 way = -jet.Position(), nose = jet.Forward();
    // Compares headings on the ground plane and ignores height. A jet at x = -100 and z = 0 that
    // faces +z has its way along +x: 90 - 0 = 90 degrees, so the arrow is turned by -90. A
    // difference beyond 180 degrees does no harm, since 340 and -20 are the same rotation.
    const float toTheRight = std::atan2(way.x, way.z) - std::atan2(nose.x, nose.z);
    wayToZone->Owner().SetLocalRotation(
        Engine::Quaternion::AngleAxis(-toTheRight * Engine::RadiansToDegrees, Engine::Vector3::Forward));
    // Without a countdown this is 0. Fractions are cut off, so 9.8 shows as 9, and the text is
    // rewritten only when the whole second changes.
    const int seconds = int(battleZoneSystem->GetTimeToAutoDestruct().value_or(Engine::TimeSpan()).TotalSeconds());
    if (std::exchange(shownSecondsOutside, seconds) == seconds) return;
    returnToZoneToast->SetText(
        CapitalText("returnToTheBattleZone", FormatUtils::TimeSpanShort(Engine::TimeSpan::FromSeconds(seconds))));
}

float ToastManager::Blink() const {
    constexpr float BlinkSpeed = 15;
    // Maps the sine from -1..1 to 0..1. At a speed of 15, one blink takes 2π / 15, about 0.42
    // seconds.
    return (std::sin(blinkTick * BlinkSpeed) + 1) * 0.5f;
}

void ToastManager::ShowGlows() {
    constexpr float OutsideAlpha = 0.5f;
    // Unlike isWarningOn this ignores overtime, so the vignette keeps blinking while the warning
    // toast is held back.
    const bool isHunted = targetableComponent->HasMissile() && !physicsComponent->paused;
    MoveColor(*vignette, isHunted ? warningColor.WithAlpha(Blink()) : defaultColor, 0.2f);
    MoveColor(*overlay, outsideColor.WithAlpha(isOutOfBattleZoneOn ? OutsideAlpha : 0), 0.1f);
}

// Tells whether a toast that is not Hidden overlaps the given area. The toasts are placed by their
// local positions, so middle has to be in the same coordinates.
bool ToastManager::Covers(Engine::Vector2 middle, Engine::Vector2 size) const {
    const Engine::Rect wanted{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    return std::ranges::any_of(Toasts(), [&](const MatchToastView* toast) {
        if (Hidden(*toast)) return false;
        const Engine::Rect area = Engine::RectTransform::Of(toast->Owner()).LocalRect();
        const Engine::Vector3 place = toast->Owner().LocalPosition(), scale = toast->Owner().LocalScale();
        // Scales the rectangle around the toast's own position. With a place of 10, an area from
        // -50 with a width of 100 and a scale of 2, it starts at 10 - 100 = -90 and is 200 wide.
        return wanted.Overlaps(
            {place.x + area.x * scale.x, place.y + area.y * scale.y, area.width * scale.x, area.height * scale.y});
    });
}

}  // namespace Stratolance::Match
