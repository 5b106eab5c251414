#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/generate/KeptPictures.h"
#include "engine/world/World.h"

using namespace Engine;

TEST(KeptPicturesTest, PaintsOnceUnlessTheFileIsDamaged) {
    std::string name = (std::filesystem::temp_directory_path() / "pictures-XXXXXX").string();
    const std::filesystem::path data = mkdtemp(name.data());
    int painted = 0;
    Picture drawing(3, 2, 0xFF102030);
    drawing.At(2, 1) = 7;
    const auto paint = [&] {
        ++painted;
        std::this_thread::sleep_for(std::chrono::milliseconds(60));
        return drawing;
    };
    const auto get = [&](const char* source) {
        World world{{.data = data}};
        return KeptPictures().Get(source, paint);
    };

    const auto holiday = data / "pictures" / "2024 holiday", older = data / "pictures" / "-46396";
    for (auto& folder : {holiday, older}) std::filesystem::create_directories(folder);
    EXPECT_EQ(get("sky"), drawing);
    EXPECT_EQ(get("sky"), drawing);
    EXPECT_TRUE(std::filesystem::exists(holiday));
    EXPECT_FALSE(std::filesystem::exists(older));
    EXPECT_EQ(painted, 1);
    EXPECT_EQ(get("jet"), drawing);
    EXPECT_EQ(painted, 2);

    for (auto& file : std::filesystem::recursive_directory_iterator(data)) {
        if (file.is_regular_file()) std::filesystem::resize_file(file, 20);
    }
    EXPECT_EQ(get("sky"), drawing);
    EXPECT_EQ(painted, 3);

    // Painted ahead it is there without the one who asks for it, and kept as well.
    {
        World world{{.data = data, .realTime = true}};
        std::atomic_flag begun;
        KeptPictures().PaintAhead("land", [&] {
            begun.test_and_set();
            begun.notify_all();
            return paint();
        });
        begun.wait(false);
        EXPECT_EQ(KeptPictures().Get("land", [] { return Picture(1, 1); }), drawing);
    }
    EXPECT_EQ(get("land"), drawing);
    EXPECT_EQ(painted, 4);
    std::filesystem::remove_all(data);
}
