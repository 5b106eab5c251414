#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/items/EnhancementData.h"
#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/weapons/EnhancementEffects.h"

namespace Stratolance::Match {

/// The enhancements that a jet carries.
class EnhancementComponent : public Engine::Component {
public:
    enum class State : int32_t { Ready = 0, Active = 1, Cooldown = 2 };
    struct Slot {
        /// Null if the enhancement has no known effect.
        std::unique_ptr<IEnhancementEffect> effect;
        Stratolance::Enhancement enhancement;
        State state = State::Ready;
        /// Ticks since the state began.
        int32_t timer = 0;
        /// Number of uses left.
        int32_t amount = 0;
    };

    /// Adds an enhancement. If the jet already has it, only its amount grows.
    void AddEnhancement(std::unique_ptr<IEnhancementEffect> effect, const Enhancement& enhancement, int32_t amount);

    std::vector<Slot>& Slots() { return slots; }
    /// GetSlot returns null and GetSlotIndex -1 if the id is unknown.
    Slot* GetSlot(std::string_view id);
    int GetSlotIndex(std::string_view id) const;
    int32_t TotalAmount() const;

private:
    std::vector<Slot> slots;
};

/// Activates a jet's enhancements. Each is active for a while, then needs time to recover.
class JetEnhancementSystem : public JetSystem {
public:
    using Slot = EnhancementComponent::Slot;

    // The effect may be null
    Engine::Event<const std::string&, IEnhancementEffect*> OnEnhancementActivated, OnEnhancementDeactivated;

    /// tick is the tick for which the activation was scheduled.
    void ActivateEnhancement(std::string_view id, int32_t tick);

    std::vector<Slot>& Slots() { return enhancementComponent->Slots(); }
    Slot* GetSlot(std::string_view id) { return enhancementComponent->GetSlot(id); }
    int GetSlotIndex(std::string_view id) const { return enhancementComponent->GetSlotIndex(id); }
    int32_t TotalAmount() const { return enhancementComponent->TotalAmount(); }
    bool HasActiveEnhancements() const;

    bool StopsWhenDestroyed() const override { return true; }
    void OnEnable() override;

private:
    void Advance(Slot& slot, int32_t ticks);
    void HandleDestroyed();

    Companion<EnhancementComponent> enhancementComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<InputComponent> inputComponent{this};
};

}  // namespace Stratolance::Match
