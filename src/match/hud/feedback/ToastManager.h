#pragma once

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
class ToastManager final : public GenericHudSubView {
public:
    /// At or below it a toast can't be seen.
    static constexpr float AlphaThreshold = 0.005f;

    /// The player's jet; everything else of it stands beside it.
    void Setup(PlayerJetComponent& playerJet);
    /// When the match starts.
    void SetupShips(std::vector<Engine::Ref<Ship>> ships, std::string gamemodeKey);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void HandleKill(int streak, bool revenge, bool firstKill);
    /// The player's missile follows nobody, or nobody any more.
    void PlayMiss(const char* textKey);
    void HandlePartDestroyed(const DamageSource* source);
    /// An interrupting toast takes the place of the one that is shown.
    void Play(MatchToastView& toast, bool interrupts);
    static bool Hidden(const MatchToastView& toast) { return toast.Alpha() <= AlphaThreshold; }
    // In this order, each hidden by those that matter more
    void ShowOvertime();
    void ShowReturnToZone();
    void ShowWarning();
    void ShowCaution();
    void ShowStall();
    bool FliesIntoGround() const;
    void ShowOverlay();

    Engine::Ref<MatchToastView> destroyedToast, missToast, warningToast, stallAlertIndicator, hitToast,
        shipDamagedToast, shipDestroyedToast, shipSpawnedToast, cautionToast, evadedToast, overtimeToast,
        returnToZoneToast;
    Engine::Ref<Engine::CanvasGroup> overlay;
    /// The edges of the picture, which blink while a missile comes.
    Engine::Ref<EdgeGlow> vignette;
    Engine::Color defaultColor{1, 1, 1, 0}, warningColor = Engine::Color::Rgb(0xFF3B30);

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
