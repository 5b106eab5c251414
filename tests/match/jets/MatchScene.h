/*
 * Prepares the current world for jets and makes them. The constructor loads the configuration,
 * creates the Match entity with its clock and context, and then makes the pools. After that,
 * MakeJet creates a jet with its identity, team and place, and Launch gives it an aircraft and
 * switches it on. A world has to exist before the scene is constructed, because the network and
 * the entities use the current one.
 */
#pragma once

#include <string>

#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/jets/JetSystemsController.h"
#include "match/jets/flight/PhysicsSystem.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/input/InputSystems.h"
#include "match/jets/model/HeadlessAircraft.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "match/net/FakeTransport.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

/// Builds a match in the current world without match control: a clock, the game's configuration and jets.
class MatchScene {
public:
    explicit MatchScene(const char* poolsTemplate = "match/Pools") {
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        SetUpLayers(Engine::World::Current());
        auto& scene = Engine::Entity::Create("Match");
        clock = &scene.Add<Clock>();
        context = &scene.Add<MatchContext>();
        // The context keeps plain pointers to members of this scene, so the scene must not move
        // and has to outlive everything that uses the context.
        context->clock = clock;
        context->router = &network.router;
        context->configs = &configs;
        context->collections = &collections;
        pools = Engine::MakeFromTemplate(poolsTemplate).Get<TemplatePoolCollection>();
    }

    /// Makes a jet for a player with the basic control scheme. It stays inactive until Launch.
    JetSystemsController& MakeJet(Team team, Engine::Vector3 position, Engine::Vector3 forward,
                                  const char* form = "match/Jet") {
        Engine::Entity& jet = Engine::MakeFromTemplate(form);
        // One number serves as the jet index and as the target id. It counts up from 0 and isn't
        // reused.
        const int index = jetCount++;
        jet.SetName("Jet " + std::to_string(index));
        jet.SetPlace(position, Engine::Quaternion::LookRotation(forward));
        jet.Get<IdComponent>()->jetIndex = index;
        jet.Get<TargetableComponent>()->id = index;
        jet.Get<TeamComponent>()->team = team;
        return *jet.Get<JetSystemsController>();
    }
    /// Sets the jet up and activates it. Completes once it flies.
    Engine::Task<> Launch(JetSystemsController& jet, std::string aircraft, const IAircraftVisualCollection& looks) {
        // The task holds references to the jet and the looks while it waits, so both must live
        // until it completes.
        jet.Owner().SetActive(true);
        protos::MatchPlayer player;
        player.set_aircraft_id(aircraft);
        auto data = GameplayJetDataFactory(looks, configs).CreateGameplayJetData(player, false);
        jet.healthComponent->Initialize(data.totalAttributes.durability, 3, 0);
        co_await jet.Setup(data);
        jet.Get<InputFlushSystem>()->SetEnabled(true);
        jet.Get<JetHealthSystem>()->SetEnabled(true);
        jet.Get<PhysicsSystem>()->ResetVelocity();
    }

    RemoteConfigCollection configs;
    // Takes configs in its initializer, so it must stay declared after it.
    GameCollections collections{configs};
    FakeNetwork network{Engine::World::Current()};
    Clock* clock = nullptr;
    MatchContext* context = nullptr;
    TemplatePoolCollection* pools = nullptr;
    int jetCount = 0;
};

}  // namespace Stratolance::Match
