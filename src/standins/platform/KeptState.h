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
        if (file.empty()) return;
        if (auto stored = Harrowen::FilePersistency(file).Read<T>()) state = std::move(*stored);
    }
    void Save() const {
        if (!file.empty()) Harrowen::FilePersistency(file).Write(state);
    }

    T* operator->() { return &state; }
    const T* operator->() const { return &state; }

private:
    const std::string file;
    T state;
};

}  // namespace Stratolance
