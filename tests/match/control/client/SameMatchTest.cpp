#include <map>

#include "data/match/MissileData.h"
#include "match/control/client/OnlineMatch.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/sync/MissileSync.h"
#include "match/jets/targeting/JetTargetSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/TemplatePoolCollection.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// Values that a server or a player's game has for one tick, by name.
using Facts = std::map<std::string, double>;

/// Records these values for each tick.
class Memory {
public:
    void Keep(int32_t tick, Facts facts) { byTick[tick] = std::move(facts); }
    int32_t Last() const { return byTick.empty() ? 0 : byTick.rbegin()->first; }
    const Facts* At(int32_t tick) const {
        auto found = byTick.find(tick);
        return found == byTick.end() ? nullptr : &found->second;
    }
    bool Has(int32_t from, int32_t to, const std::string& name, double value, double tolerance) const {
        for (auto it = byTick.lower_bound(from); it != byTick.end() && it->first <= to; ++it) {
            auto fact = it->second.find(name);
            if (fact != it->second.end() && std::abs(fact->second - value) <= tolerance) return true;
        }
        return false;
    }

private:
    std::map<int32_t, Facts> byTick;
};

int Missiles(JetSystemsController& jet) {
    int left = 0;
    for (auto& slot : jet.Get<MissileReloadComponent>()->Slots()) left += slot.infinite ? 0 : slot.ammo;
    return left;
}

/// Two players and a match server on a poor connection. In every second, each player must see what the server knew
/// shortly before.
struct SameMatchTest : OnlineMatchTest {
    /// Numbers of ticks: how late players see others, how much later a datagram can arrive, and how far a player's own
    /// jet is ahead of the server.
    static constexpr int32_t Late = NetConstants::DelayRemote, VeryLate = 40, Ahead = 20;

    Memory truth;
    std::vector<Memory> phones{2};
    /// Counts the missiles fired by one jet.
    struct Count {
        int hits = 0, misses = 0;
    };
    std::array<Count, 2> serverCounts, phoneCounts;
    Engine::Subscriptions counting;
    std::vector<std::string> names{"Ann", "Ben"};

    JetSystemsController& ServerJet(int index) {
        Engine::World::Use use(world);
        return *JetsOfThisWorld().at(size_t(index));
    }
    JetSystemsController& OwnJet(int player) { return players[size_t(player)]->match->PlayerJet(); }

    void Begin(const std::string& mode) {
        Play(names, mode, "desert", 3, 100, [](protos::MatchInfo& match) {
            for (auto& player : *match.mutable_players()) {
                auto& missiles = *player.add_missiles();
                missiles.set_item_id("missile_fast_1");
                missiles.set_amount(9);
            }
        });
        link.conditions = {.delay = 3, .jitter = 2, .loss = 0.05f};
        for (size_t i : {0, 1}) {
            CountMissiles(world, ServerJet(int(i)), serverCounts[i]);
            CountMissiles(players[i]->world, OwnJet(int(i)), phoneCounts[i]);
        }
    }
    void CountMissiles(Engine::World& where, JetSystemsController& jet, Count& count) {
        Engine::World::Use use(where);
        counting += jet.Get<JetMissileSystem>()->OnHit.Subscribe([&count](auto&&...) { ++count.hits; });
        counting += TemplatePoolCollection::Current().Missile().OnMissed.Subscribe(
            [&, onServer = &where == &world](MissileComponent& missile, TargetableComponent*, bool) {
                if (missile.shooter != &jet.Owner()) return;
                // On the server, a missile that loses its target while it is launched counts as fired without a lock.
                // That is also what the player is shown.
                auto sync = missile.Get<MissileSyncSystem>();
                if (!onServer || (sync && sync->Enabled())) ++count.misses;
            });
    }

    Facts Know(int player) {
        Facts facts;
        for (JetSystemsController* jet : JetsOfThisWorld()) {
            const int index = jet->idComponent->jetIndex;
            auto fact = [&](const char* name) -> double& { return facts["jet " + std::to_string(index) + " " + name]; };
            const HealthComponent& health = *jet->healthComponent;
            const ScoreComponent& score = *jet->scoreComponent;
            fact("health") = std::max(health.health, 0.0f);
            fact("lives") = health.lives;
            fact("kills") = score.Kills();
            fact("deaths") = score.Deaths();
            fact("assists") = score.Assists();
            fact("revenge") = score.RevengeKills();
            fact("jammed") = jet->Get<TargetComponent>()->IsJammed();
            if (player >= 0 && player != index) continue;
            if (index > 1) continue;
            const Count& count = (player < 0 ? serverCounts : phoneCounts)[size_t(index)];
            fact("hits") = count.hits;
            fact("misses") = count.misses;
            fact("followed by") = double(jet->Get<TargetableComponent>()->TargetingMissiles().size());
            fact("aimed at") = jet->Get<TargetableComponent>()->HasLock();
            fact("missiles") = Missiles(*jet);
            fact("flares") = jet->Get<CountermeasureComponent>()->amount;
        }
        KnowShips(facts, player < 0);
        return facts;
    }
    static void KnowShips(Facts& facts, bool onServer) {
        for (Ship* ship : Engine::World::Current().FindAll<Ship>()) {
            auto fact = [&](const std::string& name) -> double& {
                return facts["ship " + std::to_string(ship->Id()) + " " + name];
            };
            if (ship->AlivePartCount() == 0) {  // Nobody sees where a destroyed ship sinks.
                for (auto& part : ship->ShipParts()) {
                    if (onServer) fact("part " + std::to_string(part->Index())) = 0;
                }
                continue;
            }
            fact("x") = ship->Owner().Position().x;
            fact("z") = ship->Owner().Position().z;
            for (auto& part : ship->ShipParts()) {
                if (!part->Owner().ActiveSelf()) continue;
                fact("part " + std::to_string(part->Index())) = std::max(part->healthComponent->health, 0.0f);
            }
        }
    }
    void Fly(float seconds) {
        for (; seconds > 0; seconds -= float(ClientMatch::Tick)) {
            Step();
            {
                Engine::World::Use use(world);
                truth.Keep(NetTime::Now().tick, Know(-1));
            }
            for (int i : {0, 1}) {
                Engine::World::Use use(players[size_t(i)]->world);
                phones[size_t(i)].Keep(NetTime::Now().tick, Know(i));
            }
        }
    }
    /// Returns true if the value can be compared. A player's remaining ammunition is correct only while they live: what
    /// they used just before they were shot down reached the server too late.
    bool Counts(const Memory& phone, int player, int32_t tick, const std::string& name) {
        if (!name.ends_with("missiles") && !name.ends_with("flares")) return true;
        const std::string health = "jet " + std::to_string(player) + " health";
        for (int32_t later : {0, 40, 80}) {
            const Facts* facts = phone.At(tick + later);
            if (!facts || facts->at(health) <= 0) return false;
        }
        return true;
    }
    /// Returns true if the server knew what the player sees. Each hit is a message of its own, and a late one can
    /// arrive after the next. Until then, the player sees a health that the server never had, or a ship that still
    /// sails although its last part is destroyed.
    bool IsTrue(const Memory& phone, int32_t tick, const std::string& name) {
        const bool dependsOnHits = name.starts_with("ship ") || name.ends_with(" health");
        for (int32_t seen = tick; seen <= tick + (dependsOnHits ? VeryLate : 0); ++seen) {
            const Facts* facts = phone.At(seen);
            if (!facts) continue;
            auto fact = facts->find(name);
            if (fact == facts->end())
                return name.ends_with(" x") || name.ends_with(" z");  // The ship is destroyed now.
            if (truth.Has(seen - Late - VeryLate, seen + Ahead, name, fact->second, 0.5)) return true;
        }
        return false;
    }
    void ExpectSameMatch() {
        for (int player : {0, 1}) {
            const Memory& phone = phones[size_t(player)];
            std::map<std::string, int> wrong;
            for (int32_t tick = 80; tick < phone.Last() - Ahead; tick += 40) {
                const Facts* facts = phone.At(tick);
                if (!facts) continue;
                for (auto& [name, value] : *facts) {
                    if (!Counts(phone, player, tick, name)) continue;
                    if (!IsTrue(phone, tick, name) && wrong[name]++ == 0) {
                        ADD_FAILURE() << names[size_t(player)] << " is shown " << value << " for " << name
                                      << " in second " << tick / 40 << ", but the server knows "
                                      << ServerKnew(tick, name);
                    }
                }
            }
            for (auto& [name, seconds] : wrong) ADD_FAILURE() << name << " was wrong for " << seconds << " seconds";
        }
    }
    double ServerKnew(int32_t tick, const std::string& name) {
        const Facts* facts = truth.At(tick - Late);
        auto fact = facts ? facts->find(name) : Facts::const_iterator();
        return facts && fact != facts->end() ? fact->second : -1;
    }

    // Events that the test triggers on the server.

    void Damage(int target, int by, float amount) {
        JetSystemsController& jet = ServerJet(target);
        Engine::World::Use use(world);
        const DamageSource source{.jetIndex = by, .damageType = DamageType::MachineGun};
        jet.healthComponent->Damage(&source, amount, true);
    }
    void Destroy(int target, int by) { Damage(target, by, 1e6f); }
    /// Fires several missiles that all follow the same jet.
    void FireBurst(int shooter, int target) {
        JetSystemsController& from = ServerJet(shooter);
        auto* aim = ServerJet(target).Get<TargetableComponent>();
        Engine::World::Use use(world);
        const Missile& type = MatchConfigs().Missile().Get("missile_rapid_fire_1");
        auto& launcher = *from.Get<JetMissileSystem>();
        launcher.DeployMissile(aim, type, NetTime::Now().tick, 0, 0);
        launcher.OnRapidShot(aim, type, 0, 0);
    }
    std::vector<Ship*> ShipsAfloat() {
        std::vector<Ship*> ships = world.FindAll<Ship>();
        std::erase_if(ships, [](Ship* ship) { return ship->AlivePartCount() == 0; });
        return ships;
    }
    void DamageShip(Ship& ship, float amount) {
        Engine::World::Use use(world);
        const DamageSource source{.jetIndex = 0, .damageType = DamageType::Missile};
        for (auto& part : ship.ShipParts()) part->healthComponent->Damage(&source, amount);
    }
    void Jam(int target) {
        auto& aim = *ServerJet(target).Get<JetTargetSystem>();
        Engine::World::Use use(world);
        aim.SetJammed();
    }
    /// Lets a flying missile of this jet hit, whatever it follows.
    void LetMissileHit(int shooter) {
        Engine::Entity& jet = ServerJet(shooter).Owner();
        Engine::World::Use use(world);
        for (MissileComponent* missile : world.FindAll<MissileComponent>()) {
            if (missile->shooter != &jet || !missile->Get<MissileMovementSystem>()->Enabled()) continue;
            missile->Hit({.amount = 10});
            return missile->Explode();
        }
        ADD_FAILURE() << "the server has no missile of " << names[size_t(shooter)];
    }
    /// Presses the keys for a missile and a flare.
    void UseMissileAndFlare(int player) {
        JetSystemsController& jet = OwnJet(player);
        Engine::World::Use use(players[size_t(player)]->world);
        jet.Get<InputComponent>()->ShootMissile(1);
        jet.Get<InputComponent>()->UseCountermeasure();
    }
};

TEST_F(SameMatchTest, ThreeLivesOverAPoorConnection) {
    Begin("deathmatch");
    Fly(8);
    for (int life = 0; life < 3; ++life) {
        // If the message about a missile or flare were lost twice, it would reach the server too late to count.
        float loss = std::exchange(link.conditions.loss, 0.0f);
        for (int i : {0, 1}) UseMissileAndFlare(i);
        Fly(0.05f);
        link.conditions.loss = loss;
        if (life == 1) Jam(0);  // The jet stays jammed until it is shot down.
        Damage(1, 2, 30);
        Fly(life == 1 ? 7 : 2);
        for (int i : {0, 1}) LetMissileHit(i);
        FireBurst(3, 0);
        Fly(0.4f);
        // Players often press everything just before they are shot down. It reaches the server too late.
        for (int i : {0, 1}) UseMissileAndFlare(i);
        Fly(0.1f);
        // Whether a kill was revenge depends on the one before it. If the message about that one were lost twice, it
        // would arrive last, and the players would count differently.
        loss = std::exchange(link.conditions.loss, 0.0f);
        Destroy(0, 1);
        if (life == 0) Jam(0);  // The missile that destroys the jet jams it as well.
        Fly(0.05f);
        link.conditions.loss = loss;
        Destroy(1, 0);
        Fly(11);
    }
    ExpectSameMatch();
    // A player's own jet never jumps, neither at the start of a life nor later.
    for (auto& player : players) EXPECT_LT(player->match->RollbackCount(), 3);
}

TEST_F(SameMatchTest, AllPlayersSeeTheSameWavesOfShips) {
    Begin("skirmish");
    Fly(3);
    for (int wave = 0; wave < 3; ++wave) {
        const std::vector<Ship*> ships = ShipsAfloat();
        ASSERT_FALSE(ships.empty()) << "in wave " << wave;
        for (Ship* ship : ships) DamageShip(*ship, 10);  // The ships are hit in their first moment.
        Fly(2);
        for (Ship* ship : ships) DamageShip(*ship, 1e6f);
        asleep = players[0].get();  // This player's game freezes just then.
        Fly(4);
        WakeUp();
        for (int ticks = 0; ticks < 1000 && ShipsAfloat().empty(); ++ticks) Fly(float(ClientMatch::Tick));
    }
    Fly(3);
    ExpectSameMatch();
}

}  // namespace
