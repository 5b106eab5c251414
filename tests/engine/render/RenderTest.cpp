#include <gtest/gtest.h>

#include "engine/render/Frame.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Lighting.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Quality.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
struct RenderTest : testing::Test {
    World world{{.content = "content"}};
    GraphicsDevice& device = GraphicsDevice::OpenOffscreen(world, 64, 48);

    Picture Frame() {
        world.RunFrame(1.0 / 60);
        return TakeScreenshot();
    }
};

TEST_F(RenderTest, PaintsAList) {
    PaintList list;
    auto box = [&](Rect area, uint32_t color) {
        auto first = uint32_t(list.vertices.size());
        list.vertices.push_back({{area.x, area.y}, {0, 0}, color});
        list.vertices.push_back({{area.x, area.Top()}, {0, 1}, color});
        list.vertices.push_back({{area.Right(), area.Top()}, {1, 1}, color});
        list.vertices.push_back({{area.Right(), area.y}, {1, 0}, color});
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) list.indices.push_back(first + corner);
    };
    box({0, 0, 64, 48}, 0xFF0000FF);
    list.commands.push_back({.firstIndex = 0, .indexCount = 6, .clip = {0, 0, 64, 24}});
    auto drawing = device.OnDrawInterface.Subscribe([&] { device.Paint(list); });
    Picture picture = Frame();
    EXPECT_EQ(picture.At(5, 5), 0xFF0000FFu);
    EXPECT_EQ(picture.At(5, 30), 0xFF000000u);
}
}  // namespace
