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

/// The ships of a match: sets them up for the game mode, sends them on their way and brings back the waves of a
/// skirmish. There is one in every match scene.
class GameplayShipsController : public Engine::Component {
public:
    struct Setup {
        std::string gamemodeKey;
        /// With the match's own changes.
        const Gamemode& gamemode;
        const ShipPathsSystem& paths;
        int32_t delayTick = 0;
        /// What the game mode's numbers make the health of a ship's part from.
        float partMaxHealth = 0;
        std::vector<std::string> liveEvents;
    };

    // A source may be absent
    Engine::Event<const DamageSource*> OnPartDestroyed;
    Engine::Event<const DamageSource*, const ShipPart&, float> OnPartDamaged;
    Engine::Event<const DamageSource*, const std::string&, const std::string&, Team> OnDestroyed;
    /// Null while there is none.
    Engine::Event<ShipObjectiveComponent*> OnObjectiveChanged;
    Engine::Event<GameplayShipsController&> OnSetupFinish;

    void Initialize(const Setup& setup);
    /// Ships take damage when the match server says so.
    void EnabledClientSystems();
    void EnabledServerSystems(Router& router);
    /// Hides them during cutscenes.
    void SetVisualsActive(bool active);

    // Refs of ships that went down for good test false

    const std::vector<Engine::Ref<PayloadShip>>& PayloadShips() const { return payloadShips; }
    const std::vector<Engine::Ref<SkirmishShip>>& SkirmishShips() const { return skirmishShips; }
    const std::vector<Engine::Ref<Ship>>& ActiveShips() const { return activeShips; }
    /// That the match has at once; 0 before Initialize.
    int NumberOfShips() const { return numberOfShips; }
    /// Waves that are over.
    int SkirmishShipWaveCount() const { return skirmishShipWaveCount; }
    /// The wave, from 1, of the ship that was destroyed last. It may have been the end of that wave.
    int WaveOfLastShip() const { return std::max(skirmishShipsDestroyed - 1, 0) / std::max(numberOfShips, 1) + 1; }

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void SetUpShips(const Setup& setup, float partMaxHealth);
    void EndWave();
    /// All machines of a match let it begin at the same moment, however late they are.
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
    /// In all waves.
    int skirmishShipsDestroyed = 0;
    int skirmishShipWaveCount = 0;
    int32_t lastSinkingTick = 0;
    /// At which the next wave comes.
    std::optional<int32_t> reviveTick;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
