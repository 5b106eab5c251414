#pragma once

#include <filesystem>
#include <string>

namespace Harrowen::Platform {

/// Returns whether a name sent by a server is safe as a file name: it doesn't lead to another folder, and file systems
/// accept it.
bool IsPlainName(const std::string& name);
/// Returns whether the folder or its parent is a symbolic link. If so, don't write files there that a server has named,
/// and don't delete any: the link may lead to the player's own files.
bool IsBehindLink(const std::filesystem::path& folder);

}  // namespace Harrowen::Platform
