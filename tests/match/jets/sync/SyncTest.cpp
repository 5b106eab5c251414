/*
 * Plays a server and a phone against each other in one process and checks what the player sees of
 * jets and missiles while messages from the server are under way. Each tick runs the server's
 * world, keeps its datagrams as one batch, hands the phone the batch that is due and then runs the
 * phone's world. RemoteJetTest covers a jet flown on the server and merely shown on the phone;
 * OwnJetTest also carries the phone's input back to the server, so the phone predicts and is
 * corrected. World state is changed through OnServer and OnPhone, which select the world first,
 * and Tick moves both sides on together.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "match/jets/Arena.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/sync/JetRemoteSystem.h"
#include "match/jets/sync/JetRollbackSystem.h"
#include "match/jets/sync/JetStockSystem.h"
#include "match/jets/sync/JetSyncSystem.h"
#include "match/jets/sync/MissileSync.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "support/ErrorsFail.h"

namespace Stratolance::Match {

using Engine::Vector3;

/// Enables a system that match control enables after the set-up.
template <class System>
System& SwitchOn(JetSystemsController& jet) {
    // The jet must already carry the system: this enables it but doesn't add it.
    jet.Get<System>()->SetEnabled(true);
    return *jet.Get<System>();
}

/// A match server and a player's game (the phone), each in a world of its own. Messages from the server arrive after
/// `delay` ticks.
struct SyncTest : testing::Test {
    Arena phone, server;
    // Counted in ticks, and tests may raise it while messages are under way. The batches already
    // queued then wait longer too, since delivery depends on the length of the queue.
    int delay = 3;

    SyncTest() {
        for (Arena* arena : {&phone, &server}) {
            Engine::World::Use use(arena->world);
            Support::ErrorsFail::Begin();
        }
    }

    // The server runs first, so with a delay of 0 the phone would get a message in the tick in
    // which it was sent.
    void Tick(int count = 1) {
        while (count-- > 0) {
            {
                Engine::World::Use use(server.world);
                server.Tick();
                auto& sent = server.network.transport.sent;
                // A batch is added even if the server sent nothing, because the number of batches
                // is what measures the time.
                travelling.push_back({});
                for (auto& datagram : sent) travelling.back().push_back(datagram.first);
                // Without this, the next tick would queue the same datagrams again.
                sent.clear();
            }
            Engine::World::Use use(phone.world);
            // With a delay of 3, the batch of tick 10 is at the front in tick 13, when the queue
            // holds the batches of ticks 10 to 13 and its size of 4 exceeds the delay. At most one
            // batch is delivered per tick, before the phone's own tick, so that tick can already
            // use it.
            if (int(travelling.size()) > delay) {
                for (auto& datagram : travelling.front()) phone.network.transport.Receive(datagram);
                travelling.pop_front();
            }
            phone.Tick();
            Watch();
        }
    }
    // Runs after each tick of the phone, while the phone's world is still in use. Fixtures
    // override it to act between two ticks.
    virtual void Watch() {}
    // Runs the action with the server's world in use and returns its result. The plain auto return
    // type drops references, so actions return pointers to objects that the test wants to keep.
    template <class Action>
    auto OnServer(Action action) {
        Engine::World::Use use(server.world);
        return action();
    }
    template <class Action>
    auto OnPhone(Action action) {
        Engine::World::Use use(phone.world);
        return action();
    }

private:
    std::deque<std::vector<std::string>> travelling;
};

// The real jet flies on the server and sends its state; the shown one on the phone is moved by
// what it receives. The shown jet's input flush is off, so that no local input takes part.
struct RemoteJetTest : SyncTest {
    JetSystemsController* real = nullptr;
    JetSystemsController* shown = nullptr;

    RemoteJetTest() {
        OnServer([&] { SwitchOn<JetSyncSystem>(*(real = &server.AddJet())); });
        OnPhone([&] {
            shown = &phone.AddJet();
            shown->Get<InputFlushSystem>()->SetEnabled(false);
            SwitchOn<JetRemoteSystem>(*shown);
        });
    }
};

TEST_F(RemoteJetTest, IsShownSixteenTicksLate) {
    std::vector<Vector3> places;
    for (int i = 0; i < 101; ++i) {
        // The position is taken before the tick, so places[n] is where the jet was after n ticks.
        places.push_back(real->Owner().Position());
        Tick();
    }
    // The server sends every second tick, so the position in between is interpolated.
    EXPECT_LT(Distance(shown->Owner().Position(), places[100 + 1 - 16]), 0.2f);
    // The jet is really flying, so the small distance above isn't just that of two jets standing
    // still.
    EXPECT_GT(Length(shown->Get<PhysicsComponent>()->velocity), 100);
    delay = 1000;  // No further message arrives.
    // This is long enough for the phone to use up what it had received. After that, the jet has to
    // stay in place instead of flying on by guesswork.
    Tick(40);
    const Vector3 last = shown->Owner().Position();
    Tick(5);
    EXPECT_EQ(shown->Owner().Position(), last);
}

TEST_F(RemoteJetTest, MovesItsFlapsAsThePilotDoes) {
    // Otherwise the jet's own steering would compete with the input that the test feeds in below.
    OnServer([&] { real->Get<BasicMoveSystem>()->SetEnabled(false); });
    const AnimationComponent &own = *real->Get<AnimationComponent>(), &guessed = *shown->Get<AnimationComponent>();
    using Input = PhysicsSystem::Input;
    struct Case {
        const char* name;
        Input input;
        float AnimationComponent::* part;
    };
    for (const float side : {1.0f, -1.0f}) {
        for (const Case& one : {Case{"elevator", {.pitch = side}, &AnimationComponent::elevatorRotation},
                                {"left flap", {.roll = side}, &AnimationComponent::flapLeftRotation},
                                {"right flap", {.roll = side}, &AnimationComponent::flapRightRotation},
                                {"rudder", {.yaw = side}, &AnimationComponent::rudderRotation}}) {
            // Thirty ticks outlast the 16 by which the phone lags, so about 14 ticks of the new
            // input are visible at the end. This matters most when the side changes, as the flaps
            // first have to swing over from the opposite position.
            for (int i = 0; i < 30; ++i) {
                OnServer([&] { real->Get<PhysicsSystem>()->ProcessInput(one.input); });
                Tick();
            }
            // The product is positive just when both flaps point the same way, and the threshold
            // also rules out flaps that hardly move. The size of the deflection may differ, since
            // the phone guesses it from the movement.
            EXPECT_GT(own.*one.part * (guessed.*one.part), 0.001f) << one.name << " " << side;
        }
    }
    EXPECT_GT(guessed.afterBurnIntensity, 0.1f);
}

TEST_F(RemoteJetTest, EventsAreShownTogetherWithTheJetsPosition) {
    Tick(20);
    OnServer([&] {
        const DamageSource source{.jetIndex = 4, .damageType = DamageType::Missile};
        real->healthComponent->Damage(&source, 100);
        real->Get<TargetComponent>()->SetIsJammed(true);
        real->Get<MissileReloadComponent>()->SetCurrentSlotIndex(1);
    });
    const float before = shown->healthComponent->health;
    // The message arrives after about 3 ticks, yet the events have to wait until the shown jet has
    // reached the moment at which they happened, 16 ticks late. So nothing may change in 15 ticks,
    // and everything has to change in the next one.
    Tick(15);
    EXPECT_EQ(shown->healthComponent->health, before);
    Tick(1);
    EXPECT_EQ(shown->healthComponent->health, before - 100);
    EXPECT_EQ(shown->healthComponent->damagePerPlayer.at(0).jetIndex, 4);
    EXPECT_TRUE(shown->Get<TargetComponent>()->IsJammed());
    EXPECT_EQ(shown->Get<MissileReloadComponent>()->CurrentSlotIndex(), 1);
}

TEST_F(RemoteJetTest, TheServerDecidesWhoDestroysIt) {
    OnPhone([&] { shown->healthComponent->invulnerabilityTick = 1000; });
    Tick(20);
    OnServer([&] {
        const DamageSource first{.jetIndex = 4, .damageType = DamageType::MachineGun},
            last{.jetIndex = 2, .damageType = DamageType::Missile};
        // Jet 4 does nearly all the damage and leaves 10 health, then jet 2 deals the final blow.
        // The kill must go to jet 2, so the phone has to keep the order of the hits.
        real->healthComponent->Damage(&first, real->healthComponent->maxHealth - 10);
        real->healthComponent->Damage(&last, 20);
    });
    Tick(16);
    EXPECT_FALSE(shown->healthComponent->IsAlive())
        << "the server decides, even if the phone thinks that the jet is invulnerable";
    EXPECT_EQ(shown->healthComponent->LastKillerJetIndex(), 2);
}

TEST_F(RemoteJetTest, LateDamageFromItsPreviousLifeDoesNotCount) {
    auto destroy = [&] { OnServer([&] { real->healthComponent->DamageInternal(nullptr, 1e6f); }); };
    Tick(20);
    // The raised delay holds back the news of the death until after the phone has begun a new
    // life. That life starts 50 ticks after the blow, and the message arrives about ten ticks
    // later, within the 30 ticks that follow.
    delay = 60;
    destroy();
    Tick(50);
    OnPhone([&] { shown->Get<JetRemoteSystem>()->BeginLife(NetTime::Now().tick); });
    Tick(30);
    EXPECT_TRUE(shown->healthComponent->IsAlive());
    // This blow falls after the new life has begun, so it counts. The 70 ticks outlast the delay
    // of 60.
    destroy();
    Tick(70);
    EXPECT_FALSE(shown->healthComponent->IsAlive());
}

TEST_F(RemoteJetTest, MissilesFollowTheServersPath) {
    JetSystemsController* target = nullptr;
    OnServer([&] { target = &server.AddJet(Team::TeamId2, {0, 1000, 1500}); });
    // The target is added second on both sides, so that the index 1 below means the same jet in
    // both worlds.
    OnPhone([&] { phone.AddJet(Team::TeamId2, {0, 1000, 1500}).Get<InputFlushSystem>()->SetEnabled(false); });
    std::vector<std::string> flown;
    MissileComponent* missile = nullptr;
    auto fired =
        real->Get<JetMissileSystem>()->OnShot.Subscribe([&](MissileComponent& one, int32_t) { missile = &one; });
    OnServer([&] {
        // The 80 ticks give the jet time to lock on to its target before it shoots.
        real->Get<InputComponent>()->buffer.targetId = 1;
        Tick(80);
    });
    OnServer([&] { real->Get<InputComponent>()->ShootMissile(0); });
    std::vector<Vector3> places;
    Tick(5);
    ASSERT_TRUE(missile);
    for (int i = 0; i < 40; ++i) {
        places.push_back(missile->Owner().Position());
        Tick();
    }
    auto copy = OnPhone([&] {
        auto copies = phone.world.FindAll<MissileRemoteSystem>();
        return copies.empty() ? nullptr : copies.front();
    });
    ASSERT_TRUE(copy);
    // After 40 ticks the copy should be where the real missile was after 24 of them, as it lags by
    // the same 16 ticks as the jets.
    EXPECT_LT(Distance(copy->Owner().Position(), places[40 - 16]), 15);
    EXPECT_TRUE(copy->Get<MissileComponent>()->Target());
    Tick(600);
    // Both missiles can still be asked after their explosion, because they are deactivated rather
    // than destroyed.
    EXPECT_FALSE(missile->Owner().ActiveSelf());
    EXPECT_FALSE(copy->Owner().ActiveSelf()) << "the copy exploded as well";
}

/// The player's own jet on the phone. Its input reaches the same jet on the server.
struct OwnJetTest : SyncTest {
    JetSystemsController* real = nullptr;
    JetSystemsController* own = nullptr;
    JetRollbackSystem* rollback = nullptr;

    OwnJetTest() {
        OnServer([&] {
            real = &server.AddJet();
            // The server's jet must take its input from the phone's messages through the remote
            // system instead of producing its own.
            real->Get<InputFlushSystem>()->SetEnabled(false);
            auto& remote = *real->Get<InputRemoteSystem>();
            remote.Initialize(server.network.router, server.network.transport.connection->Id(), "player");
            remote.SetEnabled(true);
            SwitchOn<JetSyncSystem>(*real);
        });
        OnPhone([&] {
            own = &phone.AddJet();
            own->Get<InputSyncSystem>()->Initialize(0);
            own->Get<InputSyncSystem>()->SetEnabled(true);
            rollback = &SwitchOn<JetRollbackSystem>(*own);
        });
    }
    // Carries the phone's input to the server without delay, where the next tick can use it. Just
    // the way back to the phone takes time. The exchange empties the list, so that no datagram is
    // handed over twice.
    void Watch() override {
        auto sent = std::exchange(phone.network.transport.sent, {});
        Engine::World::Use use(server.world);
        for (auto& datagram : sent) server.network.transport.Receive(datagram.first);
    }
};

TEST_F(OwnJetTest, PredictsTheServersPositions) {
    // Both sides started before the first input, so the first difference may be corrected.
    Tick(60);
    const int corrections = rollback->RollbackCount();
    auto& controls = own->Get<InputComponent>()->buffer;
    for (Engine::Vector2 stick : {Engine::Vector2{1, 0}, Engine::Vector2{-0.5f, 0.5f}, Engine::Vector2{0, -1}}) {
        controls.steerActive = true;
        controls.steerDirection = stick;
        Tick(50);
    }
    // Phone and server fly the same turns from the same input, so the states that arrive must
    // match what the phone predicted for those ticks.
    EXPECT_EQ(rollback->RollbackCount(), corrections);
    // Without this check the test would also pass if no state were compared at all. The 150 ticks
    // of steering alone bring about 75 states, as the server sends every second tick.
    EXPECT_GT(rollback->FineCount(), 70);
}

TEST_F(OwnJetTest, CorrectsItselfIfTheServerDisagrees) {
    Tick(100);
    const int corrections = rollback->RollbackCount();
    OnServer([&] { real->Owner().SetPosition(real->Owner().Position() + Vector3{0, 500, 0}); });
    // Two ticks are enough for the next state to be sent and the delay for it to arrive, so
    // exactly one correction is due by then.
    Tick(delay + 2);
    EXPECT_EQ(rollback->RollbackCount(), corrections + 1);
    // The correction happened after tick 60 and before tick 200, so just the first count includes
    // it.
    EXPECT_EQ(rollback->RollbacksCountSinceTick(60), 1);
    EXPECT_EQ(rollback->RollbacksCountSinceTick(200), 0);
    // The jet has replayed the ticks since then, so it is ahead of the server's.
    const Vector3 ahead = own->Owner().Position() - real->Owner().Position();
    // The phone is about 12 ticks ahead of the server, which is 0.3 s of flight. At 100 m/s, for
    // example, that makes 30 m. Without the replay, the jet would lag behind the server's instead.
    EXPECT_NEAR(ahead.z, 12 * 0.025f * Length(own->Get<PhysicsComponent>()->velocity), 15);
    Tick(50);
    // States that arrive after the correction agree with the replayed ticks. A second correction
    // would mean that the replay had come to another result than the server.
    EXPECT_EQ(rollback->RollbackCount(), corrections + 1);
}

TEST_F(OwnJetTest, CorrectionsDoNotCountAsLockingTime) {
    OnPhone([&] { phone.AddJet(Team::TeamId2, {0, 1000, 1500}).Get<InputFlushSystem>()->SetEnabled(false); });
    Tick(60);
    own->Get<InputComponent>()->buffer.targetId = 1;
    Tick(10);
    const float before = own->Get<TargetComponent>()->timeLocking;
    ASSERT_GT(before, 0);
    const int corrections = rollback->RollbackCount();
    OnServer([&] { real->Owner().SetPosition(real->Owner().Position() + Vector3{0, 30, 0}); });
    Tick(delay + 2);
    ASSERT_EQ(rollback->RollbackCount(), corrections + 1);
    // Five ticks have passed, so locking may have advanced by 0.125 s. If the replayed ticks
    // counted as well, the phone would reach a lock too early.
    EXPECT_NEAR(own->Get<TargetComponent>()->timeLocking - before, float(delay + 2) * Clock::DeltaTime, 0.001f);
}

TEST_F(OwnJetTest, ItsMissileFollowsTheServersAfterAWhile) {
    Tick(60);
    OnPhone([&] { own->Get<InputComponent>()->ShootMissile(0); });
    // Subscribing after the input is early enough, as the shot is fired in one of the following
    // ticks.
    MissileComponent* missile = nullptr;
    auto fired =
        own->Get<JetMissileSystem>()->OnShot.Subscribe([&](MissileComponent& one, int32_t) { missile = &one; });
    Tick(5);
    ASSERT_TRUE(missile);
    // The phone's missile does no damage, since hits are the server's business.
    EXPECT_EQ(missile->damageMultiplier, 0);
    // At first the missile flies by its own movement system, so that the player sees it without
    // waiting for the server. Once the server's missile is known, that system is switched off and
    // the missile follows the received path.
    EXPECT_TRUE(missile->Get<MissileMovementSystem>()->Enabled());
    Tick(20);
    EXPECT_FALSE(missile->Get<MissileMovementSystem>()->Enabled());
    Tick(60);
    auto real = OnServer([&] { return server.world.FindFirst<MissileMovementSystem>(); });
    ASSERT_TRUE(real);
    // The missile is shown 16 ticks late. At 420 m/s it covers 10.5 m per tick, so it should be
    // 168 m behind the server's.
    EXPECT_NEAR(missile->Owner().Position().z, real->Owner().Position().z - 16 * 0.025f * 420, 30);
}

/// The target is so close that the missile reaches it before the server's answer arrives.
TEST_F(OwnJetTest, OnlyTheServerDecidesWhatItsMissileHits) {
    delay = 25;
    JetSystemsController* target = nullptr;
    const auto place = [](Arena& arena, JetSystemsController*& jet) {
        jet = &arena.AddJet(Team::TeamId2, {0, 1000, 0});
        jet->Get<InputFlushSystem>()->SetEnabled(false);
        // The target stays in place, so both worlds agree on where it is.
        jet->Get<PhysicsComponent>()->paused = true;
    };
    JetSystemsController* shown = nullptr;
    OnServer([&] { place(server, target); });
    OnPhone([&] { place(phone, shown); });
    Tick(60);
    std::string seen;
    auto& missiles = *own->Get<JetMissileSystem>();
    Engine::Subscriptions subscriptions;
    subscriptions += missiles.OnShot.Subscribe([&](MissileComponent& one, int32_t) {
        // The handler of the shot subscribes to that missile's explosion, which puts both events
        // into one string in the order in which they happen.
        subscriptions += one.OnExploded.Subscribe([&] { seen += "explodes "; });
    });
    subscriptions += missiles.OnHit.Subscribe([&](TargetableComponent*, const Missile&, const DamageReport& report) {
        seen += report.amount > 0 ? "hit " : "nothing ";
    });
    // At 420 m/s the missile needs about 12 ticks for 130 m, about half of the 25 ticks that a
    // message takes.
    const Vector3 ahead = own->Owner().Position() + Vector3{0, 0, 130};
    for (JetSystemsController* jet : {target, shown}) jet->Owner().SetPosition(ahead);
    OnPhone([&] { own->Get<InputComponent>()->ShootMissile(0); });
    Tick(40);
    // The explosion is shown at once, but there is no hit yet, not even one without damage, which
    // would have added another word.
    EXPECT_EQ(seen, "explodes ");
    Tick(80);
    EXPECT_EQ(seen, "explodes hit ");
    EXPECT_FALSE(OnPhone([&] { return phone.world.FindFirst<MissileComponent>(); }))
        << "the missile has returned to its pool";
}

/// The own jet is shown far ahead of the place at which the server's missile hits it.
TEST_F(OwnJetTest, AMissileThatHitsItExplodesThere) {
    OnPhone([&] { own->Owner().GetOrAdd<PlayerJetComponent>(); });
    JetSystemsController* enemy = nullptr;
    OnServer([&] {
        enemy = &server.AddJet(Team::TeamId2, {0, 1000, -300});
        SwitchOn<JetSyncSystem>(*enemy);
    });
    OnPhone([&] {
        JetSystemsController& shown = phone.AddJet(Team::TeamId2, {0, 1000, -300});
        shown.Get<InputFlushSystem>()->SetEnabled(false);
        SwitchOn<JetRemoteSystem>(shown);
    });
    OnServer([&] { enemy->Get<InputComponent>()->buffer.targetId = 0; });
    Tick(100);
    // Fires one missile on the server and returns how far from the phone's own jet its copy
    // explodes, or -1 if that doesn't happen within 600 ticks. The copy has to be found first, so
    // the loop looks for it after each tick and subscribes once. The copy is captured by value, as
    // the variable ends with each round of the loop.
    const auto distanceOfHit = [&] {
        OnServer([&] { enemy->Get<InputComponent>()->ShootMissile(0); });
        Engine::Subscription exploded;
        std::vector<float> distances;
        for (int i = 0; i < 600 && distances.empty(); ++i) {
            Tick();
            MissileRemoteSystem* copy = OnPhone([&] { return phone.world.FindFirst<MissileRemoteSystem>(); });
            if (!copy || exploded) continue;
            exploded = copy->Get<MissileComponent>()->OnExploded.Subscribe(
                [&, copy] { distances.push_back(Distance(copy->Owner().Position(), own->Owner().Position())); });
        }
        // The missile and its launcher come to rest before the next shot, so that the next search
        // doesn't find the old copy.
        Tick(300);
        return distances.empty() ? -1 : distances[0];
    };
    // The lower bound rules out the -1 of a missile that didn't explode.
    EXPECT_THAT(distanceOfHit(), testing::AllOf(testing::Ge(0), testing::Lt(10)));

    JetSystemsController* inTheWay = nullptr;
    OnServer([&] { inTheWay = &server.AddJet(Team::TeamId1, real->Owner().Position() - Vector3{0, 0, 90}); });
    // The missile stops at the jet 90 m behind, and the phone's own jet is still farther ahead. A
    // copy that were moved to the own jet for each hit would fail here.
    EXPECT_THAT(distanceOfHit(), testing::AllOf(testing::Gt(90), testing::Lt(300))) << "it has hit another jet";
    OnServer([&] { inTheWay->Owner().SetPosition({0, 5000, 0}); });

    // With 1 health left, the next hit kills, and even then the explosion has to be at the jet.
    OnServer([&] { real->healthComponent->Damage(nullptr, real->healthComponent->health - 1); });
    EXPECT_THAT(distanceOfHit(), testing::AllOf(testing::Ge(0), testing::Lt(10))) << "deadly";
}

TEST_F(OwnJetTest, EachLifeStartsWithTheServersAmmunition) {
    auto load = [](JetSystemsController& jet) {
        jet.Get<MissileReloadComponent>()->SetSlots({{"missile_default", 0, true}, {"missile_fast_1", 5}});
        jet.Get<EnhancementComponent>()->AddEnhancement(nullptr, {.id = "heal_big_1", .effectTime = 1}, 5);
        jet.Get<CountermeasureComponent>()->countermeasureId = "flare_1";
        jet.Get<CountermeasureComponent>()->amount = 5;
    };
    OnServer([&] { load(*real); });
    OnPhone([&] {
        load(*own);
        SwitchOn<JetStockSystem>(*own);
    });
    auto stock = [](JetSystemsController& jet) {
        return std::array{jet.Get<MissileReloadComponent>()->Slots()[1].ammo,
                          jet.Get<EnhancementComponent>()->TotalAmount(), jet.Get<CountermeasureComponent>()->amount};
    };
    auto use = [&] {
        OnPhone([&] {
            own->Get<InputComponent>()->ShootMissile(1);
            own->Get<InputComponent>()->ActivateEnhancement("heal_big_1");
            own->Get<InputComponent>()->UseCountermeasure();
        });
    };
    const DamageSource enemy{.jetIndex = 1, .damageType = DamageType::MachineGun};
    Tick(60);
    // In each round the first use reaches the server in time and the second doesn't, because the
    // server's jet dies first. In the first round, the server's stock falls from 5 to 4 while the
    // phone shows 3 and then goes back to 4. The second round starts from 4 and ends with 3.
    for (int left : {4, 3}) {
        use();
        // These 15 s give all three items time to be ready again for the second use.
        Tick(600);
        use();
        Tick(5);
        EXPECT_EQ(stock(*own), (std::array{left - 1, left - 1, left - 1}));
        OnServer([&] {
            real->healthComponent->Damage(&enemy, 1e6f, true);
            real->Get<JetHealthSystem>()->Kill();
        });
        Tick(20);
        ASSERT_FALSE(own->healthComponent->IsAlive());
        EXPECT_EQ(stock(*own), (std::array{left, left, left})) << "items that were used too late are returned";
        OnPhone([&] { rollback->SetEnabled(false); });
        Tick(60);
        OnServer([&] { real->Get<JetHealthSystem>()->Revive(0); });
        OnPhone([&] {
            own->Get<JetHealthSystem>()->Revive(0);
            rollback->SetEnabled(true);
        });
        EXPECT_EQ(stock(*real), stock(*own));
        // The returned missile isn't counted as used: one after the first life, two after the
        // second.
        EXPECT_EQ(own->consumableSystem->UsedConsumables().at("missile_fast_1"), 5 - left);
    }
}

TEST_F(OwnJetTest, IgnoresInvalidStates) {
    Tick(60);
    const int corrections = rollback->RollbackCount();
    OnPhone([&] {
        JetSyncArgs state;
        // Comparisons such as < are false for NaN, and a NaN that got into the position would
        // spread to each position computed from it.
        state.position.x = std::numeric_limits<float>::quiet_NaN();
        phone.network.transport.Receive(Datagram::Of("jet#0/sync", state));
    });
    EXPECT_EQ(rollback->RollbackCount(), corrections);
    EXPECT_TRUE(IsFinite(own->Owner().Position()));
}

}  // namespace Stratolance::Match
