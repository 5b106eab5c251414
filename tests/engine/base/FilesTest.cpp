/*
 * Checks the replacing of files, the preferences, the zip archives and the search for kept files
 * on a real file system. The fixture gives each test a temporary folder of its own, and its two
 * aliases merely sort the tests into suites. Failing file and zip calls throw, while Preferences
 * logs the problem and returns false from Save. Several tests count the folder's entries at the
 * end, to prove that no temporary file is left.
 */
#include "engine/base/Files.h"

#include <fstream>

#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include "engine/base/KeptFiles.h"
#include "engine/base/Log.h"
#include "engine/base/Preferences.h"
#include "engine/base/Zip.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
namespace fs = std::filesystem;

// Shared by the whole test program, so a test that clears it must set it again.
static bool driveHasPermissions = true;

/// Replaces the system's function, to imitate drives without permissions.
extern "C" int fchmod(int file, mode_t permissions) noexcept {
    // Asks the kernel directly, because calling fchmod here would call this function again.
    if (driveHasPermissions) return int(::syscall(SYS_fchmod, file, permissions));
    errno = EPERM;
    return -1;
}

namespace {
class FilesTest : public testing::Test {
protected:
    // Counts folders as well as files, but does not look inside them.
    size_t FileCount() const { return size_t(std::distance(fs::directory_iterator(folder), {})); }

    const Support::TemporaryFolder folder;
};
using Files = FilesTest;
using PreferencesFile = FilesTest;

// Counts the log lines of the current thread while it exists and then puts the previous sink back.
// It must therefore be destroyed on the thread that created it.
class SilentLog : public LogSink {
public:
    SilentLog() : before(SetThreadLogSink(this)) {}
    ~SilentLog() override { SetThreadLogSink(before); }
    void Write(LogLevel, std::string_view) override { ++lines; }
    int lines = 0;

private:
    LogSink* before;
};
}  // namespace

TEST_F(Files, ReplacesTheWholeFileOrLeavesIt) {
    fs::path file = folder / "account";
    // A missing file is an expected case and gives an empty optional; a path that cannot be read
    // as a file throws.
    EXPECT_FALSE(ReadFile(file));
    EXPECT_THROW(ReadFile(folder), std::system_error);

    std::string big(100'000, 'x');
    ReplaceFile(file, big);
    EXPECT_EQ(ReadFile(file), big);
    ReplaceFile(file, std::string_view("a\0b", 3), PrivateFile);
    EXPECT_EQ(ReadFile(file), std::string("a\0b", 3));
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);

    fs::create_directories(folder / "taken/inside");
    EXPECT_THROW(ReplaceFile(folder / "taken", "x"), std::system_error);
    EXPECT_THROW(ReplaceFile(folder / "missing/file", "x"), std::system_error);
    {
        // Three replacements of one file are open at once, so they must not share a temporary
        // file. The last commit wins, here that of first, and givenUp vanishes without a commit.
        FileReplacement first(file), second(file), givenUp(file);
        first.Write("one");
        second.Write("two");
        second.Commit();
        first.Commit();
        EXPECT_EQ(ReadFile(file), "one");
    }
    // The two entries are the account file and the folder named taken.
    EXPECT_EQ(FileCount(), 2u) << "no temporary file is left";
}

TEST_F(Files, RemovesTemporaryFilesOfAKilledWriter) {
    for (int i = 0; i < 3; ++i) {
        if (pid_t child = fork()) {
            waitpid(child, nullptr, 0);
        } else {
            FileReplacement replacement(folder / "account");
            replacement.Write("half of it");
            // Ends the child without running destructors, so the unfinished replacement cannot
            // clean up after itself, just as if the process had been killed.
            _exit(0);
        }
    }
    ReplaceFile(folder / "account", "whole");
    EXPECT_EQ(ReadFile(folder / "account"), "whole");
    EXPECT_EQ(FileCount(), 1u);
}

TEST_F(Files, CanBeReplacedOnDrivesWithoutPermissions) {
    driveHasPermissions = false;
    // Setting the private permissions fails with EPERM now, yet the content has to be saved.
    EXPECT_NO_THROW(ReplaceFile(folder / "account", "saved", PrivateFile));
    driveHasPermissions = true;
    EXPECT_EQ(ReadFile(folder / "account"), "saved");
    EXPECT_EQ(FileCount(), 1u);
}

TEST_F(Files, AreNotWrittenToAFileOfSomebodyElse) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can create files with other owners";
    constexpr uid_t Root = 0, Player = 1234, Stranger = 1235;
    const fs::path trap = folder / "account.new";
    std::ofstream(trap) << "";
    // Everybody may write to the folder and the file, so permissions alone would not stop the
    // player. The foreign owner has to be the reason for the refusal.
    for (const fs::path& path : {folder.path, trap}) {
        fs::permissions(path, fs::perms::all);
        ASSERT_EQ(::chown(path.c_str(), Stranger, Stranger), 0);
    }
    // Changes only the effective user, so that the process can become root again below.
    ASSERT_EQ(::seteuid(Player), 0);
    EXPECT_THROW(ReplaceFile(folder / "account", "secret", PrivateFile), std::system_error);
    ASSERT_EQ(::seteuid(Root), 0);
    EXPECT_FALSE(ReadFile(folder / "account"));
}

TEST_F(PreferencesFile, KeepsTypedValues) {
    fs::path file = folder / "data/preferences.json";
    {
        Preferences preferences(file);
        preferences.SetInt("count", 3);
        preferences.SetFloat("volume", 1.0f);
        // JSON has no way to write NaN, and this value must not make the whole file unreadable.
        preferences.SetFloat("broken", std::numeric_limits<float>::quiet_NaN());
        preferences.SetString("name", "Ünal \"Z\"\n");
        preferences.SetString("digits", "17");
        preferences.SetInt("gone", 1);
        preferences.Delete("gone");
        EXPECT_TRUE(preferences.Save());
        // Set after the last Save, so it reaches the file only because the destructor saves too.
        preferences.SetInt("late", 5);
    }
    Preferences preferences(file);
    EXPECT_EQ(preferences.GetInt("count"), 3);
    EXPECT_EQ(preferences.GetFloat("volume", 0.5f), 1.0f);
    EXPECT_EQ(preferences.GetString("name"), "Ünal \"Z\"\n");
    EXPECT_EQ(preferences.GetInt("digits", -1), -1) << "it is stored as text";
    EXPECT_EQ(preferences.GetInt("late"), 5);
    EXPECT_FALSE(preferences.Has("gone"));
    EXPECT_EQ(preferences.GetString("gone", "none"), "none");

    preferences.DeleteAll();
    preferences.Save();
    EXPECT_FALSE(Preferences(file).Has("count"));
}

TEST_F(PreferencesFile, RenamesADamagedFileAndStartsEmpty) {
    fs::path file = folder / "preferences.json";
    // The closing brace is missing, so parsing fails. The content must survive under the new name
    // instead of being overwritten by the next save.
    std::ofstream(file) << "{\"count\": 3";
    SilentLog log;
    Preferences preferences(file);
    EXPECT_EQ(log.lines, 1);
    EXPECT_FALSE(preferences.Has("count"));
    EXPECT_EQ(ReadFile(folder / "preferences.json.damaged"), "{\"count\": 3");
}

TEST_F(PreferencesFile, ReportsIfSavingFails) {
    // A file stands where the data folder would have to be created. Once it is removed, the second
    // Save succeeds, as the values are still in memory.
    std::ofstream(folder / "occupied") << "a file, not a folder";
    SilentLog log;
    Preferences preferences(folder / "occupied/preferences.json");
    preferences.SetInt("count", 3);
    EXPECT_FALSE(preferences.Save());
    fs::remove(folder / "occupied");
    EXPECT_TRUE(preferences.Save());

    Preferences nobodys("/dev/null/preferences.json");
    nobodys.SetInt("count", 3);
    const int before = log.lines;
    EXPECT_TRUE(nobodys.Save());
    EXPECT_EQ(log.lines, before) << "servers use /dev/null as their data folder; saving nothing there is no error";
}

TEST_F(Files, ZipsAFolder) {
    fs::create_directories(folder / "chunk/more");
    std::string picture(10'000, 'p');
    ReplaceFile(folder / "chunk/0001_rgb.jpg", picture);
    ReplaceFile(folder / "chunk/more/b", "");
    fs::path archive = folder / "chunk.zip";
    // ZipFolder must replace this file, which is no archive, rather than try to extend it.
    ReplaceFile(archive, "an older file");
    ZipFolder(folder / "chunk", archive);
    EXPECT_LT(fs::file_size(archive), 1000u) << "the content is compressed";

    // Reads the archive with libzip itself, including its consistency checks, so that the result
    // does not depend on ReadZip alone.
    zip_t* zip = zip_open(archive.c_str(), ZIP_CHECKCONS | ZIP_RDONLY, nullptr);
    ASSERT_TRUE(zip);
    // Only the two files count: the folder named more gets no entry of its own, and names are
    // relative to chunk.
    EXPECT_EQ(zip_get_num_entries(zip, 0), 2);
    EXPECT_GE(zip_name_locate(zip, "more/b", 0), 0);
    std::string read(picture.size(), '\0');
    zip_file_t* file = zip_fopen(zip, "0001_rgb.jpg", 0);
    ASSERT_TRUE(file);
    EXPECT_EQ(zip_fread(file, read.data(), read.size()), int64_t(read.size()));
    EXPECT_EQ(read, picture);
    zip_fclose(file);
    zip_discard(zip);
    const std::string content = *ReadFile(archive);
    EXPECT_EQ(ReadZip(content, 1 << 20).at("0001_rgb.jpg"), picture);
    // The limit applies to the unpacked size: 9,999 is too little for 10,000 bytes, although the
    // archive has fewer than 1,000.
    EXPECT_THROW(ReadZip(content, picture.size() - 1), std::runtime_error) << "the content exceeds the limit";
    // A zip archive keeps its directory at the end, which is cut off here.
    EXPECT_THROW(ReadZip(content.substr(0, content.size() / 2), 1 << 20), std::runtime_error);

    // The source is missing here and the target's folder in the next call. The first failure must
    // not leave an archive, as the last line of this test checks.
    EXPECT_ANY_THROW(ZipFolder(folder / "missing", folder / "missing.zip"));
    EXPECT_ANY_THROW(ZipFolder(folder / "chunk", folder / "missing/chunk.zip"));
    fs::create_directory(folder / "empty");
    ZipFolder(folder / "empty", archive);
    zip = zip_open(archive.c_str(), ZIP_CHECKCONS | ZIP_RDONLY, nullptr);
    ASSERT_TRUE(zip) << "an empty folder makes a valid archive";
    EXPECT_EQ(zip_get_num_entries(zip, 0), 0);
    zip_discard(zip);
    EXPECT_TRUE(ReadZip(*ReadFile(archive), 0).empty());
    EXPECT_FALSE(fs::exists(folder / "missing.zip"));
}

TEST_F(Files, FindsOnlyFilesWithTheGamesOwnNames) {
    // These names come close but differ in length, in their ending or by the letter g, which is no
    // hexadecimal digit.
    const std::string sum(40, 'a'),
        others[] = {"letter.txt",         "123",        "2024-05-17",     std::string(39, 'a'),
                    std::string(41, 'a'), sum + ".jpg", sum + ".pcm.bak", std::string(40, 'g')};
    for (const std::string& name : others) ReplaceFile(folder / name, "precious");
    // This name and the next would fit, but they belong to a folder and a link, not to regular
    // files.
    fs::create_directory(folder / std::string(40, 'b'));
    fs::create_symlink(folder / "letter.txt", folder / std::string(40, 'c'));
    fs::create_directory_symlink(folder, folder / "link");
    EXPECT_TRUE(FindKeptFiles(folder, 40).empty());

    // A number after a hyphen and an ending of .new, with or without a number, still belong to a
    // kept file.
    const std::string own[] = {sum, sum + "-2", sum + ".new", sum + "-12.new3"};
    for (const std::string& name : own) ReplaceFile(folder / name, "x");
    EXPECT_EQ(FindKeptFiles(folder, 40).size(), std::size(own));
    // The link leads to the same folder with its four matches, but is not followed.
    EXPECT_TRUE(FindKeptFiles(folder / "link", 40).empty());
    EXPECT_TRUE(FindKeptFiles(folder / "missing", 40).empty());
    ReplaceFile(folder / (sum + ".pcm"), "x");
    // With an extension given, the four names without it no longer match, and neither does the one
    // ending in .pcm.bak.
    EXPECT_EQ(FindKeptFiles(folder, 40, ".pcm"), std::vector{folder / (sum + ".pcm")});
}
