#pragma once

#include <filesystem>
#include <string>

namespace Harrowen::Platform {

/// Whether a name that a server gave can be that of a file: it leads to no other folder and no file system refuses it.
bool IsPlainName(const std::string& name);
/// Whether the folder, or the one around it, is a link. Files that a server names don't go there, nor does anybody
/// clear up: whoever packed the data folder may have meant the player's own files.
bool IsBehindLink(const std::filesystem::path& folder);

}  // namespace Harrowen::Platform
