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

/// A short message in the middle of the display.
class MatchToastView final : public Engine::Component {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float newAlpha);
    void SetText(const std::string& text);
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    /// Of its text, for those that always say the same.
    std::string textKey;
    /// Warns of something.
    bool alarm = false;
    float alpha = 1;
    Engine::Ref<Engine::CanvasGroup> toastGroup;
    Engine::Ref<Engine::Image> imageBg;
    Engine::Ref<Engine::Text> textMessage;
};

/// Tells the player what has happened to him and his targets, and warns him of what threatens him: the worst first.
/// What he can't answer now is a small sign only.
class ToastManager final : public GenericHudSubView {
public:
    /// At or below it a toast can't be seen.
    static constexpr float AlphaThreshold = 0.005f;

    /// The player's jet; everything else of it stands beside it. Both glows lie below all instruments: one blinks while
    /// a missile comes, the other one is there outside the battle zone.
    void Setup(PlayerJetComponent& playerJet, EdgeGlow& missileGlow, EdgeGlow& outsideGlow);
    /// When the match starts.
    void SetupShips(std::vector<Engine::Ref<Ship>> ships, std::string gamemodeKey);

    /// Whether a message stands there, from the middle of the display.
    bool Covers(Engine::Vector2 middle, Engine::Vector2 size) const;

    void Describe(Engine::Fields& fields) override;
    /// What it said belongs to a life that is over.
    void OnDisable() override { Clear(); }
    void OnFrame() override;

private:
    void Clear();
    void HandleKill(int streak, bool revenge, bool firstKill);
    /// The player's missile follows nobody, or nobody any more.
    void PlayMiss(const char* textKey);
    void HandlePartDestroyed(const DamageSource* source);
    /// An interrupting toast takes the place of the one that is shown.
    void Play(MatchToastView& toast, bool interrupts);
    static bool Hidden(const MatchToastView& toast) { return toast.Alpha() <= AlphaThreshold; }
    void ShowWorst(float blink);
    void WriteDanger(bool stalls);
    void WriteWayToZone();
    void ShowCaution();
    bool FliesIntoGround() const;
    void ShowGlows(float blink);
    std::array<MatchToastView*, 12> Toasts() const;

    Engine::Ref<MatchToastView> destroyedToast, missToast, warningToast, stallAlertIndicator, hitToast,
        shipDamagedToast, shipDestroyedToast, shipSpawnedToast, cautionToast, evadedToast, overtimeToast,
        returnToZoneToast;
    /// Points up while the battle zone lies straight ahead.
    Engine::Ref<Engine::Image> wayToZone;
    Engine::Ref<EdgeGlow> overlay, vignette;
    Engine::Color defaultColor{1, 1, 1, 0}, warningColor = Engine::Color::Rgb(0xFF3B30),
                                            outsideColor = Engine::Color::Rgb(0x8A1008);

    Engine::Ref<JetMissileSystem> missileSystem;
    Engine::Ref<JetOvertimeSystem> overtimeSystem;
    Engine::Ref<TargetableComponent> targetableComponent;
    Engine::Ref<PhysicsComponent> physicsComponent;
    Engine::Ref<TeamComponent> teamComponent;
    Engine::Ref<IdComponent> idComponent;
    Engine::Ref<BattleZoneComponent> battleZoneComponent;
    Engine::Ref<JetBattleZoneSystem> battleZoneSystem;
    std::string gamemodeKey;
    bool isOutOfBattleZoneOn = false, isWarningOn = false;
    float blinkTick = 0, secondsOfOvertime = 0;
    /// What the danger's toast says; else that there is ground ahead.
    bool saysStall = true;
    /// As last written; -1 for nothing.
    int shownSecondsOutside = -1;
    Engine::Tween tweenSequence;
    /// What listens to missiles that have followed the player. They are few, and fired again and again.
    std::unordered_map<const MissileComponent*, Engine::Subscription> incoming;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
