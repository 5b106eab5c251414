#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace Engine {

enum class TextureFormat : uint8_t { R8, Rg8, Rgba8, Rgba8Srgb, R16, R16F, Rg16F, Rgba16F, R32F, Depth32F };
enum class TextureFilter : uint8_t { Nearest, Linear, Trilinear };
enum class TextureWrap : uint8_t { Clamp, Repeat, Mirror };

struct TextureOptions {
    int width = 1, height = 1;
    /// If greater than 1, the texture is a volume.
    int depth = 1;
    TextureFormat format = TextureFormat::Rgba8;
    TextureFilter filter = TextureFilter::Linear;
    TextureWrap wrap = TextureWrap::Clamp;
    bool mipmaps = false;
    bool cube = false;
    /// Allows drawing into the texture. Its mipmaps are then updated automatically.
    bool target = false;
    /// Higher values look sharper on surfaces that are seen at a low angle. 8 is plenty.
    int anisotropy = 1;

    friend bool operator==(const TextureOptions&, const TextureOptions&) = default;
};
int BytesPerPixel(TextureFormat format);

/// An image on the world's graphics device. In a headless world it only has a size. Rows start at the bottom.
class Texture {
public:
    virtual ~Texture() = default;

    /// Without pixels, the texture is black and transparent. Volumes take one slice after the other; cubes take the
    /// sides right, left, up, down, forward and back.
    static std::shared_ptr<Texture> Create(const TextureOptions& options, std::span<const std::byte> pixels = {});

    const TextureOptions& Options() const { return options; }
    int Width() const { return options.width; }
    int Height() const { return options.height; }
    /// Replaces a rectangle. `pixels` must contain width × height pixels in the texture's format, or this throws.
    virtual void Update(int x, int y, int width, int height, std::span<const std::byte> pixels) = 0;

    // Textures that all users in a world share. All of them except Noise have a single pixel.
    static const std::shared_ptr<Texture>& White();
    static const std::shared_ptr<Texture>& Black();
    static const std::shared_ptr<Texture>& Grey();
    /// Normal map of a flat surface.
    static const std::shared_ptr<Texture>& FlatNormal();
    /// Random bumps that can be tiled. Blue is the height, red and green are its slopes to the right and upwards, alpha
    /// is a second random height.
    static const std::shared_ptr<Texture>& Noise();
    /// Returns one of the textures above for "white", "black", "grey", "normal" or "noise", and null for any other
    /// name.
    static std::shared_ptr<Texture> Named(std::string_view name);

protected:
    explicit Texture(const TextureOptions& options) : options(options) {}

private:
    TextureOptions options;
};

}  // namespace Engine
