/*
 * Reads ready-made JPEG pictures by name and shrinks them by averaging blocks of four pixels.
 */
#include "engine/assets/ShippedPictures.h"

#include <string>

#include "engine/base/Files.h"
#include "engine/render/PictureFile.h"

namespace Engine {

// An odd last row or column is dropped: 5 pixels become 2.
static Picture HalfOf(const Picture& picture) {
    Picture half(picture.width / 2, picture.height / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            uint32_t pixel = 0;
            for (int shift = 0; shift < 32; shift += 8) {
                // Starting at 2 rounds to the nearest value: 10, 11, 11 and 11 give 45 / 4 = 11,
                // where 43 / 4 would give 10.
                uint32_t sum = 2;
                for (int i = 0; i < 4; ++i) sum += picture.At(2 * x + i % 2, 2 * y + i / 2) >> shift & 255;
                pixel |= sum / 4 << shift;
            }
            half.At(x, y) = pixel;
        }
    }
    return half;
}

// For a height of 256, a picture of 1080 rows is halved to 540 and then 270, which is below 512. A
// height of 0 or less keeps the full size.
std::optional<Picture> ReadShippedPicture(const std::filesystem::path& folder, std::string_view name, int height) {
    if (name.find('/') != std::string_view::npos) return {};
    const auto file = ReadFile(folder / (std::string(name) + ".jpg"));
    auto picture = file ? DecodePicture(std::as_bytes(std::span(*file))) : std::nullopt;
    while (picture && height > 0 && picture->height >= 2 * height) picture = HalfOf(*picture);
    return picture;
}

}  // namespace Engine
