/*
 * Checks how marked-up text becomes lines: reading tags, breaking lines, ordering scripts, joining
 * letters, shrinking, cutting, aligning and placing carets. The fixture sets a text and its
 * format, fits it into an area and translates the resulting letters back into pieces of the
 * source, so that expectations can be written as plain strings. Letters, markup positions and
 * bytes of the source are three different ways to count. A letter's begin refers to the markup,
 * whose places lead on to the source.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/ui/text/TextLines.h"
#include "engine/world/World.h"

using namespace Engine;
using testing::ElementsAre;

namespace {
// An area of this size never forces a line to break or a text to shrink.
constexpr float Endless = std::numeric_limits<float>::infinity();

struct TextLayoutTest : testing::Test {
    World world{{.content = "content"}};
    TextFormat format;
    TextLayout layout;

    TextLayoutTest() {
        // The font comes from the current world, so it can be set only after the member above has
        // been created.
        format.font = Fonts::Current().Find("Inter-Medium");
        format.size = 20;
    }

    /// Returns the text of each line, in reading order.
    std::vector<std::string> Fit(std::string_view text, Vector2 area) {
        layout.Set(text, format);
        layout.Fit(area);
        std::vector<std::string> written;
        const TextLines& lines = layout.Lines();
        auto& places = lines.text.GetMarkup().places;
        for (auto& line : lines.Lines()) {
            // A letter's place is taken as the end of the letter before it, so tags in front of a
            // letter belong to its line. The first line starts at 0 and includes leading tags.
            auto placeOf = [&](uint32_t letter) { return letter == 0 ? 0 : places[lines.text.EndOf(letter - 1)]; };
            written.emplace_back(text.substr(placeOf(line.from), placeOf(line.to) - placeOf(line.from)));
            // The dots aren't part of the source, so they are added here. They are three bytes
            // long.
            if (line.dots) written.back() += "…";
        }
        return written;
    }

    /// Returns the letters from left to right, as they appear on the screen.
    std::string Seen(std::string_view text) {
        layout.Set(text, format);
        layout.Fit({Endless, Endless});
        const TextLines& lines = layout.Lines();
        std::vector<uint32_t> order(lines.text.Letters().size());
        for (uint32_t i = 0; i < order.size(); ++i) order[i] = i;
        // Letters at the same x keep their reading order, because the sort is stable.
        std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) { return lines.XOf(a) < lines.XOf(b); });
        std::string seen;
        auto& places = lines.text.GetMarkup().places;
        for (uint32_t i : order) {
            size_t begin = places[lines.text.Letters()[i].begin];
            seen += text.substr(begin, places[lines.text.EndOf(i)] - begin);
        }
        return seen;
    }
};

TEST_F(TextLayoutTest, FontsDefineTheHeightOfLines) {
    const FontMeasures measures = MeasureFont(format);
    layout.Set("Hg", format);
    // One line is exactly as high as the font's ascent and descent together.
    EXPECT_NEAR(layout.Measure(Endless).y, measures.ascent + measures.descent, 0.01f);
    EXPECT_GT(measures.underline, 0);
    // The underline lies below the baseline but within the line's height.
    EXPECT_LT(measures.underline, measures.descent);
}

TEST_F(TextLayoutTest, AppliesTagsAndShowsOtherBracketsAsText) {
    struct Case {
        const char *source, *letters;
    };
    for (Case c :
         {Case{"<b>a</b><i>b</i><u>c</u><s>d</s>", "abcd"}, Case{"<color=#87E7FF>2 X</color>  hit", "2 X  hit"},
          Case{"<color=\"#ffffff66\"><size=32>a</size></color>", "a"}, Case{"{0}% <size=22>OFF", "{0}% OFF"},
          Case{"<size=80%>a</size><cspace=-7px>b</cspace><voffset=0.15em>c</voffset>", "abc"},
          Case{"a<br>b<line-height=120%>\r\nc", "a\nb\nc"},
          Case{"<sprite name=icon-clock> 2h<sprite name=\"icon-star\" tint=1 color=#FFF6A7>3", "\uFFFC 2h\uFFFC3"},
          Case{"<sprite name=\"\"> Ace", " Ace"},
          Case{"a < b > c <nope> <size> <size=big> <color=#12> <3",
               "a < b > c <nope> <size> <size=big> <color=#12> <3"},
          Case{"</b>a</size>", "a"}, Case{"<size=inf>a<size=nan>", "<size=inf>a<size=nan>"}}) {
        Markup markup;
        markup.Read(c.source, format, "");
        // The expected letters pass through the same reader with tags turned off, so both sides
        // are converted from UTF-8 in the same way.
        EXPECT_EQ(std::u16string(markup.letters), [&] {
            Markup plain;
            TextFormat untouched = format;
            untouched.tags = false;
            plain.Read(c.letters, untouched, "");
            return plain.letters;
        }()) << c.source;
    }
}

TEST_F(TextLayoutTest, OverlappingTagsEndSeparately) {
    Markup markup;
    markup.Read("<size=40><color=#FF0000>a<size=50%>b</color>c</size>d</size>e", format, "");
    std::vector<std::pair<float, bool>> looks;
    for (char16_t letter : std::u16string_view(u"abcde")) {
        size_t at = markup.letters.find(letter);
        const Markup::Part* part = &markup.parts[0];
        // Parts are sorted by their beginning, so the last one that begins at or before the letter
        // applies to it.
        for (auto& one : markup.parts) part = one.begin <= at ? &one : part;
        looks.emplace_back(part->look.size, part->look.color.has_value());
    }
    using Look = std::pair<float, bool>;
    // 50% refers to the enclosing size of 40, which gives 20. Closing the colour leaves the sizes
    // alone, and each closing size returns to the one before: first to 40, then to the 20 of the
    // format.
    EXPECT_THAT(looks, ElementsAre(Look(40, true), Look(20, true), Look(20, false), Look(40, false), Look(20, false)));
}

TEST_F(TextLayoutTest, BreaksLinesByTheRulesOfEachLanguage) {
    struct Case {
        const char* text;
        float width;
        std::vector<std::string> lines;
    };
    // Spaces at a break belong to neither line, and a final line break leaves an empty line.
    // Korean breaks between words and Thai between words that no space separates. Closing brackets
    // and full stops don't begin a line, and a word that is wider than the area is cut between
    // letters.
    for (const Case& c : {Case{"Fly low  over the sea", 80, {"Fly low", "over the", "sea"}},
                          Case{"one\n\ntwo\n", 200, {"one", "", "two", ""}},
                          Case{"완료한 임무를 본다", 80, {"완료한", "임무를", "본다"}},
                          Case{"敵機「三機」。全機", 85, {"敵機「三", "機」。全", "機"}},
                          Case{"สวัสดีครับ", 70, {"สวัสดี", "ครับ"}}, Case{"Abcdefghijkl", 60, {"Abcd", "efghij", "kl"}}}) {
        EXPECT_EQ(Fit(c.text, {c.width, Endless}), c.lines) << c.text;
        EXPECT_LE(layout.Size().x, c.width) << c.text;
    }
    format.wraps = false;
    EXPECT_THAT(Fit("Fly low over the sea", {80, Endless}), ElementsAre("Fly low over the sea"));
    format.wraps = true;
    Fonts::Current().SetLanguage("ja");
    // Two letters would fit on the first line, but then the small ッ would begin the second.
    EXPECT_THAT(Fit("ロボックス", {45, Endless}), ElementsAre("ロ", "ボッ", "クス"));
}

TEST_F(TextLayoutTest, WrappedLinesOfAListItemStandBesideItsPicture) {
    const auto beginnings = [&](const std::string& text) {
        Fit("<sprite name=\"icon-star\">  " + text, {150, Endless});
        const TextLines& lines = layout.Lines();
        std::vector<float> at;
        // Rounded, because positions needn't be whole numbers.
        for (const auto& line : lines.Lines()) at.push_back(std::round(lines.XOf(line.from)));
        EXPECT_LE(layout.Size().x, 150);
        return at;
    };
    const std::vector<float> latin = beginnings("Fly low over the sea\nAgain");
    // Letter 0 is the picture and 1 and 2 are the spaces, so letter 3 is the first of the words.
    const float beside = std::round(layout.Lines().XOf(3));
    EXPECT_GT(beside, 10);
    // The wrapped line starts beside the picture, but the new paragraph starts at the edge again.
    EXPECT_THAT(latin, ElementsAre(0, beside, 0));
    format.align = Side::Right;
    const std::vector<float> hebrew = beginnings("שלום עולם, הטייסים חוזרים");
    // Stops here if there is only one line, since the next check reads the second.
    ASSERT_GT(hebrew.size(), 1u);
    // Written from the right, the picture is the rightmost, and the wrapped line starts further
    // left.
    EXPECT_LT(hebrew[1], hebrew[0]);
}

TEST_F(TextLayoutTest, OrdersLettersByTheirScript) {
    // Digits after Hebrew letters belong to the run from right to left, so they appear to its left
    // but keep their own order.
    EXPECT_EQ(Seen("ab אבג 12"), "ab 12 גבא");
    // The player's language decides the base direction, whatever the first letter is. A text without any words in the
    // script of that language uses its own direction.
    EXPECT_EQ(Seen("אב 12 (ab)"), "12 בא (ab)");
    EXPECT_EQ(Seen("אב 12."), ".12 בא");
    EXPECT_EQ(Seen("★ ❤️ 👩🏽‍🚀 🇮🇱"), "★ ❤️ 👩🏽‍🚀 🇮🇱");
    // Signs made of several code points move as one and aren't turned around inside.
    EXPECT_EQ(Seen("אב 👩🏽‍🚀 🇮🇱"), "🇮🇱 👩🏽‍🚀 בא");
    Fonts::Current().SetLanguage("ar");
    EXPECT_EQ(Seen("ab אב"), "בא ab");
    // There is nothing here that is written from right to left, so the full stop stays at the
    // right.
    EXPECT_EQ(Seen("ab 12."), "ab 12.");
    Fonts::Current().SetLanguage("");
    // The letters of the following texts are already joined, and stand either in reading order or in visual order.
    format.rightToLeft = true;
    // Joined letter forms are turned around as a whole together with their digits, so 21 is seen
    // as 12. The ordinary Hebrew letters two lines below follow the usual rules, and their digits
    // keep their order.
    EXPECT_EQ(Seen("ﻣﺮ 21"), "12 ﺮﻣ");
    EXPECT_EQ(Seen("PIV"), "VIP");
    EXPECT_EQ(Seen("אב 12"), "12 בא");
    format.rightToLeft = false;
    format.asWritten = true;
    // Nothing is reordered, whatever the script.
    EXPECT_EQ(Seen("ﺮﻣ 12 אב"), "ﺮﻣ 12 אב");
}

TEST_F(TextLayoutTest, ArabicLettersJoinAcrossColourTags) {
    format.size = 100;
    layout.Set("عسل", format);
    float joined = layout.Measure(Endless).x;
    layout.Set("ع<color=#FF0000>س</color>ل", format);
    // Equal widths show that the letters keep their joined forms although a tag separates them in
    // the source.
    EXPECT_NEAR(layout.Measure(Endless).x, joined, 0.01f);
    // U+200C prevents joining. The separate forms are wider, which shows that the comparison above
    // can tell the two apart.
    layout.Set("ع\u200Cس\u200Cل", format);
    EXPECT_GT(layout.Measure(Endless).x, joined + 10);
}

TEST_F(TextLayoutTest, EmojisAreColouredPicturesAndLineUpWithLetters) {
    const auto pictures = [&](const std::string& text) {
        Fit(text, {Endless, Endless});
        const ShapedText& shaped = layout.Lines().text;
        return std::ranges::count_if(shaped.Letters(), [&](const ShapedText::Letter& letter) {
            // Spaces and other letters without ink don't count, even if they come from a font with
            // pictures.
            return letter.kind == ShapedText::Letter::Ink && shaped.FontOf(letter).face->File()->hasPictures;
        });
    };
    // The text has to be fitted before the size is read, hence the comma.
    const float height = (Fit("Hg", {Endless, Endless}), layout.Size().y);
    for (const char* language : {"en", "ar"}) {
        Fonts::Current().SetLanguage(language);
        // A skin tone, a family, a flag, a keycap, a joined heart, a runner whose last sign lacks U+FE0F and a flag
        // made of tags are one picture each.
        for (const char* emoji : {"🔥", "☝🏽", "✌🏽", "👨‍👩‍👧", "🇫🇷", "1️⃣", "❤️", "❤️‍🔥",
                                  "🏃🏽‍♂", "🏴󠁧󠁢󠁥󠁮󠁧󠁿"}) {
            EXPECT_EQ(pictures(emoji), 1) << emoji;
            EXPECT_EQ(layout.LetterCount(), 1) << emoji;
            // Compared exactly: an emoji must not make its line higher than letters do.
            EXPECT_EQ(layout.Size().y, height) << emoji;
            // Two equal emojis side by side stay two pictures, also between words from right to
            // left.
            EXPECT_EQ(pictures(std::string("مرحبا ") + emoji + emoji + " שלום"), 2) << emoji;
        }
        // These signs also exist as emojis. They stay letters without U+FE0F, and U+FE0E asks for
        // the letter explicitly.
        for (const char* letters : {"★ ✈ ❤ ⚠ 1 #", "⚡\uFE0E"}) EXPECT_EQ(pictures(letters), 0) << letters;
    }
    const auto width = [&](const char* text) { return Fit(text, {Endless, Endless}), layout.Size().x; };
    // Subtracting the hyphen leaves the width of a space and an a in the text's font.
    EXPECT_NEAR(width("🔥 a"), width("🔥") + width("- a") - width("-"), 0.1f) << "the space is that of the text's font";
}

TEST_F(TextLayoutTest, LongTextShrinksAndIsThenCut) {
    format.wraps = false;
    std::string text = "Einstellungen";
    layout.Set(text, format);
    float width = layout.Measure(Endless).x;

    EXPECT_THAT(Fit(text, {width, 24}), ElementsAre(text));
    EXPECT_EQ(layout.FontSize(), 20);
    format.smallestSize = 10;
    EXPECT_THAT(Fit(text, {width * 0.7f, 24}), ElementsAre(text));
    // 0.7 of the width needs 0.7 of the size: 20 * 0.7 = 14.
    EXPECT_NEAR(layout.FontSize(), 14, 0.5f);
    EXPECT_LE(layout.Size().x, width * 0.7f);
    EXPECT_FALSE(layout.Cut());

    // This would need a size of 6. The text stops shrinking at 10 and, without a rule for
    // overflow, stays whole and sticks out.
    EXPECT_THAT(Fit(text, {width * 0.3f, 24}), ElementsAre(text));
    EXPECT_EQ(layout.FontSize(), 10);
    format.overflow = TextOverflow::Ellipsis;
    std::string cut = Fit(text, {width * 0.3f, 24})[0];
    EXPECT_TRUE(layout.Cut());
    // The last three bytes are the dots. What remains must be the beginning of the text and more
    // than three letters long.
    EXPECT_TRUE(cut.ends_with("…") && text.starts_with(cut.substr(0, cut.size() - 3)) && cut.size() > 6) << cut;
    EXPECT_LE(layout.Size().x, width * 0.3f + 0.01f);
    format.overflow = TextOverflow::Truncate;
    // Without dots, there is room for more letters.
    EXPECT_GT(Fit(text, {width * 0.3f, 24})[0].size(), cut.size() - 3);

    // Lines that don't fit are dropped, and words are cut only if nothing else helps.
    format.wraps = true;
    format.smallestSize = 0;
    format.overflow = TextOverflow::Ellipsis;
    // The height is enough for two lines, so the second one ends with dots in place of the rest.
    EXPECT_THAT(Fit("Fly low over the sea", {80, 50}), ElementsAre("Fly low", "over t…"));
    format.smallestSize = 10;
    // The word could be cut to fill several lines, but shrinking is allowed and comes first.
    EXPECT_THAT(Fit(text, {width * 0.7f, 100}), ElementsAre(text));
}

TEST_F(TextLayoutTest, TextScalesExactlyWithItsFontSize) {
    for (const char* text : {"AV Ta 1,250", "<size=50%>a</size>b", "عسل 戦闘"}) {
        layout.Set(text, format);
        Vector2 size = layout.Measure(Endless);
        TextFormat twice = format;
        twice.size *= 2;
        layout.Set(text, twice);
        // Sizes in percent and the distances between letters have to grow along with the font.
        EXPECT_NEAR(layout.Measure(Endless).x, size.x * 2, 0.01f) << text;
        EXPECT_NEAR(layout.Measure(Endless).y, size.y * 2, 0.01f) << text;
    }
}

TEST_F(TextLayoutTest, AreaAndAlignmentPlaceTheText) {
    format.wraps = false;
    auto leftAndTop = [&](Side side) {
        format.align = side;
        Fit("Ace", {200, 100});
        // XOf is the left edge of the first letter, and y grows downwards from the top of the
        // area.
        return Vector2{layout.Lines().XOf(0), layout.CaretAt(0).y};
    };
    // The size is read after the first call has fitted the text, and holds for all the sides
    // below.
    Vector2 first = leftAndTop(Side::TopLeft), size = layout.Size();
    EXPECT_EQ(first, Vector2());
    EXPECT_NEAR(leftAndTop(Side::BottomRight).x, 200 - size.x, 0.01f);
    EXPECT_NEAR(leftAndTop(Side::BottomRight).y, 100 - size.y, 0.01f);
    EXPECT_NEAR(leftAndTop(Side::Center).x, 100 - size.x / 2, 0.01f);
    EXPECT_NEAR(leftAndTop(Side::Center).y, 50 - size.y / 2, 0.01f);
    format.rightToLeft = true;
    first = leftAndTop(Side::Left);
    // With this direction, the left side means the right one. The first letter ends at the right
    // edge, so it starts its own width before it.
    EXPECT_NEAR(first.x, 200 - layout.Lines().text.Letters()[0].width, 0.01f);

    // A text keeps its alignment whether it has one line or several.
    format = {.font = format.font, .size = 20, .align = Side::Left};
    Fit("שלום", {200, 100});
    // Here the direction comes from the letters, and left stays left. The text begins at its right
    // end, so the first caret is one text width away from the left edge.
    EXPECT_NEAR(layout.CaretAt(0).x, layout.Size().x, 0.01f);
    Fit("שלום עולם, הטייסים חוזרים", {200, 100});
    EXPECT_NEAR(layout.CaretAt(0).x, layout.Size().x, 0.01f);
}

TEST_F(TextLayoutTest, CaretsMapBackToTheirTextPositions) {
    // The brackets of the second text have to count as letters.
    format.tags = false;
    for (std::string text :
         {"", "a<b>c", "two\nlines\n", "wraps at words that are long", "e\u0301te\u0301", "קצר ab 12"}) {
        Fit(text, {120, Endless});
        auto& lines = layout.Lines();
        // Only beginnings of letters and the end of the text are tried. A position between an e
        // and its accent isn't one of them.
        std::vector<size_t> places{text.size()};
        for (auto& letter : lines.text.Letters()) places.push_back(lines.text.GetMarkup().places[letter.begin]);
        for (size_t place : places) {
            Rect caret = layout.CaretAt(place);
            EXPECT_GT(caret.height, 15) << text;
            // Where writing directions meet, two text positions share one point.
            Rect back = layout.CaretAt(layout.PlaceAt(caret.Center()));
            EXPECT_NEAR(back.x, caret.x, 0.01f) << text << " at " << place;
            EXPECT_NEAR(back.y, caret.y, 0.01f) << text << " at " << place;
        }
    }
    Fit("two\nlines", {Endless, Endless});
    // Points outside the text lead to the nearest position: the start, the end of the first line
    // before its line break, and the end of the text.
    EXPECT_EQ(layout.PlaceAt({-10, -10}), 0u);
    EXPECT_EQ(layout.PlaceAt({1000, 5}), 3u);
    EXPECT_EQ(layout.PlaceAt({1000, 1000}), 9u);
}

TEST_F(TextLayoutTest, DigitsOfCountersAreEquallyWide) {
    auto widthOf = [&](const char* text) {
        layout.Set(text, format);
        return layout.Measure(Endless).x;
    };
    // A running clock would tremble if a 1 were narrower than the other digits.
    EXPECT_NEAR(widthOf("11:11"), widthOf("08:46"), 0.05f);
    // Here the digit follows a word and keeps its natural width.
    EXPECT_LT(widthOf("Lap 1"), widthOf("Lap 8"));
}

TEST_F(TextLayoutTest, HandlesInvalidUtf8) {
    EXPECT_EQ(Fit("a\xFF\xC3", {200, 50}).size(), 1u);
    // Each of the two broken bytes becomes a letter of its own.
    EXPECT_EQ(layout.LetterCount(), 3);
    // The length is given because the text begins with a zero byte, which would otherwise end it.
    Fit(std::string("\0\x01 \x7F", 4) + "\u202E\uFEFF", {200, 50});
    format.overflow = TextOverflow::Ellipsis;
    // Areas without any room, or with negative sizes, have to work with dots as well, for empty
    // texts and for mixed directions.
    for (Vector2 area : {Vector2{0, 0}, Vector2{-5, -5}}) {
        Fit("", area);
        Fit("שלום a", area);
    }
    // Each of the 5000 brackets could begin a tag but none does. One line remains even if nothing
    // fits.
    Fit(std::string(5000, '<') + std::string(300, 'i'), {1, 1});
    EXPECT_EQ(layout.LineCount(), 1);
}
}  // namespace
