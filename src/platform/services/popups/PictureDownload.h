#pragma once

#include <string>

#include "engine/ui/MovingImage.h"
#include "engine/world/Task.h"

namespace Harrowen::Platform::Popups {

/// A PNG, JPEG or GIF. Throws std::runtime_error for anything else. On any thread.
std::shared_ptr<const Engine::MovingPicture> DecodePopupPicture(const std::string& file);

/// Gets the file of a popup's picture from the web. Throws std::runtime_error when no whole picture comes that can be
/// shown. Main thread only.
Engine::Task<std::shared_ptr<const std::string>> DownloadPicture(std::string url);

}  // namespace Harrowen::Platform::Popups
