#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Json.h"

/// The content of the files in content/audio: which event plays which sounds, and how these behave.
namespace Engine {

/// A factor that depends on a parameter, given by points (parameter, factor) with straight lines between them. It is 1
/// if the parameter isn't set.
struct ParameterCurve {
    std::string parameter;
    std::vector<Vector2> points;

    float At(float value) const;
    void Describe(Fields& fields) { fields("parameter", parameter)("points", points); }
};

/// A part of a sound. All parts of a sound play at the same time.
struct SoundPart {
    /// Names of recordings. One of them is chosen at random, never the same twice in a row. A name can contain a switch
    /// in braces: "{item}" is replaced by the value of the switch "item".
    std::vector<std::string> clips;
    float volume = 1, pitch = 1;
    /// Seconds after the sound's start.
    float delay = 0;
    /// Name of a switch or state that controls the volume: levels contains a factor for each of its values. Values that
    /// are missing mean silence; if the switch was never set, the first level is used. Looping recordings adapt while
    /// they play, others only use the value at their start.
    std::string follows;
    OrderedMap<std::string, float> levels;
    std::vector<ParameterCurve> volumeBy, pitchBy;

    void Describe(Fields& fields);
};

/// A sound that events can play, made of one or more recordings.
struct SoundDesign {
    std::string group = "effects";
    float volume = 1;
    /// Distances from the listener: up to `near`, the sound has its full volume; beyond `far`, it is silent. If both
    /// are 0, it is equally loud everywhere.
    float near = 0, far = 0;
    /// Largest random change of the pitch, in semitones up or down.
    float pitchSpread = 0;
    /// How many instances of this sound may play at once. Starting another one ends the oldest. 0 means no limit.
    int limit = 0;
    /// Name of another sound. While that is playing, this one waits for its end.
    std::string after;
    float fadeIn = 0, fadeOut = 0.08f;
    /// When a switch changes the volume of a looping part, the change starts at the next multiple of `beat` seconds
    /// since the sound's start, and takes `change` seconds.
    float beat = 0, change = 0.3f;
    /// If empty, the sound has one part with the recording of the same name.
    std::vector<SoundPart> parts;

    void Describe(Fields& fields);
};

/// What happens when the game posts an event.
struct SoundEvent {
    /// Describes the event to people who read the file. The program doesn't use it.
    std::string name;
    /// Name of the sound to play; empty for none.
    std::string play;
    /// Names of sounds to stop: those of the event's object, or of all objects if everywhere is true.
    std::vector<std::string> stop;
    bool everywhere = false;
    std::vector<std::string> stopGroups;
    /// New volumes for groups, from 0 to 1.
    OrderedMap<std::string, float> volumes;

    void Describe(Fields& fields);
};

/// Sounds whose volume and tone are controlled together.
struct SoundGroup {
    struct Shape {
        float volume = 1;
        /// Cutoff frequency in hertz: higher frequencies are removed.
        float lowPass = 20000;
        void Describe(Fields& fields) { fields("volume", volume)("lowPass", lowPass); }
    };

    std::string parent;
    Shape shape;
    /// How states change the group. For example, states["music_state"]["hangar"] applies while the state music_state
    /// has the value "hangar".
    OrderedMap<std::string, OrderedMap<std::string, Shape>> states;
    /// Name of another group. While a sound of that group or of one below it plays, this group's volume is multiplied
    /// by yielding.
    std::string yieldsTo;
    float yielding = 0.5f;

    void Describe(Fields& fields);
};

/// All files of content/audio together.
struct SoundMap {
    OrderedMap<std::string, SoundGroup> groups;
    OrderedMap<std::string, SoundDesign> sounds;
    OrderedMap<std::string, std::vector<std::string>> banks;
    std::unordered_map<uint32_t, SoundEvent> events;

    /// Reads the files. Logs mistakes; the parts that are missing or invalid stay empty.
    static SoundMap Load();
};

}  // namespace Engine
