/*
 * Checks that painted pictures are kept on disk and painted again only if their file is unusable.
 * A counter in the painter tells whether a picture was painted or loaded.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/base/Files.h"
#include "engine/generate/KeptPictures.h"
#include "engine/world/World.h"
#include "support/TemporaryFolder.h"

using namespace Engine;

TEST(KeptPicturesTest, PaintsOnceUnlessTheFileIsDamaged) {
    const Support::TemporaryFolder data;
    int painted = 0;
    Picture drawing(3, 2, 0xFF102030);
    drawing.At(2, 1) = 7;
    const auto paint = [&] {
        ++painted;
        std::this_thread::sleep_for(std::chrono::milliseconds(60));
        return drawing;
    };
    // Opens a new world over the same folder for each call, so a picture can survive between calls
    // only on disk.
    const auto get = [&](const char* source) {
        World world{{.data = data}};
        return KeptPictures().Get(source, paint);
    };

    // Old folders of kept pictures are cleaned up, but a photo in a folder with a date as its name
    // has to survive.
    const auto photo = data / "pictures" / "2024-05-17" / "photo.jpg", older = data / "pictures" / "-46396";
    for (auto& file : {photo, older / std::string(40, 'a')}) {
        std::filesystem::create_directories(file.parent_path());
        ReplaceFile(file, "a picture");
    }
    EXPECT_EQ(get("sky"), drawing);
    EXPECT_EQ(get("sky"), drawing);
    EXPECT_EQ(ReadFile(photo), "a picture");
    EXPECT_FALSE(std::filesystem::exists(older));
    EXPECT_EQ(painted, 1);
    EXPECT_EQ(get("jet"), drawing);
    EXPECT_EQ(painted, 2);

    for (auto& file : std::filesystem::recursive_directory_iterator(data)) {
        // Cuts the kept files to 20 bytes. Get has to notice this and paint "sky" a third time.
        if (file.is_regular_file() && file.path() != photo) std::filesystem::resize_file(file, 20);
    }
    EXPECT_EQ(get("sky"), drawing);
    EXPECT_EQ(painted, 3);

    // Get returns the picture that PaintAhead has painted or is still painting. It is stored on disk as well.
    {
        World world{{.data = data, .realTime = true}};
        std::atomic_flag begun;
        KeptPictures().PaintAhead("land", [&] {
            begun.test_and_set();
            begun.notify_all();
            return paint();
        });
        // Blocks until the painter has begun. It then sleeps for 60 milliseconds, so Get usually
        // arrives during the painting and has to wait for that result instead of calling its own
        // painter, which would return a 1 by 1 picture.
        begun.wait(false);
        EXPECT_EQ(KeptPictures().Get("land", [] { return Picture(1, 1); }), drawing);
    }
    EXPECT_EQ(get("land"), drawing);
    EXPECT_EQ(painted, 4);
}
