/*
 * Checks how FilePersistency keeps objects as JSON in the files of a folder, or in a single file
 * if it was given that file's path. A missing file reads as empty, while a damaged one throws and
 * its content is kept under a second name. Names that lead out of the folder are refused.
 */
#include "libs/persistence/FilePersistency.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/world/World.h"

using Harrowen::FilePersistency;

namespace {
struct Account {
    std::string id;
    int level = 0;

    void Describe(Engine::Fields& fields) { fields("id", id)("level", level); }
};

// The order of the members matters: folder is taken from the world, and store from folder.
struct FilePersistencyTest : testing::Test {
    Engine::World world;
    std::filesystem::path folder = world.Options().data;
    FilePersistency store{folder.string()};
};
}  // namespace

TEST_F(FilePersistencyTest, ReadsBackWhatItWrote) {
    EXPECT_FALSE(store.Read<Account>("auth.json"));
    EXPECT_FALSE(store.Read<Account>()) << "the path is a folder, which can't be read as an object";
    store.Write("auth.json", Account{"é1", 3});
    store.Write("auth.json", Account{"é1", 4});
    EXPECT_EQ(store.Read<Account>("auth.json")->level, 4);
    FilePersistency file((folder / "auth.json").string());
    EXPECT_EQ(file.Read<Account>()->id, "é1");
    EXPECT_EQ(std::filesystem::status(folder / "auth.json").permissions(), std::filesystem::perms(0600));

    // Without a name, Delete concerns the store's own path, and a folder must survive that. The
    // file is deleted twice below, since a missing file is no error.
    store.Delete();
    EXPECT_TRUE(std::filesystem::exists(folder));
    file.Delete();
    file.Delete();
    EXPECT_FALSE(file.Read<Account>());
}

TEST_F(FilePersistencyTest, ReportsDamagedFilesAndKeepsThem) {
    Engine::ReplaceFile(folder / "auth.json", R"({"id": "1", "lev)");
    EXPECT_THROW(store.Read<Account>("auth.json"), Engine::JsonError);
    // If this returned nothing instead, the caller would take the account for a new one.
    EXPECT_THROW(store.Read<Account>("auth.json"), Engine::JsonError);
    store.Write("auth.json", Account{"2"});
    EXPECT_EQ(Engine::ReadFile(folder / "auth.json.damaged"), R"({"id": "1", "lev)");
}

TEST_F(FilePersistencyTest, NeverOverwritesTheTargetOfALink) {
    Engine::ReplaceFile(folder / "letter.txt", "precious");
    // Saving the damaged content through this link would overwrite the letter, so the link itself
    // has to be replaced.
    std::filesystem::create_symlink(folder / "letter.txt", folder / "auth.json.damaged");
    Engine::ReplaceFile(folder / "auth.json", "no JSON");
    EXPECT_THROW(store.Read<Account>("auth.json"), Engine::JsonError);
    EXPECT_EQ(Engine::ReadFile(folder / "letter.txt"), "precious");
    EXPECT_EQ(Engine::ReadFile(folder / "auth.json.damaged"), "no JSON");
}

TEST_F(FilePersistencyTest, RefusesPathsOutsideOfItsFolder) {
    EXPECT_THROW(FilePersistency(""), Harrowen::InvalidFilePersistencyParametersException);
    EXPECT_THROW(FilePersistency(std::string("a\0b", 3)), Harrowen::InvalidFilePersistencyParametersException);
    // The name a/../../b starts harmlessly, enters a, leaves it and then leaves the folder too.
    for (const char* name : {"../auth.json", "a/../../b", "/etc/passwd", "", ".."}) {
        EXPECT_THROW(store.Write(name, Account()), std::invalid_argument) << name;
    }
    EXPECT_THROW(store.Write("missing/auth.json", Account()), std::system_error);
}
