/*
 * Passes the calls of the game on to the Player of its world. Events, switches, states, parameters
 * and banks are first announced through OnCall, so its handlers run before the player acts. Sound
 * objects and listeners register themselves with the same player.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/Player.h"

namespace Engine {
namespace {
const RegisterComponents<SoundObject, AudioListener> registered;
const WorldLocal<Audio> audios;
}  // namespace

uint64_t SoundObject::Id() {
    // 0 means not yet registered; the player gives out an id when it is first asked for.
    if (id == 0) id = Audio::Of(GetWorld()).player->Add(*this);
    return id;
}

void AudioListener::OnEnable() {
    Audio::Of(GetWorld()).player->listener = this;
}

void AudioListener::OnDisable() {
    auto& listener = Audio::Of(GetWorld()).player->listener;
    // If a second listener was enabled after this one, it has taken over and must stay.
    if (listener == this) listener = nullptr;
}

Audio::Audio(World& world) : player(std::make_unique<Player>(world)) {}
// Defined here because unique_ptr needs the complete Player to delete it, and the header only
// declares that class.
Audio::~Audio() = default;

Audio& Audio::Of(World& world) {
    return audios.Get(world);
}

void Audio::OpenDevice(const std::string& title) {
    player->OpenDevice(title);
}

void Audio::Post(uint32_t event, uint64_t object, std::function<void()> onEnd) {
    // Returns before OnCall, so event 0 isn't recorded either.
    if (event == 0) return;
    OnCall({.kind = AudioCall::Event, .event = event, .object = object});
    player->Post(event, object, std::move(onEnd));
}

void Audio::SetSwitch(std::string_view group, std::string_view value, uint64_t object) {
    OnCall({.kind = AudioCall::Switch, .object = object, .name = group, .value = value});
    player->SetSwitch(group, value, object);
}

void Audio::SetState(std::string_view group, std::string_view value) {
    OnCall({.kind = AudioCall::State, .name = group, .value = value});
    // Object 0 makes the switch apply to all objects.
    player->SetSwitch(group, value, 0);
}

void Audio::SetParameter(std::string_view name, float value, uint64_t object) {
    OnCall({.kind = AudioCall::Parameter, .object = object, .name = name, .number = value});
    player->SetParameter(name, value, object);
}

Task<BankResult> Audio::LoadBank(std::string name) {
    // The call holds a view of the name, so the name may be moved only afterwards. Handlers that
    // keep a call must copy its text.
    OnCall({.kind = AudioCall::LoadBank, .name = name});
    return player->LoadBank(std::move(name));
}

void Audio::UnloadBank(std::string_view name) {
    OnCall({.kind = AudioCall::UnloadBank, .name = name});
    player->UnloadBank(name);
}

AudioListener* Audio::Listener() const {
    return player->listener.Get();
}

Entity* Audio::EntityOf(uint64_t object) const {
    return player->EntityOf(object);
}

}  // namespace Engine
