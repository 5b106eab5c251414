/*
 * Checks how player accounts are stored in one folder per account and how the single account file
 * of older versions is imported. The fixture works on real files below the world's data folder.
 * Opening a storage is what triggers the import, so the tests write the old file first, then call
 * Open and look at the resulting files, accounts or failure counts.
 */
#include "platform/core/account/AccountManagerStorage.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;

namespace {

struct AccountStorageTest : testing::Test {
    Engine::World world;
    // Initialised from world, so it must stay declared after it.
    const std::filesystem::path root = world.Options().data / "platform";
    PlatformMetrics metrics{{}, Support::QuietLogger()};

    AccountStorageTest() { std::filesystem::create_directories(root); }
    AccountManagerStorage Open() { return {root, Support::QuietLogger(), metrics}; }
    void Write(const std::string& name, const std::string& text) { Engine::ReplaceFile(root / name, text); }
    // Returns "none" for a file that can't be read, which lets a test expect that a file is gone.
    std::string Read(const std::string& name) { return Engine::ReadFile(root / name).value_or("none"); }
};

}  // namespace

TEST_F(AccountStorageTest, ImportsTheAccountOfOlderVersionsOnce) {
    const std::string legacy = "platform_account_manager.json";
    Write(legacy, R"({"id": "a", "securityToken": "old"})");
    Write("platform_dummy_provider.json", R"({"Id": "me"})");
    EXPECT_EQ(Open().Load("a")->SecurityToken, "old");
    EXPECT_EQ(Read(legacy), "none");
    EXPECT_THAT(Read(legacy + "_backup"), testing::HasSubstr("old"));
    EXPECT_EQ(Read("AccountManager/a/platform_dummy_provider.json"), R"({"Id": "me"})");

    // Neither the imported account nor the backup is ever overwritten.
    Write(legacy, R"({"id": "a", "securityToken": "other"})");
    // The account is already stored, so this second import is skipped and the new legacy file
    // stays where it is.
    EXPECT_EQ(Open().Load("a")->SecurityToken, "old");
    EXPECT_THAT(Read(legacy + "_backup"), testing::HasSubstr("old"));
    EXPECT_THAT(Read(legacy), testing::HasSubstr("other"));
}

TEST_F(AccountStorageTest, RefusesPathsOutsideOfItsFolder) {
    for (const char* id : {"../../x", "..", "", "  ", "a/b"}) {
        // Offers the same id through the import too, so that neither Open nor Save may create an
        // account for it.
        Write("platform_account_manager.json", Engine::JsonText({{"id", id}}));
        const AccountManagerStorage storage = Open();
        PlayerAccount account;
        account.Id = id;
        // Save ignores such an id without throwing, whereas DummyProviderPersistence throws.
        storage.Save(account);
        EXPECT_FALSE(storage.Load(id)) << id;
        EXPECT_THROW(storage.DummyProviderPersistence(id), std::invalid_argument) << id;
        EXPECT_TRUE(storage.ListStoredAccountsIdentifiers().empty()) << id;
    }
}

TEST_F(AccountStorageTest, CountsWhyAnOlderAccountWasNotImported) {
    for (const auto& [content, step] :
         {std::pair("null", "null_account_data"), {"{}", "empty_account_id"}, {"{", "parse_legacy_account_file"}}) {
        Write("platform_account_manager.json", content);
        Open();
        // The rounds share one metrics object, so finding a single point each time relies on Take
        // removing the points of the round before.
        const auto counted =
            metrics.GetInstrument("harrowen.platform.sdk.account_manager.legacy_storage_migration_failures")->Take();
        ASSERT_EQ(counted->DataPoints.size(), 1u) << content;
        EXPECT_EQ(counted->DataPoints[0].Attributes.at("step"), step) << content;
    }
}

TEST_F(AccountStorageTest, RenamesADamagedFile) {
    const AccountManagerStorage storage = Open();
    PlayerAccount account;
    account.Id = "a";
    storage.Save(account);
    // Cuts the JSON off in the middle of a key, as an interrupted write would.
    Write("AccountManager/a/platform_account_manager.json", R"({"id": "a", "securityTo)");
    EXPECT_FALSE(storage.Load("a"));
    // Load has already moved the damaged file aside, so saving again doesn't destroy its content.
    storage.Save(account);
    EXPECT_TRUE(storage.Load("a"));
    EXPECT_THAT(Read("AccountManager/a/platform_account_manager.json.damaged"), testing::HasSubstr("securityTo"));
}
