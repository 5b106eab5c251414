#pragma once

#include <filesystem>

namespace Engine {

/// Packs every file of a folder, named relative to it, into a ZIP archive that replaces the one there, if any. Throws
/// std::runtime_error, and then there is no half archive. Takes its time: meant for worker threads.
void ZipFolder(const std::filesystem::path& folder, const std::filesystem::path& archive);

}  // namespace Engine
