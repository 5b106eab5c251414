/*
 * Checks the way from markup to boxes and words. Outline writes the box tree as text, with
 * children in brackets, while the later tests look at attributes, character references and the
 * splitting of text into words.
 */
#include <gtest/gtest.h>

#include "Page.h"
#include "libs/html/parsing/HtmlParser.h"
#include "libs/html/parsing/HtmlUtils.h"

namespace Html {
namespace {

TEST(HtmlParserTest, ReadsAnyMarkup) {
    // The contents of style are taken as they are up to the closing tag, whose case does not
    // matter. White space between blocks disappears, but between b and i it is kept. A broken
    // UTF-8 byte becomes U+FFFD without swallowing the character after it.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"text", "text"},
        {"<p>a<b>b</p>c", "p(a b(b)) c"},
        {"<p>a</i>b</p>c", "p(a) b c"},
        {"<DIV>a</div>b", "div(a) b"},
        {"a<br>b<img src=x>c<div/>d", "a br() b img(#) c div() d"},
        {"<!-- <p>x</p> --><!DOCTYPE html>a", "a"},
        {"<!-- never closed", "- - never closed"},
        {"<p>1 < 2</p>", "p(1 2)"},
        {"<p>a</p>b<", "p(a) b <"},
        {"<p>a</p>b<!", "p(a) b"},
        {"<p>a</p><b never closed", "p(a) <b never closed"},
        {"<style>a > b { color: #fff }</STYLE>x", "style(a > b { color: #fff }) x"},
        {"<p> </p> <p>a</p>\n<b>c</b> <i>d</i>", "p() p(a) b(c)  i(d)"},
        {"well-known &amp; &eacute;t&#233; &#x1F600;", "well- known & été 😀"},
        {"\xC3\x28", "\uFFFD("},
    };
    for (auto [html, expected] : cases) EXPECT_EQ(Outline(*Page(html).root), expected) << html;
}

TEST(HtmlParserTest, ReadsAttributes) {
    Page page(
        "<input ID = one class='a b' title=\"1 > 0\"><input disabled class='x' id='two'>"
        "<a id=three HREF=\"x?a=1&amp;b=2\" title=''>x</a>");
    EXPECT_EQ(page["one"].GetAttribute("class"), "a b");
    EXPECT_EQ(page["two"].GetAttribute("disabled"), "class='x'");
    EXPECT_FALSE(page["two"].HtmlTag()->HasAttribute("class"));
    EXPECT_EQ(page["three"].HrefLink(), "x?a=1&b=2");
    // An empty attribute counts as present, so the given default is returned for the missing
    // target but not here.
    EXPECT_EQ(page["three"].GetAttribute("TITLE", "none"), "");
    EXPECT_EQ(page["three"].GetAttribute("target", "none"), "none");
}

TEST(HtmlParserTest, DecodesCharacterReferences) {
    // References are decoded once, so "&amp;lt;" ends as "&lt;" and not as "<". Surrogates and
    // numbers that are too large vanish, while unknown names stay as text. A missing semicolon is
    // forgiven before a space but not before "=", which keeps the query "?a&copy=1" intact.
    const std::pair<const char*, const char*> cases[] = {
        {"a&amp;lt;b", "a&lt;b"},   {"&#65;&#x42;&#x43", "ABC"}, {"&#xD800;x&#99999999999;y", "xy"},
        {"&eacute;&Eacute;", "éÉ"}, {"a&nbsp;b", "a b"},         {"&thetasym;&nothing;&", "ϑ&nothing;&"},
        {"&trade;&euro;", "™€"},    {"&#38;lt;", "&lt;"},        {"a&ensp;b&thinsp;c", "a\u2002b\u2009c"},
        {"&copy 2026", "© 2026"},   {"?a&copy=1", "?a&copy=1"},  {"&upsilon;&check;", "υ✓"}};
    for (auto [html, expected] : cases) EXPECT_EQ(HtmlUtils::DecodeHtml(html), expected) << html;
    EXPECT_EQ(HtmlUtils::EncodeHtml("<b>&</b> \"&amp;\""), "&lt;b&gt;&amp;&lt;/b&gt; &quot;&amp;amp;&quot;");
}

TEST(HtmlParserTest, JoinsWordsWithTheirOriginalSpaces) {
    EXPECT_EQ(Page(" A well-known\n  中文 text ").root->Boxes()[0]->JoinedWords(), "A well-known 中文 text");
}

TEST(HtmlParserTest, SplitsTextIntoWords) {
    auto words = [](const char* style, const char* text) {
        Page page(std::string("<p id=p style='") + style + "'>" + text + "</p>");
        std::string result;
        // Spaces stand outside the brackets, so a single space between two words shows that just
        // one of them carries the flag.
        for (const auto& word : page["p"].Boxes().at(0)->Words()) {
            result += (word->HasSpaceBefore() ? " [" : "[") + word->Text() + (word->HasSpaceAfter() ? "] " : "]");
        }
        return result;
    };
    EXPECT_EQ(words("", " Hello  world "), " [Hello] [world] ");
    EXPECT_EQ(words("", "a\r\nb"), "[a] [b]");
    EXPECT_EQ(words("", "a-b 中文"), "[a-][b] [中][文]");
    EXPECT_EQ(words("white-space: pre-line", "a\n  b"), "[a] [\n][b]");
    // With pre, runs of spaces and line breaks become words of their own, whereas pre-line above
    // keeps the break and drops the spaces.
    EXPECT_EQ(words("white-space: pre", "a  b\n"), "[a][  ][b][\n]");
    EXPECT_EQ(words("word-break: break-all", "ab é"), "[a][b] [é]");
}

}  // namespace
}  // namespace Html
