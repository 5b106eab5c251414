/*
 * Saves pictures under names derived from their addresses and checks both the resulting path and
 * the stored bytes. The cases share one folder and run in order, so the second jet.gif meets the
 * first and becomes "jet (2).gif".
 */
#include "libs/html/ui/SavedPictures.h"

#include <cstdlib>

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "support/TemporaryFolder.h"

namespace Html {
namespace {

TEST(SavedPicturesTest, AreSavedToTheDownloadsFolderWithoutOverwriting) {
    const Support::TemporaryFolder home;
    const std::filesystem::path downloads = home / "Mis descargas";
    Engine::ReplaceFile(home / "user-dirs.dirs", "# XDG\nXDG_DOWNLOAD_DIR=\"" + downloads.string() + "\"\n");
    // An inherited variable could take the place of the file written above.
    unsetenv("XDG_DOWNLOAD_DIR");
    setenv("XDG_CONFIG_HOME", home.path.c_str(), 1);
    // Each row holds the picture's first bytes, its address and the expected name. In the third
    // row the decoded slashes become underscores, the leading dots go, and .png is added.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"GIF89a", "https://a.com/x/jet.gif?size=2", "jet.gif"},
        {"GIF87a", "jet.gif", "jet (2).gif"},
        {"\x89PNG", "https://a.com/..%2F..%2F.bashrc", "_.._.bashrc.png"},
        {"\xFF\xD8", "https://a.com/Photo.JPEG#top", "Photo.JPEG"},
        {"\x89PNG", "data:image/png;base64,AAAA/evil.sh", "image.png"},
    };
    for (auto [picture, address, name] : cases) {
        EXPECT_EQ(SaveDownload(picture, address), downloads / name);
        EXPECT_EQ(Engine::ReadFile(downloads / name), picture);
    }
    setenv("XDG_DOWNLOAD_DIR", (home / "user-dirs.dirs").c_str(), 1);
    EXPECT_THROW(SaveDownload("GIF89a", "jet.gif"), std::system_error) << "the configured path is a file, not a folder";
    unsetenv("XDG_DOWNLOAD_DIR");
    unsetenv("XDG_CONFIG_HOME");
}

}  // namespace
}  // namespace Html
