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

/// What an enhancement does to its jet while it is active.
class IEnhancementEffect {
public:
    virtual ~IEnhancementEffect() = default;
    // Sound events of its beginning and its end
    virtual uint32_t CastSfxId() const = 0;
    virtual uint32_t StopSfxId() const = 0;
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
    /// Once for each whole second of activity.
    virtual void Update() {}
};

class IEnhancementEffectFactory {
public:
    virtual ~IEnhancementEffectFactory() = default;
    /// Null for an unknown archetype.
    virtual std::unique_ptr<IEnhancementEffect> Build(const Enhancement& enhancement,
                                                      std::string_view archetype) const = 0;
};

/// Makes the effects of one jet. Mocked ones only show and sound: where a match server decides, and for bots.
class EnhancementEffectFactory : public IEnhancementEffectFactory {
public:
    EnhancementEffectFactory(HealthComponent& health, IJetEffects* animations, JetMissileSystem& missiles, bool mock)
        : health(health), animations(animations), missiles(missiles), mock(mock) {}

    std::unique_ptr<IEnhancementEffect> Build(const Enhancement& enhancement,
                                              std::string_view archetype) const override;

private:
    HealthComponent& health;
    IJetEffects* animations;  // absent where nobody looks
    JetMissileSystem& missiles;
    bool mock;
};

}  // namespace Stratolance::Match
