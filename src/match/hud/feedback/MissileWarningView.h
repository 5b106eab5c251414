#pragma once

#include "core/audio/AudioEvents.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/state/TargetableComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

/// Warns of the closest missile: shows its distance and whether a countermeasure can stop it.
class MissileWarningView final : public PlayerHudSubView {
public:
    void Setup(TargetableComponent& targetable, const CountermeasureComponent& countermeasure);
    /// Its alpha is 0 while no missile approaches.
    const Engine::CanvasGroup& Warning() const { return *warning; }

    void Describe(Engine::Fields& fields) override;
    void OnDisable() override { PlaySound(nullptr); }
    void OnFrame() override;

private:
    struct Sound {
        uint32_t start, stop;
    };
    static constexpr Sound Close{AudioEvents::MissileWarningClose, AudioEvents::StopMissileWarningClose},
        Far{AudioEvents::MissileWarningFar, AudioEvents::StopMissileWarningFar};
    /// Plays this sound in place of the current one. Null stops it.
    void PlaySound(const Sound* sound);
    void ShowLook(bool close);
    float CloseDistance() const;

    Engine::Ref<Engine::CanvasGroup> warning;
    Engine::Ref<Engine::Text> missileDistanceText;
    Engine::Ref<Engine::Image> missileIcon, bg;
    // Metres. The second value is used only if the countermeasure is unknown.
    float missileAlertMaxDistance = 1500, missileAlertCloseDistance = 600;
    Engine::Color colorFar, colorClose;
    Engine::Sprite bgFar, bgClose;

    Engine::Ref<TargetableComponent> targetableComponent;
    Engine::Ref<const CountermeasureComponent> countermeasure;
    const Sound* playing = nullptr;
    int lastDistance = 0;
};

}  // namespace Stratolance::Match
