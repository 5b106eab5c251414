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

/// What the screens of a match need of the game.
struct GameplayServices {
    SceneWireframe& wireframe;
    ViewControllerFactory& factory;
    MetagameCacheCollection& caches;
    /// Null without a server.
    MetagameRequestorCollection* requestors;
    RemoteConfigCollection& configs;
    const GameCollections& collections;
    const Match::IAircraftVisualCollection& aircraftVisuals;
};

/// Base of the screens on which a jet is flown: binds the pilot's display to the jet in the scene, and knows the way
/// back to the hangar.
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

    /// When the display stands.
    virtual void InternalSetup() = 0;
    /// Asks first. Each action may be empty.
    virtual void QuitGameplay(Action onCloseConfirmed, Action onDismissed);
    /// The text that tells what it costs.
    virtual const char* QuitWarning() const { return "quitMatchConfirmationPhrase"; }
    virtual void ReturnToMenu();
    /// While he flies on. With keys he chooses an answer as in the hangar.
    void Ask(std::unique_ptr<IGenericPopupViewController> question);
    /// By whom or what the player's jet was destroyed.
    virtual void HandlePlayerStartRespawn(const Match::DamageSource& source) = 0;
    virtual void HandlePlayerRespawned() = 0;

    void Present() override;
    void Dismiss() override;
    Match::PlayerJetComponent& PlayerJet() const { return *playerJet; }
    static void SwitchControls(ActionMap map);
    /// To who flies, unless a popup asks him something.
    void ReturnControls() const { SwitchControlsBehind(ActionMap::Gameplay); }
    /// The same for other controls.
    void SwitchControlsBehind(ActionMap map) const {
        if (!IsPresentingViewController()) SwitchControls(map);
    }
    /// The jet's end no longer matters.
    void ForgetPlayerJet() { lifeSubscriptions.Clear(); }

    RadarMap radarMap;

private:
    void SetupView();
    void ReturnControlsLater();
    void ShowSettings();

    Engine::Ref<Match::PlayerJetComponent> playerJet;
    bool leaving = false;
    Engine::Subscriptions lifeSubscriptions;
};

}  // namespace Stratolance
