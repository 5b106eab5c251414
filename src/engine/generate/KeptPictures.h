#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/base/Picture.h"

namespace Engine {

/// Caches pictures that take long to paint, as files in the current world's data folder. The cache is cleared when the
/// program is rebuilt. Copies of this object share the cache and may be used on any thread.
class KeptPictures {
public:
    KeptPictures();

    /// Returns the picture from the cache, or calls paint and stores the result. The source identifies the picture: it
    /// must contain everything that decides how it looks.
    Picture Get(std::string_view source, const std::function<Picture()>& paint) const;
    /// Starts to paint a picture on another thread, so that a later Get is faster. Does nothing if
    /// WorldOptions::realTime is false.
    void PaintAhead(std::string_view source, std::function<Picture()> paint) const;

private:
    struct Ahead;
    struct Made {
        Picture picture;
        bool worthKeeping = false;
    };
    Made Make(std::string_view source, const std::function<Picture()>& paint) const;
    void Keep(std::string_view source, const Picture& picture) const;
    std::filesystem::path FileOf(std::string_view source) const;

    /// Folder of the cached files. Empty if the world doesn't store any.
    std::filesystem::path folder;
    std::shared_ptr<Ahead> ahead;
};

}  // namespace Engine
