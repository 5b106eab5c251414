/*
 * Looks up texts before, during and after loading and checks the results, the stored choice of
 * language and, for fallbacks, the number of log lines. The fixture's tables have gaps on purpose:
 * German lacks "bye", and Turkish has nothing but "title". So one lookup can show whether a text
 * came from the chosen language, from English or from the key itself.
 */
#include "libs/localization/Support.h"

using namespace Dravo;
using enum LocalizationPreprocess;

namespace {
template <class... Args>
std::string Get(std::string_view key, const Args&... arguments) {
    return LocalizationManager::GetLocalizedString(key, arguments...);
}
// Being no template, this overload is preferred when the second argument is a
// LocalizationPreprocess. The template above would treat that value as an argument to fill into
// the text.
std::string Get(std::string_view key, LocalizationPreprocess preprocess) {
    return LocalizationManager::GetLocalizedStringWithPreprocessing(key, preprocess);
}
}  // namespace

TEST_F(LocalizationTest, ReturnsTheKeyUntilTextsAreLoaded) {
    EXPECT_EQ(Get("hello", 1), "hello");
    // Initialising alone loads no texts, so lookups still return the key.
    Manager().Initialize();
    EXPECT_TRUE(Manager().Initialized());
    EXPECT_EQ(Get("hello", 1), "hello");
    EXPECT_FALSE(LocalizationManager::ContainsKey("hello"));
    LocalizationManager::Reset();
    EXPECT_EQ(Get("hello", 1), "hello");
}

TEST_F(LocalizationTest, FallsBackToEnglishThenToTheKey) {
    Support::LogLines& lines = Support::LogLines::Of(*world);
    Load("de");
    // Throws away the messages from loading, so the counts below belong to the lookups.
    lines.Take();
    EXPECT_EQ(Get("hello", 1200), "Hallo 1200");
    EXPECT_EQ(Get("bye"), "See you");
    EXPECT_EQ(Get("braces"), "{x}");
    // Formatting turns the doubled braces into single ones, while the raw text keeps them as
    // written.
    EXPECT_EQ(LocalizationManager::GetRawString("braces"), "{{x}}");
    EXPECT_EQ(Get("missing", 1), "missing");
    EXPECT_TRUE(lines.Take().empty());
    EXPECT_EQ(Get("broken", 1, 2), "1 2");  // The German text is invalid, so only its arguments are returned.
    EXPECT_EQ(lines.Take().size(), 1u);
    // Without arguments there is nothing to return but the key, and this lookup logs two lines
    // instead of one.
    EXPECT_EQ(Get("broken"), "broken");
    EXPECT_EQ(lines.Take().size(), 2u);
}

TEST_F(LocalizationTest, ChangesCaseByTheRulesOfTheLanguage) {
    Load();
    EXPECT_EQ(Get("title", None), "mini MAP");
    EXPECT_EQ(Get("title", AllUpperCase), "MINI MAP");
    EXPECT_EQ(Get("title", AllLowerCase), "mini map");
    // The other letters become small: "mini MAP" turns into "Mini map", not "Mini MAP".
    EXPECT_EQ(Get("title", FirstUpperCase), "Mini map");
    EXPECT_EQ(Get("title", CamelCase), "Mini Map");
    // A key that stands in for a missing text is not changed.
    EXPECT_EQ(Get("missing", AllUpperCase), "missing");
    Select("tr");
    // In Turkish the capital of i keeps its dot.
    EXPECT_EQ(Get("title", AllUpperCase), "İSTANBUL'DA");
    EXPECT_EQ(Get("title", CamelCase), "istanbul'da") << "only English writes names like this";
    EXPECT_EQ(Get("bye", AllLowerCase), "see you");
    // The quotes around the hexadecimal colour go, while those in the text and around "red" stay.
    // The next check has no closing quote right after the colour and is left as it is.
    EXPECT_EQ(LocalizationManager::RemoveUnnecessaryHtmlQuotes(R"("a" <color="#ff0000">"b"</color><color="red">)"),
              R"("a" <color=#ff0000>"b"</color><color="red">)");
    EXPECT_EQ(LocalizationManager::RemoveUnnecessaryHtmlQuotes(R"(<color="#fff "b")"), R"(<color="#fff "b")");
}

TEST_F(LocalizationTest, StoresTheSelectedLanguage) {
    Load();
    bool selected = false;
    Manager().StartSetPreferredLanguage("de", [&] { selected = true; });
    EXPECT_FALSE(selected);
    // The German texts are still loading, so there is no table for the current language and the
    // English one answers.
    EXPECT_EQ(Get("hello", "you"), "Hello you");
    EXPECT_EQ(Manager().GetCurrentLanguageStrings(), nullptr);
    // The texts of the first choice may load last, but must not replace those of the second one.
    Manager().StartSetPreferredLanguage("tr", {});
    // The flag belongs to the first choice, whose callback must run although a second one has
    // followed. Waiting for both conditions makes sure that the late German texts had their chance
    // to do damage.
    Support::RunUntil(*world, [&] { return selected && Manager().GetCurrentLanguageStrings(); });
    EXPECT_EQ(Get("title"), "istanbul'da");
    Select("tr");
    // Nothing is loaded after the restart, so the language must come from the data folder.
    Restart();
    EXPECT_EQ(Manager().SelectedLanguage(), "tr");
}

TEST_F(LocalizationTest, ListsTheLanguagesOfTheBuild) {
    Load("zh-CN");
    const std::vector<LocalizationLanguage>& languages = Manager().BuildTimeLanguages();
    ASSERT_EQ(languages.size(), 4u);
    EXPECT_EQ(languages[1].displayName, "Deutsch");
    EXPECT_EQ(languages[3].language, Language::Unknown);
    // Compares addresses: the selected language is the entry in the list itself, not a copy.
    EXPECT_EQ(Manager().SelectedLocalizationLanguage(), &languages[3]);
    EXPECT_EQ(languages[3].cultureInfo, "zh");

    // A region outweighs the script, so zh-Hans-TW is traditional. Upper and lower case make no
    // difference, as PT-br shows.
    const std::pair<const char*, Language> ids[] = {
        {"zh-Hans", Language::ChineseSimplified},  {"zh-Hans-SG", Language::ChineseSimplified},
        {"zh-Hant", Language::ChineseTraditional}, {"zh-HK", Language::ChineseTraditional},
        {"zh-TW", Language::ChineseTraditional},   {"zh-Hans-TW", Language::ChineseTraditional},
        {"PT-br", Language::Portuguese},           {"zh-CN", Language::Unknown},
    };
    for (auto& [id, language] : ids) EXPECT_EQ(LocalizationLanguage::OfId(id).language, language) << id;
}

TEST_F(LocalizationTest, IgnoresAnInvalidListOfLanguages) {
    // Unlike the fixture's list, this one has no English and no using_keep_file. The whole file is
    // then ignored, including its version 1.2, while the English texts still load.
    Write(content / "localization/localization_metadata.json",
          R"({"build_time_languages": ["de"], "dravo_i18n_version": "1.2"})");
    Load();
    EXPECT_TRUE(Manager().BuildTimeLanguages().empty());
    EXPECT_EQ(Manager().GetLocalLocalizationVersion(), "0.0");
    EXPECT_EQ(Get("bye"), "See you");
}
