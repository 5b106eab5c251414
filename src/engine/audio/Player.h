#pragma once

#include <map>
#include <set>
#include <unordered_map>

#include "engine/audio/Audio.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundMap.h"
#include "engine/audio/SoundStore.h"
#include "engine/audio/Speakers.h"

namespace Engine {

/// The implementation of Audio: starts the sounds of events and updates them every frame.
class Audio::Player {
public:
    explicit Player(World& world);

    uint64_t Add(SoundObject& object);
    Entity* EntityOf(uint64_t object) const;
    void OpenDevice(const std::string& title) { speakers.Open(title); }
    /// If set, receives the mixed samples as the world's time passes.
    std::optional<std::vector<float>> tape;

    void Post(uint32_t event, uint64_t object, std::function<void()> onEnd);
    void SetSwitch(std::string_view group, std::string_view value, uint64_t object);
    void SetParameter(std::string_view name, float value, uint64_t object);
    Task<BankResult> LoadBank(std::string name);
    void UnloadBank(std::string_view name);

    Ref<AudioListener> listener;

private:
    /// The state of a SoundObject's id. Id 0 holds the states and the parameters that apply to all objects.
    struct Source {
        Ref<SoundObject> object;
        Vector3 position;
        bool everywhere = true;
        std::map<std::string, std::string, std::less<>> switches;
        std::map<std::string, float, std::less<>> parameters;

        /// Updates the position from the entity.
        void Look();
    };
    struct Group {
        const SoundGroup* content;
        Group* parent = nullptr;
        float volume = 1;  // factor that events can set
        /// True if a sound of this group or of one below it was playing in the last frame.
        bool sounding = false;
        SoundGroup::Shape now;
    };
    struct Voice {
        const SoundPart* part;
        SoundClip* clip;
        float level;
        int number = -1;  // number of the mixer's voice; -1 until it starts
    };
    /// A sound that was started by an event.
    struct Playing {
        const SoundDesign* sound;
        Group* group;
        uint64_t object;
        double begun;
        float pitch;
        bool endless;
        bool started = false, stopping = false, waiting = false;
        std::vector<Voice> voices;
        std::function<void()> onEnd;
    };

    void Play(const std::string& name, uint64_t object, std::function<void()> onEnd);
    SoundClip* ChooseClip(const SoundPart& part, const Source& source);
    const std::string* SwitchOf(std::string_view group, const Source& source) const;
    float LevelOf(const SoundPart& part, const Source& source) const;
    float Follow(const std::vector<ParameterCurve>& curves, const Source& source) const;
    std::vector<SoundClip*> ClipsOf(const std::vector<std::string>& bank);

    void Update();
    void PassTime();
    void ShapeGroup(Group& group, float seconds);
    /// Returns true if a sound has to wait for the end of another one.
    bool MustWait(const Playing& playing) const;
    bool Ready(Playing& playing);
    /// Returns the seconds until all parts have ended or repeat.
    static float SecondsOf(const Playing& playing);
    /// Starts the voices as they would be if the sound had started the given number of seconds ago.
    void Start(Playing& playing, const Source& source, float late);
    void Stop(Playing& playing, float seconds);
    /// Updates a sound. Returns false if it has ended.
    bool Continue(Playing& playing);
    void ForgetDeadSources();
    Mixer::Steering SteeringOf(const Playing& playing, const Voice& voice, const Source& source) const;

    World& world;
    Random random;
    SoundMap map;
    SoundStore store;
    OrderedMap<std::string, Group> groups;
    std::unordered_map<uint64_t, Source> sources;
    size_t tooManySources = 64;
    uint64_t lastId = 0;
    std::vector<Playing> playing;
    std::unordered_map<const SoundPart*, size_t> lastClips;
    std::set<std::string, std::less<>> banks;

    Mixer mixer;
    double owedFrames = 0;
    bool fillsFiles = false;
    Speakers speakers{mixer};  // last member, because its thread uses the mixer
    Subscription pausing;
};

}  // namespace Engine
