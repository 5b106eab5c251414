/*
 * Ties the JSON keys of the sound descriptions to struct fields and evaluates parameter curves.
 * Load fills the tables through ReadAudioContent. The keys are the file format, so renaming one
 * here means renaming it in the content too.
 */
#include "engine/audio/SoundMap.h"

#include "engine/audio/AudioContent.h"

namespace Engine {

float ParameterCurve::At(float value) const {
    if (points.empty()) return 1;
    if (value <= points.front().x) return points.front().y;
    for (size_t i = 1; i < points.size(); ++i) {
        Vector2 from = points[i - 1], to = points[i];
        // Here from.x <= value < to.x holds, so the divisor is above zero even if two points share
        // an x. With points (0, 1) and (10, 3), the value 5 gives 1 + 2 * 5 / 10 = 2.
        if (value < to.x) return from.y + (to.y - from.y) * (value - from.x) / (to.x - from.x);
    }
    return points.back().y;
}

void SoundPart::Describe(Fields& fields) {
    fields("clips", clips)("volume", volume)("pitch", pitch)("delay", delay)("follows", follows)("levels", levels);
    fields("volumeBy", volumeBy)("pitchBy", pitchBy);
}

void SoundDesign::Describe(Fields& fields) {
    fields("group", group)("volume", volume)("near", near)("far", far)("pitchSpread", pitchSpread)("limit", limit);
    fields("after", after)("fadeIn", fadeIn)("fadeOut", fadeOut)("beat", beat)("change", change)("parts", parts);
}

void SoundEvent::Describe(Fields& fields) {
    fields("name", name)("play", play)("stop", stop)("everywhere", everywhere)("stopGroups", stopGroups);
    fields("volumes", volumes);
}

void SoundGroup::Describe(Fields& fields) {
    fields("parent", parent)("volume", shape.volume)("lowPass", shape.lowPass)("states", states);
    fields("yieldsTo", yieldsTo)("yielding", yielding);
}

SoundMap SoundMap::Load() {
    SoundMap map;
    ReadAudioContent("Groups", map.groups);
    ReadAudioContent("Sounds", map.sounds);
    ReadAudioContent("Events", map.events);
    ReadAudioContent("Banks", map.banks);
    for (auto& [name, sound] : map.sounds) {
        // Filled in here, so users of the map needn't treat a sound without parts as a special
        // case.
        if (sound.parts.empty()) sound.parts.emplace_back().clips = {name};
    }
    return map;
}

}  // namespace Engine
