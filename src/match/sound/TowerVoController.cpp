/*
 * Turns events of the match into radio lines and decides which of them are heard. StartMatch
 * subscribes to the player's jet, the enemies and the ships. Their handlers choose a line and pass
 * it to PlayVoiceOver, which drops, queues or speaks it. Speak marks the radio as busy until the
 * audio callback arrives, and the callback then tries the queued line. OnFixedStep adds the one
 * line that depends on time. While a missile is tracked as incoming, other lines are held back.
 */
#include "match/sound/TowerVoController.h"

#include <algorithm>

#include "core/audio/AudioManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesUtils.h"
#include "data/match/VoiceOverData.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/weapons/JetMissileSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TowerVoController> registered;

// Playing lines

std::string_view TowerVoController::GetCharacter() const {
    const VoiceOverData& data = MatchConfigs().VoiceOver();
    // One draw is compared with running sums. With shares of 0.5 for the tower and 0.3 for viper,
    // 0.4 gives "tower", 0.7 gives "viper" and 0.9 gives "halcor".
    const float draw = GetWorld().Randoms().Value();
    if (draw < data.CharacterTowerPercentage()) return "tower";
    return draw < data.CharacterTowerPercentage() + data.CharacterViperPercentage() ? "viper" : "halcor";
}

void TowerVoController::PlayVoiceOver(const Line& line) {
    constexpr int MostSilenced = 10;
    if (!Playing()) return;
    if (isEventPlaying || isMissileOnYou) {
        // There is room for one waiting line, so a newer important line replaces an older one.
        // Lines that aren't important are lost.
        if (line.meta) queuedEvent = line.name;
        return;
    }
    // Limits how many lines are left out in a row. Each omission takes one from the count, and at
    // 0 the next line is spoken whatever its chance. A spoken line sets the count back to 10.
    // Lines with a chance of 0 aren't left out here.
    if (silencedVoCount > 0 && line.silenceChance > GetWorld().Randoms().Value()) {
        --silencedVoCount;
        return;
    }
    silencedVoCount = MostSilenced;
    Speak(line.name, line.speaker == Speaker::Viper ? "viper" : GetCharacter());
}

void TowerVoController::Speak(std::string_view name, std::string_view speaker) {
    isEventPlaying = true;
    AudioManager::SetSwitchForEvent("characters_vo", name, &Owner());
    AudioManager::SetSwitchForEvent("character_select_vo", speaker, &Owner());
    AudioManager::SendAudioEvent(AudioEvents::VoiceGameplayTower, AudioManager::GetSoundObjectId(Owner()),
                                 [self = Engine::Ref(this)] {
                                     // The callback can arrive after this component is gone, hence
                                     // the checked reference instead of a plain this.
                                     if (!self) return;
                                     // Must be cleared before PlayVoiceOver is called below, which
                                     // would otherwise find the radio busy and drop the line.
                                     self->isEventPlaying = false;
                                     // A line that can't be played now either doesn't wait again.
                                     const std::string next = std::exchange(self->queuedEvent, "");
                                     if (!next.empty()) self->PlayVoiceOver({.name = next, .speaker = Speaker::Viper});
                                 });
}

// The match

bool TowerVoController::IsPayload() const {
    return match->GameModeKey() == GamemodesUtils::PayloadKey;
}

void TowerVoController::StartMatch() {
    constexpr float TimerToTriggerPayloadArriving = 30;
    const VoiceOverData& data = MatchConfigs().VoiceOver();
    silenceChance = data.TowerSilenceChance();
    silencedVoCount = 10;
    const float duration = match->Gamemode().matchDuration;
    // The match's time already runs during the intro cutscene.
    const float begin = Now() - NetTime::Now().time;
    if (IsPayload(Team::Attacker)) payloadLineAt = begin + std::max(duration - TimerToTriggerPayloadArriving, 10.0f);
    if (IsPayload(Team::Defender)) {
        payloadLineAt = begin + std::max(data.PercentageToTriggerSuccessfulDefense() * duration, 15.0f);
    }
    ListenToPlayer();
    ListenToEnemies();
    ListenToShips();
}

void TowerVoController::MatchEnded() {
    AudioManager::SendAudioEvent(AudioEvents::StopGameplayTower);
    // The base class has already cleared its own subscriptions, but this set is separate.
    missileEvents.Clear();
    payloadLineAt.reset();
}

void TowerVoController::OnFixedStep() {
    if (!Playing() || !payloadLineAt || Now() < *payloadLineAt) return;
    // Emptied before the line is passed on, so it's tried once, even if PlayVoiceOver only queues
    // it.
    payloadLineAt.reset();
    const bool defends = IsPayload(Team::Defender);
    isHalfMissionVOTriggerred = isHalfMissionVOTriggerred || defends;
    PlayVoiceOver({.name = defends ? "ending_defense" : "cargo_arriving", .meta = true});
}

// The player

void TowerVoController::ListenToPlayer() {
    auto& own = *PlayerJet().Get<TargetableComponent>();
    const auto warn = [this] {
        constexpr float Pause = 2;
        if (Now() < lockAt) return;
        // The pause starts with the attempt, so a lock whose line was left out also blocks the
        // next 2 seconds.
        lockAt = Now() + Pause;
        PlayVoiceOver({.name = "enemy_lock", .silenceChance = silenceChance});
    };
    subscriptions += own.OnTargetLockAdded.Subscribe(warn);
    // Covers a lock that was added before the subscription.
    if (own.HasLock()) warn();
    subscriptions += own.OnMissileAdded.Subscribe([this](MissileComponent& missile) {
        // Only one missile is followed at a time. Others that are added meanwhile cause no warning
        // and aren't watched.
        if (isMissileOnYou) return;
        // Drops the events of the previous missile. Its late explosion would otherwise end the
        // warning about the new one.
        missileEvents.Clear();
        missileEvents += missile.OnHit.Subscribe([this](auto&&...) { HandleMissileOver(false); });
        missileEvents += missile.OnMissed.Subscribe([this](auto&&...) { HandleMissileOver(true); });
        missileEvents += missile.OnExplosionFinished.Subscribe([this] { HandleMissileOver(false); });
        PlayVoiceOver({.name = "missile_on_you"});
        // Set after the warning is passed on, because PlayVoiceOver holds back every line while
        // this is true.
        isMissileOnYou = true;
    });
    subscriptions +=
        PlayerJet().healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { HandleMissileOver(false); });
    auto& launcher = *PlayerJet().Get<JetMissileSystem>();
    subscriptions +=
        launcher.OnMissed.Subscribe([this](TargetableComponent* target, bool) { HandlePlayerMissed(target); });
}

void TowerVoController::HandleMissileOver(bool missed) {
    // Several events can report the end of the same missile, such as a miss and then its
    // explosion. The exchange lets the first one count and turns the rest into no-ops. It also
    // clears the flag before the evade line, which would be blocked by it.
    if (!std::exchange(isMissileOnYou, false) || !missed) return;
    AudioManager::SendAudioEvent(AudioEvents::StopGameplayTower);  // may still be playing the warning
    PlayVoiceOver({.name = "missile_evade"});
}

int TowerVoController::ActivePlayerMissilesAmount() const {
    int amount = 0;
    for (const TargetableComponent* target : TargetableComponent::PoolList()) {
        // Compares each missile's shooter with the entity of the player's jet.
        amount += int(std::ranges::count(target->TargetingMissiles(), &PlayerJet().Owner(),
                                         [](const MissileComponent* missile) { return missile->shooter.Get(); }));
    }
    return amount;
}

void TowerVoController::HandlePlayerMissed(const TargetableComponent* target) {
    if (!target || !target->idComponent) return;
    // Silent shortly after a hit, and as long as another of the player's missiles is still
    // following a target, since that one may yet hit.
    if (Now() < missAt || ActivePlayerMissilesAmount() > 0) return;
    PlayVoiceOver({.name = "miss", .silenceChance = silenceChance});
}

// Other jets and ships

bool TowerVoController::IsByPlayer(const DamageSource* source) const {
    return source && source->jetIndex == PlayerJet().idComponent->jetIndex;
}

void TowerVoController::ListenToEnemies() {
    for (JetSystemsController* jet : match->ActiveJets()) {
        if (!IsEnemy(*jet)) continue;
        subscriptions += jet->healthComponent->OnDamaged.Subscribe([this, jet](const DamageSource* source, float) {
            // A jet that this hit destroys is about to be reported as destroyed.
            if (jet->healthComponent->IsAlive()) HandleEnemyDamaged(source);
        });
        subscriptions += jet->healthComponent->OnDestroyed.Subscribe([this](const DamageSource* source) {
            if (IsByPlayer(source)) PlayVoiceOver({.name = "enemy_destroyed"});
        });
    }
}

void TowerVoController::HandleEnemyDamaged(const DamageSource* source) {
    constexpr float DelayToTriggerVO = 0.15f;
    if (!IsByPlayer(source) || source->damageType != DamageType::Missile) return;
    // Set even if the hit line isn't heard. A miss reported within the next 0.15 seconds, for
    // example from the same salvo, then stays without a comment.
    missAt = Now() + DelayToTriggerVO;
    // With two or more of the player's missiles still following targets, the chance is 0, so the
    // line isn't left out at random.
    PlayVoiceOver({.name = "enemy_hit", .silenceChance = ActivePlayerMissilesAmount() <= 1 ? silenceChance : 0});
}

void TowerVoController::ListenToShips() {
    for (auto& ship : match->Ships().ActiveShips()) {
        totalShipsParts += int(ship->ShipParts().size());
        subscriptions += ship->OnHalfPartsDestroyed.Subscribe([this](int shipId) { HandleHalfDestroyed(shipId); });
        subscriptions +=
            ship->OnDestroyed.Subscribe([this](const DamageSource* source, auto&&...) { HandleShipDestroyed(source); });
    }
}

void TowerVoController::HandleHalfDestroyed(int shipId) {
    ++shipsPartsDestroyed;
    const float share = MatchConfigs().VoiceOver().PercentageToTriggerSuccessfulAttack();
    if (IsPayload(Team::Attacker) && !isHalfMissionVOTriggerred &&
        share * float(totalShipsParts) <= float(shipsPartsDestroyed)) {
        isHalfMissionVOTriggerred = true;
        PlayVoiceOver({.name = "ending_attack", .meta = true});
    }
    // The insertion succeeds once for each ship id, so defenders get this line at most once per
    // ship.
    if (IsPayload(Team::Defender) && payloadHitTriggeredIds.insert(shipId).second) {
        PlayVoiceOver({.name = "enemy_attack_cargo", .meta = true});
    }
}

void TowerVoController::HandleShipDestroyed(const DamageSource* source) {
    // In a skirmish, the ships come back, so there can be more of these events than ships.
    if (++shipsDestroyed == int(match->Ships().ActiveShips().size())) return;
    if (IsPayload(Team::Attacker)) {
        PlayVoiceOver({.name = "destroyed_cargo_plane", .meta = true, .speaker = Speaker::Viper});
    }
    if (!IsPayload() && IsByPlayer(source)) {
        PlayVoiceOver({.name = "enemy_destroyed", .meta = true, .speaker = Speaker::Viper});
    }
}

}  // namespace Stratolance::Match
