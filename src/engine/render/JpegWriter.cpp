/*
 * Compresses four-byte pixels, stored bottom row first, into a JPEG in a buffer that is reused
 * between calls.
 */
#include "engine/render/JpegWriter.h"

#include <turbojpeg.h>

#include "engine/base/Math.h"

namespace Engine {

JpegWriter::JpegWriter() : compressor(tjInitCompress(), tjDestroy) {}

std::span<const std::byte> JpegWriter::Write(std::span<const std::byte> pixels, int width, int height, int quality) {
    if (width < 1 || height < 1 || pixels.size() != size_t(width) * size_t(height) * 4) return {};
    // Reserves the worst case, because TJFLAG_NOREALLOC forbids the library to enlarge the buffer.
    file.resize(tjBufSize(width, height, TJSAMP_420));
    auto* place = reinterpret_cast<unsigned char*>(file.data());
    unsigned long size = file.size();
    const int result =
        tjCompress2(compressor.get(), reinterpret_cast<const unsigned char*>(pixels.data()), width, 0, height,
                    TJPF_RGBX, &place, &size, TJSAMP_420, Clamp(quality, 1, 100), TJFLAG_BOTTOMUP | TJFLAG_NOREALLOC);
    // The span points into the writer's buffer, so it is valid only until the next call.
    return result == 0 ? std::span<const std::byte>(file).first(size) : std::span<const std::byte>();
}

}  // namespace Engine
