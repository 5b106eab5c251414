/*
 * Provides the base for tests of the hud: functions that find widgets by name, and a fixture with
 * an arena, a jet and a camera. A test or a derived fixture calls MakeHud when it needs the whole
 * hud; this switches the view on, binds it to the jet and ticks once.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Screen.h"
#include "match/control/score/ScoreComponent.h"
#include "match/hud/display/GameplayView.h"
#include "match/jets/Arena.h"
#include "match/jets/weapons/ConsumableSystem.h"

namespace Stratolance::Match {

/// Returns the child widget that belongs to a described field.
inline Engine::Entity& PartOf(Engine::Entity& above, std::string_view name) {
    for (int i = 0; i < above.ChildCount(); ++i) {
        if (above.Child(i).Name() == name) return above.Child(i);
    }
    for (int i = 0; i < above.ChildCount(); ++i) {
        Engine::Entity& found = PartOf(above.Child(i), name);
        // PartOf returns its first argument if nothing matches, so getting the child itself back
        // means that the search goes on. For an unknown name, a caller gets the entity it started
        // from.
        if (&found != &above.Child(i)) return found;
    }
    return above;
}
template <class T>
T& Part(const Engine::Component& view, std::string_view name) {
    T* part = PartOf(view.Owner(), name).Get<T>();
    if (!part) throw std::runtime_error("the view has no " + std::string(name));
    return *part;
}
inline const std::string& Written(const Engine::Component& view, std::string_view name) {
    return Part<Engine::Text>(view, name).GetText();
}

/// A player's jet that hovers, with the camera behind it. Tests can add other jets.
struct HudTest : testing::Test {
    // Has to stay above the jet, whose initializer already uses it.
    Arena arena;
    JetSystemsController& jet = AddJet(Team::TeamId1, {0, 1000, 0}, "match/PlayerJet");
    Engine::Camera& camera = MakeCamera();

    JetSystemsController& AddJet(Team team, Engine::Vector3 position, const char* form = "match/OtherJet") {
        JetSystemsController& made = arena.MakeJet(team, position, {0, 0, 1}, form);
        auto launch = arena.Launch(made, "dart", arena.aircrafts);
        while (!launch.Done()) arena.world.RunFrame(0);
        launch.Result();
        for (JetSystem* system : made.JetSystems()) {
            // Without these systems the jet keeps its place, so positions in tests stay as given.
            if (dynamic_cast<PhysicsSystem*>(system) || dynamic_cast<MoveSystem*>(system)) system->SetEnabled(false);
        }
        return made;
    }
    Engine::Camera& MakeCamera() {
        Engine::Screen::Current().SetSize({1920, 1080});
        Engine::Entity& entity = Engine::Entity::Create("Camera");
        // This is 6 above and 24 behind the jet, which faces along z.
        entity.SetPosition({0, 1006, -24});
        return entity.Add<Engine::Camera>();
    }
    GameplayView& MakeHud() {
        GameplayView& hud = Engine::MakeView<GameplayView>();
        hud.Owner().SetActive(true);
        hud.Setup({*jet.Get<PlayerJetComponent>(), camera, arena.collections.consumables, arena.configs,
                   "MapTexture_archipelago_skirmish", true, 6000});
        arena.Tick();
        return hud;
    }
    InputComponent::Snapshot& Controls() const { return jet.Get<InputComponent>()->buffer; }
};

}  // namespace Stratolance::Match
