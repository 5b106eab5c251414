#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "engine/generate/Sounds.h"
#include "engine/world/World.h"

namespace Engine {

/// One recording, made when somebody asks for it.
struct SoundClip {
    std::string name;
    float seconds;  // of speech only about
    bool loop;
    /// Tells everything that decides how it sounds.
    std::function<std::string()> source;
    std::function<SoundSamples()> make;
    std::shared_ptr<const SoundSamples> samples;  // null until it is ready
    Task<> making;
};

/// The recordings of content/sounds.json, and what the speakers of content/audio/Speakers.json say, named like
/// "tower/miss". They are made on worker threads, kept in files for the next start, and held
/// in memory from their first use on. The content files are read when somebody asks for the first one.
class SoundStore {
public:
    explicit SoundStore(World& world);

    /// Null when there is no such recipe.
    SoundClip* Find(std::string_view name);
    /// Adds those whose names begin so.
    void FindAll(std::string_view beginning, std::vector<SoundClip*>& found);
    /// The samples are there when the task is done; the same task for everybody who asks meanwhile.
    Task<> Make(SoundClip& clip);
    /// Here and now, for what can't wait.
    void MakeNow(SoundClip& clip);
    /// Removes outdated files, and makes what is missing, one after the other.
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
