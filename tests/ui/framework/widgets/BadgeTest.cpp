/*
 * Checks what a badge looks like and how large it makes itself. The first test renders a small
 * canvas offscreen and reads two pixels left and right of the centre, first with the shape alone
 * and then with a symbol on top. The second needs no rendering and compares the rectangle with the
 * texture's size.
 */
#include "ui/framework/widgets/Badge.h"

#include <gtest/gtest.h>

#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

using namespace Stratolance;

namespace {

TEST(BadgeTest, DrawsItsLayersInTheirColors) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 320, 180);
    Engine::Screen::Of(world).SetSize({320, 180});
    auto& canvas = Engine::Entity::Create("Canvas").Add<Engine::Canvas>();
    // Other widgets in the same frame must not appear in the badge's picture.
    Engine::Image& below = Engine::Entity::Create("Below", &canvas.Owner()).Add<Engine::Image>();
    below.GetRect().SetSize({900, 900});
    below.SetColor(Engine::Color::Rgb(0x0000FF));
    Badge& badge = Engine::Entity::Create("Badge", &canvas.Owner()).Add<Badge>();
    badge.GetRect().SetSize({600, 600});
    // The badge is centred on a screen 320 wide, so x = 140 and x = 180 fall on its left and right
    // halves.
    const auto colorsBesideTheMiddle = [&] {
        for (int i = 0; i < 2; ++i) world.RunFrame(0.02);
        const Engine::Picture picture = Engine::TakeScreenshot();
        return std::pair(picture.At(160 - 20, 90), picture.At(160 + 20, 90));
    };

    badge.SetShapeColor(Engine::Color::Rgb(0xFF0000));
    const auto plain = colorsBesideTheMiddle();
    EXPECT_EQ(plain.first, plain.second);
    // Red sits in the lowest byte of a picture's pixel, so 0x0000FF is the red shape. The blue
    // image below would read 0xFF0000.
    EXPECT_EQ(plain.first & 0xFFFFFF, 0x0000FFu);

    // Half of the symbol is transparent.
    const uint32_t pixels[] = {0xFFFFFFFF, 0};
    // Nearest filtering keeps the edge between the two texels sharp, so neither sample gets a
    // blend of them.
    badge.SetSymbolSprite(Engine::Sprite(Engine::Texture::Create(
        {.width = 2, .height = 1, .filter = Engine::TextureFilter::Nearest}, std::as_bytes(std::span(pixels)))));
    badge.SetSymbolColor(Engine::Color::Rgb(0x00FF00));
    const auto both = colorsBesideTheMiddle();
    // The white texel takes the symbol's green on the left, while the empty one lets the red shape
    // through on the right.
    EXPECT_EQ(both.first & 0xFFFFFF, 0x00FF00u);
    EXPECT_EQ(both.second & 0xFFFFFF, 0x0000FFu);
}

TEST(BadgeTest, HasTheSizeOfTheShownPartOfItsTexture) {
    Engine::World world;
    auto& canvas = Engine::Entity::Create("Canvas").Add<Engine::Canvas>();
    Badge& badge = Engine::Entity::Create("Badge", &canvas.Owner()).Add<Badge>();
    badge.GetRect().Fill();
    badge.SetNativeSize();
    EXPECT_EQ(badge.GetRect().Size(), Engine::Vector2(256, 256));
    // Half the width and a quarter of the height of 256 x 256 give 128 x 64.
    badge.SetUvRect({0, 0, 0.5f, 0.25f});
    badge.SetNativeSize();
    EXPECT_EQ(badge.GetRect().Size(), Engine::Vector2(128, 64));
}

}  // namespace
