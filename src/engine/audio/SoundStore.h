#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "engine/generate/Sounds.h"
#include "engine/world/World.h"

namespace Engine {

/// A recording, generated when it is first needed.
struct SoundClip {
    std::string name;
    float seconds;  // an estimate for speech
    bool loop;
    /// Returns a text with everything that decides how the recording sounds. It identifies the recording's file in the
    /// cache.
    std::function<std::string()> source;
    std::function<SoundSamples()> make;
    std::shared_ptr<const SoundSamples> samples;  // null until the recording is ready
    Task<> making;
};

/// All recordings: those that content/audio/Recordings.json describes, and the spoken lines of the characters in
/// content/audio/Speakers.json, with names such as "tower/miss". They are generated on worker threads, cached in files
/// for the next start, and kept in memory once they are used. The content files are read when the first recording is
/// requested.
class SoundStore {
public:
    explicit SoundStore(World& world);

    /// Returns null if there is no such recording.
    SoundClip* Find(std::string_view name);
    /// Appends all recordings whose names begin with the given text.
    void FindAll(std::string_view beginning, std::vector<SoundClip*>& found);
    /// Loads or generates the samples; they are set when the task completes. Repeated calls return the same task.
    Task<> Make(SoundClip& clip);
    /// Loads or generates the samples at once on this thread.
    void MakeNow(SoundClip& clip);
    /// Deletes outdated files from the cache, then generates the missing ones one by one in the background.
    Task<> FillFiles();

private:
    std::filesystem::path FileOf(const SoundClip& clip) const;
    Task<> MakeOnWorker(SoundClip& clip);
    std::map<std::string, SoundClip, std::less<>>& Clips();
    void AddRecipes();
    void AddSpeakers();

    std::filesystem::path folder;
    bool known = false;
    std::map<std::string, SoundClip, std::less<>> clips;
};

}  // namespace Engine
