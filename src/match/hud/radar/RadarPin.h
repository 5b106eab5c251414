#pragma once

#include "engine/ui/Image.h"
#include "match/hud/radar/RadarEntity.h"

namespace Stratolance::Match {

/// One object on a radar.
class RadarPin final : public Engine::Component {
public:
    /// scale: of the radar, in units per metre.
    void Setup(Team viewer, const RadarEntity& entity, float scale);
    /// upright: the turn by which pictures stand upright on the screen.
    void UpdatePin(const RadarEntity& entity, float scale, Engine::Quaternion upright);
    void UpdateSprites(Team viewer, const RadarEntity& entity);
    /// It stands at the edge instead of its place.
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
