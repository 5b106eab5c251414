#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Json.h"

/// What content/audio says: which numbers play which sounds, and how these behave.
namespace Engine {

/// A factor that follows a parameter, by straight lines between points; 1 while nobody has set the parameter.
struct ParameterCurve {
    std::string parameter;
    std::vector<Vector2> points;

    float At(float value) const;
    void Describe(Fields& fields) { fields("parameter", parameter)("points", points); }
};

/// One recording of a sound; all of them play at the same time.
struct SoundPart {
    /// One of these by chance, never the same twice in a row. {group} stands for a switch's value.
    std::vector<std::string> clips;
    float volume = 1, pitch = 1;
    /// Seconds after the sound's beginning.
    float delay = 0;
    /// How loud it is for each value of this switch or state; left out: not at all. Endless sounds follow it as they
    /// play, others heed it when they begin.
    std::string follows;
    OrderedMap<std::string, float> levels;
    std::vector<ParameterCurve> volumeBy, pitchBy;

    void Describe(Fields& fields);
};

struct SoundDesign {
    std::string group = "effects";
    float volume = 1;
    /// In space it is as loud as it gets up to the one distance, and silent from the other. Without them it is heard
    /// the same everywhere.
    float near = 0, far = 0;
    /// By chance so many semitones higher or lower.
    float pitchSpread = 0;
    /// So many at once; another one ends the oldest. 0: any number.
    int limit = 0;
    float fadeIn = 0, fadeOut = 0.08f;
    /// A change of what its parts follow waits for the next multiple of beat and takes so long.
    float beat = 0, change = 0.3f;
    /// Left out: one with the clip of the sound's own name.
    std::vector<SoundPart> parts;

    void Describe(Fields& fields);
};

struct SoundEvent {
    /// For people who read the file or the log.
    std::string name;
    std::string play;
    /// Sounds that end on the event's object, or everywhere.
    std::vector<std::string> stop;
    bool everywhere = false;
    std::vector<std::string> stopGroups;
    /// New volumes of groups, 0 to 1.
    OrderedMap<std::string, float> volumes;

    void Describe(Fields& fields);
};

/// Sounds that are made louder, duller or silent together.
struct SoundGroup {
    struct Shape {
        float volume = 1;
        /// What lies above this frequency is taken away.
        float lowPass = 20000;
        void Describe(Fields& fields) { fields("volume", volume)("lowPass", lowPass); }
    };

    std::string parent;
    Shape shape;
    /// What the values of a state do to it.
    OrderedMap<std::string, OrderedMap<std::string, Shape>> states;
    /// Softer while something of that group speaks.
    std::string yieldsTo;
    float yielding = 0.5f;

    void Describe(Fields& fields);
};

struct SoundMap {
    OrderedMap<std::string, SoundGroup> groups;
    OrderedMap<std::string, SoundDesign> sounds;
    OrderedMap<std::string, std::vector<std::string>> banks;
    std::unordered_map<uint32_t, SoundEvent> events;

    /// From the files of content/audio. What is not there stays empty.
    static SoundMap Load();
};

}  // namespace Engine
