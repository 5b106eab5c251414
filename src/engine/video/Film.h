#pragma once

#include "engine/ui/VideoPlayer.h"

namespace Engine {

/// A film from the web, without its sound. It comes and is decoded in the background: until then it has no picture.
/// Throws std::invalid_argument for what is no web address. For SetVideoOpener.
std::unique_ptr<IVideoDecoder> OpenFilm(const std::string& url);

}  // namespace Engine
