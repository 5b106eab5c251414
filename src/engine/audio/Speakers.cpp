#include "engine/audio/Speakers.h"

#include <SDL.h>

#include "engine/base/Log.h"

namespace Engine {

bool Speakers::Open() {
    if (device) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        Log(LogLevel::Warning, std::string("No sound: ") + SDL_GetError());
        return false;
    }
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
        Log(LogLevel::Warning, std::string("No sound: ") + SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    Pause(false);
    return true;
}

void Speakers::Pause(bool paused) {
    if (device) SDL_PauseAudioDevice(device, paused);
}

Speakers::~Speakers() {
    if (!device) return;
    SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace Engine
