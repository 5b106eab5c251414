/*
 * Checks that a folder can't be claimed twice and that write access is told apart correctly.
 */
#include "engine/world/ProgramFolders.h"

#include <gtest/gtest.h>

#include "support/TemporaryFolder.h"

TEST(ProgramFoldersTest, OnlyOneProgramCanClaimAFolder) {
    const Support::TemporaryFolder folder;
    EXPECT_TRUE(Engine::ClaimFolder(folder / "ann"));
    EXPECT_FALSE(Engine::ClaimFolder(folder / "ann"));
    EXPECT_TRUE(Engine::ClaimFolder(folder / "ben"));
}

TEST(ProgramFoldersTest, DetectsFoldersThatCannotBeWrittenTo) {
    const Support::TemporaryFolder folder;
    // Neither folder exists yet, so missing parents must not count as a failure.
    EXPECT_TRUE(Engine::CanWriteTo(folder / "new" / "one"));
    // Fails even for root, who may write everywhere.
    EXPECT_FALSE(Engine::CanWriteTo("/proc/nowhere"));
}
