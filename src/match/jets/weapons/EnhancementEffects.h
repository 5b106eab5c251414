#pragma once

#include <memory>
#include <string_view>

#include "match/jets/model/AircraftVisual.h"

namespace Stratolance {
struct Enhancement;
}

namespace Stratolance::Match {

class HealthComponent;
class JetMissileSystem;

/// The effect of an enhancement on a jet while it is active.
class IEnhancementEffect {
public:
    virtual ~IEnhancementEffect() = default;
    // Sound events for the start and the end of the effect
    virtual uint32_t CastSfxId() const = 0;
    virtual uint32_t StopSfxId() const = 0;
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
    /// Called for each full second in which the effect is active.
    virtual void Update() {}
};

class IEnhancementEffectFactory {
public:
    virtual ~IEnhancementEffectFactory() = default;
    /// Null if the archetype is unknown.
    virtual std::unique_ptr<IEnhancementEffect> Build(const Enhancement& enhancement,
                                                      std::string_view archetype) const = 0;
};

/// Creates the effects of one jet. If mock is true, the effects can be seen and heard but change nothing. The player's
/// game uses such effects for bots, and for all jets if a match server applies the real ones.
class EnhancementEffectFactory : public IEnhancementEffectFactory {
public:
    EnhancementEffectFactory(HealthComponent& health, IJetEffects* animations, JetMissileSystem& missiles, bool mock)
        : health(health), animations(animations), missiles(missiles), mock(mock) {}

    std::unique_ptr<IEnhancementEffect> Build(const Enhancement& enhancement,
                                              std::string_view archetype) const override;

private:
    HealthComponent& health;
    IJetEffects* animations;  // null if the match isn't drawn
    JetMissileSystem& missiles;
    bool mock;
};

}  // namespace Stratolance::Match
