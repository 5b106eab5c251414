#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/SoundObject.h"
#include "engine/world/World.h"

namespace Engine {

enum class BankResult {
    Success,
    PartialSuccess,  // some of its sounds could not be made
    AlreadyLoaded,
    Failed,  // there is no such bank
};

/// What the game asked of the sound; for tests and the log.
struct AudioCall {
    enum Kind { Event, Switch, State, Parameter, LoadBank, UnloadBank };

    Kind kind;
    uint32_t event = 0;
    uint64_t object = 0;  // 0: everywhere
    std::string_view name = {}, value = {};
    float number = 0;
};

/// A world's sounds. Events are posted by number on the ids of SoundObjects; content/audio says what each event plays,
/// stops or changes, and how switches, states and parameters shape it. Main thread only.
///
/// A world is silent until OpenDevice; its sounds take their time all the same.
class Audio {
public:
    explicit Audio(World& world);
    ~Audio();
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;
    static Audio& Of(World& world);
    static Audio& Current() { return Of(World::Current()); }

    /// Heard from the loudspeakers from now on. False, with a line in the log, when the machine has none.
    bool OpenDevice();

    /// onEnd runs in a later frame, once all that the event plays has ended, or when it plays nothing. Events that the
    /// content doesn't know play nothing. Nothing happens for event 0.
    void Post(uint32_t event, uint64_t object, std::function<void()> onEnd = {});

    /// Chooses among the variants of an object's sounds; of playing ones too, where they follow it.
    void SetSwitch(std::string_view group, std::string_view value, uint64_t object);
    /// For all objects.
    void SetState(std::string_view group, std::string_view value);
    /// A number that sounds follow, of one object or, with object 0, of all that have none of their own.
    void SetParameter(std::string_view name, float value, uint64_t object = 0);

    /// Makes a named group of sounds ready, so that they start without delay.
    Task<BankResult> LoadBank(std::string name);
    void UnloadBank(std::string_view name);

    /// The enabled listener; null when there is none.
    AudioListener* Listener() const;
    /// Null for an id that was never given, or whose entity is gone.
    Entity* EntityOf(uint64_t object) const;

    /// Everything that was asked, in order.
    Event<const AudioCall&> OnCall;

private:
    friend class SoundObject;
    friend class AudioListener;
    friend class AudioRecording;
    class Player;

    std::unique_ptr<Player> player;
};

}  // namespace Engine
