/*
 * Checks how a text component turns its content into coloured quads, by reading the vertices that
 * the interface tree paints. Each test gets a new world with a white label of size 28 on a canvas
 * for a 1920 x 1080 screen, changes the label, then paints or measures it. Four vertices make up
 * one drawn letter, picture, shadow or outline, so offsets into the vertex list are multiples of
 * four.
 */
#include <gtest/gtest.h>

#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Screen.h"
#include "engine/ui/text/Text.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {

struct TextTest : testing::Test {
    World world{{.content = "content"}};
    Entity& canvas = Entity::Create("Canvas");
    Text& text = Entity::Create("Label", &canvas).Add<Text>();

    TextTest() {
        Screen::Of(world).SetSize({1920, 1080});
        canvas.Add<Canvas>();
        // With y pointing up, the label covers x from 20 to 420 and y from 1000 to 1060, so its
        // centre is at (220, 1030).
        text.GetRect().Dock(Side::TopLeft, {400, 60}, {20, 20});
        text.SetFontSize(28);
        text.SetColor(Color::White);
    }
    const PaintList& Paint() { return InterfaceTree::Of(world).Paint(); }
    size_t Quads() { return Paint().vertices.size() / 4; }
    /// Returns the rectangle around everything that is drawn, without the transparent borders of the letters.
    Rect Ink() {
        auto& all = Paint().vertices;
        Vector2 low = all[0].position, high = low;
        for (auto& one : all) {
            low = {std::min(low.x, one.position.x), std::min(low.y, one.position.y)};
            high = {std::max(high.x, one.position.x), std::max(high.y, one.position.y)};
        }
        // Takes one pixel off each side, hence 1 at the lower corner but 2 from the width and the
        // height.
        return {low.x + 1, low.y + 1, high.x - low.x - 2, high.y - low.y - 2};
    }
};

TEST_F(TextTest, LettersAreCentredInTheirRectangle) {
    text.SetText("HEX");
    text.SetAlign(Side::Center);
    Rect ink = Ink();
    EXPECT_NEAR(ink.Center().x, 220, 1);
    EXPECT_NEAR(ink.Center().y, 1080 - 50, 1);
    EXPECT_NEAR(ink.height, 28 * 0.727f, 1);
}

TEST_F(TextTest, LettersAlignWithPixelsAtAnyPosition) {
    text.SetText("Hangar 7");
    text.SetAlign(Side::Center);
    std::vector<PaintVertex> before = Paint().vertices;
    for (float step : {0.25f, 0.5f, 0.9f, 40.5f}) {
        // The steps add up to offsets of 0.25, 0.75, 1.65 and 42.15 in x. The letters must move as
        // one block and by whole pixels, so the gaps between them stay equal.
        text.GetRect().SetAnchoredPosition(text.GetRect().AnchoredPosition() + Vector2{step, step / 3});
        const std::vector<PaintVertex>& after = Paint().vertices;
        ASSERT_EQ(after.size(), before.size());
        Vector2 moved = after[0].position - before[0].position;
        for (size_t i = 0; i < after.size(); ++i) {
            EXPECT_EQ(after[i].position, before[i].position + moved);
            EXPECT_EQ(after[i].position.x, std::round(after[i].position.x));
            EXPECT_EQ(after[i].uv, before[i].uv);
        }
    }
}

TEST_F(TextTest, ColourTagsApplyAndFadeWithTheText) {
    text.SetColor(Color::Rgb(0x00FF00, 0.5f));
    text.SetText("a<color=#FF0000>b<alpha=#80>c");
    const std::vector<PaintVertex>& drawn = Paint().vertices;
    ASSERT_EQ(drawn.size(), 12u);
    EXPECT_EQ(drawn[0].color, PackColor(Color::Rgb(0x00FF00, 0.5f)));
    EXPECT_EQ(drawn[4].color, PackColor(Color::Rgb(0xFF0000, 0.5f)));
    // The alpha tag leaves the red in place, and its 0x80, about 0.5, is multiplied by the 0.5 of
    // the text.
    EXPECT_EQ(drawn[8].color, PackColor(Color::Rgb(0xFF0000, 0.25f)));
    // Tags in texts that players write are shown, not applied.
    text.SetTags(false);
    // Now each of the 29 characters gets a quad, as the string has neither spaces nor characters
    // of several bytes.
    EXPECT_EQ(Quads(), text.GetText().size());
}

TEST_F(TextTest, EmojisKeepTheirColoursAndFadeWithTheText) {
    text.SetColor(Color::Rgb(0x00FF00, 0.5f));
    text.SetShadow(Color::Black, {2, -2});
    text.SetText("<color=#FF0000>🔥");
    const std::vector<PaintVertex>& drawn = Paint().vertices;
    ASSERT_EQ(drawn.size(), 8u);
    EXPECT_EQ(drawn[0].color, PackColor(Color::Black.WithAlpha(0.5f))) << "the shadow";
    // The emoji takes only the alpha of the text: neither the green nor the red of the tag tints
    // it.
    EXPECT_EQ(drawn[4].color, PackColor(Color::White.WithAlpha(0.5f)));
}

TEST_F(TextTest, OutlineAndShadowAreDrawnBelowTheText) {
    text.SetText("abc");
    Rect plain = Ink();
    text.SetShadow(Color::Black, {5, -5});
    text.SetOutline(Color::Rgb(0x0000FF), 2);
    const std::vector<PaintVertex>& drawn = Paint().vertices;
    // Three letters in three layers: quads 0 to 2 are the shadow, 3 to 5 the outline and 6 to 8
    // the letters.
    ASSERT_EQ(drawn.size(), 9 * 4u);
    EXPECT_EQ(drawn[0].color, PackColor(Color::Black));
    EXPECT_EQ(drawn[3 * 4].color, PackColor(Color::Rgb(0x0000FF)));
    EXPECT_EQ(drawn[6 * 4].color, 0xFFFFFFFF);
    Rect ink = Ink();
    // The shadow includes the outline, so 5 + 2 pixels are added on the right and below. On the
    // left only the outline's 2 count.
    EXPECT_NEAR(ink.Right(), plain.Right() + 7, 1);
    EXPECT_NEAR(ink.y, plain.y - 7, 1);
    EXPECT_NEAR(ink.x, plain.x - 2, 1);
}

TEST_F(TextTest, HiddenLettersKeepTheirSpace) {
    text.SetText("fly <sprite name=icon-soft> low");
    std::vector<PaintVertex> all = Paint().vertices;
    // Six letters and the picture count, the two spaces don't.
    EXPECT_EQ(text.Layout().LetterCount(), 7);
    text.SetVisibleLetters(3);
    ASSERT_EQ(Quads(), 3u);
    for (size_t i = 0; i < 12; ++i) EXPECT_EQ(Paint().vertices[i].position, all[i].position);
    text.SetVisibleLetters(-1);
    EXPECT_EQ(Paint().vertices.size(), all.size());
}

TEST_F(TextTest, PicturesDoNotTouchTheNextLetter) {
    const auto width = [&](const char* content) {
        text.SetText(content);
        return text.PreferredWidth();
    };
    const float apart = width("<sprite name=icon-soft>") + width("Ace"), together = width("<sprite name=icon-soft>Ace");
    EXPECT_GT(together, apart + 2);
    EXPECT_LT(together, apart + 8);
}

TEST_F(TextTest, ReportsTheSizeItNeeds) {
    text.SetText("Upgrade everything");
    float width = text.PreferredWidth(), height = text.PreferredHeight(1000);
    text.GetRect().SetSize({width, height});
    EXPECT_EQ(text.Layout().LineCount(), 1);
    EXPECT_EQ(text.Layout().FontSize(), 28);
    EXPECT_NEAR(text.PreferredHeight(width * 0.7f), height * 2, 0.01f);
    EXPECT_EQ(text.Measure("Upgrade everything"), Vector2(width, height));
    // A longer translation shrinks instead of leaving its rectangle.
    text.SetText("Alles auf einmal verbessern");
    text.GetRect().SetSize({width, height});
    EXPECT_LT(text.Layout().FontSize(), 28);
    EXPECT_FALSE(text.Layout().Cut());
    EXPECT_LE(text.Layout().Size().x, width);
    text.SetText("");
    EXPECT_EQ(text.PreferredWidth(), 0);
    EXPECT_EQ(Quads(), 0u);
}
}  // namespace
