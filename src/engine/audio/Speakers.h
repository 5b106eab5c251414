#pragma once

#include <future>
#include <memory>
#include <string>

#include "engine/audio/Mixer.h"

namespace Engine {

/// Plays the output of a mixer on the computer's loudspeakers, on a separate thread. A busy sound service can take many
/// seconds to answer, so the loudspeakers are also opened and closed on threads of their own.
class Speakers {
public:
    explicit Speakers(Mixer& mixer) : mixer(mixer) {}
    ~Speakers();
    Speakers(const Speakers&) = delete;
    Speakers& operator=(const Speakers&) = delete;

    /// Starts to open the loudspeakers. The desktop's volume control shows the title.
    void Open(const std::string& title);
    /// Connects the mixer once the loudspeakers are open. Opens them again if the computer's sound service has ended or
    /// hadn't started yet. Call it every frame, with the time in seconds.
    void KeepOpen(double now);
    /// False if nobody can hear the mixer because there are no loudspeakers or Open wasn't called. Stays true while the
    /// loudspeakers are being opened and while the sound service is away.
    bool CanBeHeard() const { return canBeHeard; }
    /// True if the mixer's output is being played, or would be if it weren't paused.
    bool Connected() const { return connected; }
    /// True while the loudspeakers' thread uses the mixer. At all other times, the main thread has to let the mixer's
    /// time pass.
    bool IsPlaying() const { return connected && !paused; }
    /// Plays silence while paused. Returns after the loudspeakers' thread has stopped using the mixer.
    void Pause(bool paused);

private:
    class Device;

    void Connect();
    /// Handles the answer of the sound service.
    void Finish(double now);
    /// Returns at once. The future is ready when the device is closed.
    std::future<void> Disconnect();

    Mixer& mixer;
    /// Null if no device is open or being opened. The thread that opens it holds it as well.
    std::shared_ptr<Device> device;
    bool wanted = false, canBeHeard = false, connected = false, paused = false;
    /// True once the loudspeakers were open.
    bool known = false;
    double nextTry = 0;
};

}  // namespace Engine
