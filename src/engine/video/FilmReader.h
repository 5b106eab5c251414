#pragma once

#include <memory>
#include <string>

#include "engine/base/Picture.h"

namespace Engine {

/// The pictures of a film, one after the other, out of the bytes of its file. It has no sound.
class FilmReader {
public:
    /// Throws std::runtime_error when they are no film.
    explicit FilmReader(std::string file);
    ~FilmReader();

    /// In seconds.
    double Duration() const;
    /// Goes on to the next picture. False at the end.
    bool Next();
    /// When the present picture is to be seen.
    double Time() const;
    /// Not larger than a screen needs it.
    Picture Draw() const;
    void Rewind();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace Engine
