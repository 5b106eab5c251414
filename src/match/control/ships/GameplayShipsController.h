#pragma once

#include <algorithm>
#include <functional>

#include "match/control/ships/ShipKinds.h"
#include "match/net/Timeline.h"

namespace Stratolance {
struct Gamemode;
}

namespace Stratolance::Match {

class Router;

/// Controls the ships of a match: sets them up for the game mode, starts them, and starts new waves in a skirmish.
/// Every match scene has one.
class GameplayShipsController : public Engine::Component {
public:
    struct Setup {
        std::string gamemodeKey;
        /// The game mode, including this match's own changes.
        const Gamemode& gamemode;
        const ShipPathsSystem& paths;
        int32_t delayTick = 0;
        /// Base value from which the game mode's rules calculate the health of a ship's part.
        float partMaxHealth = 0;
        std::vector<std::string> liveEvents;
    };

    // The source may be null
    Engine::Event<const DamageSource*> OnPartDestroyed;
    Engine::Event<const DamageSource*, const std::string&, const std::string&, Team> OnDestroyed;
    /// Passes null if there is no objective.
    Engine::Event<ShipObjectiveComponent*> OnObjectiveChanged;
    Engine::Event<GameplayShipsController&> OnSetupFinish;

    void Initialize(const Setup& setup);
    /// Makes the ships take the damage that the match server reports.
    void EnabledClientSystems();
    void EnabledServerSystems(Router& router);
    /// Shows or hides the ships, for cutscenes.
    void SetVisualsActive(bool active);

    // Refs are empty for ships that were removed for good

    const std::vector<Engine::Ref<PayloadShip>>& PayloadShips() const { return payloadShips; }
    const std::vector<Engine::Ref<SkirmishShip>>& SkirmishShips() const { return skirmishShips; }
    const std::vector<Engine::Ref<Ship>>& ActiveShips() const { return activeShips; }
    /// Number of ships that are in the match at the same time. 0 before Initialize.
    int NumberOfShips() const { return numberOfShips; }
    /// Number of waves that are over.
    int SkirmishShipWaveCount() const { return skirmishShipWaveCount; }
    /// Returns the wave, starting at 1, of the ship that was destroyed last. That wave may be over.
    int WaveOfLastShip() const { return std::max(skirmishShipsDestroyed - 1, 0) / std::max(numberOfShips, 1) + 1; }

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void SetUpShips(const Setup& setup, float partMaxHealth);
    void EndWave();
    /// Starts the next wave as of this tick, even if the call comes later. The match server and all games must use the
    /// same tick.
    void ReviveWave(int32_t tick);
    int32_t SinkingTick(const Ship& ship) const;
    void ChangeObjective(Ship* ship);

    std::vector<Engine::Ref<PayloadShip>> payloadShips;
    std::vector<Engine::Ref<SkirmishShip>> skirmishShips;
    std::vector<Engine::Ref<Ship>> activeShips;
    Engine::Ref<const ShipPathsSystem> paths;
    std::string gamemodeKey;
    int numberOfShips = 0;
    int32_t respawnCooldownTicks = 0;
    /// Number of ships destroyed in all waves together.
    int skirmishShipsDestroyed = 0;
    int skirmishShipWaveCount = 0;
    int32_t lastSinkingTick = 0;
    /// Tick at which the next wave comes. Empty if none is coming.
    std::optional<int32_t> reviveTick;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
