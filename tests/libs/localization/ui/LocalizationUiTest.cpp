/*
 * Tests how the game picks a language, shows localized texts in widgets and prepares right-to-left
 * text for them. The fixture writes the metadata of a build, fakes the answers of the device and
 * starts the localization, in this order, because the choice depends on both inputs. The last test
 * needs no world: it passes strings straight to LocalizationSupport.
 */
#include "engine/device/Device.h"
#include "engine/ui/text/Font.h"
#include "libs/localization/Support.h"
#include "libs/localization/ui/LocalizationSupport.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "libs/localization/ui/LocalizedText.h"
#include "libs/localization/ui/Localizer.h"

using namespace Dravo;
using Stratolance::LocalizationWrapper;

namespace {

// Serves as the text conversion in the last test. Capital letters in a result show which
// characters went through the conversion, and small ones show what was left alone as markup.
std::string UpperCased(std::string_view text) {
    return Engine::ToUpper(text);
}

struct LocalizationUiTest : LocalizationTest {
    // Replaces the metadata file. The manager has to be initialized afterwards to see the new
    // languages.
    void ShipWith(const std::vector<std::string>& languages) {
        Engine::Json metadata{
            {"build_time_languages", languages}, {"dravo_i18n_version", "1.0"}, {"using_keep_file", false}};
        Write(content / "localization/localization_metadata.json", metadata.dump());
    }
    // Replaces the whole "DeviceInfo" class, so an earlier answer doesn't linger. Methods other
    // than these two, such as getLanguageCodes, get an empty value.
    void LiveIn(const std::string& language, const std::string& region) {
        Engine::Device::Current().SetClass("DeviceInfo", [=](std::string_view method, auto&, auto&) -> Engine::Json {
            if (method == "getLanguageCode") return language;
            if (method == "getRegionCode") return region;
            return {};
        });
    }
    // Initialization reports its end through a callback, so the world has to run until then. The
    // flag is a local variable captured by reference, which works because this method doesn't
    // return before the callback came.
    void StartGame() {
        bool started = false;
        LocalizationWrapper::Initialize([&] { started = true; });
        Support::RunUntil(*world, [&] { return started; });
    }
};

}  // namespace

TEST_F(LocalizationUiTest, ChoosesTheDevicesLanguageIfTheBuildHasIt) {
    struct Case {
        const char *language, *region;
        std::vector<std::string> build;
        const char* chosen;
    };
    // The region decides between scripts, whatever the order of the build: HK takes zh-TW although
    // zh-CN comes first, and SG takes zh-CN although zh-TW does. A script in the language code
    // outweighs the region, as in zh-Hant with US. An unmatched language gives en-US even if the
    // build has just "de", while an empty one gives the build's first language.
    for (const Case& c :
         {Case{"pt", "BR", {"en-US", "pt-PT", "pt-BR"}, "pt-BR"}, Case{"pt", "BR", {"en-US", "pt-PT"}, "pt-PT"},
          Case{"zh", "HK", {"en-US", "zh-CN", "zh-TW"}, "zh-TW"},
          Case{"zh", "SG", {"en-US", "zh-TW", "zh-CN"}, "zh-CN"},
          Case{"zh", "CN", {"en-US", "zh-Hans", "zh-TW"}, "zh-Hans"},
          Case{"zh-Hant", "US", {"en-US", "zh-CN", "zh-TW"}, "zh-TW"}, Case{"fi", "FI", {"de"}, "en-US"},
          Case{"", "", {"de", "en-US"}, "de"}}) {
        ShipWith(c.build);
        Manager().Initialize();
        LiveIn(c.language, c.region);
        EXPECT_EQ(LocalizationWrapper::GetSystemLanguage(), c.chosen) << c.language << c.region;
    }
    // A Catalan player who also understands Spanish
    ShipWith({"en-US", "es-ES"});
    Manager().Initialize();
    // The device lists several languages in order of preference. "ca-ES" has no match in the
    // build, so the next entry, "es", leads to es-ES before "en" gets a chance.
    Engine::Device::Current().SetClass("DeviceInfo", [](std::string_view method, auto&, auto&) -> Engine::Json {
        return method == "getLanguageCodes" ? Engine::Json{"ca-ES", "es", "en"} : Engine::Json();
    });
    EXPECT_EQ(LocalizationWrapper::GetSystemLanguage(), "es-ES");
}

TEST_F(LocalizationUiTest, StoresThePlayersLanguageForLaterRuns) {
    LiveIn("tr", "TR");
    auto& text = Engine::Entity::Create("title").Add<Engine::Text>();
    Engine::ReadJson(R"({"key": "title"})", text.Owner().Add<LocalizedText>());
    StartGame();
    EXPECT_EQ(text.GetText(), "istanbul'da");
    EXPECT_EQ(Engine::Fonts::Current().Language(), "tr");

    bool selected = false;
    // The text has to change without being created anew, as the same widget is read again below.
    LocalizationWrapper::SetSelectedLanguage("de", [&] { selected = true; });
    Support::RunUntil(*world, [&] { return selected; });
    EXPECT_EQ(text.GetText(), "karte");
    Restart();
    // The device still reports Turkish after the restart, so "de" can only come from the stored
    // choice.
    LiveIn("tr", "TR");
    StartGame();
    EXPECT_EQ(Manager().SelectedLanguage(), "de");
    EXPECT_FALSE(LocalizationWrapper::IsChineseLanguage());
}

TEST_F(LocalizationUiTest, OrdersArabicAsTheWidgetRequires) {
    using Engine::BasicText;
    Engine::Text& rich = Engine::Entity::Create("rich").Add<Engine::Text>();
    BasicText& basic = Engine::Entity::Create("basic").Add<BasicText>();
    basic.SetWraps(false);
    // Returns what the widget holds after the conversion, not the text that was passed in.
    auto show = [&](auto& widget, const char* text, Language language) {
        Localizer::ApplyLocalization(widget, LocalizedString{text, language});
        return widget.GetText();
    };
    // The word "salam" in its joined forms, with the ligature of lam and alef.
    EXPECT_EQ(show(rich, "سلام 12", Language::Arabic), "\uFEB3\uFEFC\uFEE1 21");
    // The rich widget receives the word in reading order and the digits reversed, "21", since it
    // lays out the line from right to left itself. The basic widget has no such flag set here and
    // gets the finished order from left to right.
    EXPECT_TRUE(rich.RightToLeft());
    EXPECT_EQ(show(basic, "سلام 12", Language::Arabic), "12 \uFEE1\uFEFC\uFEB3");
    EXPECT_EQ(show(rich, "12 <b>x</b>", Language::German), "12 <b>x</b>");
    // The same widget showed Arabic before, so a German text has to switch the flag off again.
    EXPECT_FALSE(rich.RightToLeft());

    Support::LogLines& lines = Support::LogLines::Of(*world);
    // Two lines are expected in the log: after Arabic text in a basic widget that wraps, and after
    // an empty formatted string.
    basic.SetWraps(true);
    show(basic, "سلام", Language::Arabic);
    Localizer::ApplyLocalization(rich, FormattedLocalizedString{});
    EXPECT_EQ(lines.Take().size(), 2u);
}

TEST(LocalizationSupport, KeepsMarkupAndLinesInPlace) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"ab", "BA", "AB"},
        {"ab{0}cd", "BA{0}DC", "CD{0}AB"},
        {"a<b>cd</b>[x y]", "A<b>DC</b>[x y]", "<b></b>CD[x y]A"},
        {"ab<sprite name=\"x\">c", "BA<sprite name=\"x\">C", "C<sprite name=\"x\">AB"},
        {"ab\ncd|ef", "BA\nDC|FE", "AB\nCD|EF"},
    };
    // With true, the letters of each run are reversed and the runs stay in place: "ab{0}cd"
    // becomes "BA{0}DC". With false, the letters keep their order and the runs swap sides:
    // "CD{0}AB". A line break or "|" separates parts that keep their order in both modes.
    for (auto& [text, rightToLeft, seen] : cases) {
        EXPECT_EQ(LocalizationSupport::ProcessWithSpecialCharacters(text, UpperCased, true), rightToLeft);
        EXPECT_EQ(LocalizationSupport::ProcessWithSpecialCharacters(text, UpperCased, false), seen);
    }
}
