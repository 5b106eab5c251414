#pragma once

#include <string>

namespace Harrowen::Platform {

/// Whether a name that a server gave can be that of a file: it leads to no other folder and no file system refuses it.
bool IsPlainName(const std::string& name);

}  // namespace Harrowen::Platform
