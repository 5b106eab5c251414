#pragma once

#include <deque>

#include "metagame/arena/ArenaMatch.h"
#include "screens/arena/ArenaMatchView.h"
#include "screens/arena/ArenaSummaryViewController.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class AircraftBoothView;
class HangarController;

/// Replays the last fight: each aircraft loads its weapons, and what the server says of its attacks is shown one by
/// one. The summary follows.
class ArenaMatchViewController final : public ViewControllerImplementation<ArenaMatchView>, ScreenServices {
public:
    explicit ArenaMatchViewController(const ScreenServices& services);

private:
    /// An aircraft in the fight.
    struct Fighter {
        const ArenaAircraft* aircraft = nullptr;
        Engine::Ref<ArenaSquadSlotView> slot;
        Engine::Ref<AircraftBoothView> booth;
        int64_t currentHealth = 0;

        float HealthPercentage() const {
            return float(currentHealth) / float(std::max(aircraft->attributes.durability, 1));
        }
    };

    void Present() override;
    void Dismiss() override;
    void Back() override { OnSkipMatchButtonClicked(); }

    // The stage

    void CreateArenaAircrafts(HangarController& hangar);
    /// Completes when it wears its paint.
    Engine::Task<> SpawnAircraft(const Fighter& fighter);
    void SetLight(HangarController& hangar, bool fight);

    // The fight

    Engine::Routine MatchFlow();
    void StartAttackSequences();
    void HandleAttackTimeReached(const TurnData& turn);
    Engine::Routine HandleTurnDataVFX(TurnData turn);
    Engine::Routine ShowOutcome(const TurnData& turn, Fighter& defender);
    void PauseMatchForVFX(bool pause);
    void UpdateTimeText();
    /// Null for one that isn't in the fight.
    Fighter* FindFighter(const std::string& playerId, const std::string& slot);
    /// In the other squad.
    Fighter* FindOpponent(const std::string& playerId, const std::string& slot);

    void OnSkipMatchButtonClicked();
    void PresentArenaMatchSummary();

    std::optional<ArenaMatch> match;
    /// By player and slot.
    std::map<std::pair<std::string, std::string>, Fighter> fighters;
    size_t processedTurnCount = 0;
    std::deque<TurnData> turnVFXQueue;
    bool showingTurn = false, matchPausedForVFX = true;
    float timeLeft = 0;
    Engine::RoutineHandle matchRoutine, turnRoutine;
};

}  // namespace Stratolance
