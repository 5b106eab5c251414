#pragma once

#include <filesystem>

#include "libs/persistence/FilePersistency.h"

namespace Stratolance {

/// What one of the services remembers over restarts, in a file of its own; without a folder only until the end.
template <class T>
class KeptState {
public:
    KeptState(const std::filesystem::path& folder, const char* name)
        : file(folder.empty() ? std::string() : (folder / name).string()) {
        Refresh();
    }
    /// Takes over what somebody else has written into the file meanwhile.
    void Refresh() {
        if (file.empty() || TimeOfFile() == written) return;
        auto stored = Harrowen::FilePersistency(file).Read<T>();
        state = stored ? std::move(*stored) : T();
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
