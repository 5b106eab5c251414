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

/// A match scene without match control: a clock, the game's configuration and jets that tests add.
class Arena {
public:
    explicit Arena(uint64_t seed = 1) : world({.content = "content", .seed = seed}) {
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        SetUpLayers(world);
        auto& scene = Engine::Entity::Create("Match");
        clock = &scene.Add<Clock>();
        context = &scene.Add<MatchContext>();
        context->clock = clock;
        context->router = &network.router;
        context->configs = &configs;
        context->collections = &collections;
        pools = Engine::MakeFromTemplate("match/Pools").Get<TemplatePoolCollection>();
        // To the middle of a tick, so that rounding never moves a frame's tick into the next frame.
        world.RunFrame(Clock::DeltaTime / 2);
    }

    /// Ready to fly, with a player who has the basic controls in his hands.
    JetSystemsController& AddJet(Team team = Team::TeamId1, Engine::Vector3 position = {0, 1000, 0},
                                 Engine::Vector3 forward = {0, 0, 1}, const std::string& aircraft = "dart") {
        Engine::Entity& jet = Engine::MakeFromTemplate("match/Jet");
        const int index = jetCount++;
        jet.SetName("Jet " + std::to_string(index));
        jet.SetPlace(position, Engine::Quaternion::LookRotation(forward));
        jet.Get<IdComponent>()->jetIndex = index;
        jet.Get<TargetableComponent>()->id = index;
        jet.Get<TeamComponent>()->team = team;
        jet.SetActive(true);

        protos::MatchPlayer player;
        player.set_aircraft_id(aircraft);
        auto data = GameplayJetDataFactory(aircrafts, configs).CreateGameplayJetData(player, false);
        auto& controller = *jet.Get<JetSystemsController>();
        controller.healthComponent->Initialize(data.totalAttributes.durability, 3, 0);
        auto setup = controller.Setup(data);
        while (!setup.Done()) world.RunFrame(0);
        setup.Result();
        jet.Get<InputFlushSystem>()->SetEnabled(true);
        jet.Get<JetHealthSystem>()->SetEnabled(true);
        jet.Get<PhysicsSystem>()->ResetVelocity();
        return controller;
    }

    /// As many frames, each with one tick.
    void Tick(int count = 1) {
        while (count-- > 0) world.RunFrame(Clock::DeltaTime);
    }

    Engine::World world;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    FakeNetwork network{world};
    HeadlessAircraftCollection aircrafts;
    Clock* clock = nullptr;
    MatchContext* context = nullptr;
    TemplatePoolCollection* pools = nullptr;
    int jetCount = 0;
};

}  // namespace Stratolance::Match
