/*
 * Renders a complete island scene offscreen at two quality levels and checks it with rough tests
 * instead of stored pictures: a blue sky, a visible jet and an empty log. The log spans both
 * levels, so a single message from either one fails the test.
 */
#include "showroom/Island.h"

#include <gtest/gtest.h>

#include "engine/render/GraphicsDevice.h"

using namespace Engine;

namespace {
// Holds only a reference, so the string must outlive the sink. The test declares its string before
// the world for this reason.
struct KeepLog final : LogSink {
    std::string& text;
    explicit KeepLog(std::string& text) : text(text) {}
    void Write(LogLevel, std::string_view message) override { text.append(message).append("\n"); }
};

/// Draws ground, sea, sky, jets, particles and trails together, with the shaders of every quality level. To save the
/// pictures, set ISLAND_PICTURES to a folder.
TEST(IslandTest, DrawsAPlausiblePictureInEveryQuality) {
    std::string log;
    World world({.content = "content"});
    world.SetSink(std::make_unique<KeepLog>(log));
    GraphicsDevice::OpenOffscreen(world, 320, 180);
    IslandScene::Island island = IslandScene::Build({.groundPicture = 512, .skySide = 64});
    for (int level : {0, 2}) {
        Quality::Current().SetLevel(level);
        for (int i = 0; i < 12; ++i) {
            IslandScene::Fly(island, 62 + float(i) / 60);
            world.RunFrame(1.0 / 60);
        }
        Picture picture = TakeScreenshot();
        if (const char* folder = std::getenv("ISLAND_PICTURES")) {
            EXPECT_TRUE(
                SavePicture(picture, std::filesystem::path(folder) / ("level-" + std::to_string(level) + ".png")));
        }

        Color sky = UnpackColor(picture.At(160, 175));
        EXPECT_GT(sky.b, sky.r + 0.2f) << "the sky is blue";
        Vector3 jet = island.camera->WorldToViewport(island.jet.root->Position());
        island.jet.root->SetActive(false);
        // Zero time passes, so the two pictures differ by the missing jet and not by movement. The
        // jet is switched on again afterwards for the next level.
        world.RunFrame(0);
        Picture without = TakeScreenshot();
        island.jet.root->SetActive(true);
        int x = int(jet.x * 320), y = int(jet.y * 180);
        EXPECT_NE(picture.At(x, y), without.At(x, y)) << "the jet is visible";
    }
    EXPECT_EQ(log, "");
}
}  // namespace
