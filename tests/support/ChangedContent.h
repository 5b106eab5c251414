#pragma once

#include <algorithm>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/JsonFiles.h"
#include "engine/world/ProgramFolders.h"
#include "support/TemporaryFolder.h"

namespace Support {

/// A copy of the game's content whose configuration tests can change, as an operator might.
class ChangedContent {
public:
    ChangedContent() {
        const std::filesystem::path whole = Engine::FindContentFolder();
        for (auto& entry : std::filesystem::directory_iterator(whole)) {
            if (entry.path().filename() == "configuration") continue;
            std::filesystem::create_symlink(entry.path(), folder / entry.path().filename());
        }
        // Emacs keeps a link that leads nowhere beside each unsaved file.
        std::filesystem::copy(whole / "configuration", folder / "configuration",
                              std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
    }

    void Change(const std::filesystem::path& name, const std::function<void(Engine::Json& document)>& change) {
        const std::filesystem::path file = folder / "configuration" / name;
        Engine::Json document = Engine::ParseJson(Engine::ReadFile(file).value());
        change(document);
        Engine::ReplaceFile(file, Engine::JsonText(document));
    }
    /// Replaces the first occurrence of a text in a file, and returns its line number. Throws if the file lacks the
    /// text.
    int Replace(const std::filesystem::path& name, const std::string& text, const std::string& with) const {
        const std::filesystem::path file = folder / "configuration" / name;
        std::string whole = Engine::ReadFile(file).value();
        const size_t at = whole.find(text);
        if (at == whole.npos) throw std::runtime_error(name.string() + " doesn't contain " + text);
        const auto line = 1 + std::count(whole.begin(), whole.begin() + ptrdiff_t(at), '\n');
        Engine::ReplaceFile(file, whole.replace(at, text.size(), with));
        return int(line);
    }
    /// Restores the file as it comes with the game.
    void Restore(const std::filesystem::path& name) {
        std::filesystem::copy_file(Engine::FindContentFolder() / "configuration" / name,
                                   folder / "configuration" / name, std::filesystem::copy_options::overwrite_existing);
    }
    /// Changes the sections that are sent to players' games. Calls the function once for each file.
    void ChangeSections(const std::function<void(Engine::Json& sections)>& change) { ChangeAll("metagame", change); }
    /// Changes the sections that only the server reads.
    void ChangeOffers(const std::function<void(Engine::Json& offers)>& change) { ChangeAll("server", change); }

    const TemporaryFolder folder;

private:
    void ChangeAll(const char* part, const std::function<void(Engine::Json& document)>& change) {
        for (auto& file : Engine::JsonFilesIn(folder / "configuration" / part)) Change(file, change);
    }
};

}  // namespace Support
