#include "engine/world/ProgramFolders.h"

#include <gtest/gtest.h>

TEST(ProgramFoldersTest, OnlyOneProgramCanClaimAFolder) {
    std::string name = (std::filesystem::temp_directory_path() / "claimed-XXXXXX").string();
    const std::filesystem::path folder = mkdtemp(name.data());
    EXPECT_TRUE(Engine::ClaimFolder(folder / "ann"));
    EXPECT_FALSE(Engine::ClaimFolder(folder / "ann"));
    EXPECT_TRUE(Engine::ClaimFolder(folder / "ben"));
    std::filesystem::remove_all(folder);
}

TEST(ProgramFoldersTest, DetectsFoldersThatCannotBeWrittenTo) {
    std::string name = (std::filesystem::temp_directory_path() / "written-XXXXXX").string();
    const std::filesystem::path folder = mkdtemp(name.data());
    EXPECT_TRUE(Engine::CanWriteTo(folder / "new" / "one"));
    // Fails even for root, who may write everywhere.
    EXPECT_FALSE(Engine::CanWriteTo("/proc/nowhere"));
    std::filesystem::remove_all(folder);
}
