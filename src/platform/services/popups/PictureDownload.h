#pragma once

#include <filesystem>
#include <string>

#include "engine/ui/MovingImage.h"
#include "engine/world/Task.h"

namespace Harrowen::Platform::Popups {

/// A PNG, JPEG or GIF. Throws std::runtime_error for anything else. On any thread.
std::shared_ptr<const Engine::MovingPicture> DecodePopupPicture(const std::string& file);

/// Gets a picture of a popup from the web. Throws std::runtime_error when no whole picture comes that can be shown, and
/// writes nothing then, or once it is cancelled. Main thread only.
Engine::Task<> DownloadPicture(std::string url, std::filesystem::path file, Engine::CancelToken ended);

}  // namespace Harrowen::Platform::Popups
