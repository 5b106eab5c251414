#pragma once

#include <filesystem>
#include <string>

#include "engine/world/Task.h"

namespace Harrowen::Platform::Popups {

/// Gets a picture of a popup from the web. Throws std::runtime_error when the whole picture doesn't come, and writes
/// nothing once it is cancelled. Main thread only.
Engine::Task<> DownloadPicture(std::string url, std::filesystem::path file, Engine::CancelToken ended);

}  // namespace Harrowen::Platform::Popups
