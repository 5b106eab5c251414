#pragma once

#include <string>

#include "engine/ui/MovingImage.h"
#include "engine/world/Task.h"

namespace Harrowen::Platform::Popups {

/// Decodes a PNG, JPEG or GIF. Throws std::runtime_error if the file is anything else. Any thread may call it.
std::shared_ptr<const Engine::MovingPicture> DecodePopupPicture(const std::string& file);

/// Downloads a popup's picture and returns the content of the file. Throws std::runtime_error if the download fails or
/// the picture can't be shown. Main thread only.
Engine::Task<std::shared_ptr<const std::string>> DownloadPicture(std::string url);

}  // namespace Harrowen::Platform::Popups
