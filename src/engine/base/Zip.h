#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace Engine {

/// Packs every file of a folder, named relative to it, into a ZIP archive that replaces the one there, if any. Throws
/// std::runtime_error, and then there is no half archive. Takes its time: meant for worker threads.
void ZipFolder(const std::filesystem::path& folder, const std::filesystem::path& archive);

/// The files of an archive by their names, which may be anything. Throws std::runtime_error for what is no archive and
/// for one with more bytes than the limit: few can claim to be very many.
std::map<std::string, std::string> ReadZip(std::string_view archive, size_t mostBytes);

}  // namespace Engine
