/*
 * Plays the sounds of a missile attack, one call for each moment of it, through the shared
 * AudioManager. Parameters and switches are set on the same entity before the event is sent,
 * because they choose how that event sounds. Nothing is stored here between calls.
 */
#pragma once

#include "core/audio/AudioManager.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// Sounds of an arena fight. They are heard from the position of the aircraft's entity.
struct ArenaBattleSfx {
    static void PlayMissileLaunch(Engine::Entity& attacker, int64_t referenceDamage) {
        // The multiplier stays between 1 and 2: a damage of 0 gives 1, and 2 or more, such as 350,
        // gives 2.
        AudioManager::SetRtpcForEvent(AudioManager::RtpcMissileMultiplier,
                                      Engine::Clamp(float(referenceDamage), 1.0f, 2.0f), &attacker);
        AudioManager::SendAudioEvent(MissileLaunch, attacker);
    }
    static void PlayMissileHitDamage(Engine::Entity& defender) {
        // Comes before both events, so that the surface is already set when they start.
        SetMetal(defender);
        AudioManager::SendAudioEvent(Explosion, defender);
        AudioManager::SendAudioEvent(JetHit, defender);
    }
    static void PlayMissileExplosion(Engine::Entity& defender) {
        AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupMissieType, AudioManager::SwitchMissileNormal,
                                        &defender);
        SetMetal(defender);
        AudioManager::SendAudioEvent(Explosion, defender);
    }

private:
    static constexpr uint32_t MissileLaunch = AudioEvents::MissileLaunch, Explosion = AudioEvents::SfxExplosion,
                              JetHit = AudioEvents::JetHit;

    static void SetMetal(Engine::Entity& source) {
        AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupSurfaceType, AudioManager::SwitchSurfaceTypeMetal,
                                        &source);
    }
};

}  // namespace Stratolance
