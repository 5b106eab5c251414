#pragma once

#include <filesystem>

#include "engine/base/Files.h"
#include "libs/persistence/FilePersistency.h"

namespace Stratolance {

/// What one of the services remembers over restarts, in a file of its own; without a folder only until the end. People
/// may edit the file: a mistake in it throws Engine::JsonError, which names the line.
template <class T>
class KeptState {
public:
    KeptState(const std::filesystem::path& folder, const char* name) : KeptState(folder, name, Unread()) { Refresh(); }
    struct Unread {};
    /// For services that go on without it. They call Refresh before they use or save it.
    KeptState(const std::filesystem::path& folder, const char* name, Unread)
        : file(folder.empty() ? std::string() : (folder / name).string()) {}

    /// Takes over what somebody else has written into the file meanwhile.
    void Refresh() {
        if (file.empty() || TimeOfFile() == written) return;
        const auto text = std::filesystem::is_regular_file(file) ? Engine::ReadFile(file) : std::nullopt;
        state = text ? Engine::FromJson<T>(Parse(*text)) : T();
        written = TimeOfFile();
    }
    void Save() const {
        if (file.empty()) return;
        Harrowen::FilePersistency(file).Write(state);
        written = TimeOfFile();
    }

    T* operator->() { return &state; }
    const T* operator->() const { return &state; }

private:
    Engine::Json Parse(const std::string& text) const {
        try {
            return Engine::ParseJson(text, file);
        } catch (const Engine::JsonError& error) {
            // The rest quotes the file, which holds what players wrote.
            const std::string problem = error.what();
            throw Engine::JsonError("There is a mistake in " + problem.substr(0, problem.find(": ", file.size())));
        }
    }
    /// None without a file.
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
