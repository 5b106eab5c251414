#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string_view>

#include "core/audio/AudioEvents.h"
#include "libs/singletons/SingleInstance.h"

namespace Stratolance {

/// The events that start and stop one piece of match music.
struct GameplayMusicEvents {
    uint32_t PlayEvent, StopEvent;
};

/// Plays the game's sounds. Screens and jets post numbered events, and content/audio defines what each event does.
/// Muting only sets a volume to 0, so post events even while music, effects or voices are muted. Nothing is played
/// before Initialize.
///     AudioManager::SendAudioEvent(AudioEvents::WorkshopButton); // a sound of the UI
///     AudioManager::SendAudioEvent(AudioEvents::CloudWindVolcano, jetEntity); // heard from where the jet is
class AudioManager final : public Dravo::AutoCreateManager<AudioManager> {
public:
    // Parameters that change how sounds play
    static constexpr std::string_view RtpcJetPropulsion = "jet_engine_power";
    /// Speed of the jet in percent of its top speed.
    static constexpr std::string_view RtpcJetVelocity = "jet_engine_velocity";
    /// How hard a jet is turning. Always set it together with RtpcJetSlowSnap.
    static constexpr std::string_view RtpcJetDirection = "jet_engine_movement";
    static constexpr std::string_view RtpcJetSlowSnap = "jet_engine_movement_slow_snap";
    static constexpr std::string_view RtpcStratoConquestCard = "rtpc_delay_ui";
    /// Ranges from 1 to 2.
    static constexpr std::string_view RtpcMissileMultiplier = "rtpc_missile_multiplier";
    static constexpr std::string_view RtpcSfxVolume = "rtpc_sfx_volume";
    static constexpr std::string_view RtpcStratoConquest = "rtpc_stratoconquest_reverb";
    // State groups, each followed by its states
    static constexpr std::string_view StateGroupMainMusic = "music_state";
    static constexpr std::string_view SwitchMainMusicHangar = "hangar";
    static constexpr std::string_view StateMenuName = "menu_state";
    static constexpr std::string_view StateMenuNormal = "normal";
    /// Active while the screenshot view is open.
    static constexpr std::string_view StateMenuHangar = "hangar";
    // Switch groups, each followed by its positions
    static constexpr std::string_view SwitchGroupSurfaceType = "surface_type";
    static constexpr std::string_view SwitchSurfaceTypeMetal = "metal";
    static constexpr std::string_view SwitchGroupItemType = "item";
    static constexpr std::string_view SwitchItemTypeGeneric = "generic";
    static constexpr std::string_view SwitchItemTypeSoft = "gold";
    static constexpr std::string_view SwitchItemTypeHard = "diamond";
    static constexpr std::string_view SwitchGroupMissieType = "missile_type";
    static constexpr std::string_view SwitchMissileNormal = "normal";
    static constexpr std::string_view SwitchMissileCluster = "cluster";

    /// Creates the manager if it doesn't exist yet, and applies the player's sound settings.
    static void Initialize();

    /// Posts an event that isn't tied to a place. Does nothing if eventId is 0.
    static void SendAudioEvent(uint32_t eventId);
    static void SendAudioEvent(uint32_t eventId, Engine::Entity& source);
    /// Calls onEnd in a later frame, once everything that the event started has finished playing.
    static void SendAudioEvent(uint32_t eventId, uint64_t objectId, std::function<void()> onEnd = {});
    /// Returns the id of the entity's sound object, which is added if it is missing.
    static uint64_t GetSoundObjectId(Engine::Entity& entity);

    // Sets a parameter for the sounds of one source. Null means the sounds of the UI.
    static void SetRtpcForEvent(std::string_view name, float value, Engine::Entity* source = nullptr);
    static void SetSwitchForEvent(std::string_view group, std::string_view value, Engine::Entity* source = nullptr);
    static void SetStateForEvent(std::string_view group, std::string_view state);

    static void SetMusicEnabled(bool enabled);
    static void SetSoundsEnabled(bool enabled);
    static void SetVoiceOverEnabled(bool enabled);

    // Sound state that several parts of the game share. It can be used even before Initialize.

    static constexpr std::array<GameplayMusicEvents, 2> musicEventList{
        {{AudioEvents::MusicGameplayA, AudioEvents::StopMusicGameplayA},
         {AudioEvents::MusicGameplayB, AudioEvents::StopMusicGameplayB}}};
    /// Index in musicEventList of the music that the current match plays.
    static inline const Engine::WorldLocal<int> bankIndex;
    /// True while the seasonal event with the UFOs is running.
    static inline const Engine::WorldLocal<bool> isUfoEventEnabled;

    /// Chooses the wind sound that the player's jet makes in clouds. environmentKey names the map, for example
    /// "volcano".
    static void SetupCloudSfx(std::string_view environmentKey);
    static uint32_t GetPlayWindSfx(std::string_view environmentKey);
    static uint32_t GetStopWindSfx(std::string_view environmentKey);
    /// Events that start and stop the wind sound. 0 until SetupCloudSfx has been called.
    static inline const Engine::WorldLocal<uint32_t> CurrentPlayWind, CurrentStopWind;

    /// Limits how many engines of other jets and ships are heard at the same time. Before starting an engine's sound,
    /// check CanPlayJetEngine, then call IncreaseJetEnginesCount.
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
