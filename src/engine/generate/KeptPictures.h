#pragma once

#include <filesystem>
#include <functional>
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

private:
    /// Empty when nothing is kept.
    std::filesystem::path folder;
};

}  // namespace Engine
