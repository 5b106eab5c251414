#pragma once

#include "engine/ui/Sprite.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/scene/GameComponent.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

/// Shows its entity on every radar while it is enabled.
class RadarEntity final : public GameComponent<RadarEntity>, public IRadarPin {
public:
    static Engine::Event<RadarEntity&>& OnShow();
    Engine::Event<> OnHide, OnFlashRadarPin, OnImagesChanged;

    /// True if the radar zooms in and out to keep this entity visible while it is among the nearest.
    bool follow = true;
    /// If true, the pin stays at the radar's edge while the entity is out of range. If false, the pin is hidden then.
    bool showOutOfRange = false;
    float scale = 1;

    bool Initialized() const { return initialized; }
    void FlashRadarPin() { OnFlashRadarPin(); }
    /// Sets pictures that stay upright. Radars that show the entity update at once.
    void SetFixedSprites(const std::string& ally, const std::string& enemy);
    void SetShown(bool shown) override { SetEnabled(shown); }

    bool IsAlly(Team viewer) const { return teamComponent && teamComponent->team == viewer; }

    // Pictures for a viewer of that team

    /// Picture that stays upright.
    const Engine::Sprite& GetFixedSprite(Team viewer) const {
        return Choose(viewer, allyFixedSprite, enemyFixedSprite);
    }
    /// Picture that turns with the entity.
    const Engine::Sprite& GetDirectionalSprite(Team viewer) const { return Choose(viewer, allySprite, enemySprite); }
    const Engine::Sprite& GetOutOfRangeSprite(Team viewer) const {
        return Choose(viewer, allyOutOfRange, enemyOutOfRange);
    }
    const Engine::Sprite& GetFlashSprite(Team viewer) const {
        return Choose(viewer, allyFlashSprite, enemyFlashSprite);
    }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    const Engine::Sprite& Choose(Team viewer, const Engine::Sprite& ally, const Engine::Sprite& enemy) const;

    Companion<TeamComponent> teamComponent{this};
    Engine::Sprite allyFixedSprite, enemyFixedSprite, allySprite, enemySprite, allyOutOfRange, enemyOutOfRange,
        allyFlashSprite, enemyFlashSprite;
    bool initialized = false;
};

}  // namespace Stratolance::Match
