#pragma once

#include <map>

#include "engine/audio/Audio.h"
#include "engine/world/World.h"

namespace Engine {

/// The inside of Audio.
class Audio::Player {
public:
    explicit Player(World& world) : world(world) {}

    uint64_t Add(SoundObject& object);
    bool OpenDevice() { return false; }
    void Post(uint32_t event, uint64_t object, std::function<void()> onEnd);
    void SetSwitch(std::string_view group, std::string_view value, uint64_t object);
    void SetParameter(std::string_view name, float value, uint64_t object);
    Task<BankResult> LoadBank(std::string name);
    void UnloadBank(std::string_view name);
    Entity* EntityOf(uint64_t object) const;

    Ref<AudioListener> listener;

private:
    struct Source {
        Ref<SoundObject> object;
        std::map<std::string, std::string, std::less<>> switches;
        std::map<std::string, float, std::less<>> parameters;
    };

    World& world;
    uint64_t lastId = 0;
    std::map<uint64_t, Source> sources;
};

}  // namespace Engine
