/*
 * Checks the localization files under content/localization as data. The metadata supplies the
 * languages, and the table of each one is compared with the English table in both directions: a
 * key missing on either side is a failure. Shared keys must also agree in placeholders, tags and
 * emptiness. The folder is a relative path, so the test depends on the working directory.
 */
#include <set>

#include <gmock/gmock.h>

#include "engine/base/Expression.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/JsonFiles.h"
#include "libs/localization/LocalizationFiles.h"

using namespace Dravo;

namespace {

const std::filesystem::path Folder = "content/localization";

/// Returns the numbers of all placeholders in a text, such as "{0} {1}", and its tags, such as "<b>".
std::set<std::string> PlacesAndTags(const std::string& text) {
    // Group 1 holds just the digits, so "{0}" and "{0:N2}" both count as "0" and a different
    // format goes unnoticed. The set also drops order and repeats: "{1} {0} {0}" equals "{0} {1}",
    // which leaves translators free to rearrange a sentence.
    static const Engine::Expression place(R"(\{(\d+)[^}]*\})"), tag("<[^>]*>");
    std::set<std::string> found;
    for (auto& match : place.FindAll(text)) found.insert(match.Group(1));
    for (auto& match : tag.FindAll(text)) found.insert(match.Text());
    return found;
}

StringTable ReadTable(const std::string& langId) {
    // A file without content makes value() throw, which ends the calling test instead of comparing
    // an empty table.
    const std::string text = Engine::ReadFile(Folder / (langId + ".json")).value();
    EXPECT_THAT(Engine::RepeatedNames(text), testing::IsEmpty()) << langId;
    return Engine::FromJson<StringTable>(text);
}

}  // namespace

TEST(Texts, ExistInAllLanguagesWithTheSamePlaceholdersAndTags) {
    LocalizationFiles files{Folder, {}, {}};
    std::vector<LocalizationLanguage> languages = files.ReadLocalizationMetadata();
    EXPECT_GE(languages.size(), 15u);
    StringTable english = ReadTable("en-US");
    // Ten arguments give the indexes 0 to 9 a value.
    const std::vector<Engine::FormatValue> arguments(10, Engine::FormatValue(1));
    for (auto& language : languages) {
        EXPECT_NE(language.language, Language::Unknown) << language.id;
        const StringTable table = ReadTable(language.id);
        for (auto& [key, text] : english) EXPECT_TRUE(table.contains(key)) << key << " has no text in " << language.id;
        for (auto& [key, text] : table) {
            std::string problem;
            Engine::FormatList(text, arguments, Engine::NumberCulture::Invariant(), &problem);
            EXPECT_EQ(problem, "") << language.id << " " << key;
            EXPECT_EQ(text.find('\\'), text.npos) << language.id << " " << key << " shows players a backslash";
            const std::string* original = english.Find(key);
            if (!original) {
                ADD_FAILURE() << key << " of " << language.id << " has no English text";
            } else {
                EXPECT_EQ(PlacesAndTags(text), PlacesAndTags(*original)) << language.id << " " << key;
                EXPECT_EQ(text.empty(), original->empty()) << language.id << " " << key;
            }
        }
    }
}
