#pragma once

#include <set>
#include <string>

#include "match/sound/MatchSound.h"

namespace Stratolance::Match {

/// Radio messages: the tower and two wingmen comment on the player's hits and misses, and on the convoy. Some lines are
/// randomly left out. Important ones wait until the current line has ended.
class TowerVoController final : public MatchSound {
public:
    void OnFixedStep() override;

private:
    enum class Speaker { Random, Viper };
    struct Line {
        std::string_view name;
        /// True for important lines, which wait while another one is playing.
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
    void HandleShipDestroyed(const DamageSource* source);
    bool IsByPlayer(const DamageSource* source) const;
    /// Returns the number of the player's missiles that are following a target.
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
    // Earliest time at which a line of this kind may be played again
    float lockAt = 0, missAt = 0;
    /// Time of the line about the convoy. Empty once it was played.
    std::optional<float> payloadLineAt;
    int shipsDestroyed = 0, shipsPartsDestroyed = 0, totalShipsParts = 0;
    std::set<int> payloadHitTriggeredIds;
    Engine::Subscriptions missileEvents;
};

}  // namespace Stratolance::Match
