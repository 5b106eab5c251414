#pragma once

#include <memory>
#include <string>

#include "engine/base/Picture.h"

namespace Engine {

/// Decodes the pictures of a video file one by one. Ignores its sound.
class FilmReader {
public:
    /// Takes the content of the file. Throws std::runtime_error if it isn't a readable video.
    explicit FilmReader(std::string file);
    ~FilmReader();

    /// Returns the length in seconds. Infinity if the file doesn't say it, which is usual for recordings by a browser.
    double Duration() const;
    /// Decodes the next picture. Returns false at the end of the video.
    bool Next();
    /// Returns the time in seconds at which the current picture should be shown.
    double Time() const;
    /// Returns the current picture, reduced to a width of at most 1920 pixels.
    Picture Draw() const;
    /// Goes back to the beginning. The following call of Next decodes the first picture.
    void Rewind();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace Engine
