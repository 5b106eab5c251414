#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

namespace Engine {

/// Encodes images as JPEG, and reuses its memory from one image to the next. Can be used on any thread, but only on one
/// at a time.
class JpegWriter {
public:
    JpegWriter();

    /// Takes pixels in the format of Picture; their opacity is lost. The quality ranges from 1 to 100. The returned
    /// file is valid until the next call. Empty if the size doesn't match the pixels.
    std::span<const std::byte> Write(std::span<const std::byte> pixels, int width, int height, int quality);

private:
    std::unique_ptr<void, int (*)(void*)> compressor;
    std::vector<std::byte> file;
};

}  // namespace Engine
