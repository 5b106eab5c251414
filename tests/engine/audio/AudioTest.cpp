/*
 * Checks the sound system from posted events down to mixed samples and the content that describes
 * them. The fixture posts events on objects and notes the order in which they end, while a
 * recording captures calls or a tape of the output. Time passes only when a test runs frames, so a
 * typical test posts, runs the world for a while, takes the tape and measures it. Taking a tape
 * empties it, which is why many tests take one and ignore it: that removes a fade or an earlier
 * sound from the next measurement. The last tests examine the mixer, the store of generated sounds
 * and the sound map directly.
 */
#include "engine/audio/Audio.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "engine/audio/AudioRecording.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundMap.h"
#include "engine/audio/SoundStore.h"
#include "engine/base/Files.h"
#include "engine/world/World.h"
#include "support/Await.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The numbers are the keys of events in the game's content. A wrong one would not cause an error:
// an unknown event plays nothing and ends in the next frame.
enum : uint32_t {
    Click = 1981914736,
    MusicOff = 4098394777,
    PlayMusic = 1517782754,
    StopMusic = 1315885780,
    PlayEngine = 2507125105,
    StopEngine = 3004157759,
    StopMatch = 1880876117,
    Explosion = 3659076382,
    Gun = 4247610738,
    LargeExplosion = 497037781,
};

class AudioTest : public testing::Test {
protected:
    uint64_t Object(const char* name, Vector3 position = {}) {
        Entity& entity = Entity::Create(name);
        entity.SetPosition(position);
        return entity.Add<SoundObject>().Id();
    }
    // Notes the event when it ends, so the list shows the order of ending and not of posting.
    // Tests that don't care about the end call audio.Post directly and keep the list short.
    void Post(uint32_t event, uint64_t object) {
        audio.Post(event, object, [=, this] { ended.push_back(event); });
    }

    World world{{.content = "content"}};
    Audio& audio = Audio::Of(world);
    std::vector<uint32_t> ended;
};

// Left and right hold the root mean square of a channel, and the peak is the largest single sample
// of either. Both adds the power of the two channels, so a sound has about the same value wherever
// it is placed between them.
struct Loudness {
    float left = 0, right = 0, peak = 0;
    float Both() const { return std::hypot(left, right); }
};

// Samples alternate between left and right, so the tape has half as many moments as values. A
// steady 0.5 on the left and silence on the right gives 0.5, 0 and a peak of 0.5. The tape must
// not be empty, since dividing by zero would give no number.
Loudness Measure(const std::vector<float>& tape) {
    Loudness result;
    for (size_t i = 0; i < tape.size(); i += 2) {
        result.left += tape[i] * tape[i];
        result.right += tape[i + 1] * tape[i + 1];
        result.peak = std::max({result.peak, std::fabs(tape[i]), std::fabs(tape[i + 1])});
    }
    result.left = std::sqrt(result.left / float(tape.size() / 2));
    result.right = std::sqrt(result.right / float(tape.size() / 2));
    return result;
}

}  // namespace

TEST_F(AudioTest, RecordsTheCallsItReceives) {
    AudioRecording recording(world);
    uint64_t id = Object("Jet");
    audio.SetSwitch("item", "gold", id);
    audio.SetState("music_state", "hangar");
    audio.SetParameter("jet_engine_power", 0.5f, id);
    audio.Post(42, id);
    // Event 0 means "no event" and is not recorded. Object 0 in the next line is recorded, but
    // without a name.
    audio.Post(0, id);
    audio.Post(43, 0);
    EXPECT_THAT(recording.TakeEvents(), ElementsAre(42, 43));
    EXPECT_THAT(recording.TakeCalls(),
                ElementsAre("switch item gold on Jet", "state music_state hangar",
                            "parameter jet_engine_power 0.5 on Jet", "event 42 on Jet", "event 43"));
    EXPECT_THAT(recording.TakeCalls(), IsEmpty());
}

TEST_F(AudioTest, ReportsTheEndOfEventsWithoutAudioOutput) {
    uint64_t id = Object("Jet");
    Post(12345, id);  // An unknown event ends in the next frame.
    Post(PlayEngine, id);
    Post(Explosion, id);
    EXPECT_THAT(ended, IsEmpty());
    world.RunFrame(0.01);
    EXPECT_THAT(ended, ElementsAre(12345));
    // About 3.01 seconds have passed by the next check, just short of the explosion's length. The
    // engine loops, so it does not end by itself.
    world.RunFor(3);
    EXPECT_THAT(ended, ElementsAre(12345));
    world.RunFor(0.6);  // The explosion lasts 3.2 seconds at its original pitch.
    EXPECT_THAT(ended, ElementsAre(12345, Explosion));
    Post(StopEngine, id);
    world.RunFor(1);
    // The stop event has nothing to play and ends before the engine, which is reported once it has
    // fallen silent.
    EXPECT_THAT(ended, ElementsAre(12345, Explosion, StopEngine, PlayEngine));
}

TEST_F(AudioTest, StopsSoundsOfOneObjectAllObjectsOrAGroup) {
    uint64_t one = Object("One"), two = Object("Two"), manager = Object("Manager");
    Post(PlayEngine, one);
    Post(PlayEngine, two);
    Post(PlayMusic, manager);
    world.RunFor(0.5);
    audio.Post(StopEngine, one);
    audio.Post(StopMusic, two);  // Stops the music of every object, whichever one this is posted on.
    world.RunFor(2);
    // The list has one engine, because stopping it on one object leaves the other object's engine
    // running.
    EXPECT_THAT(ended, ElementsAre(PlayEngine, PlayMusic));
    ended.clear();
    // This event stops sounds of other objects too: it is posted on the manager but ends the
    // second engine.
    audio.Post(StopMatch, manager);
    world.RunFor(2);
    EXPECT_THAT(ended, ElementsAre(PlayEngine));
}

TEST_F(AudioTest, StopsLoopingSoundsWhenTheirObjectIsGone) {
    uint64_t id = Object("Jet");
    Post(PlayEngine, id);
    Post(Explosion, id);
    world.RunFor(0.2);
    world.FindEntity("Jet")->Destroy();
    world.RunFor(1.5);
    // The loop would otherwise go on forever, so it ends with its object. The explosion ends by
    // itself and may finish, which takes it past this check at 1.7 seconds.
    EXPECT_THAT(ended, ElementsAre(PlayEngine));
    world.RunFor(3);
    EXPECT_THAT(ended, ElementsAre(PlayEngine, Explosion));
}

TEST_F(AudioTest, PlacesSoundsAroundTheListener) {
    Entity& camera = Entity::Create("Camera");
    camera.Add<AudioListener>();
    // Looks along the x axis, so that objects on the z axis are on the left.
    camera.SetRotation(Quaternion::Euler({0, 90, 0}));
    AudioRecording recording(world);
    recording.StartTape();
    // Measures the first second of an explosion. The ship is then removed, and four more seconds
    // are run and discarded, so that the rest of the sound does not reach the next measurement.
    auto hear = [&](Vector3 position) {
        uint64_t id = Object("Ship", position);
        audio.Post(Explosion, id);
        world.RunFor(1);
        world.FindEntity("Ship")->DestroyNow();
        Loudness loudness = Measure(recording.TakeTape());
        world.RunFor(4);
        recording.TakeTape();
        return loudness;
    };
    Loudness near = hear({100, 0, 0}), left = hear({0, 0, 300}), far = hear({2000, 0, 0}), gone = hear({4000, 0, 0});
    EXPECT_GT(near.Both(), far.Both() * 4);
    EXPECT_GT(far.Both(), 0.0005f);
    // Beyond its range a sound is exactly silent, not just very quiet.
    EXPECT_EQ(gone.Both(), 0);
    EXPECT_NEAR(near.left, near.right, near.left * 0.01f);
    EXPECT_GT(left.left, left.right * 2);
}

TEST_F(AudioTest, CrossfadesMusicOnTheBeat) {
    AudioRecording recording(world);
    recording.StartTape();
    uint64_t id = Object("Manager");
    audio.SetSwitch("gp_music", "out_of_combat", id);
    audio.Post(PlayMusic, id);
    world.RunFor(2);
    float calm = Measure(recording.TakeTape()).Both();
    audio.SetSwitch("gp_music", "combat", id);
    world.RunFor(0.1);  // The next beat is 2.14 seconds after the start.
    // At 2.1 seconds the beat has not come yet, so the calm music must still play. The tolerance
    // is wide because a tenth of a second of music varies more than the two seconds it is compared
    // with.
    EXPECT_NEAR(Measure(recording.TakeTape()).Both(), calm, calm * 0.6f);
    world.RunFor(1);
    // Discards the second in which the two pieces overlap.
    recording.TakeTape();
    world.RunFor(2);
    EXPECT_GT(Measure(recording.TakeTape()).Both(), calm * 1.2f);
    audio.Post(MusicOff, id);
    world.RunFor(2);
    // Discards the fade, so that the check sees what remains after it.
    recording.TakeTape();
    world.RunFor(0.5);
    EXPECT_LT(Measure(recording.TakeTape()).Both(), 0.001f);
}

TEST_F(AudioTest, NeverClips) {
    AudioRecording recording(world);
    recording.StartTape();
    // Thirty jets start four sounds each, 0.05 seconds apart, and none is removed. They overlap
    // far more than in a single shot or explosion.
    for (int i = 0; i < 30; ++i) {
        uint64_t id = Object("Jet");
        for (uint32_t event : {Gun, LargeExplosion, Explosion, PlayEngine}) audio.Post(event, id);
        world.RunFor(0.05);
    }
    Loudness loudness = Measure(recording.TakeTape());
    EXPECT_GT(loudness.Both(), 0.1f);
    // Shows that the mix really came close to the limit; a quiet mix would pass the next check
    // without testing anything. That check allows 0.97 and a little for rounding.
    EXPECT_GT(loudness.peak, 0.9f);
    EXPECT_LE(loudness.peak, 0.9701f);
}

TEST_F(AudioTest, SpeaksTheLineSelectedBySwitches) {
    AudioRecording recording(world);
    recording.StartTape();
    uint64_t id = Object("Tower");
    constexpr uint32_t Tower = 1447628470, StopTower = 3958378053;
    Post(Tower, id);  // Without a selected switch, nothing is spoken.
    world.RunFor(0.1);
    EXPECT_THAT(ended, ElementsAre(Tower));
    EXPECT_EQ(Measure(recording.TakeTape()).peak, 0);
    audio.SetSwitch("characters_vo", "missile_on_you", id);
    audio.SetSwitch("character_select_vo", "viper", id);
    Post(Tower, id);
    world.RunFor(1);
    // The second message is still being spoken after a second, so the list has just the first,
    // silent one.
    EXPECT_THAT(ended, ElementsAre(Tower));
    EXPECT_GT(Measure(recording.TakeTape()).Both(), 0.05f);
    // Posted on another object, the stop event must still reach the tower's message.
    audio.Post(StopTower, Object("Manager"));
    world.RunFor(0.2);
    EXPECT_THAT(ended, ElementsAre(Tower, Tower));
}

TEST_F(AudioTest, TheCockpitsVoiceDoesNotInterruptTheRadio) {
    uint64_t id = Object("Match");
    constexpr uint32_t Warning = 3952983816, Radio = 1447628470;
    audio.SetSwitch("aircraft_vo", "missile", id);
    audio.SetSwitch("characters_vo", "missile_on_you", id);
    audio.SetSwitch("character_select_vo", "viper", id);
    Post(Warning, id);
    Post(Radio, id);
    // Attached after the posts, since the test needs the tape only from the end of the warning on.
    AudioRecording recording(world);
    recording.StartTape();
    while (ended.empty()) world.RunFor(0.1);
    EXPECT_THAT(ended, ElementsAre(Warning));
    recording.TakeTape();
    world.RunFor(1);
    EXPECT_GT(Measure(recording.TakeTape()).Both(), 0.05f) << "the radio speaks after the warning";
    EXPECT_THAT(ended, ElementsAre(Warning));
    // While the radio speaks, a new warning neither ends it nor ends at once itself, so the list
    // stays as it was.
    Post(Warning, id);
    world.RunFor(0.2);
    EXPECT_THAT(ended, ElementsAre(Warning));
}

/// Otherwise, warnings that begin during a radio message can't be understood.
TEST(Audio, RadioAndMusicAreQuieterDuringAWarning) {
    constexpr uint32_t Warning = 3952983816, Radio = 1447628470;
    // Each recording gets a world of its own, so that runs start from the same state and can be
    // compared sample by sample. Passing 0 for an event leaves that sound out.
    const auto record = [](uint32_t background, uint32_t warning) {
        World world{{.content = "content"}};
        Audio& audio = Audio::Of(world);
        AudioRecording recording(world);
        recording.StartTape();
        const uint64_t id = Entity::Create("Match").Add<SoundObject>().Id();
        audio.SetSwitch("aircraft_vo", "missile", id);
        audio.SetSwitch("characters_vo", "cargo_arriving", id);
        audio.SetSwitch("character_select_vo", "halcor", id);
        audio.Post(background, id);
        world.RunFor(0.5);
        audio.Post(warning, id);  // lasts 0.8 seconds
        world.RunFor(2);
        return recording.TakeTape();
    };
    const std::vector<float> warning = record(0, Warning);
    for (auto [background, quiet] : {std::pair(Radio, 0.3f), {PlayMusic, 0.6f}}) {
        const std::vector<float> alone = record(background, 0);
        std::vector<float> rest = record(background, Warning);
        ASSERT_EQ(rest.size(), warning.size());
        // Taking away the warning's own samples leaves the background as it sounded during the
        // warning. This works only if both tapes are aligned, which the size check above supports.
        for (size_t i = 0; i < rest.size(); ++i) rest[i] -= warning[i];
        const auto volumeAt = [&](float second) {
            const auto loudness = [&](const std::vector<float>& tape) {
                // The position is rounded to a whole moment before it is doubled. Otherwise it
                // could land on a right sample and swap the channels.
                const auto from = tape.begin() + std::ptrdiff_t(second * Mixer::Rate) * 2;
                return Measure({from, from + Mixer::Rate / 5 * 2}).Both();
            };
            return loudness(rest) / loudness(alone);
        };
        // The warning lasts from 0.5 to 1.3 seconds. The windows of 0.2 seconds therefore lie
        // before it, at its end and well after it, when the volume must be back.
        EXPECT_NEAR(volumeAt(0.3f), 1, 0.1f) << background;
        EXPECT_NEAR(volumeAt(1.1f), quiet, 0.1f) << background;
        EXPECT_NEAR(volumeAt(2.1f), 1, 0.1f) << background;
    }
}

TEST_F(AudioTest, PlayersHearMissileHitsAndOtherGunsBesideTheirOwnEngine) {
    Entity::Create("Camera").Add<AudioListener>();
    AudioRecording recording(world);
    recording.StartTape();
    // Works like the explosion measurement above, with a shorter first part. The engine parameters
    // are set for each event, so that the player's engine is measured at high power and speed.
    const auto hear = [&](uint32_t event, float distance) {
        const uint64_t id = Object("Jet", {0, 0, distance});
        audio.SetParameter("jet_engine_power", 90, id);
        audio.SetParameter("jet_engine_velocity", 90, id);
        audio.Post(event, id);
        world.RunFor(0.5);
        const float loudness = Measure(recording.TakeTape()).Both();
        world.FindEntity("Jet")->DestroyNow();
        world.RunFor(4);
        recording.TakeTape();
        return loudness;
    };
    constexpr uint32_t OwnEngine = 1449451828, MissileHit = 1656671036, OtherGun = 3878310011;
    // The player's engine is only 30 away, while the other sounds are at 250 or 500 and must still
    // be louder.
    const float engine = hear(OwnEngine, 30);
    EXPECT_GT(hear(MissileHit, 500), engine);
    EXPECT_GT(hear(Explosion, 500), engine);
    EXPECT_GT(hear(OtherGun, 250), engine);
}

/// Consonants tell the lines apart, and most of their sound is above 1500 Hz.
TEST_F(AudioTest, EngineAndWindDoNotDrownTheConsonantsOfVoices) {
    AudioRecording recording(world);
    recording.StartTape();
    const uint64_t id = Object("Jet");
    audio.SetParameter("jet_engine_power", 90, id);
    audio.SetParameter("jet_engine_velocity", 90, id);
    audio.SetSwitch("aircraft_vo", "caution", id);
    audio.SetSwitch("characters_vo", "enemy_hit", id);
    audio.SetSwitch("character_select_vo", "tower", id);
    const auto hear = [&](uint32_t event) {
        audio.Post(event, id);
        world.RunFor(0.8);
        std::vector<float> tape = recording.TakeTape();
        float low[2] = {};
        // Removes the low frequencies. Each channel has a running average in low, which follows
        // the sample by 0.19 of the difference and is then subtracted. A steady input of 1 leaves
        // 0.81, then 0.6561, and fades towards 0, while quick changes pass almost whole.
        for (size_t i = 0; i < tape.size(); ++i) tape[i] -= low[i % 2] += (tape[i] - low[i % 2]) * 0.19f;
        return Measure(tape).Both();
    };
    constexpr uint32_t OwnEngine = 1449451828, StopOwnEngine = 2937581470, Warning = 3952983816, Radio = 1447628470;
    // The first measurement would include the start of the engine, so its result is dropped.
    // Passing 0 afterwards plays nothing new and measures the running engine.
    hear(OwnEngine);
    const float engine = hear(0);
    hear(StopOwnEngine);
    const float warning = hear(Warning);
    // The radio waits for a warning to end, so the warning needs time to finish first.
    world.RunFor(3);
    recording.TakeTape();
    const float radio = hear(Radio);
    EXPECT_GT(warning, engine);
    EXPECT_GT(radio, engine);
}

TEST_F(AudioTest, PlayersHearHowFastTheyFly) {
    AudioRecording recording(world);
    recording.StartTape();
    const uint64_t id = Object("Jet");
    audio.SetParameter("jet_engine_power", 90, id);
    // The first 1.5 seconds let the engine settle at the new values and are discarded.
    const auto hear = [&](float speed, float steering) {
        audio.SetParameter("jet_engine_velocity", speed, id);
        audio.SetParameter("jet_engine_movement", steering, id);
        world.RunFor(1.5);
        recording.TakeTape();
        world.RunFor(1.5);
        return Measure(recording.TakeTape()).Both();
    };
    // Each pair has the event that starts an engine sound and the one that stops it.
    constexpr std::pair<uint32_t, uint32_t> Engines[] = {
        {1449451828, 2937581470}, {1449451831, 2937581469}, {2656400789, 40679891}, {2656400790, 40679888}};
    for (auto [start, stop] : Engines) {
        audio.Post(start, id);
        // The three measurements run from left to right on the same running engine, so the order
        // of speeds is part of the test.
        const float slow = hear(30, 0), fast = hear(100, 0), turning = hear(100, 1);
        EXPECT_GT(fast, slow * 1.1f) << start;
        EXPECT_LT(turning, fast * 1.2f) << start << ": the volume jumps whenever the player steers";
        audio.Post(stop, id);
        world.RunFor(1);
    }
}

TEST_F(AudioTest, PlaysMusicFromTheVictoryUntilTheHangar) {
    constexpr uint32_t Victory = 3139897490, HangarMusic = 3890162007;
    Post(Victory, Object("Film"));
    world.RunFor(60);
    // The music must still play after a minute, long enough for a player who stays on the screen
    // that follows a victory.
    EXPECT_THAT(ended, IsEmpty());
    audio.Post(HangarMusic, Object("Manager"));
    world.RunFor(2);
    EXPECT_THAT(ended, ElementsAre(Victory));
}

TEST_F(AudioTest, StartsLongSoundsLateInsteadOfNever) {
    // SDL reads this variable when audio is opened, so it has to be set first. The dummy driver
    // works on machines without a sound card.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    audio.OpenDevice("Test");
    constexpr uint32_t FilmMusic = 1443671068;
    Post(FilmMusic, Object("Film"));
    // One and a half seconds of game time pass here in almost no real time. The event must stay
    // open until the sound exists, not end as if it had been played.
    for (int i = 0; i < 3; ++i) world.RunFrame(0.5);  // The worker threads can't generate it in time.
    EXPECT_THAT(ended, IsEmpty());
}

/// A player may minimise a battle for as long as they like.
TEST_F(AudioTest, SoundsEndWhileTheLoudspeakersArePaused) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    audio.OpenDevice("Test");
    const uint64_t id = Object("Button");
    Post(Click, id);
    // The first click waits for the sound to be generated, so that the clicks below test the pause
    // and not the loading.
    Support::RunUntil(world, [&] { return !ended.empty(); });
    ended.clear();
    world.OnPause(true);
    for (int i = 0; i < 3; ++i) {
        Post(Click, id);
        // Three frames of 0.5 seconds are enough for a click. With the device paused, the end must
        // follow from the time of the frames.
        for (int frame = 0; frame < 3; ++frame) world.RunFrame(0.5);
    }
    EXPECT_THAT(ended, ElementsAre(Click, Click, Click));
}

TEST_F(AudioTest, MusicWaitsForASoundServiceThatStartsLater) {
    constexpr uint32_t HangarMusic = 3890162007;
    audio.Post(HangarMusic, Object("Manager"));
    world.RunFor(1);
    // The music was posted a second ago, when nothing took the sound. A recording that is attached
    // now must still hear it.
    AudioRecording recording(world);
    recording.StartTape();
    world.RunFor(3);
    EXPECT_GT(Measure(recording.TakeTape()).Both(), 0.005f);
}

// Has no expectations of its own: it passes if the fixture can be destroyed while a device is
// open, an engine plays and a bank loads.
TEST_F(AudioTest, EndsCleanlyWithAnOpenDevice) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    audio.OpenDevice("Test");
    uint64_t id = Object("Button");
    Post(Click, id);
    Support::RunUntil(world, [&] { return !ended.empty(); });
    Post(PlayEngine, id);
    audio.LoadBank("bank_sfx_combat");  // The bank is still loading when the world ends.
    world.RunFrame(0.01);
}

TEST_F(AudioTest, LoadsBanks) {
    // Loading ends in a later frame, so the world runs two short ones before the result is read.
    auto load = [&](const char* name) {
        auto task = audio.LoadBank(name);
        world.RunFrame(0.01);
        world.RunFrame(0.01);
        return task.Result();
    };
    EXPECT_EQ(load("bank_sfx_combat"), BankResult::Success);
    EXPECT_EQ(load("bank_sfx_combat"), BankResult::AlreadyLoaded);
    // Unloading makes the bank new again; without it, the next load would report that it is
    // already there.
    audio.UnloadBank("bank_sfx_combat");
    EXPECT_EQ(load("bank_sfx_combat"), BankResult::Success);
    EXPECT_EQ(load("nobody knows it"), BankResult::Failed);
}

TEST(Mixer, GlidesToANewPitch) {
    constexpr float Tone = 1000, Rate = float(Mixer::Rate);
    SoundSamples wave{1, true, {}};
    // The wave loops, so it must hold whole cycles or it would click at the seam. At a rate of
    // 44100, 441 samples hold exactly 10 cycles of 1000 Hz.
    for (int i = 0; i < 441; ++i) wave.samples.push_back(int16_t(20000 * std::sin(float(i) * 2 * Pi * Tone / Rate)));
    const auto mixer = std::make_unique<Mixer>();
    const int voice = mixer->Add({.samples = std::make_shared<const SoundSamples>(std::move(wave)), .loop = true});
    mixer->Begin();
    auto hear = [&](float seconds) {
        std::vector<float> samples(size_t(seconds * Rate) * 2);
        mixer->Render(samples.data(), int(samples.size() / 2));
        int rises = 0;
        // Counts how often the left channel rises through zero, which happens once per cycle.
        // Divided by the seconds, that is the frequency.
        for (size_t i = 2; i < samples.size(); i += 2) rises += samples[i - 2] < 0 && samples[i] >= 0;
        return float(rises) / seconds;
    };
    EXPECT_NEAR(hear(1), Tone, Tone * 0.02f);
    mixer->Steer(voice, {.pitch = 2});
    // In the first 0.05 seconds the tone must stay below 1300 Hz on average. A sudden jump to
    // double pitch would give about 2000.
    EXPECT_LT(hear(0.05f), Tone * 1.3f);
    // Renders two seconds without using the count, to let the glide finish.
    hear(2);
    EXPECT_NEAR(hear(1), Tone * 2, Tone * 0.02f);
}

TEST(SoundStore, StoresSoundsInFilesAndReplacesDamagedOnes) {
    World world{{.content = "content"}};
    auto samplesOf = [&](SoundStore& store) {
        SoundClip& clip = *store.Find("click");
        Support::Await(world, store.Make(clip));
        return clip.samples->samples;
    };
    SoundStore first(world);
    auto samples = samplesOf(first);
    auto folder = world.Options().data / "sounds";
    // One sound has been made so far, so the first entry of the folder is its file.
    std::filesystem::path file = std::filesystem::directory_iterator(folder)->path();
    auto whole = std::filesystem::file_size(file);
    // A sample takes two bytes, and the file has two more: 1000 samples make 2002 bytes.
    EXPECT_EQ(whole, samples.size() * 2 + 2);

    SoundStore second(world);
    EXPECT_EQ(samplesOf(second), samples);
    // Five bytes are neither a whole file nor a whole number of samples. The third store must
    // generate the sound again and write the full file back.
    std::filesystem::resize_file(file, 5);
    SoundStore third(world);
    EXPECT_EQ(samplesOf(third), samples);
    EXPECT_EQ(std::filesystem::file_size(file), whole);
}

/// Without this test, a misspelt name in content/audio would show only as silence.
TEST(SoundMap, RefersOnlyToExistingSounds) {
    World world{{.content = "content"}};
    auto& log = Support::LogLines::Of(world);
    SoundMap map = SoundMap::Load();
    SoundStore store(world);
    std::vector<std::string> missing;
    // Collects names instead of failing at the first one, so that a single run lists every
    // mistake.
    auto check = [&](bool there, const std::string& name) {
        if (!there) missing.push_back(name);
    };
    for (auto& [id, event] : map.events) {
        check(event.play.empty() || map.sounds.Find(event.play), event.play);
        for (auto& name : event.stop) check(map.sounds.Find(name), name);
        for (auto& name : event.stopGroups) check(map.groups.Find(name), name);
        for (auto& [name, volume] : event.volumes) check(map.groups.Find(name), name);
    }
    for (auto& [name, sound] : map.sounds) {
        check(map.groups.Find(sound.group), sound.group);
        for (auto& part : sound.parts) {
            // Clip names with a brace are accepted without being looked up.
            for (auto& clip : part.clips) check(clip.find('{') != clip.npos || store.Find(clip), clip);
        }
    }
    for (auto& [name, group] : map.groups) {
        check(group.parent.empty() || map.groups.Find(group.parent), group.parent);
        check(group.yieldsTo.empty() || map.groups.Find(group.yieldsTo), group.yieldsTo);
    }
    for (auto& [name, sounds] : map.banks) {
        for (auto& sound : sounds) check(map.sounds.Find(sound), sound);
    }
    EXPECT_THAT(missing, IsEmpty());
    // An empty map would have no missing names, so a lower bound is needed as well.
    EXPECT_GT(map.events.size(), 150u);
    // Loading also reports settings it does not know, as the next test shows. The shipped content
    // must cause no such message.
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST(AudioContent, ReportsAMisspeltSettingAndKeepsTheOtherSounds) {
    const Support::TemporaryFolder content;
    std::filesystem::create_directories(content / "audio");
    // Each of the three files has one misspelt setting. The entry around it must still load, with
    // that setting left out.
    ReplaceFile(content / "audio/Recordings.json", R"({"first": {"secnds": 2}, "second": {"seconds": 3}})");
    ReplaceFile(content / "audio/Speakers.json", R"({"tower": {"pich": 165, "lines": {"miss": "Missed."}}})");
    ReplaceFile(content / "audio/Sounds.json", R"({"click": {"volme": 2}, "back": {"volume": 0.5}})");
    World world{{.content = content}};
    auto& log = Support::LogLines::Of(world);
    SoundStore store(world);
    for (const char* name : {"first", "second", "tower/miss"}) EXPECT_TRUE(store.Find(name)) << name;
    const SoundMap map = SoundMap::Load();
    for (const char* name : {"click", "back"}) EXPECT_TRUE(map.sounds.contains(name)) << name;
    // The messages come in the order of loading: the store reads recordings and speakers, and the
    // map reads the sounds after it.
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("secnds"), HasSubstr("pich"), HasSubstr("volme")));
}

/// A laptop's loudspeakers hardly play frequencies below 300 Hz.
TEST(SoundStore, CockpitWarningsAreUnderstoodOnALaptop) {
    World world{{.content = "content"}};
    SoundStore store(world);
    std::vector<SoundClip*> lines;
    store.FindAll("cockpit/", lines);
    double all = 0, bass = 0;
    for (const SoundClip* line : lines) {
        float filter[4] = {};  // Together, they let half the power pass at 300 Hz.
        for (float sample : line->make().samples) {
            // The full power is added before the filter, because the loop below overwrites the
            // sample. It is a copy, so the clip itself does not change.
            all += sample * sample;
            // Four equal filters in a row, each smoothing the output of the one before it. Their
            // memory starts at zero for every line.
            for (float& memory : filter) sample = memory += (sample - memory) * 0.0936f;
            bass += sample * sample;
        }
    }
    // Up to 55 percent of the power may be low. If no lines were found, both sides would be 0 and
    // the check would fail, so it cannot pass by accident.
    EXPECT_LT(bass, all * 0.55);
}

/// The radio alternates between two versions of a line. If one were missing, it would be silent every other time.
TEST(SoundStore, HasTwoVersionsOfEachRadioMessage) {
    World world{{.content = "content"}};
    SoundStore store(world);
    std::vector<SoundClip*> lines;
    // The calls fill the same list, which then holds the lines of all three speakers.
    for (const char* speaker : {"tower/", "viper/", "halcor/"}) store.FindAll(speaker, lines);
    EXPECT_GE(lines.size(), 66u);
    for (const SoundClip* line : lines) {
        // Names that end in "-2" are second versions themselves. For example, "tower/miss" needs
        // "tower/miss-2", but that one needs no further version.
        if (!line->name.ends_with("-2")) EXPECT_TRUE(store.Find(line->name + "-2")) << line->name;
    }
}
