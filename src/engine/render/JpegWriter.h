#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

namespace Engine {

/// Compresses one picture after the other as JPEG, in the same memory. Any thread may use it, one at a time.
class JpegWriter {
public:
    JpegWriter();

    /// Pixels as in Picture, whose opacity is lost; quality from 1 to 100. The file stands until the next call. Empty
    /// when there is no picture.
    std::span<const std::byte> Write(std::span<const std::byte> pixels, int width, int height, int quality);

private:
    std::unique_ptr<void, int (*)(void*)> compressor;
    std::vector<std::byte> file;
};

}  // namespace Engine
