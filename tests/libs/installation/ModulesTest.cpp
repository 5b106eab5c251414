/*
 * Runs worlds one after another on the same folders, as an app does when it restarts, and checks
 * what the player profile, the build information and the consent helper remember and announce.
 * Options gives every world the same paths, so values stored by one are found by the next. Inner
 * blocks end a world before its successor starts. LiveIn sets the country that the device reports.
 */
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/GDPRHelper.h"
#include "libs/installation/PlayerProfile.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

using namespace Dravo;

namespace {
/// Provides a data folder that several worlds use one after another.
struct ModulesTest : testing::Test {
    const Support::TemporaryFolder folder;

    // The content is the folder itself, where Write puts its files, and the data has a subfolder
    // of its own.
    Engine::WorldOptions Options() const { return {.content = folder, .data = folder / "data"}; }
    void Write(const char* file, std::string_view text) const {
        std::filesystem::create_directories((folder / file).parent_path());
        Engine::ReplaceFile(folder / file, text);
    }
};

void LiveIn(std::string country) {
    // The callback outlives this function, so it holds its own copy of the country. Methods other
    // than getRegionCode get an empty value.
    Engine::Device::Current().SetClass("DeviceInfo", [country](std::string_view method, auto&, auto&) {
        return method == "getRegionCode" ? Engine::Json(country) : Engine::Json();
    });
}
}  // namespace

TEST_F(ModulesTest, ThePlayerIdSurvivesARestart) {
    {
        Engine::World world(Options());
        int changes = 0;
        auto subscription = PlayerProfile::PlayerIdChanged().Subscribe([&] { ++changes; });
        PlayerProfile::SetPlayerId("p1");
        PlayerProfile::SetPlayerId("p1");
        PlayerProfile::SetPlayerId("");
        // Of the three calls only the first counts as a change. The repeated id and the empty one
        // notify nobody, and the empty one doesn't erase "p1" either, as the second world shows.
        EXPECT_EQ(changes, 1);
    }
    Engine::World world(Options());
    EXPECT_EQ(PlayerProfile::PlayerId(), "p1");
}

TEST_F(ModulesTest, RemembersTheBuildOfTheLastRun) {
    // Mixes what the parser has to accept: Windows line ends, a colon without a space, an unknown
    // key and a value with a colon in it.
    Write("BuildInfo.txt", "[BuildInfo]\r\nAppVersion: 1.2.0\r\nBuildNumber:41\r\nIsRetail: True\r\nOther: a:b\r\n");
    {
        Engine::World world(Options());
        EXPECT_EQ(BuildInfo::AppVersion(), "1.2.0");
        EXPECT_TRUE(BuildInfo::Data().isRetail);
        EXPECT_EQ(BuildInfo::LastRunBuildNumber(), "");
    }
    {
        Engine::World world(Options());
        // The first world stored build 41, and the file still names it.
        EXPECT_FALSE(BuildInfo::HasBuildNumberChanged());
    }
    Write("BuildInfo.txt", "[BuildInfo]\nBuildNumber: 42");
    Engine::World world(Options());
    EXPECT_TRUE(BuildInfo::HasBuildNumberChanged());
    EXPECT_EQ(BuildInfo::LastRunBuildNumber(), "41");
    // This text has neither the section's header nor a build number.
    EXPECT_THROW(BuildInfoData::Load("AppVersion: 1"), std::runtime_error);
}

TEST_F(ModulesTest, AsksForConsentOnlyWhereTheLawRequiresIt) {
    Engine::World world(Options());
    std::vector<std::string> events;
    auto resolved = GDPRHelper::OnConsentResolvedAction().Subscribe(
        [&](ConsentStatus status) { events.emplace_back(Engine::EnumName(status)); });
    auto ask = GDPRHelper::OnShouldAskForConsentUpdatedAction().Subscribe(
        [&](bool should) { events.emplace_back(should ? "ask" : "don't ask"); });

    // The country is asked for anew at each query: the same world first needs no consent and then,
    // in DE, has to ask.
    LiveIn("US");
    EXPECT_EQ(GDPRHelper::GetCurrentConsentStatus(), ConsentStatus::ConsentNotApplicable);
    EXPECT_FALSE(GDPRHelper::ShouldAskForConsent());
    LiveIn("DE");
    EXPECT_TRUE(GDPRHelper::ShouldAskForConsent());
    GDPRHelper::Initialize();
    // A second call must not announce the question again; the list at the end has a single "ask".
    GDPRHelper::Initialize();
    world.RunFrame();
    GDPRHelper::GrantConsent();
    EXPECT_FALSE(GDPRHelper::ShouldAskForConsent());
    world.RunFrame();
    GDPRHelper::RevokeConsent();
    LiveIn("US");
    // A decision once made outlasts the move to a country that needs none. Without a stored one
    // the status here would be ConsentNotApplicable, as above.
    EXPECT_EQ(GDPRHelper::GetCurrentConsentStatus(), ConsentStatus::ConsentNotGranted);
    world.RunFrame();
    EXPECT_EQ(events,
              (std::vector<std::string>{"ask", "don't ask", "ConsentGranted", "don't ask", "ConsentNotGranted"}));
}
