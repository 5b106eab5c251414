#pragma once

#include <set>
#include <string>

#include "match/sound/MatchSound.h"

namespace Stratolance::Match {

/// The radio: the tower and two wingmen talk about the player's hits and misses and about the convoy. They keep some
/// lines to themselves, and say an important one later when another is on.
class TowerVoController final : public MatchSound {
public:
    void OnFixedStep() override;

private:
    enum class Speaker { Random, Viper };
    struct Line {
        std::string_view name;
        /// Waits while another is said.
        bool meta = false;
        Speaker speaker = Speaker::Random;
        float silenceChance = 0;
    };

    void StartMatch() override;
    void MatchEnded() override;
    void ListenToPlayer();
    void ListenToEnemies();
    void ListenToShips();
    void HandleEnemyDamaged(const DamageSource* source);
    void HandleHalfDestroyed(int shipId);
    void HandleShipDestroyed();
    /// Those of the player that follow somebody.
    int ActivePlayerMissilesAmount() const;
    void HandlePlayerMissed(const TargetableComponent* target);
    void HandleMissileOver(bool missed);

    void PlayVoiceOver(const Line& line);
    void Speak(std::string_view name, std::string_view speaker);
    std::string_view GetCharacter() const;
    bool IsPayload() const;
    bool IsPayload(Team team) const { return IsPayload() && PlayerJet().teamComponent->team == team; }

    float silenceChance = 0;
    int silencedVoCount = 0;
    bool isEventPlaying = false, isMissileOnYou = false, isHalfMissionVOTriggerred = false;
    std::string queuedEvent;
    // When it may be said again
    float lockAt = 0, missAt = 0;
    /// Of the convoy's timed line; none once it was said.
    std::optional<float> payloadLineAt;
    int shipsDestroyed = 0, shipsPartsDestroyed = 0, totalShipsParts = 0;
    std::set<int> payloadHitTriggeredIds;
    Engine::Subscriptions missileEvents;
};

}  // namespace Stratolance::Match
