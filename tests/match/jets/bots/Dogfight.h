/*
 * Runs a fight between bots on a given match and supplies the ground and extra targets for it. A
 * bot is made by AddBot and then passed to Launch, which arms it and hooks its health events. From
 * then on destruction leads to Kill, and the permission to revive leads to Respawn, so the cycle
 * sustains itself. The handlers keep references to the jet and to the Dogfight, so both must stay
 * where they are while the subscriptions last. StateHash condenses the result so that two runs can
 * be compared.
 */
#pragma once

#include "data/game/GameUtils.h"
#include "engine/physics/Collider.h"
#include "match/jets/MatchScene.h"
#include "match/jets/bots/JetAISystem.h"
#include "match/jets/weapons/AutoShootSystem.h"

namespace Stratolance::Match {

/// Adds the colliders of the map's ground, rocks, sea and clouds.
inline void AddGround(const char* map = "archipelago") {
    Engine::MakeEntity({{"name", "Ground"}, {"components", {{{"type", "MapGround"}, {"map", map}}}}},
                       Engine::World::Current().GetScenes().Active(), nullptr, "test");
}

/// An endless fight between bots. Destroyed jets return at their team's side.
class Dogfight {
public:
    explicit Dogfight(MatchScene& match) : match(match) {}

    /// Adds a bot that still has to be launched.
    JetSystemsController& AddBot(Team team) {
        // Reads the jet count before MakeJet runs, so the place depends on the jets that were
        // there before.
        const auto [position, forward] = SpawnPlace(match.jetCount, team);
        auto& jet = match.MakeJet(team, position, forward, "match/BotJet");
        jet.Get<JetAISystem>()->gamemodeKey = "deathmatch";
        jet.Get<JetAISystem>()->botsWarmUpTime = 2;
        return jet;
    }
    // The name is taken by value because a coroutine can outlive the caller's temporary string.
    // The jet and the looks are references and must live until the task is done.
    Engine::Task<> Launch(JetSystemsController& jet, std::string aircraft, const IAircraftVisualCollection& looks) {
        co_await match.Launch(jet, aircraft, looks);
        // Shooting and piloting start only after the launch has been awaited.
        jet.Get<AutoShootSystem>()->SetEnabled(true);
        jet.Get<JetAISystem>()->SetEnabled(true);
        auto& health = *jet.healthComponent;
        // About a billion lives, so that a long fight doesn't run out of them.
        health.lives = 1 << 30;
        subscriptions +=
            health.OnDestroyed.Subscribe([&jet](const DamageSource*) { jet.Get<JetHealthSystem>()->Kill(); });
        subscriptions += health.OnReviveAllowed.Subscribe([this, &jet] { Respawn(jet); });
    }

    /// Adds targets that stand in the sky and belong to no team.
    void AddShipParts(int count) {
        for (int i = 0; i < count; ++i) {
            Engine::Entity& part = Engine::Entity::Create("Part");
            part.SetActive(false);
            part.SetLayer(int(Layer::Plane));
            // Seven parts form a row, and each further row is 40 higher and 500 further on. Part 9
            // is in column 2 of row 1, at (-80, 940, -500).
            part.SetPosition({float(i % 7) * 60 - 200, 900 + float(i / 7) * 40, float(i / 7) * 500 - 1000});
            part.Add<TargetableComponent>().id = 100 + i;
            part.Add<TeamComponent>();
            part.Add<HealthComponent>().Initialize(1e9f, 1, 0);
            part.Add<Engine::BoxCollider>().SetSize({40, 20, 60});
            part.SetActive(true);
        }
    }
    /// Returns a hash of the state of everything that flies.
    uint64_t StateHash() const {
        uint64_t hash = 14695981039346656037u;
        // FNV-1a over the raw bytes: even the last bit of a float changes the result, and so does
        // the order of the targets in the pool.
        auto add = [&hash](const auto& value) {
            for (size_t i = 0; i < sizeof value; ++i) {
                hash = (hash ^ reinterpret_cast<const unsigned char*>(&value)[i]) * 1099511628211u;
            }
        };
        for (const TargetableComponent* target : TargetableComponent::PoolList()) {
            add(target->Owner().Position());
            add(target->Owner().Rotation());
            add(target->healthComponent->health);
            add(int(target->TargetingMissiles().size()));
        }
        return hash;
    }

    Engine::Subscriptions subscriptions;

private:
    // The teams start 5000 apart and face each other. Two successive indices share a column: index
    // 3 of TeamId2 gives (0, 700, 2500), looking along -z.
    static std::pair<Engine::Vector3, Engine::Vector3> SpawnPlace(int index, Team team) {
        const float side = team == Team::TeamId1 ? -1.0f : 1.0f;
        return {{float(index / 2) * 300 - 300, 700 + float(index % 3) * 60, side * 2500}, {0, 0, -side}};
    }
    // The index and the team don't change between lives, so a jet returns to the same place. It is
    // moved there before Revive, which gets a tick three seconds ahead.
    void Respawn(JetSystemsController& jet) {
        const auto [position, forward] = SpawnPlace(jet.idComponent->jetIndex, jet.teamComponent->team);
        jet.Owner().SetPlace(position, Engine::Quaternion::LookRotation(forward));
        jet.Get<JetHealthSystem>()->Revive(NetTime::Now().tick + Clock::ToTicks(3));
    }

    MatchScene& match;
};

}  // namespace Stratolance::Match
