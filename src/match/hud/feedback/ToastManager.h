#pragma once

#include <array>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"
#include "match/control/score/ScoreComponent.h"
#include "match/control/ships/Ship.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/hud/feedback/EdgeGlow.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MatchRules.h"

namespace Stratolance::Match {

/// A short message in the middle of the HUD.
class MatchToastView final : public Engine::Component {
public:
    float Alpha() const { return toastGroup->Alpha(); }
    void SetAlpha(float alpha) { toastGroup->SetAlpha(alpha); }
    void SetText(const std::string& text);
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    /// Localization key of the text, for toasts whose text never changes.
    std::string textKey;
    /// True for toasts that warn of danger, which have their own style.
    bool alarm = false;
    Engine::Ref<Engine::CanvasGroup> toastGroup;
    Engine::Ref<Engine::Image> imageBg;
    Engine::Ref<Engine::Text> textMessage;
};

/// Shows messages about what has happened to the player and their targets, and warns of dangers. Only one warning is
/// visible at a time. Overtime comes first; then the way back to the battle zone or a missile, whichever was shown
/// first; then a lock by an enemy; and a stall last.
class ToastManager final : public GenericHudSubView {
public:
    /// A toast with this alpha or less counts as hidden.
    static constexpr float AlphaThreshold = 0.005f;

    /// Connects the toasts to the jet, whose other components are found on the same entity. missileGlow and outsideGlow
    /// are parts of the HUD: the first blinks while a missile approaches, the second is shown outside the battle zone.
    void Setup(PlayerJetComponent& playerJet, EdgeGlow& missileGlow, EdgeGlow& outsideGlow);
    /// Subscribes to the ships' events. Call it when the match starts.
    void SetupShips(std::vector<Engine::Ref<Ship>> ships, std::string gamemodeKey);

    /// Returns true if a visible toast overlaps this area. middle is relative to the middle of the HUD.
    bool Covers(Engine::Vector2 middle, Engine::Vector2 size) const;

    void Describe(Engine::Fields& fields) override;
    /// Clears all messages, because they are about the jet's previous life.
    void OnDisable() override { Clear(); }
    void OnFrame() override;

private:
    void Clear();
    void HandleKill(int streak, bool revenge, bool firstKill);
    void HandlePartDestroyed(const DamageSource* source);
    /// Shows a toast for a moment. If another one is shown, the new one replaces it only if interrupts is true.
    void Play(MatchToastView& toast, bool interrupts);
    static bool Hidden(const MatchToastView& toast) { return toast.Alpha() <= AlphaThreshold; }
    void ShowOvertime();
    void ShowWayToZone();
    void ShowWarning();
    void ShowCaution();
    void ShowStall();
    void ShowGlows();
    /// Tells the player to fly lower if the jet is too high, or else which control accelerates, unless the jet is at
    /// full throttle.
    void ShowWayOutOfStall();
    void WriteWayToZone();
    /// Returns the current strength of blinking signs, from 0 to 1.
    float Blink() const;
    std::array<MatchToastView*, 12> Toasts() const;

    Engine::Ref<MatchToastView> destroyedToast, missToast, warningToast, stallAlertIndicator, hitToast,
        shipDamagedToast, shipDestroyedToast, shipSpawnedToast, cautionToast, evadedToast, overtimeToast,
        returnToZoneToast;
    /// Part of stallAlertIndicator, so it fades with it.
    Engine::Ref<Engine::Text> stallHint;
    /// Points to the battle zone while the player is outside. Up means straight ahead.
    Engine::Ref<Engine::Image> wayToZone;
    Engine::Ref<EdgeGlow> overlay, vignette;
    Engine::Color defaultColor{1, 1, 1, 0}, warningColor = Engine::Color::Rgb(0xFF3B30),
                                            outsideColor = Engine::Color::Rgb(0x8A1008);

    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<JetMissileSystem> missileSystem;
    Engine::Ref<JetOvertimeSystem> overtimeSystem;
    Engine::Ref<TargetableComponent> targetableComponent;
    Engine::Ref<PhysicsComponent> physicsComponent;
    Engine::Ref<TeamComponent> teamComponent;
    Engine::Ref<IdComponent> idComponent;
    Engine::Ref<BattleZoneComponent> battleZoneComponent;
    Engine::Ref<JetBattleZoneSystem> battleZoneSystem;
    std::string gamemodeKey;
    bool isOvertimeOn = false, isOutOfBattleZoneOn = false, isWarningOn = false, isCautionOn = false;
    float blinkTick = 0;
    /// True if the hint about the stall says that the jet is too high.
    bool saysTooHigh = false;
    /// Seconds until self-destruction last shown; -1 before the first time.
    int shownSecondsOutside = -1;
    Engine::Tween tweenSequence;
    /// Subscriptions to missiles that have followed the player. There are few, since the match reuses missiles.
    std::unordered_map<const MissileComponent*, Engine::Subscription> incoming;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
