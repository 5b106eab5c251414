#pragma once

#include "engine/ui/Image.h"
#include "match/hud/radar/RadarEntity.h"

namespace Stratolance::Match {

/// Marker of one object on a radar.
class RadarPin final : public Engine::Component {
public:
    /// Connects the pin to an entity. scale is the radar's, in UI units per metre.
    void Setup(Team viewer, const RadarEntity& entity, float scale);
    /// Moves the pin. upright is the rotation at which pictures stand upright on the screen.
    void UpdatePin(const RadarEntity& entity, float scale, Engine::Quaternion upright);
    void UpdateSprites(Team viewer, const RadarEntity& entity);
    /// Switches to the picture for objects beyond the radar's range.
    void SetOutOfRange(bool value);
    void FlashPin();
    bool FollowPin() const { return followPin; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> fixedImage, directionalImage, outOfRangeImage, flashImage;
    Engine::Color allyColor, enemyColor;
    bool followPin = false, outOfRange = false;
};

}  // namespace Stratolance::Match
