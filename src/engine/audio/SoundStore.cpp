/*
 * Turns recipes and spoken lines into samples, with a cache of files in between. Clips builds the
 * table on first use; each clip carries a source text, from which FileOf derives the file's name,
 * and a function that makes the samples. ReadOrMake is the common path: it returns what the file
 * holds, or else generates the sound and writes the file. Make runs it on a worker thread, MakeNow
 * on the caller's, and FillFiles just to get the missing files written. A file's age is never
 * checked, because changed content leads to a different name.
 */
#include "engine/audio/SoundStore.h"

#include <cstring>

#include "engine/audio/AudioContent.h"
#include "engine/audio/Speech.h"
#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/KeptFiles.h"

namespace Engine {
namespace {

constexpr const char* Ending = ".pcm";

// The view points into the sound's own samples, so the sound must outlive it.
std::string_view BytesOf(const SoundSamples& sound) {
    return {reinterpret_cast<const char*>(sound.samples.data()), sound.samples.size() * sizeof(int16_t)};
}

/// Returns a checksum of some test sounds. It changes if the code generates sounds or speech differently, so outdated
/// files aren't used.
const std::string& FingerprintOfMaker() {
    // Computed once, on first use. Only what these test sounds exercise can change the result, so
    // a new feature of MakeSound or Speak should be added to them.
    static const std::string fingerprint = [] {
        SoundRecipe recipe{.seconds = 0.05f, .room = 0.5f};
        for (auto wave : {SoundLayer::Wave::Saw, SoundLayer::Wave::Noise, SoundLayer::Wave::Square}) {
            recipe.layers.push_back({.wave = wave,
                                     .glideTo = 900,
                                     .voices = 2,
                                     .vibrato = 1,
                                     .tremolo = 0.5f,
                                     .decay = 0.02f,
                                     .lowPass = 2000,
                                     .highPass = 100,
                                     .drive = 0.3f,
                                     .notes = "A4 C5+E5",
                                     .beat = 0.02f});
        }
        std::string samples{BytesOf(MakeSound(recipe))};
        // Speak filters radio voices differently, so both ways are covered.
        for (bool radio : {false, true}) samples += BytesOf(Speak({.speed = 3, .radio = radio}, "a"));
        return Sha1(samples);
    }();
    return fingerprint;
}

// A file holds one byte for the channels, one for the loop flag, then 16-bit samples. Eight bytes
// give 8 / 2 - 1 = 3 samples. A file with an odd size or without any sample counts as missing, so
// ReadOrMake generates the sound again.
std::optional<SoundSamples> ReadSamples(const std::filesystem::path& file) {
    auto bytes = ReadFile(file);
    if (!bytes || bytes->size() < 4 || bytes->size() % 2 != 0) return std::nullopt;
    SoundSamples sound{(*bytes)[0] == 2 ? 2 : 1, (*bytes)[1] != 0, {}};
    sound.samples.resize(bytes->size() / 2 - 1);
    std::memcpy(sound.samples.data(), bytes->data() + 2, bytes->size() - 2);
    return sound;
}

void WriteSamples(const std::filesystem::path& file, const SoundSamples& sound) {
    std::string bytes{char(sound.channels), char(sound.loop)};
    bytes += BytesOf(sound);
    std::filesystem::create_directories(file.parent_path());
    if (HasRoomToKeep(file.parent_path())) ReplaceFile(file, bytes);
}

using Make = std::function<SoundSamples()>;

SoundSamples ReadOrMake(const std::filesystem::path& file, const Make& make) {
    if (auto known = ReadSamples(file)) return std::move(*known);
    SoundSamples sound = make();
    // The samples are already complete here. A failed write costs no more than generating them
    // again later, so it is logged and the sound is still returned.
    try {
        WriteSamples(file, sound);
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, std::string("A generated sound can't be cached: ") + error.what());
    }
    return sound;
}

}  // namespace

SoundStore::SoundStore(World& world) : folder(world.Options().data / "sounds") {}

std::map<std::string, SoundClip, std::less<>>& SoundStore::Clips() {
    if (!std::exchange(known, true)) {
        AddRecipes();
        AddSpeakers();
    }
    return clips;
}

void SoundStore::AddRecipes() {
    OrderedMap<std::string, SoundRecipe> recipes;
    ReadAudioContent("Recordings", recipes);
    for (auto& [name, recipe] : recipes) {
        // Both functions of the clip share this one recipe, which lives as long as either of them.
        const auto kept = std::make_shared<const SoundRecipe>(std::move(recipe));
        clips[name] = {name, kept->seconds, kept->loop, [kept] { return ToJsonText(*kept); },
                       [kept] { return MakeSound(*kept); }};
    }
}

void SoundStore::AddSpeakers() {
    OrderedMap<std::string, Speaker> speakers;
    ReadAudioContent("Speakers", speakers);
    for (auto& [name, speaker] : speakers) {
        // Takes the lines out of the speaker before it is captured below. Otherwise its JSON text
        // would contain them all, and changing one line would give every clip of this speaker a
        // new file name.
        auto lines = std::exchange(speaker.lines, {});
        for (auto& [line, text] : lines) {
            std::string clip = name + "/" + line;
            auto source = [speaker, text] { return ToJsonText(speaker) + text; };
            auto speak = [speaker, text] { return Speak(speaker, text); };
            clips[clip] = {clip, SecondsToSay(speaker, text), false, source, speak};
        }
    }
}

SoundClip* SoundStore::Find(std::string_view name) {
    auto found = Clips().find(name);
    return found == clips.end() ? nullptr : &found->second;
}

void SoundStore::FindAll(std::string_view beginning, std::vector<SoundClip*>& found) {
    // The map is sorted, so names with the same beginning are neighbours and the loop can end at
    // the first one that differs. The pointers stay valid because a std::map doesn't move its
    // elements.
    for (auto clip = Clips().lower_bound(beginning); clip != clips.end() && clip->first.starts_with(beginning);
         ++clip) {
        found.push_back(&clip->second);
    }
}

std::filesystem::path SoundStore::FileOf(const SoundClip& clip) const {
    // The fingerprint covers the generating code and the source covers the content, so a change to
    // either gives a new name.
    return folder / (Hex(Sha1(FingerprintOfMaker() + clip.source())) + Ending);
}

Task<> SoundStore::Make(SoundClip& clip) {
    // A running task is shared. One that is done while the samples are still missing is replaced,
    // so a later call tries again.
    if (!clip.samples && (!clip.making || clip.making.Done())) clip.making = MakeOnWorker(clip);
    return clip.making;
}

Task<> SoundStore::MakeOnWorker(SoundClip& clip) {
    // The worker gets its own copies of the path and the function and doesn't touch the clip. The
    // path is worked out before that, on the calling thread, and the first time this includes
    // making the fingerprint's test sounds.
    auto work = [file = FileOf(clip), make = clip.make] { return ReadOrMake(file, make); };
    SoundSamples samples = co_await RunOnWorker(std::move(work));
    clip.samples = std::make_shared<const SoundSamples>(std::move(samples));
}

void SoundStore::MakeNow(SoundClip& clip) {
    if (!clip.samples) clip.samples = std::make_shared<const SoundSamples>(ReadOrMake(FileOf(clip), clip.make));
}

Task<> SoundStore::FillFiles() {
    // Clips with the same source share a file, so they take one entry here and are generated once.
    std::map<std::filesystem::path, const SoundClip*> current;
    for (auto& [name, clip] : Clips()) current.emplace(FileOf(clip), &clip);
    constexpr size_t DigitsOfSha1 = 40;
    std::error_code failed;
    for (const std::filesystem::path& file : FindKeptFiles(folder, DigitsOfSha1, Ending)) {
        // A file with another ending is taken for one that is still being written, and is left
        // alone.
        const bool isBeingWritten = file.extension() != Ending;
        if (!isBeingWritten && !current.contains(file)) std::filesystem::remove(file, failed);
    }
    for (const auto& [file, clip] : current) {
        // Checked right before each job, because Make may have written the file while earlier ones
        // were generated.
        if (std::filesystem::exists(file, failed)) continue;
        // Without room, WriteSamples would drop each sound after the work of generating it.
        if (!HasRoomToKeep(folder)) co_return;
        // The returned samples are dropped: this fills the folder, not the memory, and
        // clip->samples stays as it was.
        auto work = [file = file, make = clip->make] { ReadOrMake(file, make); };
        co_await RunOnWorker(std::move(work));
    }
}

}  // namespace Engine
