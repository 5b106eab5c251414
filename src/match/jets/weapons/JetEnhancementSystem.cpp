/*
 * Keeps a jet's enhancements in slots and moves each slot from ready to active to cooldown and
 * back. Input starts an activation, and the match clock then drives all slots through Advance,
 * which calls the effect's Update, Deactivate and the state changes. An activation that is handled
 * late goes through the same method to catch up. The destruction of the jet makes all slots ready
 * again.
 */
#include "match/jets/weapons/JetEnhancementSystem.h"

#include <algorithm>

namespace Stratolance::Match {

using State = EnhancementComponent::State;

const Engine::RegisterComponents<EnhancementComponent, JetEnhancementSystem> registered;

void EnhancementComponent::AddEnhancement(std::unique_ptr<IEnhancementEffect> effect, const Enhancement& enhancement,
                                          int32_t amount) {
    if (Slot* slot = GetSlot(enhancement.id)) {
        // The effect that was passed in is dropped here; the slot keeps its first one, which may
        // be active right now.
        slot->amount += amount;
    } else {
        slots.push_back({.effect = std::move(effect), .enhancement = enhancement, .amount = amount});
    }
}

int EnhancementComponent::GetSlotIndex(std::string_view id) const {
    for (size_t i = 0; i < slots.size(); ++i) {
        if (slots[i].enhancement.id == id) return int(i);
    }
    return -1;
}

EnhancementComponent::Slot* EnhancementComponent::GetSlot(std::string_view id) {
    const int index = GetSlotIndex(id);
    // Points into the vector, so it must not be kept across AddEnhancement, which may move the
    // slots.
    return index < 0 ? nullptr : &slots[size_t(index)];
}

int32_t EnhancementComponent::TotalAmount() const {
    int32_t total = 0;
    for (const Slot& slot : slots) total += slot.amount;
    return total;
}

bool JetEnhancementSystem::HasActiveEnhancements() const {
    auto& slots = enhancementComponent->Slots();
    return std::any_of(slots.begin(), slots.end(), [](const Slot& slot) { return slot.state == State::Active; });
}

void JetEnhancementSystem::OnEnable() {
    subscriptions += inputComponent->OnActivateEnhancement.Subscribe(
        [this](const std::string& id, int32_t tick) { ActivateEnhancement(id, tick); });
    subscriptions += MatchClock().OnTick.Subscribe([this](int deltaTick) {
        for (Slot& slot : Slots()) Advance(slot, deltaTick);
    });
    subscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { HandleDestroyed(); });
}

void JetEnhancementSystem::ActivateEnhancement(std::string_view id, int32_t tick) {
    Slot* slot = GetSlot(id);
    if (!slot || slot->state != State::Ready || slot->amount < 1) return;
    --slot->amount;
    slot->state = State::Active;
    // Advance also counts up the timer of ready slots, so it holds an arbitrary value until it is
    // reset here.
    slot->timer = 0;
    if (slot->effect) slot->effect->Activate();
    Advance(*slot, NetTime::Now().tick - tick);
    OnEnhancementActivated(slot->enhancement.id, slot->effect.get());
}

void JetEnhancementSystem::Advance(Slot& slot, int32_t ticks) {
    constexpr int32_t TicksPerSecond = 40;
    const int32_t before = slot.timer;
    slot.timer += ticks;
    if (slot.state == State::Active) {
        const int32_t end = Clock::ToTicks(float(slot.enhancement.effectTime));
        const int32_t reached = std::min(end, slot.timer);
        // Calls Update for each full second passed in this step, but none beyond the end of the
        // effect. If the timer goes from 30 to 90, the marks at 40 and 80 are passed, which gives
        // two calls. Starting from the old timer keeps a second from being counted twice.
        for (int32_t second = before / TicksPerSecond + 1; second * TicksPerSecond <= reached; ++second) {
            if (slot.effect) slot.effect->Update();
        }
        if (slot.timer < end) return;
        if (slot.effect) slot.effect->Deactivate();
        slot.state = State::Cooldown;
        // Ticks beyond the end already count for the cooldown. This is why the check below isn't
        // an else branch: one long step can finish both states.
        slot.timer -= end;
        OnEnhancementDeactivated(slot.enhancement.id, slot.effect.get());
    }
    if (slot.state == State::Cooldown && slot.timer >= Clock::ToTicks(float(slot.enhancement.cooldownTime))) {
        slot.state = State::Ready;
        slot.timer = 0;
    }
}

void JetEnhancementSystem::HandleDestroyed() {
    for (Slot& slot : Slots()) {
        if (slot.state == State::Active && slot.effect) slot.effect->Deactivate();
        // Ends a cooldown as well, but doesn't give back the uses that were spent. The timer can
        // stay as it is, since the next activation resets it.
        slot.state = State::Ready;
        OnEnhancementDeactivated(slot.enhancement.id, slot.effect.get());
    }
}

}  // namespace Stratolance::Match
