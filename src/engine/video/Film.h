#pragma once

#include "engine/ui/VideoPlayer.h"

namespace Engine {

/// Plays a video from the web, without sound. Downloads the whole video in the background first; there is no picture
/// until that is done. Throws std::invalid_argument if the URL isn't http or https. Meant to be passed to
/// SetVideoOpener.
std::unique_ptr<IVideoDecoder> OpenFilm(const std::string& url);

}  // namespace Engine
