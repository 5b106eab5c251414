/*
 * Tests how a ModuleData type gets its values: from its JSON file in the settings of the content
 * folder, then from the one in the data folder on top. Each test writes the files first and
 * creates the world afterwards; calling Data then reads them. A mistake in the data folder is
 * logged and can be asked for with MistakeInSettings, while a file of the content that can't be
 * read makes Data throw.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "libs/settings/ModuleData.h"
#include "libs/settings/SettingsMistake.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

using namespace Dravo;

namespace {
// The name of the type is also the name of its file, SampleData.json.
struct SampleData : ModuleData<SampleData> {
    std::string url = "https://localhost", password;
    int retries = 3;
    std::vector<int> ports;
    void Describe(Engine::Fields& fields) {
        // WholeList makes a later file replace the list instead of merging into it: [1, 2]
        // followed by [3] gives [3].
        fields("url", url)("password", password)("retries", retries).As<WholeList<int>>("ports", ports);
    }
};

/// Provides a data folder that several worlds use one after another.
struct ModuleDataTest : testing::Test {
    const Support::TemporaryFolder folder;

    // The data folder lies inside the content folder, so Write reaches both: "settings/..." is
    // content, "data/settings/..." is data.
    Engine::WorldOptions Options() const { return {.content = folder, .data = folder / "data"}; }
    void Write(const char* file, std::string_view text) const {
        std::filesystem::create_directories((folder / file).parent_path());
        Engine::ReplaceFile(folder / file, text);
    }
};
}  // namespace

// Files are combined setting by setting: url comes from the content alone, password from the data
// alone, and for retries the 7 of the data folder beats the 5.
TEST_F(ModuleDataTest, SettingsInTheDataFolderOverrideTheContents) {
    Write("settings/SampleData.json", R"({"url": "https://example.com", "retries": 5, "ports": [1, 2]})");
    Write("data/settings/SampleData.json", R"({"password": "secret", "retries": 7, "ports": [3]})");
    Engine::World world(Options());
    EXPECT_EQ(SampleData::Data().url, "https://example.com");
    EXPECT_EQ(SampleData::Data().password, "secret");
    EXPECT_EQ(SampleData::Data().retries, 7);
    EXPECT_EQ(SampleData::Data().ports, std::vector<int>{3});
}

TEST_F(ModuleDataTest, SettingsWithoutFilesHaveTheirDefaults) {
    // The text never closes, so the file is ignored as a whole and the defaults apply.
    Write("data/settings/SampleData.json", R"({"password": "s?cret)");
    Engine::World world(Options());
    Support::LogLines& lines = Support::LogLines::Of(world);
    EXPECT_EQ(SampleData::Data().retries, 3);
    auto log = lines.Take();
    ASSERT_EQ(log.size(), 1u);
    // The message names the file and line but quotes nothing from it, since the broken text may
    // contain a password.
    EXPECT_EQ(log[0].find("s?c"), std::string::npos);
    EXPECT_NE(log[0].find("SampleData.json:1"), std::string::npos) << log[0];
    EXPECT_EQ(MistakeInSettings("SampleData"), (folder / "data/settings/SampleData.json:1").string());
}

// A misspelt name doesn't spoil the rest of the file: retries is still read. The log and
// MistakeInSettings both name the unknown setting.
TEST_F(ModuleDataTest, ReportsUnknownSettings) {
    Write("data/settings/SampleData.json", R"({"pasword": "secret", "retries": 7})");
    Engine::World world(Options());
    Support::LogLines& lines = Support::LogLines::Of(world);
    EXPECT_EQ(SampleData::Data().retries, 7);
    const auto log = lines.Take();
    ASSERT_EQ(log.size(), 1u);
    EXPECT_TRUE(log[0].ends_with("not known: pasword")) << log[0];
    EXPECT_TRUE(MistakeInSettings("SampleData").ends_with("SampleData.json (pasword)"))
        << MistakeInSettings("SampleData");
}

// The same misspelling in the content folder gives a warning, but MistakeInSettings stays empty.
TEST_F(ModuleDataTest, LogsUnknownSettingsOfTheContentWithoutCallingThemMistakes) {
    Write("settings/SampleData.json", R"({"pasword": "secret", "retries": 7})");
    Engine::World world(Options());
    Support::LogLines& lines = Support::LogLines::Of(world);
    EXPECT_EQ(SampleData::Data().retries, 7);
    const std::string file = (folder / "settings/SampleData.json").string();
    EXPECT_EQ(lines.Take(), std::vector{"warning: " + file + " has a setting that is not known: pasword"});
    EXPECT_EQ(MistakeInSettings("SampleData"), "");
}

TEST_F(ModuleDataTest, NamesThePlaceOfAMistakeInTheContentWithoutQuotingIt) {
    const std::string file = (folder / "settings/SampleData.json").string();
    const std::pair<const char*, std::string> cases[] = {{"{\n\"password\": \"s3cret\n}", file + ":2"},
                                                         {"{\"retries\": \"s3cret\"}", file + " (retries)"}};
    for (const auto& [text, place] : cases) {
        Write("settings/SampleData.json", text);
        // Each case needs a world of its own to read the new file.
        const Engine::World world(Options());
        // The whole message is compared, so the value can't appear anywhere in it.
        EXPECT_THAT([] { SampleData::Data(); },
                    testing::ThrowsMessage<Engine::JsonError>("There is a mistake in " + place));
    }
}
