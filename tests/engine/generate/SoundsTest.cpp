/*
 * Renders recipes with MakeSound and judges the sounds by their samples: peak level, loop seam,
 * pitch, silence and length. The first test takes its recipes from the game's own JSON file, the
 * others build small ones whose result can be worked out by hand.
 */
#include "engine/generate/Sounds.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "engine/base/Files.h"

using namespace Engine;

namespace {

/// Returns the pitch in hertz, counted from the samples' rises through zero.
float PitchOf(const SoundSamples& sound) {
    int crossings = 0;
    for (size_t i = 1; i < sound.samples.size(); ++i) crossings += sound.samples[i - 1] < 0 && sound.samples[i] >= 0;
    return float(crossings) / sound.Seconds();
}

}  // namespace

TEST(Sounds, EveryRecipeOfTheGameIsAudible) {
    OrderedMap<std::string, SoundRecipe> recipes;
    ReadJson(ParseJson(ReadFile("content/audio/Recordings.json").value()), recipes, {.strict = true});
    EXPECT_GT(recipes.size(), 40u);
    for (auto& [name, recipe] : recipes) {
        SCOPED_TRACE(name);
        if (recipe.seconds > 5) recipe.seconds = 2;  // Long music would take too long under the sanitizers.
        SoundSamples sound = MakeSound(recipe);
        EXPECT_NEAR(sound.Seconds(), recipe.seconds, 0.001f);
        int peak = 0, steepest = 0, step = sound.channels;
        auto& samples = sound.samples;
        for (size_t i = 0; i < samples.size(); ++i) {
            peak = std::max(peak, std::abs(int(samples[i])));
            // Channels are interleaved, so neighbours in time lie one step apart. The steepest
            // such change is the yardstick for the loop's seam below.
            if (i >= size_t(step)) steepest = std::max(steepest, std::abs(samples[i] - samples[i - size_t(step)]));
        }
        EXPECT_NEAR(float(peak) / 32767, recipe.peak, 0.01f);
        if (recipe.loop) {
            // A loop continues with its first sample after the last step. If that jump were larger
            // than the changes inside the sound, the seam would click.
            EXPECT_LE(std::abs(samples.front() - samples[samples.size() - size_t(step)]), steepest + 1);
        } else {
            EXPECT_EQ(samples.back(), 0);
        }
    }
}

TEST(Sounds, PlaysNotesWithTheRightTimingAndPitch) {
    SoundRecipe recipe{.seconds = 1};
    recipe.layers.push_back({.notes = "A4 A5 . -", .beat = 0.25f});
    SoundSamples sound = MakeSound(recipe);
    auto part = [&](float from, float to) {
        auto at = [&](float time) { return sound.samples.begin() + ptrdiff_t(time * SoundSamples::Rate); };
        return SoundSamples{1, false, {at(from), at(to)}};
    };
    // In a slice of 0.22 s, one crossing more or less shifts the result by 1 / 0.22 ≈ 4.5 Hz: 96
    // crossings give 436 Hz and 97 give 441 Hz, so the tolerance can't be much smaller. The slices
    // keep away from the note changes at 0.25 s and 0.5 s.
    EXPECT_NEAR(PitchOf(part(0.02f, 0.24f)), 440, 6);
    EXPECT_NEAR(PitchOf(part(0.27f, 0.49f)), 880, 6);
    auto silent = part(0.52f, 1).samples;
    EXPECT_TRUE(std::all_of(silent.begin(), silent.end(), [](int16_t s) { return s == 0; }));
}

TEST(Sounds, RepeatsNotesOnlyInLoops) {
    SoundRecipe recipe{.seconds = 1};
    recipe.layers.push_back({.notes = "A4 .", .beat = 0.25f});
    auto playsAgain = [&] {
        auto samples = MakeSound(recipe).samples;
        return std::any_of(samples.begin() + ptrdiff_t(samples.size() / 2), samples.end(), [](int16_t s) { return s; });
    };
    EXPECT_FALSE(playsAgain());
    recipe.loop = true;
    EXPECT_TRUE(playsAgain());
}

TEST(Sounds, HandlesEmptyAndExtremeRecipes) {
    EXPECT_EQ(MakeSound({.seconds = 0}).samples.size(), 1u);
    SoundRecipe recipe{.seconds = 0.1f, .loop = true, .room = 1};
    recipe.layers.push_back({.voices = 99, .start = 5, .notes = "- H9 +", .beat = 0});
    recipe.layers.push_back({.frequency = 1e9f, .glideTo = 1, .length = 3, .lowPass = 1e9f, .highPass = 0.001f});
    // 0.1 s at 44100 samples per second.
    EXPECT_EQ(MakeSound(recipe).samples.size(), size_t(4410));
}
