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

    /// Returns the JPEG file, which is valid until the next call. Empty if the size doesn't match the pixels. The
    /// pixels have the format of Engine::Picture; their opacity is ignored. The quality ranges from 1 to 100.
    std::span<const std::byte> Write(std::span<const std::byte> pixels, int width, int height, int quality);

private:
    std::unique_ptr<void, int (*)(void*)> compressor;
    std::vector<std::byte> file;
};

}  // namespace Engine
