#include "engine/render/PictureFile.h"

#include <fstream>

#include "engine/render/GraphicsDevice.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace Engine {
namespace {
/// Files of outside origin can claim any size.
constexpr int LargestSide = 8192;

void Append(void* to, void* data, int size) {
    auto bytes = static_cast<const std::byte*>(data);
    static_cast<std::vector<std::byte>*>(to)->insert(static_cast<std::vector<std::byte>*>(to)->end(), bytes,
                                                     bytes + size);
}

Picture Flipped(const Picture& picture) {
    Picture flipped(picture.width, picture.height);
    auto width = size_t(picture.width);
    for (size_t y = 0; y < size_t(picture.height); ++y)
        std::copy_n(picture.pixels.end() - ptrdiff_t((y + 1) * width), width,
                    flipped.pixels.begin() + ptrdiff_t(y * width));
    return flipped;
}
}  // namespace

std::optional<Picture> DecodePicture(std::span<const std::byte> file) {
    auto bytes = reinterpret_cast<const stbi_uc*>(file.data());
    int size = int(std::min<size_t>(file.size(), INT32_MAX)), width = 0, height = 0, channels = 0;
    if (!stbi_info_from_memory(bytes, size, &width, &height, &channels)) return {};
    if (width < 1 || height < 1 || width > LargestSide || height > LargestSide) return {};
    std::unique_ptr<stbi_uc, void (*)(void*)> pixels(stbi_load_from_memory(bytes, size, &width, &height, &channels, 4),
                                                     stbi_image_free);
    if (!pixels) return {};
    Picture picture(width, height);
    std::memcpy(picture.pixels.data(), pixels.get(), picture.pixels.size() * 4);
    return Flipped(picture);
}

std::vector<std::byte> EncodePng(const Picture& picture) {
    std::vector<std::byte> file;
    if (picture.pixels.empty()) return file;
    Picture flipped = Flipped(picture);
    stbi_write_png_to_func(Append, &file, picture.width, picture.height, 4, flipped.pixels.data(), picture.width * 4);
    return file;
}

std::vector<std::byte> EncodeJpeg(const Picture& picture, int quality) {
    std::vector<std::byte> file;
    if (picture.pixels.empty()) return file;
    Picture flipped = Flipped(picture);
    stbi_write_jpg_to_func(Append, &file, picture.width, picture.height, 4, flipped.pixels.data(),
                           Clamp(quality, 1, 100));
    return file;
}

bool SavePicture(const Picture& picture, const std::filesystem::path& path) {
    std::string kind = path.extension().string();
    bool jpeg = kind == ".jpg" || kind == ".jpeg";
    std::vector<std::byte> file = jpeg ? EncodeJpeg(picture) : EncodePng(picture);
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    return !file.empty() && bool(out.flush());
}

std::shared_ptr<Texture> MakeTexture(const Picture& picture, TextureOptions options) {
    options.width = picture.width;
    options.height = picture.height;
    return Texture::Create(options, picture.Bytes());
}

Picture ReadPicture(const Texture& texture) {
    Picture picture(texture.Width(), texture.Height(), 0xFF000000);
    std::vector<std::byte> pixels = GraphicsDevice::Current().Read(texture);
    if (pixels.size() == picture.pixels.size() * 4) std::memcpy(picture.pixels.data(), pixels.data(), pixels.size());
    return picture;
}

Picture TakeScreenshot() {
    GraphicsDevice& device = GraphicsDevice::Current();
    if (!device.Screen()) return Picture(device.Display().width, device.Display().height, 0xFF000000);
    Picture picture = ReadPicture(*device.Screen());
    for (uint32_t& pixel : picture.pixels) pixel |= 0xFF000000;
    return picture;
}

}  // namespace Engine
