/*
 * Checks how a jet's input gets from the player's buffer to the tick in which it takes effect,
 * first on one device and then across a fake network. InputTest moves the network tick and the
 * match clock by hand and collects the events of an InputComponent as strings, which show their
 * order. InputNetworkTest adds a second InputComponent that plays the server's copy of the jet.
 * Its tests either deliver datagrams that the pilot has really sent or build single calls with a
 * chosen timestamp. Everything shares the global tick of NetTime, which the fixture resets to 0.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "match/jets/Arena.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

using testing::ElementsAre;
using testing::IsEmpty;

/// A jet's input without the rest of the jet. The test controls the clock.
struct InputTest : testing::Test {
    Arena arena;
    Engine::Entity& pilot = Engine::Entity::Create("Pilot");
    InputComponent& input = pilot.Add<InputComponent>();
    std::vector<std::string> heard;
    Engine::Subscriptions subscriptions;

    InputTest() {
        // The tick is global and would otherwise carry over from an earlier test, but the tests
        // count on starting at 0.
        NetTime::Now().tick = 0;
        subscriptions += input.OnLateSnapshot.Subscribe([this](int tick) { heard.push_back(std::to_string(tick)); });
        subscriptions += input.OnShootMissile.Subscribe([this](int slot, int shot, int, int) {
            heard.push_back("shot " + std::to_string(slot) + " " + std::to_string(shot));
        });
    }
    std::vector<std::string> Advance(int ticks) {
        heard.clear();
        // The network tick moves before the clock raises its events, so listeners already see the
        // new time. Once tick N is reached, the snapshots up to N - 1 have been replayed.
        NetTime::Now().tick += ticks;
        arena.clock->OnTick(ticks);
        return heard;
    }
};

TEST_F(InputTest, ReplaysEachTickOnceWithActionsInBetween) {
    input.Push(2, {});
    // A snapshot is replayed once its tick is over, so nothing is heard at tick 2, and reaching
    // tick 5 plays 2, 3 and 4. Ticks 3 and 4 are heard although only tick 2 was pushed.
    EXPECT_THAT(Advance(2), IsEmpty());
    EXPECT_THAT(Advance(3), ElementsAre("2", "3", "4"));
    input.ShootMissile(1, 0, 7, 0);
    input.ShootMissile(2, 0, 8, 0);
    input.ShootMissile(3, 0, 4, 0);  // This tick has passed already, so the shot is dropped.
    // An action runs before the snapshot of its own tick. The shot for tick 7 therefore comes
    // between 6 and 7, and the shot for tick 8 comes last, because the snapshot of 8 waits for the
    // next tick.
    EXPECT_THAT(Advance(3), ElementsAre("5", "6", "shot 1 0", "7", "shot 2 0"));
    EXPECT_THAT(Advance(1), ElementsAre("8"));
    EXPECT_EQ(input.PendingActions(), 0);
}

TEST_F(InputTest, TakesEffectFourTicksAfterTheFlush) {
    pilot.Add<InputFlushSystem>();
    std::vector<float> thrusts;
    subscriptions += input.OnSnapshot.Subscribe(
        [&](const InputComponent::Snapshot& snapshot) { thrusts.push_back(snapshot.thrust); });
    input.buffer.thrust = 0.1f;
    Advance(1);
    Advance(1);  // The input of the first tick has been flushed by now.
    input.buffer.thrust = 0.9f;
    for (int i = 0; i < 7; ++i) Advance(1);
    // Input is flushed every second tick. The flush at tick 2 takes effect at tick 6 and the one
    // at tick 4 takes effect at tick 8. The clock stands at 9, so the snapshots of 6, 7 and 8 have
    // been heard.
    EXPECT_THAT(thrusts, ElementsAre(0.1f, 0.1f, 0.9f));

    input.ShootMissile(0);
    input.ShootMissile(0);
    for (int i = 0; i < 3; ++i) EXPECT_THAT(Advance(1), ElementsAre(testing::_));
    // Both shots were fired at tick 9 and run at 9 + 4 = 13. The first one has index 0 and the
    // second one 15, so don't expect shot indices to count up from 0.
    EXPECT_THAT(Advance(1), ElementsAre("12", "shot 0 15", "shot 0 0"));  // The newest shot comes first.
}

TEST_F(InputTest, ARollbackReplaysControlsButNoActions) {
    input.Push(1, {});
    Advance(5);
    input.ShootMissile(0, 0, 6, 0);
    Advance(3);
    heard.clear();
    // The clock stands at 8, so ticks 5, 6 and 7 are replayed at once, without another clock tick.
    // The shot of tick 6 has already been fired and must not be fired again.
    input.Rollback(5);
    EXPECT_THAT(heard, ElementsAre("5", "6", "7"));
}

TEST_F(InputTest, ResettingKeepsTheSchemeAndTheTarget) {
    input.buffer = {
        .inputScheme = InputScheme::Hybrid, .steerActive = true, .thrust = 1, .targetId = 3, .shooting = true};
    input.Push(1, {});
    input.ResetBuffer();
    EXPECT_EQ(input.buffer.inputScheme, InputScheme::Hybrid);
    EXPECT_EQ(input.buffer.targetId, 3);
    EXPECT_EQ(input.buffer.thrust, 0.5f);
    EXPECT_FALSE(input.buffer.steerActive || input.buffer.shooting);
    // Resetting also discards snapshots that were pushed but not replayed yet, so the one for tick
    // 1 is not heard.
    EXPECT_THAT(Advance(5), IsEmpty());
}

/// The input of a player's own jet on their device, and of the same jet on the match server.
struct InputNetworkTest : InputTest {
    Engine::Entity& jet = Engine::Entity::Create("Jet");
    InputComponent& served = jet.Add<InputComponent>();
    FakeTransport& transport = arena.network.transport;

    InputNetworkTest() {
        // Both entities stay inactive until their systems have been added and initialized, so that
        // none of them starts without its slots or its connection.
        pilot.SetActive(false);
        jet.SetActive(false);
        pilot.Add<InputFlushSystem>();
        pilot.Add<InputSyncSystem>().Initialize(0);
        jet.Add<MissileReloadComponent>().SetSlots({{.missileId = "missile_default", .infinite = true}});
        jet.Add<InputRemoteSystem>().Initialize(arena.network.router, transport.connection->Id(), "player");
        pilot.SetActive(true);
        jet.SetActive(true);
        subscriptions += served.OnSnapshot.Subscribe(
            [this](const InputComponent::Snapshot& snapshot) { flown.push_back(snapshot.thrust); });
        subscriptions += served.OnShootMissile.Subscribe([this](int, int shot, int tick, int rush) {
            shots.push_back(std::to_string(shot) + "@" + std::to_string(tick) + " " + std::to_string(rush));
        });
    }
    /// Makes the server receive a call for the current tick.
    template <class T>
    void Receive(const char* route, const T& args) {
        transport.Receive(Datagram::Of(route, args));
    }
    // Makes the server receive a call that was written at another tick. The datagram takes its
    // timestamp from NetTime, so the tick is exchanged while the datagram is built and put back
    // before it is delivered.
    template <class T>
    void ReceiveFrom(int32_t tick, const char* route, const T& args) {
        const int32_t now = std::exchange(NetTime::Now().tick, tick);
        const std::string datagram(Datagram::Of(route, args));
        NetTime::Now().tick = now;
        transport.Receive(datagram);
    }

    std::vector<float> flown;
    std::vector<std::string> shots;
};

TEST_F(InputNetworkTest, TheNextDatagramReplacesALostOne) {
    for (int i = 1; i <= 4; ++i) {
        input.buffer.thrust = float(i) / 10;
        Advance(2);
    }
    ASSERT_EQ(transport.sent.size(), 4u);
    // The datagrams of ticks 2 and 4 are lost, and the other two arrive in reverse order.
    transport.Receive(transport.sent[3].first);
    transport.Receive(transport.sent[2].first);
    Advance(8);
    EXPECT_THAT(flown, IsEmpty());
    Advance(11);
    // On the server, input takes effect 16 ticks after it was flushed: that of tick 2 starts at 18
    // and that of tick 8 at 24. The clock stands at 27, so the nine snapshots from 18 to 26 have
    // been heard. The values 0.1 and 0.2 can only come from the later datagrams, which repeat
    // earlier input.
    EXPECT_THAT(flown, ElementsAre(0.1f, 0.1f, 0.2f, 0.2f, 0.3f, 0.3f, 0.4f, 0.4f, 0.4f));
}

TEST_F(InputNetworkTest, ActionsHappenSixteenTicksAfterTheirTimestamp) {
    Advance(1);
    input.ShootMissile(0);
    // The shot is sent immediately and doesn't wait for the next flush.
    ASSERT_EQ(transport.sent.size(), 1u);
    transport.Receive(transport.sent[0].first);
    // This reaches tick 16, one tick before the shot is due at 1 + 16 = 17.
    Advance(15);
    EXPECT_THAT(shots, IsEmpty());
    Advance(1);
    EXPECT_THAT(shots, ElementsAre("0@17 28"));
}

TEST_F(InputNetworkTest, ALateMissileChangeCountsUnlessTheServerKnowsANewerOne) {
    jet.Get<MissileReloadComponent>()->SetSlots(std::vector<MissileReloadComponent::Slot>(4, {.infinite = true}));
    std::vector<int> slots;
    subscriptions += served.OnMissileChanged.Subscribe([&](int slot, int, int) { slots.push_back(slot); });
    Advance(200);
    ReceiveFrom(195, "input#0/changeMissile", InputChangeMissileArgs{3});
    // This change was due at 170 + 16 = 186, so it is late. The server already knows the one from
    // tick 195 and drops the older one, even though the newer one only takes effect at 211.
    ReceiveFrom(170, "input#0/changeMissile", InputChangeMissileArgs{2});
    Advance(11);
    EXPECT_THAT(slots, ElementsAre(3));
    Advance(200);
    // At tick 411 both changes are long overdue, but each is newer than the last one the server
    // knows. They are applied on receipt, without another clock tick.
    for (int slot : {1, 2}) ReceiveFrom(300 + slot, "input#0/changeMissile", InputChangeMissileArgs{slot});
    EXPECT_THAT(slots, ElementsAre(3, 1, 2));
}

TEST_F(InputNetworkTest, ALateDestructionEndsOnlyTheJetThatThePlayerFlew) {
    jet.SetActive(false);
    auto& health = jet.Add<HealthComponent>();
    jet.SetActive(true);
    int destructions = 0;
    subscriptions += served.OnAutoDestruct.Subscribe([&](DamageType) { ++destructions; });
    Advance(200);
    health.Revive();
    Advance(100);
    // The jet was revived at tick 200, and the first timestamp that counts for the new life is 200
    // + 16 = 216. The smallest and the largest integer are included because arithmetic with them
    // could overflow and give the wrong answer.
    for (int32_t tick : {INT32_MIN, 190, 215}) ReceiveFrom(tick, "input#0/autoDestruct", Short());
    Advance(1);
    EXPECT_EQ(destructions, 0);
    for (int32_t tick : {216, INT32_MAX}) ReceiveFrom(tick, "input#0/autoDestruct", Short());
    Advance(1);
    EXPECT_EQ(destructions, 2);
}

TEST_F(InputNetworkTest, RefusesInputThatNoRealClientSends) {
    constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
    const InputComponent::Snapshot refused[] = {{.inputScheme = InputScheme(9)},
                                                {.steerDirection = {NaN, 0}},
                                                {.thrust = NaN},
                                                {.targetPosition = {0, NaN, 0}}};
    for (auto& snapshot : refused) Receive("input#0/sync", InputSyncArgs{snapshot});
    // The jet has a single slot, so slot 7 doesn't exist, and a shot index can't be negative.
    Receive("input#0/shootMissile", InputShootMissileArgs{.slotIndex = 7});
    Receive("input#0/shootMissile", InputShootMissileArgs{.shotIndex = -1});
    NetTime::Now().tick = 5000;
    // These datagrams are built at tick 5000 but received at tick 0, so their timestamps lie far
    // ahead of the server's time.
    const std::string fromTheFuture[] = {std::string(Datagram::Of("input#0/shootMissile", InputShootMissileArgs{})),
                                         std::string(Datagram::Of("input#0/sync", InputSyncArgs{}))};
    NetTime::Now().tick = 0;
    for (auto& datagram : fromTheFuture) transport.Receive(datagram);
    EXPECT_EQ(served.PendingActions(), 0);

    for (int i = 0; i < 1000; ++i) Receive("input#0/useFlare", NoPayload());
    // The number of waiting actions has a limit, so a flood of calls can't make the queue grow
    // without end.
    EXPECT_LE(served.PendingActions(), 100);

    // Values that are too large are clamped.
    std::vector<InputComponent::Snapshot> seen;
    subscriptions +=
        served.OnSnapshot.Subscribe([&](const InputComponent::Snapshot& snapshot) { seen.push_back(snapshot); });
    Receive("input#0/sync", InputSyncArgs{{.steerDirection = {30, 40}, .thrust = 9}});
    Advance(17);
    ASSERT_EQ(seen.size(), 1u);
    EXPECT_EQ(seen[0].thrust, 1);
    // A direction that is too long keeps its angle and is scaled to length 1: (30, 40) has length
    // 50 and becomes (0.6, 0.8).
    EXPECT_EQ(seen[0].steerDirection, (Engine::Vector2{0.6f, 0.8f}));

    // The player's game flies with the same value, even if rounding has made it a little too long.
    const Engine::Vector2 rounded{0.6f, 0.8000002f};
    ASSERT_GT(Length(rounded), 1);
    NetTime::Now().tick += 2;
    Receive("input#0/sync", InputSyncArgs{{.steerDirection = rounded}});
    // The input is stamped with tick 19 and belongs to tick 35, the last one to be replayed when
    // the clock reaches 36.
    Advance(17);
    EXPECT_EQ(seen.back().steerDirection, rounded);
}

}  // namespace Stratolance::Match
