/*
 * Subscribes to a world's Audio and turns each call it reports into a line of text, with event
 * numbers kept in a second list. The Take functions hand over what has gathered and leave an empty
 * list behind. The tape of samples lives in the Player, which fills it; here it is started and
 * collected.
 */
#include "engine/audio/AudioRecording.h"

#include "engine/audio/Player.h"

namespace Engine {

AudioRecording::AudioRecording(World& world) : audio(Audio::Of(world)) {
    subscription = audio.OnCall.Subscribe([this](const AudioCall& call) {
        Entity* entity = audio.EntityOf(call.object);
        std::string on = entity ? " on " + entity->Name() : "";
        switch (call.kind) {
            case AudioCall::Event:
                events.push_back(call.event);
                calls.push_back(fmt::format("event {}{}", call.event, on));
                break;
            case AudioCall::Switch:
                calls.push_back(fmt::format("switch {} {}{}", call.name, call.value, on));
                break;
            case AudioCall::State:
                calls.push_back(fmt::format("state {} {}", call.name, call.value));
                break;
            case AudioCall::Parameter:
                calls.push_back(fmt::format("parameter {} {}{}", call.name, call.number, on));
                break;
            case AudioCall::LoadBank:
                calls.push_back(fmt::format("load bank {}", call.name));
                break;
            case AudioCall::UnloadBank:
                calls.push_back(fmt::format("unload bank {}", call.name));
                break;
        }
    });
}

std::vector<uint32_t> AudioRecording::TakeEvents() {
    return std::exchange(events, {});
}

std::vector<std::string> AudioRecording::TakeCalls() {
    return std::exchange(calls, {});
}

void AudioRecording::StartTape() {
    // Calling this again throws away what the tape already holds.
    audio.player->tape.emplace();
}

std::vector<float> AudioRecording::TakeTape() {
    // An empty tape takes the old one's place, so recording goes on after the samples are taken.
    return std::exchange(audio.player->tape, std::vector<float>()).value_or(std::vector<float>());
}

}  // namespace Engine
