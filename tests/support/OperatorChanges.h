#pragma once

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/JsonFiles.h"
#include "engine/base/Random.h"
#include "engine/world/ProgramFolders.h"

namespace Support {

/// A change that an operator may make to one of the configuration files.
struct OperatorChange {
    /// Relative to content/configuration.
    std::filesystem::path file;
    std::string name;
    std::function<void(Engine::Json& document)> apply;
};

/// Finds what an operator may remove, empty, switch off or mistype in each file of content/configuration, also in files
/// that are added later.
class OperatorChanges {
public:
    /// Returns as many random changes as a test has time for. To test other ones, set SEED=3 in the environment. To
    /// test all of them, which takes half an hour, set CHANGES=all. To test some of them, set CHANGES to a part of
    /// their names, such as a file.
    static std::vector<OperatorChange> Chosen(size_t most) {
        const char* seed = std::getenv("SEED");
        const char* wanted = std::getenv("CHANGES");
        OperatorChanges changes(seed ? std::strtoull(seed, nullptr, 10) : 1);
        for (const std::filesystem::path& file : Files()) changes.FindAll(file);
        std::vector<OperatorChange>& found = changes.found;
        if (wanted) {
            std::erase_if(found, [&](auto& change) {
                return std::string(wanted) != "all" && change.name.find(wanted) == change.name.npos;
            });
        } else {
            changes.random.Shuffle(found);
            found.resize(std::min(found.size(), most));
        }
        return std::move(found);
    }
    /// Returns changes that put all numbers of all files in quotes.
    static std::vector<OperatorChange> QuotedNumbers() {
        std::vector<OperatorChange> changes;
        for (const std::filesystem::path& file : Files()) {
            changes.push_back({file, file.string() + " has its numbers in quotes", QuoteNumbers});
        }
        return changes;
    }

private:
    using Path = Engine::Json::json_pointer;

    explicit OperatorChanges(uint64_t seed) : seed(seed), random(seed) {}

    static std::vector<std::filesystem::path> Files() {
        const std::filesystem::path folder = Engine::FindContentFolder() / "configuration";
        std::vector<std::filesystem::path> files;
        for (const char* part : {"", "metagame", "server"}) {
            for (const auto& path : Engine::JsonFilesIn(folder / part)) {
                files.push_back(std::filesystem::relative(path, folder));
            }
        }
        return files;
    }

    void FindAll(const std::filesystem::path& path) {
        file = path;
        const auto whole = Engine::FindContentFolder() / "configuration" / path;
        FindIn(Engine::ParseJson(Engine::ReadFile(whole).value()), Path());
    }

    void Add(const std::string& what, const Path& path, std::function<void(Engine::Json&)> apply) {
        const std::string name = file.string() + " " + what + " " + path.to_string();
        found.push_back({file, name + " (SEED=" + std::to_string(seed) + ")", std::move(apply)});
    }

    void FindIn(const Engine::Json& part, const Path& path) {
        std::map<std::string, std::vector<std::string>> alike;
        for (const auto& [key, member] : part.items()) {
            const Path place = part.is_array() ? path / size_t(std::stoul(key)) : path / key;
            Add("lacks", place, [path, key](Engine::Json& document) {
                Engine::Json& around = document[path];
                around.is_array() ? around.erase(size_t(std::stoul(key))) : void(around.erase(key));
            });
            if (member == true) {
                Add("switches off", place, [place](Engine::Json& document) { document[place] = false; });
            }
            if (!member.is_structured() || member.empty()) continue;
            Add("empties", place,
                [place](Engine::Json& document) { document[place] = Engine::Json(document[place].type()); });
            std::string shape;
            for (const auto& [name, value] : member.items()) shape += member.is_array() ? "" : name + ",";
            alike[shape].push_back(key);
        }
        // One of several entries with the same members is enough.
        for (const auto& [shape, keys] : alike) {
            const std::string& key = keys[size_t(random.Range(0, int(keys.size())))];
            part.is_array() ? FindIn(part[size_t(std::stoul(key))], path / size_t(std::stoul(key)))
                            : FindIn(part[key], path / key);
        }
    }

    static void QuoteNumbers(Engine::Json& part) {
        if (part.is_number()) {
            part = part.dump();
        } else if (part.is_structured()) {
            for (auto& member : part) QuoteNumbers(member);
        }
    }

    const uint64_t seed;
    Engine::Random random;
    std::filesystem::path file;
    std::vector<OperatorChange> found;
};

}  // namespace Support
