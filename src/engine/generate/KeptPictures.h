#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/base/Picture.h"

namespace Engine {

/// Pictures that take long to paint, kept in the current world's data folder for the next start, until the program is
/// built anew. Copies may go to any thread.
class KeptPictures {
public:
    KeptPictures();

    /// What paint makes, or made in an earlier run. The source holds everything that decides how the picture looks.
    Picture Get(std::string_view source, const std::function<Picture()>& paint) const;
    /// Begins on another thread with what Get will soon be asked for. Worlds that follow no real time don't.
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

    /// Empty when nothing is kept.
    std::filesystem::path folder;
    std::shared_ptr<Ahead> ahead;
};

}  // namespace Engine
