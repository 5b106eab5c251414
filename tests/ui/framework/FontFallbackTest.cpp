/*
 * Checks which fonts become fallbacks and how a name given to the initializer finds its font. The
 * fixture's helper reads the current fallback list back as plain names, so the tests can compare
 * text instead of font objects. A path that can't be loaded must add an error to the world's log
 * and leave the list as long as it was.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/text/Font.h"
#include "engine/world/World.h"
#include "support/LogLines.h"
#include "ui/framework/FontAssetFallbackInitializer.h"

using namespace Stratolance;
using testing::AllOf;
using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {
struct FontFallbackTest : testing::Test {
    Engine::World world{{.content = "content"}};
    Support::LogLines& log = Support::LogLines::Of(world);

    std::vector<std::string> Fallbacks() {
        std::vector<std::string> names;
        for (auto& font : Engine::Fonts::Current().Fallbacks()) names.push_back(font->Name());
        return names;
    }
};

TEST_F(FontFallbackTest, ChineseLettersUseSystemFonts) {
    FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallbacks();
    EXPECT_THAT(Fallbacks(), AllOf(Not(IsEmpty()), Each(HasSubstr("NotoSansCJK")))) << "no other fonts are needed";
    for (auto& font : Engine::Fonts::Current().Fallbacks()) EXPECT_EQ(font->Spacing(), -3);
}

TEST_F(FontFallbackTest, NamesMatchPartsOfPathsInAnyCase) {
    EXPECT_FALSE(FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallback(" "));
    EXPECT_FALSE(FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallback("NoSuchFont"));
    EXPECT_TRUE(FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallback("notosansarabic-b"));
    EXPECT_THAT(Fallbacks(), testing::Contains("NotoSansArabic-Bold"));

    // The log is emptied before the call, because the next Take must return exactly one line, the
    // error of the failed load.
    size_t before = Fallbacks().size();
    log.Take();
    FontAssetFallbackInitializer::AddFontToFallbackByPath("CMakeLists.txt");
    EXPECT_THAT(log.Take(), testing::ElementsAre("error: [Could not load font]: CMakeLists.txt"));
    EXPECT_EQ(Fallbacks().size(), before);
}
}  // namespace
