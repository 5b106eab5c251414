/*
 * Checks the general game settings and the static helpers around them. Most settings are built by
 * Section, which parses a JSON text and passes it to SetDefault, so a test can leave out fields to
 * see their defaults. The helpers are called directly, and some of them change shared state: the
 * entity world, the preferences, the data directory or a switch inside GameUtils.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "data/Support.h"
#include "data/game/AnalyticsEventsData.h"
#include "data/game/ConstantsData.h"
#include "data/game/DivAduzData.h"
#include "data/game/GameUtils.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/game/InfoUtils.h"
#include "data/game/RemoteNotificationsData.h"
#include "data/game/TessalConfigData.h"
#include "data/game/UpdateData.h"
#include "engine/world/Entity.h"
#include "libs/installation/BuildInfo.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class GameTest : public DataTest {
protected:
    template <class Data>
    static Data Section(std::string_view json) {
        Data data;
        data.SetDefault(Engine::ParseJson(json));
        return data;
    }
};

}  // namespace

TEST_F(GameTest, ConstantsHaveDefaults) {
    EXPECT_EQ(Section<ConstantsData>("{}").BattleHistory().cacheTimeInSeconds, 300);
    // A priority may be given as a name in any case or as a number. An unknown name, an empty text
    // and the number 9, which has no priority, all fall back to Normal.
    for (auto [text, priority] : {std::pair("abovenormal", ThreadPriority::AboveNormal),
                                  {"3", ThreadPriority::AboveNormal},
                                  {"Fast", ThreadPriority::Normal},
                                  {"", ThreadPriority::Normal},
                                  {"9", ThreadPriority::Normal}}) {
        auto constants = Section<ConstantsData>(Engine::Format(R"({{"NetManagerThreadPriority": "{0}"}})", text));
        EXPECT_EQ(constants.NetManagerThreadPriority(), priority) << text;
    }
}

TEST_F(GameTest, UnlocksTheClubByTierOrMembership) {
    auto club = Section<DivAduzData>(R"({"EnabledForActiveMembers": true, "Enabled": true, "MinTierToUnlock": 5,
        "Perks": [{"Tier": 1}, {"Tier": 2}, {"Tier": 3}]})");
    // An active member gets in at tier 1, while others need the minimum tier of 5.
    EXPECT_TRUE(club.Enabled(true, 1));
    EXPECT_TRUE(club.Enabled(false, 5));
    EXPECT_FALSE(club.Enabled(false, 4));
    EXPECT_EQ(club.GetByTier(1).tier, 1);
    // Tiers outside the list are clamped to its ends: 9 gives the last perk and 0 the first. With
    // no perks at all, the result is a default whose multiplier of 1 changes nothing.
    EXPECT_EQ(club.GetByTier(9).tier, 3);
    EXPECT_EQ(club.GetByTier(0).tier, 1);
    EXPECT_EQ(DivAduzData().GetByTier(1).modifiers.decalDurationMultiplier, 1);
}

TEST_F(GameTest, OffersUpdatesToNewerVersions) {
    // Takes the version from the build, so the test needn't change with each release.
    const std::string running = Dravo::BuildInfo::AppVersion();
    auto offers = [](const std::string& version) {
        return Section<UpdateData>(R"({"Enabled": true, "LatestVersion": ")" + version + "\"}").HasUpdateAvailable();
    };
    EXPECT_TRUE(offers("999.1"));
    EXPECT_FALSE(offers(running));
    // A suffix doesn't make the running version newer, and a text that starts with "v" isn't
    // accepted as a version, however high its number.
    EXPECT_FALSE(offers(running + "-rc.1"));
    EXPECT_FALSE(offers("v999.1"));
    EXPECT_FALSE(Section<UpdateData>(R"({"LatestVersion": "999.1"})").HasUpdateAvailable());
}

TEST_F(GameTest, SwitchesSingleAnalyticsEventsOff) {
    auto events = Section<AnalyticsEventsData>(R"({"EventStatus": {"a": true, "b": false}})");
    // Events that aren't listed count as enabled. "B" is such an event, because names are
    // case-sensitive.
    EXPECT_TRUE(events.IsEventEnabled("a") && events.IsEventEnabled("B"));
    EXPECT_FALSE(events.IsEventEnabled("b"));
}

TEST_F(GameTest, ChoosesTheLanguageOfANotification) {
    auto title = [](const char* keys, const char* language) {
        auto notification = Engine::FromJson<RemoteNotification>(std::string_view(keys));
        auto texts = notification.GetLocalizationDataForLanguage(language);
        return texts ? texts->title : "none";
    };
    // The key "(" is no language and must not disturb the search. "pt-BR" falls back to "pt", and
    // French, which is missing, to English. If there is no English either, nothing is returned.
    const char* both = R"({"Localization": {"(": {}, "pt": {"Title": "Olá"}, "en": {"Title": "Hello"}}})";
    EXPECT_EQ(title(both, "pt-BR"), "Olá");
    EXPECT_EQ(title(both, "PT"), "Olá");
    EXPECT_EQ(title(both, "fr"), "Hello");
    EXPECT_EQ(title(R"({"Localization": {"pt": {}}})", "fr"), "none");
}

TEST_F(GameTest, RepeatsNotifications) {
    RemoteNotification notification;
    auto fires = [&] { return notification.GetFireUtcDate().ToUnixSeconds() - Now; };
    notification.fireAtUnix = Now + 3600;
    EXPECT_EQ(fires(), 3600);
    notification.fireAtUnix = Now - 9030;
    EXPECT_EQ(fires(), -9030);
    notification.repeatAfterMinutes = 60;
    // A past date moves on by whole repeat intervals until it lies in the future. Two hours would
    // still give -9030 + 7200 = -1830, so it takes three, and the notification fires in 1770
    // seconds.
    EXPECT_EQ(fires(), -9030 + 180 * 60);
}

TEST_F(GameTest, PrintsThePerformanceMonitorsSettings) {
    std::string text = Section<TessalConfigData>(R"({"WarmUpFrames": 5, "Loggers": {"FrameRateLogger":
        {"Enabled": true, "HistogramPrecision": 2, "FrameTimeTargetPercentage": 0.1}}})")
                           .ToString();
    // Settings missing from the JSON are printed too, as False or 0, so the text has the same
    // layout for any configuration.
    EXPECT_THAT(text,
                testing::StartsWith("[TessalConfiguration]\nEnabled: False\nWarm-up Frames: 5\nMinimum Samples: 0"
                                    "\nLoggers: \n\t\tEnabled: False\n\tNativeMemoryMonitor\n\t\tSample Interval: 0"));
    EXPECT_THAT(text, HasSubstr("\n\tFrameRateLogger\n\t\tEnabled: True\n\t\tHistogram Precision: 2"
                                "\n\t\tFrame Time Target Percentage: 0.1\n\tFrameTimeLogger\n\t\tEnabled: False\n"));
}

TEST_F(GameTest, FindsPiggyBanksByPosition) {
    auto banks = Section<IAPPiggyBankData>(R"({"Banks": [{"Level": 7}, {"Level": 8}]})");
    // The argument is a position counted from 0, not the Level field: position 1 holds the bank of
    // level 8.
    EXPECT_EQ(banks.GetBankConfigByLevel(1)->level, 8);
    EXPECT_EQ(banks.GetBankConfigByLevel(2), nullptr);
    EXPECT_EQ(banks.GetBankConfigByLevel(-1), nullptr);
}

TEST_F(GameTest, APiggyBankGetsPointsOnlyWhileItIsEnabled) {
    // 399 / 50 is 7.98, and the incomplete point is dropped.
    EXPECT_EQ(Section<IAPPiggyBankData>(R"({"XpToPointsRate": 50, "Enabled": true})").PointsForScore(399), 7);
    EXPECT_EQ(Section<IAPPiggyBankData>(R"({"XpToPointsRate": 50, "Enabled": false})").PointsForScore(399), 0);
}

TEST_F(GameTest, AppliesAndInvertsTheSpeedSlowdown) {
    EXPECT_FLOAT_EQ(GameUtils::ApplySpeedSlowdownFactor(1000), 425.5f);
    // The slowdown isn't a constant factor: double the speed gives 848.57, not 2 * 425.5 = 851.
    EXPECT_NEAR(GameUtils::ApplySpeedSlowdownFactor(2000), 848.57, 0.01);
    EXPECT_NEAR(GameUtils::InvertSpeedSlowdownFactor(425.5f), 1000, 0.1);
    EXPECT_NEAR(GameUtils::MaxVelocityToJetThrust(1070), 127.09 * 127.09 * 0.003 * 0.1904508, 0.01);
}

TEST_F(GameTest, FormatsAndGeneratesPlayerNames) {
    // This check has to come before InitializeUtils(true), since the icon is added after that
    // call.
    EXPECT_EQ(GameUtils::FormatNameWithDivAduz("Al", true), "Al");
    GameUtils::InitializeUtils(true);
    EXPECT_EQ(GameUtils::FormatNameWithDivAduz("Al", true), "<sprite name=\"icon-ace-club-gold\">Al");
    EXPECT_EQ(GameUtils::FormatNameWithDivAduz("Al", false), "Al");
    EXPECT_THAT(GameUtils::GenerateRandomName(), testing::MatchesRegex("Pilot[0-9]{7}"));
    EXPECT_FALSE(GameUtils::GetRandomBotName().empty());
}

TEST_F(GameTest, LayerMasksContainTheRightLayers) {
    uint32_t planes = MaskOfLayers({Layer::Default, Layer::Water, Layer::Plane});
    // Comparing with the whole mask requires all three bits. A test for a nonzero result would
    // pass with just one of them.
    EXPECT_EQ(GameUtils::AutoDestructLayerMask & planes, planes);
    EXPECT_EQ(GameUtils::AutoDestructLayerMask & MaskOfLayers({Layer::Bullet, Layer::Missile, Layer::Clouds}), 0u);
    EXPECT_EQ(GameUtils::VisionTestLayerMask, GameUtils::DefaultLayerMask | GameUtils::CloudsLayerMask);
}

TEST_F(GameTest, DestroysAllChildren) {
    Engine::Entity& parent = Engine::Entity::Create("parent");
    for (const char* name : {"a", "b", "c"}) Engine::Entity::Create(name, &parent);
    GameUtils::DestroyAllChildren(&parent);
    GameUtils::DestroyAllChildren(nullptr);
    // The children are counted after a full frame, so the test doesn't rely on their being gone as
    // soon as the call returns.
    world.RunFrame(0.01);
    EXPECT_EQ(parent.ChildCount(), 0);
}

TEST_F(GameTest, DeletesThePlayersDataButNoOtherFiles) {
    std::filesystem::path data = world.Options().data;
    // The temporary stream closes at the end of the statement, so both files are complete before
    // the profile is cleared.
    for (const char* name : {"auth.json", "letter.txt"}) std::ofstream(data / name) << "x";
    world.GetPreferences().SetInt("a", 1);
    GameUtils::ClearPlayerProfile();
    EXPECT_FALSE(world.GetPreferences().Has("a"));
    EXPECT_FALSE(std::filesystem::exists(data / "auth.json"));
    EXPECT_TRUE(std::filesystem::exists(data / "letter.txt"));
}

TEST_F(GameTest, ReadsTheAndroidApiLevel) {
    auto level = InfoUtils::ParseAndroidApiLevelFromOsString;
    EXPECT_EQ(level("Android OS 13 / API-33 (TP1A.220624.014)"), 33);
    EXPECT_EQ(level(""), 0);
    // A text without the exact prefix, here because of the lowercase "a", gives 0 without an
    // error.
    EXPECT_EQ(level("android API-33 x"), 0);
    EXPECT_THAT(Errors(), ElementsAre());
    // The number must be followed by a space. Without one, the text to parse is empty, which is
    // logged. The second number has its space but doesn't fit into an int.
    EXPECT_EQ(level("Android OS 14 / API-34"), 0);
    EXPECT_EQ(level("Android API-99999999999 "), 0);
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("String to parse: \n"), HasSubstr("String to parse: 99999999999\n")));
}
