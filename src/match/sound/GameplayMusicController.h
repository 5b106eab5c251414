#pragma once

#include "match/sound/MatchSound.h"

namespace Stratolance::Match {

/// Music of a match. Follows the intensity of the player's fight, and becomes urgent at the end.
class GameplayMusicController final : public MatchSound {
public:
    enum class GameplayMusicStates { Intro, Calm, PreCombat, Combat, End };
    GameplayMusicStates State() const { return musicState; }

    void OnStart() override;
    void OnFixedStep() override;
    void OnDestroy() override;

private:
    using States = GameplayMusicStates;

    void StartMatch() override;
    void MatchEnded() override;
    void ListenForCombat();
    void SetState(States state);
    void SetCombatState();
    bool InDanger() const;
    bool EnemyIsNear() const;

    States musicState = States::Intro;
    /// Seconds until the music becomes calmer.
    float inCombatTimer = 0;
    float startedAt = 0;
    Engine::Subscriptions combatTriggers;
};

}  // namespace Stratolance::Match
