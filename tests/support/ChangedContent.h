#pragma once

#include <filesystem>
#include <functional>
#include <set>
#include <string>

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/world/ProgramFolders.h"

namespace Support {

/// The game's content with a configuration of its own, as an operator may have changed it.
class ChangedContent {
public:
    ChangedContent() {
        const std::filesystem::path whole = Engine::FindContentFolder();
        std::filesystem::create_directories(folder);
        for (auto& entry : std::filesystem::directory_iterator(whole)) {
            if (entry.path().filename() == "configuration") continue;
            std::filesystem::create_symlink(entry.path(), folder / entry.path().filename());
        }
        std::filesystem::copy(whole / "configuration", folder / "configuration",
                              std::filesystem::copy_options::recursive);
    }
    ~ChangedContent() { std::filesystem::remove_all(folder); }
    ChangedContent(const ChangedContent&) = delete;
    ChangedContent& operator=(const ChangedContent&) = delete;

    void Change(const std::filesystem::path& name, const std::function<void(Engine::Json& document)>& change) {
        const std::filesystem::path file = folder / "configuration" / name;
        Engine::Json document = Engine::ParseJson(Engine::ReadFile(file).value());
        change(document);
        Engine::ReplaceFile(file, Engine::JsonText(document));
    }
    /// The sections that players' games get, one file after the other.
    void ChangeSections(const std::function<void(Engine::Json& sections)>& change) { ChangeAll("metagame", change); }
    /// What only the server reads.
    void ChangeOffers(const std::function<void(Engine::Json& offers)>& change) { ChangeAll("server", change); }

    /// Of this process only: others may be testing beside it.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("stratolance_content" + std::to_string(getpid()));

private:
    void ChangeAll(const char* part, const std::function<void(Engine::Json& document)>& change) {
        const std::filesystem::directory_iterator entries(folder / "configuration" / part);
        for (auto& file : std::set<std::filesystem::path>(begin(entries), end(entries))) Change(file, change);
    }
};

}  // namespace Support
