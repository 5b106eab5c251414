#pragma once

#include "match/hud/display/GameplayView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class GameCollections;
class IGenericPopupViewController;
class MetagameCacheCollection;
class MetagameRequestorCollection;
class RemoteConfigCollection;
class SceneWireframe;
class ViewControllerFactory;

/// Services that the screens of a match use.
struct GameplayServices {
    SceneWireframe& wireframe;
    ViewControllerFactory& factory;
    MetagameCacheCollection& caches;
    /// Null if the game runs without a server.
    MetagameRequestorCollection* requestors;
    RemoteConfigCollection& configs;
    const GameCollections& collections;
    const Match::IAircraftVisualCollection& aircraftVisuals;
};

/// Base of the screens on which the player flies a jet. Connects the HUD to the jet in the scene, and returns to the
/// hangar at the end.
class GameplayViewController : public ViewControllerImplementation<Match::GameplayView>, protected GameplayServices {
public:
    explicit GameplayViewController(const GameplayServices& services) : GameplayServices(services) {}

protected:
    using Action = std::function<void()>;
    struct RadarMap {
        std::string textureId = "MapTexture_archipelago_skirmish";
        bool battleZoneEnabled = false;
        float battleZoneRadius = 0;
    };

    /// Called once the HUD is connected to the jet.
    virtual void InternalSetup() = 0;
    /// Asks the player whether to leave. onCloseConfirmed runs if they press "yes", onDismissed if they press "no".
    /// Neither runs if they close the popup. Both may be empty.
    virtual void QuitGameplay(Action onCloseConfirmed, Action onDismissed);
    virtual void ReturnToMenu();
    /// Presents a popup while the match goes on. Until it is closed, the cursor for gamepads is visible, as in the
    /// hangar.
    void Ask(std::unique_ptr<IGenericPopupViewController> question);
    /// Called when the player's jet is destroyed. The source says who or what destroyed it.
    virtual void HandlePlayerStartRespawn(const Match::DamageSource& source) = 0;
    virtual void HandlePlayerRespawned() = 0;

    void Present() override;
    void Dismiss() override;
    Match::PlayerJetComponent& PlayerJet() const { return *playerJet; }
    static void SwitchControls(ActionMap map);
    /// Lets the player control the jet again, unless a popup is open.
    void ReturnControls() const { SwitchControlsBehind(ActionMap::Gameplay); }
    /// Switches to other controls, unless a popup is open.
    void SwitchControlsBehind(ActionMap map) const {
        if (!IsPresentingViewController()) SwitchControls(map);
    }
    /// From now on, doesn't react if the player's jet is destroyed or respawns.
    void ForgetPlayerJet() { lifeSubscriptions.Clear(); }

    RadarMap radarMap;

private:
    void SetupView();
    void ReturnControlsLater();

    Engine::Ref<Match::PlayerJetComponent> playerJet;
    bool leaving = false;
    Engine::Subscriptions lifeSubscriptions;
};

}  // namespace Stratolance
