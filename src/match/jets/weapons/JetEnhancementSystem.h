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

/// The enhancements that a jet has brought along.
class EnhancementComponent : public Engine::Component {
public:
    enum class State : int32_t { Ready = 0, Active = 1, Cooldown = 2 };
    struct Slot {
        /// Null when nothing is known to happen.
        std::unique_ptr<IEnhancementEffect> effect;
        Stratolance::Enhancement enhancement;
        State state = State::Ready;
        /// Ticks since the state began.
        int32_t timer = 0;
        /// Uses left.
        int32_t amount = 0;
    };

    /// More of one that is there already only raises its amount.
    void AddEnhancement(std::unique_ptr<IEnhancementEffect> effect, const Enhancement& enhancement, int32_t amount);

    std::vector<Slot>& Slots() { return slots; }
    /// Null and -1 for an unknown id.
    Slot* GetSlot(std::string_view id);
    int GetSlotIndex(std::string_view id) const;
    int32_t TotalAmount() const;

private:
    std::vector<Slot> slots;
};

/// Uses them: each works for a while, then recovers.
class JetEnhancementSystem : public JetSystem {
public:
    using Slot = EnhancementComponent::Slot;

    // The effect may be absent
    Engine::Event<const std::string&, IEnhancementEffect*> OnEnhancementActivated, OnEnhancementDeactivated;

    /// tick: when it was to begin.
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
