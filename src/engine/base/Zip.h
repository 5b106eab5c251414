#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace Engine {

/// Packs all files of a folder into a ZIP archive, with names relative to the folder. Replaces an existing archive.
/// Throws std::runtime_error if it fails; an existing archive is unchanged then. Slow: call it on a worker thread.
void ZipFolder(const std::filesystem::path& folder, const std::filesystem::path& archive);

/// Returns the files of an archive by name. Check the names before you use them as paths: they may contain "..". Throws
/// std::runtime_error if the archive is invalid, or if its unpacked files exceed mostBytes in total: a small archive
/// can unpack to a huge size.
std::map<std::string, std::string> ReadZip(std::string_view archive, size_t mostBytes);

}  // namespace Engine
