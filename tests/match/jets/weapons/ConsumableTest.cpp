/*
 * Checks countermeasures and enhancements of a single jet: how long they last, when they recharge,
 * what they change and what a death resets. Tests activate an item through the input or directly
 * on its system, let ticks pass and compare the state with the configured times, at 40 ticks per
 * second. Enhancements act on state that they share with the rest of the jet, its health and the
 * damage multiplier of its missiles, so the tests look there for the effect and for its end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/RemoteConfigCollection.h"
#include "data/match/CountermeasureData.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "match/jets/weapons/JetCountermeasureSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/WeaponArena.h"

namespace Stratolance::Match {

using testing::ElementsAre;
using testing::Pair;

struct ConsumableTest : testing::Test {
    WeaponArena arena;
    JetSystemsController& jet = arena.AddJet();
    HealthComponent& health = *jet.healthComponent;
    InputComponent& input = *jet.Get<InputComponent>();

    ConsumableTest() {
        jet.Get<PhysicsSystem>()->SetEnabled(false);
        arena.Tick(10);
    }
};

TEST_F(ConsumableTest, CountermeasuresProtectAndRecharge) {
    auto& state = *jet.Get<CountermeasureComponent>();
    auto& system = *jet.Get<JetCountermeasureSystem>();
    auto& targetable = *jet.Get<TargetableComponent>();
    state.countermeasureId = "chaff_1";
    state.amount = 3;
    const Countermeasure& chaff = *MatchConfigs().PlayerCountermeasure().Get("chaff_1");
    const int immune = Clock::ToTicks(chaff.immunityTime), rest = Clock::ToTicks(chaff.cooldown);
    int ended = 0;
    auto subscription = state.OnFinished.Subscribe([&](const std::string&) { ++ended; });

    // The shot counts from 4 ticks ago, so those are already taken off the immunity. The cooldown
    // follows the immunity and shortens with it.
    system.Shoot(NetTime::Now().tick - 4);
    EXPECT_EQ(state.immunityTimeInTicks, immune - 4);
    EXPECT_EQ(state.cooldownTimeInTicks, immune - 4 + rest);
    system.Shoot(NetTime::Now().tick);  // The countermeasure isn't ready yet.
    EXPECT_EQ(state.amount, 2);
    // This leaves a single tick of the immunity, which the next one uses up.
    arena.Tick(immune - 5);
    EXPECT_TRUE(targetable.lockImmune);
    arena.Tick();
    EXPECT_FALSE(targetable.lockImmune);
    EXPECT_EQ(ended, 1);
    // The cooldown value covers the immunity too, so just the rest of it remains here.
    arena.Tick(rest);
    input.UseCountermeasure();
    arena.Tick(5);
    EXPECT_EQ(state.amount, 1);

    // Death ends the cooldown early but doesn't refill the stock.
    health.Damage(nullptr, 1e6f);
    EXPECT_FALSE(targetable.lockImmune);
    EXPECT_EQ(state.cooldownTimeInTicks, 0);
    EXPECT_EQ(state.amount, 1);
}

struct EnhancementTest : ConsumableTest {
    JetEnhancementSystem& system = *jet.Get<JetEnhancementSystem>();
    JetMissileSystem& missiles = *jet.Get<JetMissileSystem>();
    using State = EnhancementComponent::State;

    // Builds the effect for the archetype and adds it to the jet. If the jet already has that
    // enhancement, the amount goes to the existing slot, so the returned reference may be to a
    // slot that the test knows. A mock gets an effect that does nothing.
    JetEnhancementSystem::Slot& Add(const char* archetype, Enhancement enhancement, int amount = 2, bool mock = false) {
        enhancement.id = archetype;
        const EnhancementEffectFactory factory(health, nullptr, missiles, mock);
        jet.Get<EnhancementComponent>()->AddEnhancement(factory.Build(enhancement, archetype), enhancement, amount);
        return *system.GetSlot(archetype);
    }
    void Activate(const char* id) { system.ActivateEnhancement(id, NetTime::Now().tick); }
};

TEST_F(EnhancementTest, HealsOncePerSecond) {
    Add("heal_small", {.effectTime = 5, .cooldownTime = 20, .modifier = 30});
    health.health = health.maxHealth / 2;
    std::vector<float> healed;
    auto subscription = health.OnHealed.Subscribe([&](float amount) { healed.push_back(amount / health.maxHealth); });
    Activate("heal_small");
    // After 0.975 s the first second isn't over yet.
    arena.Tick(39);
    EXPECT_THAT(healed, ElementsAre());
    // Now 2.975 s have passed, so two heals are due, both within this one frame.
    arena.world.RunFrame(2.0);  // A long frame heals as often as several short ones.
    EXPECT_EQ(healed.size(), 2u);
    arena.Tick(200);
    EXPECT_EQ(healed.size(), 5u);
    // The modifier of 30 is a percentage of the full health and is spread over the 5 s: five times
    // 0.06 on top of 0.5 gives 0.8.
    EXPECT_NEAR(health.health / health.maxHealth, 0.8f, 1e-4);
}

TEST_F(EnhancementTest, PassesThroughItsStates) {
    auto& slot = Add("attack_double_damage", {.effectTime = 10, .cooldownTime = 20, .modifier = 2});
    Add("attack_double_damage", {.effectTime = 10, .cooldownTime = 20, .modifier = 2}, 1);
    EXPECT_EQ(system.Slots().size(), 1u);
    EXPECT_EQ(system.TotalAmount(), 3);
    input.ActivateEnhancement("attack_double_damage");
    arena.Tick(5);
    EXPECT_TRUE(system.HasActiveEnhancements());
    EXPECT_EQ(missiles.damageMultiplier, 2);
    // Together with the 5 ticks before, this is just beyond the effect time of 400 ticks.
    arena.Tick(399);
    EXPECT_EQ(slot.state, State::Cooldown);
    EXPECT_EQ(missiles.damageMultiplier, 1);
    // During the cooldown this is refused and uses nothing up, so the amount stays at 2.
    Activate("attack_double_damage");
    EXPECT_EQ(slot.amount, 2);
    arena.Tick(800);
    EXPECT_EQ(slot.state, State::Ready);
    Activate("attack_double_damage");
    health.Damage(nullptr, 1e6f);
    // Death skips the cooldown and takes back the multiplier.
    EXPECT_EQ(slot.state, State::Ready);
    EXPECT_EQ(missiles.damageMultiplier, 1);
    // The two activations that worked are counted, not the refused one.
    EXPECT_THAT(jet.Get<ConsumableSystem>()->UsedConsumables(), ElementsAre(Pair("attack_double_damage", 2)));
}

TEST_F(EnhancementTest, EffectsEndWithThePlayersLife) {
    auto& slot = Add("attack_double_damage", {.effectTime = 100, .cooldownTime = 20, .modifier = 2}, 9);
    auto& life = *jet.Get<JetHealthSystem>();
    auto& charges = jet.Get<MissileReloadComponent>()->charges;
    // The handler kills the jet while Damage is still running, so the effects have to end properly
    // even in the middle of that call. Several lives show that what one death leaves behind
    // doesn't spoil the next.
    auto matchControl = health.OnDestroyed.Subscribe([&](const DamageSource*) { life.Kill(); });
    for (int death = 1; death <= 3; ++death) {
        Activate("attack_double_damage");
        // These charges wouldn't become ready by themselves, so a ready one below proves that the
        // death reset them.
        for (auto& charge : charges) charge.readyTick = INT32_MAX;
        health.Damage(nullptr, 1e6f);
        EXPECT_EQ(slot.state, State::Ready) << "death " << death;
        EXPECT_EQ(missiles.damageMultiplier, 1) << "death " << death;
        EXPECT_NE(jet.Get<MissileReloadComponent>()->GetReadyCharge(0), nullptr) << "death " << death;
        life.Revive(0);
    }
}

TEST_F(EnhancementTest, ShieldsCombineAndEndCompletely) {
    // This stands for another effect that has to outlast the shield.
    health.ApplyDamageMultiplier(0.5f);
    Add("defense_half_damage", {.effectTime = 1, .modifier = 0});  // A modifier of 0 blocks all damage.
    Activate("defense_half_damage");
    EXPECT_EQ(health.Damage(nullptr, 100).amount, 0);
    // One tick more than the effect time of 40. A factor of 0 can't be divided out of a product
    // again, so the end of the shield has to bring back the 0.5 in another way.
    arena.Tick(41);
    EXPECT_EQ(health.Damage(nullptr, 100).amount, 50);
}

TEST_F(EnhancementTest, FakeEnhancementsHaveNoEffect) {
    Add("defense_half_damage", {.effectTime = 5, .modifier = 0.5f}, 1, true);
    Add("heal_big", {.effectTime = 5, .modifier = 90}, 1, true);
    health.health = 10;
    Activate("defense_half_damage");
    Activate("heal_big");
    arena.Tick(100);
    EXPECT_EQ(health.health, 10);
    EXPECT_EQ(health.Damage(nullptr, 1).amount, 1);
}

}  // namespace Stratolance::Match
