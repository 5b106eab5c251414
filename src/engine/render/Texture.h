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
    /// Above 1: a volume.
    int depth = 1;
    TextureFormat format = TextureFormat::Rgba8;
    TextureFilter filter = TextureFilter::Linear;
    TextureWrap wrap = TextureWrap::Clamp;
    bool mipmaps = false;
    bool cube = false;
    /// Can be drawn into. With mipmaps, the smaller ones follow by themselves.
    bool target = false;
    /// Sharper on surfaces seen at a low angle; 8 is plenty.
    int anisotropy = 1;

    friend bool operator==(const TextureOptions&, const TextureOptions&) = default;
};
/// Of one pixel.
int BytesPerPixel(TextureFormat format);

/// A picture on the world's graphics device; in a headless world only its size exists. Rows start at the bottom.
class Texture {
public:
    virtual ~Texture() = default;

    /// pixels may be empty; then the content is black and clear. Volumes hold slice after slice, cubes the sides right,
    /// left, up, down, forward and back.
    static std::shared_ptr<Texture> Create(const TextureOptions& options, std::span<const std::byte> pixels = {});

    const TextureOptions& Options() const { return options; }
    int Width() const { return options.width; }
    int Height() const { return options.height; }
    /// Replaces a part; pixels holds width × height of them in the texture's format.
    virtual void Update(int x, int y, int width, int height, std::span<const std::byte> pixels) = 0;

    // Kept by the world; one pixel each but for the last.
    static const std::shared_ptr<Texture>& White();
    static const std::shared_ptr<Texture>& Black();
    static const std::shared_ptr<Texture>& Grey();
    /// A surface without bumps.
    static const std::shared_ptr<Texture>& FlatNormal();
    /// Bumps that can be laid side by side: blue is their height, red and green its slope to the right and up, opacity
    /// other noise.
    static const std::shared_ptr<Texture>& Noise();
    /// One of these: "white", "black", "grey", "normal", "noise"; otherwise null.
    static std::shared_ptr<Texture> Named(std::string_view name);

protected:
    explicit Texture(const TextureOptions& options) : options(options) {}

private:
    TextureOptions options;
};

}  // namespace Engine
