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
    PartialSuccess,  // some of the bank's sounds couldn't be generated
    AlreadyLoaded,
    Failed,  // the bank doesn't exist
};

/// A call of one of Audio's functions, recorded for tests and the log.
struct AudioCall {
    enum Kind { Event, Switch, State, Parameter, LoadBank, UnloadBank };

    Kind kind;
    uint32_t event = 0;
    uint64_t object = 0;  // 0 if the call isn't for a single object
    std::string_view name = {}, value = {};
    float number = 0;
};

/// Plays the sounds of a world. The game posts events by number on SoundObjects. Files in content/audio define which
/// sounds each event plays, stops or changes, and how switches, states and parameters affect them. Main thread only.
///
/// Nothing can be heard until OpenDevice is called, but sounds still last as long as usual.
class Audio {
public:
    explicit Audio(World& world);
    ~Audio();
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;
    static Audio& Of(World& world);
    static Audio& Current() { return Of(World::Current()); }

    /// Starts output to the loudspeakers as soon as the computer's sound service is ready. The desktop's volume control
    /// shows the title.
    void OpenDevice(const std::string& title);

    /// Posts an event on an object, given by SoundObject::Id. onEnd is called in a later frame, when all sounds of the
    /// event have ended; events that play nothing call it in the next frame. Event 0 does nothing and never calls
    /// onEnd.
    void Post(uint32_t event, uint64_t object, std::function<void()> onEnd = {});

    /// Sets a switch of an object, which selects the variants of its sounds. Looping sounds can also react to it while
    /// they play.
    void SetSwitch(std::string_view group, std::string_view value, uint64_t object);
    /// Sets a state: a switch that applies to all objects.
    void SetState(std::string_view group, std::string_view value);
    /// Sets a number that affects volume or pitch of an object's sounds. With object 0, it applies to all objects that
    /// have no value of their own.
    void SetParameter(std::string_view name, float value, uint64_t object = 0);

    /// Loads a named group of sounds into memory, so that they start without delay.
    Task<BankResult> LoadBank(std::string name);
    void UnloadBank(std::string_view name);

    /// Returns the enabled listener; null if there is none.
    AudioListener* Listener() const;
    /// Returns the entity whose SoundObject has this id. Null if the id doesn't exist, or if the entity is destroyed.
    Entity* EntityOf(uint64_t object) const;

    /// Raised for every call of the functions above, in order.
    Event<const AudioCall&> OnCall;

private:
    friend class SoundObject;
    friend class AudioListener;
    friend class AudioRecording;
    class Player;

    std::unique_ptr<Player> player;
};

}  // namespace Engine
