#include "engine/audio/Player.h"

namespace Engine {

uint64_t Audio::Player::Add(SoundObject& object) {
    sources[++lastId].object = &object;
    return lastId;
}

Entity* Audio::Player::EntityOf(uint64_t object) const {
    auto found = sources.find(object);
    return found != sources.end() && found->second.object ? &found->second.object->Owner() : nullptr;
}

void Audio::Player::Post(uint32_t, uint64_t, std::function<void()> onEnd) {
    if (onEnd) world.Post(std::move(onEnd));
}

void Audio::Player::SetSwitch(std::string_view group, std::string_view value, uint64_t object) {
    sources[object].switches.insert_or_assign(std::string(group), value);
}

void Audio::Player::SetParameter(std::string_view name, float value, uint64_t object) {
    sources[object].parameters.insert_or_assign(std::string(name), value);
}

Task<BankResult> Audio::Player::LoadBank(std::string) {
    co_return BankResult::Success;
}

void Audio::Player::UnloadBank(std::string_view) {}

}  // namespace Engine
