/*
 * Builds the effect objects that change a jet while one of its enhancements is active. Two of them
 * share a base class that adds a factor to a damage multiplier on activation and removes it on
 * deactivation; the third heals a little on each Update. The factory chooses the class from the
 * archetype and passes on references to the jet's own components, so those must outlive the
 * effect. In mock mode it passes neutral numbers, while visuals and sound ids stay the same.
 */
#include "match/jets/weapons/EnhancementEffects.h"

#include "core/audio/AudioEvents.h"
#include "data/items/EnhancementData.h"
#include "match/jets/weapons/JetMissileSystem.h"

namespace Stratolance::Match {

namespace {

/// Applies a damage multiplier and shows the effect on the jet.
class MultiplierEffect : public IEnhancementEffect {
public:
    MultiplierEffect(DamageMultiplier& multiplier, float factor, IJetEffects* animations)
        : animations(animations), multiplier(multiplier), factor(factor) {}

    // Activate and Deactivate must come in pairs. Each Activate adds the factor once, and a
    // missing Deactivate would leave it in the multiplier, which belongs to another object and
    // outlives the effect.
    void Activate() override {
        Show(true);
        multiplier.Add(factor);
    }
    void Deactivate() override {
        Show(false);
        multiplier.Remove(factor);
    }

protected:
    virtual void Show(bool active) = 0;
    IJetEffects* animations;

private:
    DamageMultiplier& multiplier;
    float factor;
};

class DamageEnhancementEffect : public MultiplierEffect {
public:
    using MultiplierEffect::MultiplierEffect;
    uint32_t CastSfxId() const override { return AudioEvents::DamageOn; }
    uint32_t StopSfxId() const override { return AudioEvents::DamageOff; }

private:
    void Show(bool active) override {
        if (animations) animations->SetDamageEffectState(active);
    }
};

// Differs from the damage effect in the multiplier it receives: the factory passes that of the
// jet's health instead of that of its missiles.
class ShieldEnhancementEffect : public MultiplierEffect {
public:
    using MultiplierEffect::MultiplierEffect;
    uint32_t CastSfxId() const override { return AudioEvents::ShieldOn; }
    uint32_t StopSfxId() const override { return AudioEvents::ShieldOff; }

private:
    void Show(bool active) override {
        if (animations) animations->SetShieldEffectState(active);
    }
};

class HealingEnhancementEffect : public IEnhancementEffect {
public:
    /// percentPerSecond is a percentage of the maximum health.
    HealingEnhancementEffect(HealthComponent& health, float percentPerSecond, IJetEffects* animations)
        : health(health), percentPerSecond(percentPerSecond), animations(animations) {}

    uint32_t CastSfxId() const override { return AudioEvents::HealOn; }
    uint32_t StopSfxId() const override { return AudioEvents::HealOff; }
    void Activate() override { Show(true); }
    void Deactivate() override { Show(false); }
    // Heals one second's share per call, so the caller must call once per second of effect. With a
    // maximum health of 200 and 5 percent per second, each call heals 10.
    void Update() override { health.Heal(health.maxHealth * (percentPerSecond / 100)); }

private:
    void Show(bool active) {
        if (animations) animations->SetHealEffectState(active);
    }

    HealthComponent& health;
    float percentPerSecond;
    IJetEffects* animations;
};

}  // namespace

std::unique_ptr<IEnhancementEffect> EnhancementEffectFactory::Build(const Enhancement& enhancement,
                                                                    std::string_view archetype) const {
    const std::optional<EnhancementEffect> effect = EnhancementType::EffectOf(archetype);
    // Callers must expect null here and check the effect before each use.
    if (!effect) return nullptr;
    const float factor = mock ? 1 : enhancement.modifier;
    switch (*effect) {
        case EnhancementEffect::StrengthenMissiles:
            return std::make_unique<DamageEnhancementEffect>(missiles.damageMultiplier, factor, animations);
        case EnhancementEffect::ReduceDamage:
            return std::make_unique<ShieldEnhancementEffect>(health.damageMultiplier, factor, animations);
        case EnhancementEffect::Heal: {
            // For healing, the modifier is the percentage restored over the whole effect time, so
            // it is spread over the seconds: a modifier of 30 and 6 seconds give 5 percent per
            // Update. The lower limit of 1 prevents a division by zero.
            const float seconds = float(std::max<int64_t>(enhancement.effectTime, 1));
            return std::make_unique<HealingEnhancementEffect>(health, mock ? 0 : enhancement.modifier / seconds,
                                                              animations);
        }
    }
    return nullptr;
}

}  // namespace Stratolance::Match
