#pragma once

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Json.h"

namespace Stratolance {

/// The saved data of one service, in a JSON file of its own. Without a folder it is kept in memory only. Operators may
/// edit the file; a mistake in it throws Engine::JsonError, which names the line.
template <class T>
class KeptState {
public:
    KeptState(const std::filesystem::path& folder, const char* name) : KeptState(folder, name, Unread()) { Refresh(); }
    struct Unread {};
    /// Doesn't read the file yet, so that the service can start even if the file has a mistake. Call Refresh before
    /// using or saving the state.
    KeptState(const std::filesystem::path& folder, const char* name, Unread)
        : file(folder.empty() ? std::string() : (folder / name).string()) {}

    /// Reads the file again if somebody has edited it.
    void Refresh() {
        if (file.empty() || TimeOfFile() == written) return;
        const auto text = std::filesystem::is_regular_file(file) ? Engine::ReadFile(file) : std::nullopt;
        state = text ? Engine::FromJson<T>(Parse(*text)) : T();
        written = TimeOfFile();
    }
    void Save() const {
        if (file.empty()) return;
        Engine::ReplaceFile(file, Engine::IndentedJsonText(Engine::ToJson(state)), Engine::PrivateFile);
        written = TimeOfFile();
    }

    T* operator->() { return &state; }
    const T* operator->() const { return &state; }

private:
    Engine::Json Parse(const std::string& text) const {
        try {
            return Engine::ParseJson(text, file);
        } catch (const Engine::JsonError& error) {
            // The rest of the message quotes the file, which contains what players wrote and doesn't belong in the log.
            const std::string problem = error.what();
            throw Engine::JsonError("There is a mistake in " + problem.substr(0, problem.find(": ", file.size())));
        }
    }
    /// Returns when the file was last written, or the zero time if there is no file.
    std::filesystem::file_time_type TimeOfFile() const {
        std::error_code none;
        const auto time = std::filesystem::last_write_time(file, none);
        return none ? std::filesystem::file_time_type() : time;
    }

    const std::string file;
    mutable std::filesystem::file_time_type written{};
    T state;
};

}  // namespace Stratolance
