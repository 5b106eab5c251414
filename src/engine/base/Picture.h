#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

/// An image in memory. Red is in the lowest byte of a pixel, opacity in the highest; colours aren't premultiplied. Rows
/// start at the bottom, as in textures.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;

    Picture() = default;
    Picture(int width, int height, uint32_t fill = 0)
        : width(width), height(height), pixels(size_t(width) * size_t(height), fill) {}

    uint32_t& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
    uint32_t At(int x, int y) const { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
    std::span<const std::byte> Bytes() const { return std::as_bytes(std::span(pixels)); }

    friend bool operator==(const Picture&, const Picture&) = default;
};

/// Packs a colour into the format of Picture's pixels. Components are clamped to [0, 1].
constexpr uint32_t PackColor(Color color) {
    auto channel = [](float value) { return uint32_t(Clamp01(value) * 255 + 0.5f); };
    return channel(color.r) | channel(color.g) << 8 | channel(color.b) << 16 | channel(color.a) << 24;
}
constexpr Color UnpackColor(uint32_t color) {
    auto channel = [color](int shift) { return float(color >> shift & 255) / 255; };
    return {channel(0), channel(8), channel(16), channel(24)};
}

}  // namespace Engine
