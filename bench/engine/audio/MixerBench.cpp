/*
 * Times the sound system at three points: the mixing of voices into a buffer, the frame that
 * steers positioned sounds, and the generation of the sounds in the store. The first uses a Mixer
 * directly without a world, while the other two create a world with the content folder. Sources
 * and voices are set up before the measured part.
 */
#include <benchmark/benchmark.h>

#include "engine/audio/AudioRecording.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundStore.h"
#include "engine/world/World.h"
#include "support/Allocations.h"

using namespace Engine;

namespace {

/// Measures the sound thread: it mixes 512 samples (11.6 ms of sound) of a busy match.
void MixBusyMatch(benchmark::State& state) {
    Mixer mixer;
    SoundRecipe recipe{.seconds = 2, .loop = true};
    recipe.layers.push_back({.wave = SoundLayer::Wave::Noise});
    auto samples = std::make_shared<const SoundSamples>(MakeSound(recipe));
    for (int i = 0; i < state.range(0); ++i) {
        // All voices read the same samples, but each has its own pitch: 0.9 for the first, 1.19
        // for the 30th and 2.17 for the 128th.
        mixer.Add({.samples = samples,
                   .loop = true,
                   .steering = {.left = 0.1f, .right = 0.1f, .pitch = 0.9f + 0.01f * float(i), .lowPass = 3000}});
    }
    mixer.Begin();
    // Room for 512 samples on each of two channels.
    std::vector<float> out(1024);
    Run(state, [&] { mixer.Render(out.data(), 512); });
}
BENCHMARK(MixBusyMatch)->Arg(30)->Arg(128)->Unit(benchmark::kMicrosecond);

/// Measures the main thread's share of a frame with 30 positioned sounds.
void SteerSounds(benchmark::State& state) {
    World world{{.content = "content"}};
    Audio& audio = Audio::Of(world);
    Entity::Create("Camera").Add<AudioListener>();
    // Ten jets with three sounds each make the 30 sounds. The id of a jet's SoundObject ties the
    // parameter and the posts to that jet.
    for (int i = 0; i < 10; ++i) {
        Entity& jet = Entity::Create("Jet");
        jet.SetPosition({float(i) * 50, 0, 100});
        uint64_t id = jet.Add<SoundObject>().Id();
        audio.SetParameter("doppler_relative_velocity", 0.5f, id);
        for (uint32_t engine : {2507125105u, 4258691558u, 3878310011u}) audio.Post(engine, id);
    }
    Run(state, [&] { world.RunFrame(1.0 / 60); });
}
BENCHMARK(SteerSounds)->Unit(benchmark::kMicrosecond);

void MakeSounds(benchmark::State& state) {
    World world{{.content = "content"}};
    SoundStore store(world);
    std::vector<SoundClip*> clips;
    store.FindAll("", clips);
    for (auto _ : state) {
        for (SoundClip* clip : clips) benchmark::DoNotOptimize(clip->make());
    }
    state.counters["sounds"] = double(clips.size());
}
// One pass already makes the sound of every clip found, so the number of iterations is fixed at
// one.
BENCHMARK(MakeSounds)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
