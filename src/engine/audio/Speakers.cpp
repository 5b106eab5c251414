#include "engine/audio/Speakers.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <mutex>
#include <thread>
#include <vector>

#include <SDL.h>

#include "engine/base/Log.h"

namespace Engine {
namespace {
/// Held while SDL opens or closes a device, which it can't do on two threads at once. After the game has restarted
/// itself, a thread of its last run may still be waiting for the sound service.
std::mutex deviceTurn;

constexpr std::chrono::milliseconds FadeOut{200};
}  // namespace

class Speakers::Device {
public:
    explicit Device(Mixer& mixer) : mixer(&mixer) {}
    ~Device() {
        if (!number) return;
        // Don't wait for Render instead: it isn't called any more if the sound service has ended.
        constexpr std::chrono::milliseconds UntilNextRender{50};
        if (!ending.empty()) std::this_thread::sleep_for(FadeOut + UntilNextRender);
        std::lock_guard guard(deviceTurn);
        SDL_CloseAudioDevice(number);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    /// Waits for the sound service. Nothing is played before the device's pause is ended.
    void Open() {
        std::lock_guard guard(deviceTurn);
        number = Connect();
        if (!number) error = SDL_GetError();
        answered = true;
    }
    /// Fades out what is being played, and plays silence from then on. The mixer isn't used any more when this returns.
    void Leave() {
        // Ask before taking the lock, because SDL may hold a lock of its own while it calls Render.
        const bool playing = answered && SDL_GetAudioDeviceStatus(number) == SDL_AUDIO_PLAYING;
        std::lock_guard guard(lock);
        if (playing) RenderEnding();
        mixer = nullptr;
    }

    // Valid once the sound service has answered
    std::atomic<bool> answered = false;
    uint32_t number = 0;  // 0 if there are no loudspeakers
    std::string error;

private:
    uint32_t Connect() {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return 0;
        SDL_AudioSpec wanted{};
        wanted.freq = Mixer::Rate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = 2048;  // with fewer, there are gaps while the processor is busy
        wanted.userdata = this;
        wanted.callback = [](void* device, Uint8* bytes, int length) {
            static_cast<Device*>(device)->Render(reinterpret_cast<float*>(bytes), length / int(sizeof(float)));
        };
        const uint32_t opened = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (!opened) SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return opened;
    }
    void Render(float* samples, int count) {
        std::lock_guard guard(lock);
        if (mixer) return mixer->Render(samples, count / 2);
        const size_t rest = std::min(ending.size() - played, size_t(count));
        std::fill(std::copy_n(ending.data() + played, rest, samples), samples + count, 0.0f);
        played += rest;
    }
    void RenderEnding() {
        constexpr int Frames = int(Mixer::Rate * FadeOut.count() / 1000);
        ending.resize(size_t(Frames) * 2);
        mixer->Render(ending.data(), Frames);
        if (std::ranges::count(ending, 0.0f) == std::ssize(ending)) return ending.clear();
        for (size_t i = 0; i < ending.size(); ++i) ending[i] *= 1 - float(i) / float(ending.size());
    }

    std::mutex lock;
    Mixer* mixer;
    /// The last samples, which are played after the mixer has gone. Empty if nothing could be heard.
    std::vector<float> ending;
    size_t played = 0;
};

Speakers::~Speakers() {
    // Closing takes a moment, but the game doesn't wait for a sound service that hangs.
    constexpr std::chrono::milliseconds Longest{500};
    if (device) Disconnect().wait_for(Longest);
}

void Speakers::Open(const std::string& title) {
    if (std::exchange(wanted, true)) return;
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    SDL_SetHint(SDL_HINT_AUDIO_DEVICE_STREAM_NAME, title.c_str());
    canBeHeard = true;
    Connect();
}

void Speakers::Connect() {
    device = std::make_shared<Device>(mixer);
    std::thread([device = device]() mutable {
        device->Open();
        device.reset();  // closes the device if the game has ended meanwhile
        SDL_TLSCleanup();
    }).detach();
}

void Speakers::KeepOpen(double now) {
    if (connected && SDL_GetAudioDeviceStatus(device->number) == SDL_AUDIO_STOPPED) Disconnect();
    if (device && !connected && device->answered) Finish(now);
    if (wanted && !device && now >= nextTry) Connect();
}

void Speakers::Finish(double now) {
    if (device->number) {
        if (known || !canBeHeard) Log(LogLevel::Info, "The sound service has started. The loudspeakers are open.");
        known = canBeHeard = connected = true;
        // Later attempts must use the same sound service. While it restarts, SDL would choose the sound card itself,
        // which the service then couldn't open any more.
        SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
        SDL_PauseAudioDevice(device->number, paused);
        return;
    }
    constexpr double SecondsUntilBack = 2, SecondsWithoutAny = 5;
    nextTry = now + (known ? SecondsUntilBack : SecondsWithoutAny);
    if (!known && std::exchange(canBeHeard, false)) {
        Log(LogLevel::Warning, "No sound: " + device->error);
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "pulseaudio,pipewire");  // these may start later; see above
    }
    Disconnect();
}

void Speakers::Pause(bool value) {
    paused = value;
    if (connected) SDL_PauseAudioDevice(device->number, paused);
}

std::future<void> Speakers::Disconnect() {
    connected = false;
    device->Leave();
    std::promise<void> promise;
    std::future<void> closed = promise.get_future();
    std::thread([device = std::move(device), promise = std::move(promise)]() mutable {
        device.reset();
        SDL_TLSCleanup();
        promise.set_value();
    }).detach();
    return closed;
}

}  // namespace Engine
