#include "engine/world/ProgramFolders.h"

#include <gtest/gtest.h>

TEST(ProgramFoldersTest, OneProgramClaimsAFolder) {
    std::string name = (std::filesystem::temp_directory_path() / "claimed-XXXXXX").string();
    const std::filesystem::path folder = mkdtemp(name.data());
    EXPECT_TRUE(Engine::ClaimFolder(folder / "ann"));
    EXPECT_FALSE(Engine::ClaimFolder(folder / "ann"));
    EXPECT_TRUE(Engine::ClaimFolder(folder / "ben"));
    std::filesystem::remove_all(folder);
}
