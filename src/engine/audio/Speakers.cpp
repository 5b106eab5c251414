#include "engine/audio/Speakers.h"

#include <SDL.h>

#include "engine/base/Log.h"

namespace Engine {

bool Speakers::Open() {
    if (opened) return true;
    opened = Connect();
    if (!opened) Log(LogLevel::Warning, std::string("No sound: ") + SDL_GetError());
    // Later attempts must use the same sound service. While it restarts, SDL would choose the sound card itself, which
    // the service then couldn't open any more.
    if (opened) SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
    return opened;
}

bool Speakers::Connect() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.userdata = &mixer;
    wanted.callback = [](void* mixer, Uint8* bytes, int length) {
        static_cast<Mixer*>(mixer)->Render(reinterpret_cast<float*>(bytes), length / int(2 * sizeof(float)));
    };
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!device) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    SDL_PauseAudioDevice(device, paused);
    return true;
}

void Speakers::KeepOpen(double now) {
    constexpr double SecondsBetweenTries = 2;
    if (!opened || now < nextTry) return;
    if (device && SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED) return;
    nextTry = now + SecondsBetweenTries;
    Close();
    if (Connect()) Log(LogLevel::Info, "The sound service was away. The loudspeakers are open again.");
}

void Speakers::Pause(bool value) {
    paused = value;
    if (device) SDL_PauseAudioDevice(device, paused);
}

void Speakers::Close() {
    if (!device) return;
    SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    device = 0;
}

}  // namespace Engine
