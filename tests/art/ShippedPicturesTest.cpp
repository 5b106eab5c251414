#include "engine/assets/ShippedPictures.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "art/Pictures.h"
#include "engine/base/Files.h"
#include "engine/render/PictureFile.h"
#include "engine/world/ProgramFolders.h"

using namespace Art;
using namespace Engine;

namespace {

/// Returns the average difference between two pictures of the same size, from 0 to 255.
double Difference(const Picture& one, const Picture& other) {
    double difference = 0;
    for (size_t i = 0; i < one.pixels.size(); ++i) {
        for (int shift = 0; shift < 32; shift += 8) {
            difference += std::abs(int(one.pixels[i] >> shift & 255) - int(other.pixels[i] >> shift & 255));
        }
    }
    return difference / double(one.pixels.size() * 4);
}

}  // namespace

/// Compares the files in content/pictures with what the painters make today. After you changed a painter, run this test
/// with RENEW_PICTURES=1: it paints each file again, in its old height. Pictures for the news stay as they are.
TEST(ShippedPictures, MatchWhatThePaintersMake) {
    const auto folder = FindContentFolder() / "pictures";
    if (std::getenv("RENEW_PICTURES")) {
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            const std::string name = file.path().stem();
            if (!name.starts_with("background-") && !name.starts_with("MapTexture_")) continue;
            const int height = ReadShippedPicture(folder, name, 0).value().height;
            ASSERT_TRUE(SavePicture(DrawPicture(name, height), file.path())) << name;
        }
    }
    for (const char* name : {"background-archipelago", "MapTexture_archipelago"}) {
        const auto shipped = ReadShippedPicture(folder, name, 80);
        ASSERT_TRUE(shipped) << name;
        EXPECT_TRUE(shipped->height >= 80 && shipped->height < 160) << name;
        const Picture painted = DrawPicture(name, shipped->height);
        ASSERT_EQ(shipped->width, painted.width) << name;
        EXPECT_LT(Difference(painted, *shipped), 6) << name;
    }
    EXPECT_FALSE(ReadShippedPicture(folder, "../pictures/background-archipelago", 80));
    EXPECT_FALSE(ReadShippedPicture(folder, "icon-soft", 80));
}

/// RENEW_PICTURES=1 also paints this file again.
TEST(ShippedPictures, DesktopsShowTheIconThatThePainterMakes) {
    constexpr int Size = 256;
    const auto file = FindContentFolder() / "icon.png";
    const Picture painted = DrawPicture("game-icon", Size);
    if (std::getenv("RENEW_PICTURES")) ASSERT_TRUE(SavePicture(painted, file));
    const std::string png = ReadFile(file).value();
    const auto shipped = DecodePicture(std::as_bytes(std::span(png)));
    ASSERT_TRUE(shipped && shipped->width == Size && shipped->height == Size);
    EXPECT_LT(Difference(painted, *shipped), 1);
}
