#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string_view>

#include "core/audio/AudioEvents.h"
#include "libs/singletons/SingleInstance.h"

namespace Stratolance {

/// How a match starts and ends its music.
struct GameplayMusicEvents {
    uint32_t PlayEvent, StopEvent;
};

/// The game's way to its sounds. Screens and jets post events by their numbers in the sound project; the player's
/// switches for music, effects and voices are events too, so effects are posted even while they are muted. Before
/// Initialize nothing is heard.
///
///     AudioManager::SendAudioEvent(AudioEvents::WorkshopButton);               // of the interface
///     AudioManager::SendAudioEvent(AudioEvents::CloudWindVolcano, jetEntity);  // from where the jet is
class AudioManager final : public Dravo::AutoCreateManager<AudioManager> {
public:
    // Parameters that sounds follow
    static constexpr std::string_view RtpcJetPropulsion = "jet_engine_power";
    /// Percent of the top speed.
    static constexpr std::string_view RtpcJetVelocity = "jet_engine_velocity";
    /// How hard a jet turns; always set together with the next one.
    static constexpr std::string_view RtpcJetDirection = "jet_engine_movement";
    static constexpr std::string_view RtpcJetSlowSnap = "jet_engine_movement_slow_snap";
    static constexpr std::string_view RtpcStratoConquestCard = "rtpc_delay_ui";
    /// From 1 to 2.
    static constexpr std::string_view RtpcMissileMultiplier = "rtpc_missile_multiplier";
    static constexpr std::string_view RtpcSfxVolume = "rtpc_sfx_volume";
    static constexpr std::string_view RtpcStratoConquest = "rtpc_stratoconquest_reverb";
    // Groups of states with their states
    static constexpr std::string_view StateGroupMainMusic = "music_state";
    static constexpr std::string_view SwitchMainMusicHangar = "hangar";
    static constexpr std::string_view StateMenuName = "menu_state";
    static constexpr std::string_view StateMenuNormal = "normal";
    /// While the screenshot view is open.
    static constexpr std::string_view StateMenuHangar = "hangar";
    // Groups of switches with their positions
    static constexpr std::string_view SwitchGroupSurfaceType = "surface_type";
    static constexpr std::string_view SwitchSurfaceTypeMetal = "metal";
    static constexpr std::string_view SwitchGroupItemType = "item";
    static constexpr std::string_view SwitchItemTypeGeneric = "generic";
    static constexpr std::string_view SwitchItemTypeSoft = "gold";
    static constexpr std::string_view SwitchItemTypeHard = "diamond";
    static constexpr std::string_view SwitchGroupMissieType = "missile_type";
    static constexpr std::string_view SwitchMissileNormal = "normal";
    static constexpr std::string_view SwitchMissileCluster = "cluster";

    /// Creates the manager if there is none, and applies the player's settings.
    static void Initialize();

    /// Nothing happens for event 0.
    static void SendAudioEvent(uint32_t eventId);
    static void SendAudioEvent(uint32_t eventId, Engine::Entity& source);
    /// onEnd runs in a later frame, when all that the event plays has ended.
    static void SendAudioEvent(uint32_t eventId, uint64_t objectId, std::function<void()> onEnd = {});
    /// Makes the entity a source of sounds if it isn't one.
    static uint64_t GetSoundObjectId(Engine::Entity& entity);

    // Without a source: the interface's own sounds.
    static void SetRtpcForEvent(std::string_view name, float value, Engine::Entity* source = nullptr);
    static void SetSwitchForEvent(std::string_view group, std::string_view value, Engine::Entity* source = nullptr);
    static void SetStateForEvent(std::string_view group, std::string_view state);

    static void SetMusicEnabled(bool enabled);
    static void SetSoundsEnabled(bool enabled);
    static void SetVoiceOverEnabled(bool enabled);

    // What the parts of the game share about sound. It lasts as long as the world, whether or not there is a manager.

    static constexpr std::array<GameplayMusicEvents, 2> musicEventList{
        {{AudioEvents::MusicGameplayA, AudioEvents::StopMusicGameplayA},
         {AudioEvents::MusicGameplayB, AudioEvents::StopMusicGameplayB}}};
    /// Which of them the match plays.
    static inline const Engine::WorldLocal<int> bankIndex;
    /// Whether the seasonal event with the saucers runs.
    static inline const Engine::WorldLocal<bool> isUfoEventEnabled;

    /// Chooses the wind that the player's jet hears in the clouds of a map, "volcano" for example.
    static void SetupCloudSfx(std::string_view environmentKey);
    static uint32_t GetPlayWindSfx(std::string_view environmentKey);
    static uint32_t GetStopWindSfx(std::string_view environmentKey);
    /// 0 until a map was chosen.
    static inline const Engine::WorldLocal<uint32_t> CurrentPlayWind, CurrentStopWind;

    /// Only so many engines of other jets and of ships are heard at a time: ask CanPlayJetEngine before starting one,
    /// and count it.
    static constexpr int EnginesMax = 5;
    static void IncreaseJetEnginesCount() { ++*enginesPlaying; }
    static void DecreaseJetEnginesCount() { --*enginesPlaying; }
    static bool CanPlayJetEngine() { return *enginesPlaying < EnginesMax; }
    static void ResetJetEngines() { *enginesPlaying = 0; }

    void OnCreate() override;

private:
    static uint64_t SourceId(Engine::Entity* source);

    static inline const Engine::WorldLocal<int> enginesPlaying;
    uint64_t soundObjectId = 0;
};

}  // namespace Stratolance
