#pragma once

#include <deque>

#include "metagame/arena/ArenaMatch.h"
#include "screens/arena/ArenaMatchView.h"
#include "screens/arena/ArenaSummaryViewController.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class AircraftBoothView;
class HangarController;

/// Replays the player's last arena fight as the server computed it: aircraft load their weapons and attack one after
/// the other. ArenaSummaryViewController follows.
class ArenaMatchViewController final : public ViewControllerImplementation<ArenaMatchView>, ScreenServices {
public:
    explicit ArenaMatchViewController(const ScreenServices& services);

private:
    /// One aircraft in the fight.
    struct Fighter {
        const ArenaAircraft* aircraft = nullptr;
        Engine::Ref<ArenaSquadSlotView> slot;
        Engine::Ref<AircraftBoothView> booth;
        int64_t currentHealth = 0;
        /// Attacks for which the aircraft has loaded its weapons, but which haven't been shown yet.
        int loadedShots = 0;

        float HealthPercentage() const {
            return float(currentHealth) / float(std::max(aircraft->attributes.durability, 1));
        }
    };

    void Present() override;
    void Dismiss() override;
    void Back() override { OnSkipMatchButtonClicked(); }

    // Preparation

    void CreateArenaAircrafts(HangarController& hangar);
    /// Creates the aircraft in its booth. The task completes when its paint job and decals are loaded.
    Engine::Task<> SpawnAircraft(const Fighter& fighter);
    void SetLight(HangarController& hangar, bool fight);

    // Fight

    Engine::Routine MatchFlow();
    void StartAttackSequences();
    void HandleAttackTimeReached(const TurnData& turn);
    /// Shows the next attack in the server's order once its aircraft has loaded its weapons. Aircraft that were faster,
    /// because their timers aren't exact, wait for it. Otherwise an aircraft could shoot after it was destroyed.
    void ShowNextTurn();
    Engine::Routine HandleTurnDataVFX(TurnData turn);
    Engine::Routine ShowOutcome(const TurnData& turn, Fighter& defender);
    void PauseMatchForVFX(bool pause);
    void UpdateTimeText();
    /// Returns null if that player has no aircraft in that slot.
    Fighter* FindFighter(const std::string& playerId, const std::string& slot);
    /// Returns the aircraft in that slot of the other player's squad. Null if the slot is empty.
    Fighter* FindOpponent(const std::string& playerId, const std::string& slot);

    void OnSkipMatchButtonClicked();
    void PresentArenaMatchSummary();

    std::optional<ArenaMatch> match;
    /// Aircraft by the player's id and the name of the slot.
    std::map<std::pair<std::string, std::string>, Fighter> fighters;
    size_t processedTurnCount = 0;
    std::deque<TurnData> turnsToShow;
    bool showingTurn = false, matchPausedForVFX = true;
    float timeLeft = 0;
    Engine::RoutineHandle matchRoutine, turnRoutine;
};

}  // namespace Stratolance
