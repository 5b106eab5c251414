/*
 * Converts pictures between PNG or JPEG files, memory and textures. Picture holds its rows from
 * bottom to top, while the file formats start at the top, so the decoders ask their library for
 * reversed rows and the PNG encoder flips a copy first. Decoders check the size that the header
 * claims before they allocate pixels, and report failure as an empty optional. Saving passes
 * through one of the encoders and then replaces the file as a whole. The texture functions go
 * through the current world's GraphicsDevice and fall back to a blank texture or a black picture
 * if it draws nothing.
 */
#include "engine/render/PictureFile.h"

#include <png.h>
#include <turbojpeg.h>

#include "engine/base/Files.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/JpegWriter.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace Engine {
namespace {
/// Returns false if the size is implausible for the file's length. A malicious file could otherwise claim a huge size
/// to exhaust the memory.
bool IsPossible(uint32_t width, uint32_t height, size_t bytes) {
    // The largest picture, 8192 x 8192, has 67,108,864 pixels and so needs a file of at least 6710
    // bytes. The division rounds down, so pictures below 10,000 pixels pass with any length.
    constexpr uint32_t LargestSide = 8192, MostPixelsPerByte = 10'000;
    if (width < 1 || height < 1 || width > LargestSide || height > LargestSide) return false;
    return size_t(width) * height / MostPixelsPerByte <= bytes;
}

std::optional<Picture> DecodePng(std::span<const std::byte> file) {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
    image.format = PNG_FORMAT_RGBA;
    // Treats 16-bit files that don't state their gamma as sRGB; libpng would otherwise take them
    // for linear and change their brightness.
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    std::optional<Picture> picture;
    if (IsPossible(image.width, image.height, file.size())) {
        picture.emplace(int(image.width), int(image.height));
        // A negative stride makes libpng store the last row first. It counts components, four per
        // pixel, and the buffer's start is still passed as it is.
        const int upwards = -4 * picture->width;
        if (!png_image_finish_read(&image, nullptr, picture->pixels.data(), upwards, nullptr)) picture.reset();
    }
    // Needed when the size was rejected, because libpng then still holds what it allocated for the
    // header.
    png_image_free(&image);
    return picture;
}

std::optional<Picture> DecodeJpeg(std::span<const std::byte> file) {
    std::unique_ptr<void, int (*)(tjhandle)> decoder(tjInitDecompress(), tjDestroy);
    auto bytes = reinterpret_cast<const unsigned char*>(file.data());
    int width = 0, height = 0, sampling = 0, colors = 0;
    if (tjDecompressHeader3(decoder.get(), bytes, file.size(), &width, &height, &sampling, &colors) != 0) return {};
    if (!IsPossible(uint32_t(width), uint32_t(height), file.size())) return {};
    Picture picture(width, height);
    // A pitch of 0 means tightly packed rows. LIMITSCANS gives up on progressive files with an
    // excessive number of scans, which would take very long to decode.
    const int result =
        tjDecompress2(decoder.get(), bytes, file.size(), reinterpret_cast<uint8_t*>(picture.pixels.data()), width, 0,
                      height, TJPF_RGBA, TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS);
    // A warning means minor damage: most of the picture can still be seen.
    if (result != 0 && tjGetErrorCode(decoder.get()) != TJERR_WARNING) return {};
    return picture;
}

// Callback for stb_image_write: `to` is the vector that EncodePng passes as context.
void Append(void* to, void* data, int size) {
    auto bytes = static_cast<const std::byte*>(data);
    static_cast<std::vector<std::byte>*>(to)->insert(static_cast<std::vector<std::byte>*>(to)->end(), bytes,
                                                     bytes + size);
}

// Row y comes from the source's row height - 1 - y: with three rows, row 0 is copied from row 2,
// which starts one width before the end.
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
    // A JPEG starts with the bytes FF D8. Anything else goes to libpng, which rejects what isn't a
    // PNG when it reads the header.
    const bool jpeg = file.size() > 1 && file[0] == std::byte(0xFF) && file[1] == std::byte(0xD8);
    return jpeg ? DecodeJpeg(file) : DecodePng(file);
}

std::vector<std::byte> EncodePng(const Picture& picture) {
    std::vector<std::byte> file;
    // SavePicture takes the empty result as a failure, so no file is written for an empty picture.
    if (picture.pixels.empty()) return file;
    Picture flipped = Flipped(picture);
    stbi_write_png_to_func(Append, &file, picture.width, picture.height, 4, flipped.pixels.data(), picture.width * 4);
    return file;
}

std::vector<std::byte> EncodeJpeg(const Picture& picture, int quality) {
    JpegWriter writer;
    const auto file = writer.Write(picture.Bytes(), picture.width, picture.height, quality);
    return {file.begin(), file.end()};
}

bool SavePicture(const Picture& picture, const std::filesystem::path& path) {
    std::string kind = path.extension().string();
    bool jpeg = kind == ".jpg" || kind == ".jpeg";
    std::vector<std::byte> file = jpeg ? EncodeJpeg(picture) : EncodePng(picture);
    if (file.empty()) return false;
    try {
        ReplaceFile(path, {reinterpret_cast<const char*>(file.data()), file.size()});
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

std::shared_ptr<Texture> MakeTexture(const Picture& picture, TextureOptions options) {
    // `options` is a copy, so the picture's size replaces any size that the caller set there.
    options.width = picture.width;
    options.height = picture.height;
    return Texture::Create(options, picture.Bytes());
}

std::shared_ptr<Texture> MakeTexture(const TextureOptions& options, const std::function<Picture()>& paint) {
    if (!GraphicsDevice::Current().Draws()) return Texture::Create(options);
    // The painted picture is a temporary that lives until Create returns, so its bytes stay valid
    // during the call.
    return Texture::Create(options, paint().Bytes());
}

Picture ReadPicture(const Texture& texture) {
    Picture picture(texture.Width(), texture.Height(), 0xFF000000);
    std::vector<std::byte> pixels = GraphicsDevice::Current().Read(texture);
    // If the device returns nothing or another format, the sizes differ and the picture stays
    // opaque black. The check also keeps the copy within the pixels.
    if (pixels.size() == picture.pixels.size() * 4) std::memcpy(picture.pixels.data(), pixels.data(), pixels.size());
    return picture;
}

Picture TakeScreenshot() {
    GraphicsDevice& device = GraphicsDevice::Current();
    if (!device.Screen()) return Picture(device.Display().width, device.Display().height, 0xFF000000);
    Picture picture = ReadPicture(*device.Screen());
    // The highest byte is the opacity. What the scene left there is overwritten: 0x80112233
    // becomes 0xFF112233.
    for (uint32_t& pixel : picture.pixels) pixel |= 0xFF000000;
    return picture;
}

}  // namespace Engine
