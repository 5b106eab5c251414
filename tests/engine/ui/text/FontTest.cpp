/*
 * Checks how fonts are found, how a style is chosen or imitated, and which font takes over for
 * letters that the text's own font lacks. Everything goes through the world's font store, with
 * Inter-Medium as the usual starting point. Some results depend on the fonts installed on the
 * system, so a few checks accept two weights.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Picture.h"
#include "engine/ui/text/ShapedText.h"
#include "engine/world/World.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using testing::AnyOf;
using testing::Contains;

namespace {

struct FontTest : testing::Test {
    // The members depend on each other in this order: the store belongs to the world, and the
    // choice comes from the store.
    World world{{.content = "content"}};
    FontStore& fonts = FontStore::Of(world);
    FontChoice own = fonts.Choose(fonts.Find("Inter-Medium"), FontStyle::Normal);
};

TEST_F(FontTest, FindsInstalledFontsByFileAndByFamily) {
    auto& paths = fonts.InstalledPaths();
    EXPECT_TRUE(std::is_sorted(paths.begin(), paths.end()));
    EXPECT_THAT(fonts.InstalledNames(), Contains("Noto Sans"));
    auto font = fonts.Find("NotoSans-Regular");
    ASSERT_TRUE(font);
    EXPECT_THAT(paths, Contains(font->Path()));
    // A font is loaded once: its path leads to the same object as its name.
    EXPECT_EQ(fonts.Load(font->Path()), font);
    EXPECT_EQ(fonts.Find("Nobody-Bold"), nullptr);
    EXPECT_EQ(fonts.Load("CMakeLists.txt"), nullptr);
    EXPECT_EQ(fonts.Load("/nowhere.ttf"), nullptr);
}

TEST_F(FontTest, LeavesOutWebFonts) {
    const Support::TemporaryFolder folder;
    for (const char* extension : {".woff", ".WOFF2"}) {
        const std::filesystem::path copy = folder / (std::string("font") + extension);
        // The content is that of a font which does load, so only the extension can be the reason
        // for the refusal, in capitals too.
        std::filesystem::copy_file(own.face->Path(), copy);
        EXPECT_EQ(fonts.Load(copy), nullptr) << extension;
    }
}

TEST_F(FontTest, UsesStylesOfTheFamilyOrImitatesThem) {
    auto choose = [&](const char* name, FontStyle style) { return fonts.Choose(fonts.Find(name), style); };
    EXPECT_EQ(choose("Inter-Medium", FontStyle::Bold).face->Name(), "Inter-Bold");
    // Black is already heavier than bold and stays.
    EXPECT_EQ(choose("Inter-Black", FontStyle::Bold).face->Name(), "Inter-Black");
    EXPECT_EQ(choose("Inter-Bold", FontStyle::Italic).face->Name(), "Inter-BoldItalic");
    FontChoice slanted = choose("NotoSansArabic-Regular", FontStyle::Bold | FontStyle::Italic);
    EXPECT_EQ(slanted.face->Name(), "NotoSansArabic-Bold");
    // The family has a bold font but no italic one, so only the slant is imitated.
    EXPECT_TRUE(slanted.slanted);
    EXPECT_FALSE(slanted.bolder);
    EXPECT_TRUE(choose("NotoSansSymbols2-Regular", FontStyle::Bold).bolder);
    // Without a font, there is still one to draw with.
    EXPECT_NE(fonts.Choose(nullptr, FontStyle::Normal).face, nullptr);
}

TEST_F(FontTest, ScalesColouredPicturesToTheTextsSize) {
    ShapedText text;
    text.Set("🟥", {});
    FontFace& emojis = *text.FontOf(text.Letters()[0]).face;
    for (const float pixels : {12.0f, 28.0f, 160.0f}) {
        const LetterPicture square = emojis.Draw(text.Glyphs()[0].id, {.pixels = pixels});
        // The picture has an empty border of one pixel on each side. At 28 pixels, the square
        // itself is about 35 wide.
        EXPECT_NEAR(float(square.width - 2), pixels * 1.25f, 1.5f);
        const auto at = [&](int x, int y) { return UnpackColor(square.rows[size_t(y * square.width + x)]); };
        const Color middle = at(square.width / 2, square.height / 2);
        EXPECT_GT(middle.r, 0.8f);
        EXPECT_LT(middle.b, 0.3f);
        EXPECT_EQ(middle.a, 1);
        EXPECT_EQ(at(0, 0).a, 0);
    }
}

TEST_F(FontTest, FallbackFontsOfTheGameComeBeforeOthers) {
    // Inter-Medium's weight is only available if the package fonts-noto-extra is installed.
    EXPECT_THAT(fonts.ChooseFor(U'ع', own).face->Name(), AnyOf("NotoSansArabic-Regular", "NotoSansArabic-Medium"));
    int before = fonts.Version();
    // The bold font is listed on purpose: the choice below must still take the weight of the text.
    auto kufi = fonts.Find("NotoKufiArabic-Bold");
    fonts.AddFallback(fonts.Find("NotoSans-Regular"));
    fonts.AddFallback(kufi);
    kufi->SetSpacing(-10);
    EXPECT_NE(fonts.Version(), before);
    // The fallback has the weight of the text and the spacing that was set for the listed font.
    FontChoice choice = fonts.ChooseFor(U'ع', own);
    EXPECT_THAT(choice.face->Name(), AnyOf("NotoKufiArabic-Regular", "NotoKufiArabic-Medium"));
    EXPECT_EQ(choice.listed->Spacing(), -10);
    // No font has this letter of the private range, so the choice of the text remains.
    EXPECT_EQ(fonts.ChooseFor(U'\U0010FFFD', own), own);
}
}  // namespace
