/*
 * Checks what the player preferences and the settings keep, in which form, and for whom. Values
 * written through the static EnvPlayerPrefs and Settings interfaces land in the store of the
 * current world, which the tests also read directly to pin down raw keys and formats. Settings
 * live in memory between Load and Save, while the other preferences reach the store without a
 * save. Further tests cover damaged, outdated and unknown values and the change from one account
 * to another.
 */
#include <gtest/gtest.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/preferences/Settings.h"
#include "support/LogLines.h"

using namespace Stratolance;

namespace {
enum class Side { None, Left, Right };
// Declared at namespace scope so that it exists before any test runs. Its declaration alone has to
// make Settings::Load and Settings::Save include it.
const Setting<bool> NewSetting{"settings.newSetting", true};

// Each test gets a new world and with it a fresh store. The reference is initialized from the
// world, so the world must stay declared first.
class PreferencesTest : public testing::Test {
protected:
    Engine::World world;
    Engine::Preferences& store = world.GetPreferences();
};
using EnvPlayerPrefsTest = PreferencesTest;
using SettingsTest = PreferencesTest;
}  // namespace

TEST_F(EnvPlayerPrefsTest, StartsWithDefaults) {
    EXPECT_TRUE(EnvPlayerPrefs::IsHangarFirstSession);
    EXPECT_FALSE(EnvPlayerPrefs::FinishedOfflineTutorial);
    EXPECT_EQ(EnvPlayerPrefs::SessionCount, 0);
    EXPECT_EQ(EnvPlayerPrefs::LastSeenChatMessageTimestamp, 0);
    EXPECT_EQ(EnvPlayerPrefs::GetLastPlayedGameMode<Side>(), std::pair(std::string(), Side::None));
    EXPECT_FALSE(EnvPlayerPrefs::GetConsumableLoadouts());
    EXPECT_TRUE(EnvPlayerPrefs::GetMutedPlayers().empty());
}

TEST_F(EnvPlayerPrefsTest, StoresValuesUnderTheirKeysAndFormats) {
    // Too large for a 32-bit integer, which is why the timestamp is expected as decimal text in
    // the store.
    EnvPlayerPrefs::LastSeenChatMessageTimestamp = 1'700'000'000'123;
    EnvPlayerPrefs::FinishedOfflineTutorial = true;
    EnvPlayerPrefs::WonLastBattle = true;
    EnvPlayerPrefs::InboxLastDateSeen = 5;
    EnvPlayerPrefs::SetLastPlayedGameMode("payload", Side::Right);
    EnvPlayerPrefs::SetSeenOffers({"a", "b"});
    EnvPlayerPrefs::SetMutedPlayers({{"2", "Zoë"}, {"1", "Al"}});
    EnvPlayerPrefs::SetConsumableLoadouts({.missiles = {"m1"}});
    EnvPlayerPrefs::SetReminderLastSeenTimestamp("Rating", 7);

    EXPECT_EQ(store.GetString("QV.Production.chat.lastSeenChatMessageTimestamp"), "1700000000123");
    EXPECT_EQ(store.GetInt("QV.Production.tutorial.finishedOfflineTutorial"), 1);
    // This key and inboxLastDate are stored without the environment prefix that the other keys
    // carry. Changing either would lose the values players already have.
    EXPECT_EQ(store.GetInt("wonLastBattle"), 1);
    EXPECT_EQ(store.GetString("inboxLastDate"), "5");
    // Setting the mode writes a match type too, besides the team, which is stored by the name of
    // its enumerator.
    EXPECT_EQ(store.GetString("QV.Production.gamemodes.lastPlayed.matchType"), "Online");
    EXPECT_EQ(store.GetString("QV.Production.gamemodes.lastPlayed.team"), "Right");
    EXPECT_EQ(store.GetString("QV.Production.offers.seenOffers"), R"(["a","b"])");
    // The players keep the order in which they were given, 2 before 1, instead of being sorted by
    // id.
    EXPECT_EQ(store.GetString("QV.Production.settings.mutedPlayers"), R"({"2":"Zoë","1":"Al"})");
    EXPECT_EQ(store.GetString("QV.Production.reminders.lastReminderTimestampKey.Rating"), "7");

    EXPECT_EQ(EnvPlayerPrefs::LastSeenChatMessageTimestamp, 1'700'000'000'123);
    EXPECT_TRUE(EnvPlayerPrefs::WonLastBattle);
    // HasKey looks under the prefixed name, so it does not find a value that is stored without the
    // prefix.
    EXPECT_FALSE(EnvPlayerPrefs::HasKey("wonLastBattle"));
    EXPECT_EQ(EnvPlayerPrefs::GetLastPlayedGameMode<Side>(), std::pair(std::string("payload"), Side::Right));
    EXPECT_EQ(EnvPlayerPrefs::GetMutedPlayers().at("2"), "Zoë");
    EXPECT_EQ(EnvPlayerPrefs::GetConsumableLoadouts()->missiles, std::vector<std::string>{"m1"});

    // Values reach the disk without a call to save them.
    Engine::Preferences onDisk(world.Options().data / "preferences.json");
    // A second store opened on the same file sees the last value written, so it had reached the
    // disk by then.
    EXPECT_EQ(onDisk.GetString("QV.Production.reminders.lastReminderTimestampKey.Rating"), "7");
}

TEST_F(EnvPlayerPrefsTest, TreatsDamagedValuesAsMissing) {
    Support::LogLines& lines = Support::LogLines::Of(world);
    // The text is neither valid JSON, nor the name of a team, nor a number, so each reader has to
    // fall back to its default.
    for (const char* key : {"settings.mutedPlayers", "offers.seenOffers", "consumablesLoadout",
                            "gamemodes.lastPlayed.team", "chat.lastSeenChatMessageTimestamp"}) {
        EnvPlayerPrefs::SetString(key, "{broken");
    }
    EXPECT_TRUE(EnvPlayerPrefs::GetMutedPlayers().empty());
    EXPECT_TRUE(EnvPlayerPrefs::GetSeenOffers().empty());
    EXPECT_FALSE(EnvPlayerPrefs::GetConsumableLoadouts());
    EXPECT_EQ(EnvPlayerPrefs::GetLastPlayedGameMode<Side>().second, Side::None);
    EXPECT_EQ(EnvPlayerPrefs::LastSeenChatMessageTimestamp, 0);
    // Three lines for five damaged keys, as many as there are JSON values among them.
    EXPECT_EQ(lines.Take().size(), 3u);
}

TEST_F(EnvPlayerPrefsTest, ReadsTheFlagsOfOlderVersions) {
    // The flags differ in how they read odd numbers. The first two count -1 and 2 as set, the last
    // two do not, so one shared conversion to bool would change what existing players see.
    for (auto& [key, value] : {std::pair("showAllItemsKey", -1),
                               {"visitedAccountSettings", 2},
                               {"dismissedAccountSyncReminderKey", -1},
                               {"hasShownChangeName", 2}}) {
        EnvPlayerPrefs::SetInt(key, value);
    }
    EXPECT_TRUE(EnvPlayerPrefs::ShowUnownedItems);
    EXPECT_TRUE(EnvPlayerPrefs::VisitedAccountSettings);
    EXPECT_FALSE(EnvPlayerPrefs::DismissedAccountSyncReminder);
    EXPECT_FALSE(EnvPlayerPrefs::HasShownChangeName);
}

TEST_F(EnvPlayerPrefsTest, DeletesOneKeyOrAll) {
    EnvPlayerPrefs::SetInt("settings.soundsOn", 0);
    EnvPlayerPrefs::SetInt("other", 1);
    EnvPlayerPrefs::WonLastBattle = true;
    EnvPlayerPrefs::DeleteKey("settings.soundsOn");
    EXPECT_FALSE(EnvPlayerPrefs::HasKey("settings.soundsOn"));
    EXPECT_TRUE(EnvPlayerPrefs::HasKey("other"));
    // Resets more than the prefixed keys: WonLastBattle, which is stored without the prefix,
    // returns to false as well.
    EnvPlayerPrefs::ResetEnvironment();
    EXPECT_FALSE(EnvPlayerPrefs::HasKey("other"));
    EXPECT_FALSE(EnvPlayerPrefs::WonLastBattle);
}

TEST_F(SettingsTest, LoadsDefaultsOfAFreshInstallation) {
    // The default of a setting applies only once Load has run; until then the sound is off.
    EXPECT_FALSE(Settings::SoundsOn);
    Settings::Load();
    EXPECT_TRUE(Settings::EnableGyro && Settings::SoundsOn && Settings::MusicOn && Settings::VoiceOn &&
                Settings::RadialBlurOn && Settings::DisplayButtonsDuringGameplay && Settings::ControllerSupportOn);
    EXPECT_TRUE(Settings::VibrationsOn) << "stays on without a gamepad: one may be connected later";
    EXPECT_FALSE(Settings::InvertYAxis);
    // Stands for a level that has not been chosen yet, as no quality level has this number.
    EXPECT_EQ(Settings::GraphicsLevel, -1);
    EXPECT_EQ(Settings::TargetFramerate, 30);
    EXPECT_EQ(Settings::BankingIntensity, BankingIntensity::Medium);
    EXPECT_EQ(Settings::PreferredControllerType, ControllerType::Xbox);
}

// Sorts the values into two groups. Loadouts, the last game mode, the name change flag and the
// chat timestamp belong to the account. Session count, quest date, reminders, seen offers,
// settings and the finished tutorial stay with the installation.
TEST_F(EnvPlayerPrefsTest, AnotherAccountStartsFreshWithTheSameSettings) {
    EnvPlayerPrefs::BelongTo("ann");
    EnvPlayerPrefs::SetConsumableLoadouts({.missiles = {"m1"}});
    EnvPlayerPrefs::SetLastPlayedGameMode("skirmish", Side::Left);
    EnvPlayerPrefs::SetInt("settings.soundsOn", 0);
    EnvPlayerPrefs::HasShownChangeName = EnvPlayerPrefs::FinishedOfflineTutorial = true;
    EnvPlayerPrefs::SessionCount = 9;
    EnvPlayerPrefs::LastSeenChatMessageTimestamp = 8;
    EnvPlayerPrefs::QuestLastDateSeen = 5;
    EnvPlayerPrefs::SetReminderLastSeenTimestamp("League", 7);
    EnvPlayerPrefs::SetSeenOffers({"o1"});
    // Naming the same player again must leave the account's values alone, as would happen on each
    // repeated login.
    EnvPlayerPrefs::BelongTo("ann");
    EXPECT_TRUE(EnvPlayerPrefs::GetConsumableLoadouts());
    EXPECT_TRUE(EnvPlayerPrefs::HasShownChangeName);

    EnvPlayerPrefs::BelongTo("ben");
    EXPECT_EQ(EnvPlayerPrefs::PlayerId.Get(), "ben");
    EXPECT_FALSE(EnvPlayerPrefs::GetConsumableLoadouts());
    EXPECT_EQ(EnvPlayerPrefs::GetLastPlayedGameMode<Side>(), std::pair(std::string(), Side::None));
    EXPECT_FALSE(EnvPlayerPrefs::HasShownChangeName);
    EXPECT_EQ(EnvPlayerPrefs::SessionCount, 9);
    EXPECT_EQ(EnvPlayerPrefs::QuestLastDateSeen, 5);
    EXPECT_EQ(EnvPlayerPrefs::GetReminderLastSeenEpoch("League"), 7);
    EXPECT_EQ(EnvPlayerPrefs::GetSeenOffers(), EnvPlayerPrefs::Ids{"o1"});
    EXPECT_TRUE(EnvPlayerPrefs::HasKey("settings.soundsOn"));
    EXPECT_TRUE(EnvPlayerPrefs::FinishedOfflineTutorial) << "the person has learned to fly already";
    EXPECT_EQ(EnvPlayerPrefs::LastSeenChatMessageTimestamp, 0) << "the servers have different chats";

    // Returning to the first account brings its values back, so a change of account puts them
    // aside instead of deleting them.
    EnvPlayerPrefs::BelongTo("ann");
    EXPECT_EQ(EnvPlayerPrefs::LastSeenChatMessageTimestamp, 8);
    EXPECT_EQ(EnvPlayerPrefs::GetLastPlayedGameMode<Side>(), std::pair(std::string("skirmish"), Side::Left));
}

TEST_F(SettingsTest, ANewSettingNeedsOnlyItsDeclaration) {
    Settings::Load();
    EXPECT_TRUE(NewSetting);
    NewSetting = false;
    Settings::Save();
    // Makes the value in memory differ from the saved one. Without this the check below would pass
    // even if Load did nothing.
    NewSetting = true;
    Settings::Load();
    EXPECT_FALSE(NewSetting);
}

TEST_F(SettingsTest, UsesTheDefaultForAChoiceOfALaterVersion) {
    // Neither 3 as a distance unit nor 0 as a banking intensity is a known choice, so both give
    // way to the default. The radar type 2 is known and must be kept, which shows that the check
    // is made for each setting.
    EnvPlayerPrefs::SetInt("settings.distanceUnit", 3);
    EnvPlayerPrefs::SetInt("settings.bankingIntensity", 0);
    EnvPlayerPrefs::SetInt("settings.radarType", 2);
    Settings::Load();
    EXPECT_EQ(Settings::DistanceUnit, DistanceUnit::Metric);
    EXPECT_EQ(Settings::BankingIntensity, BankingIntensity::Medium);
    EXPECT_EQ(Settings::RadarType, RadarType::FullMap);
}

TEST_F(SettingsTest, KeepsWhatWasSaved) {
    // A stored 2 does not count as on, although the default for sounds is on.
    EnvPlayerPrefs::SetInt("settings.soundsOn", 2);
    Settings::Load();
    EXPECT_FALSE(Settings::SoundsOn);
    Settings::RadarType = RadarType::FullMap;
    Settings::GraphicsLevel = 1;
    Settings::Save();
    // Changed but not saved, so the next Load has to bring back 1.
    Settings::GraphicsLevel = 2;
    Settings::Load();
    EXPECT_EQ(Settings::RadarType, RadarType::FullMap);
    EXPECT_EQ(Settings::GraphicsLevel, 1);
    EXPECT_EQ(store.GetInt("QV.Production.settings.radarType"), 2);

    // The newest world becomes the current one. Its store is empty, so Load yields the default
    // instead of the level saved in the first world.
    Engine::World other;
    Settings::Load();
    EXPECT_EQ(Settings::GraphicsLevel, -1);
}
