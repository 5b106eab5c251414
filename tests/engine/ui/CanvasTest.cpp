/*
 * Tests how canvases, groups and masks turn a tree of entities into draw data, and how pointers
 * find their targets in it. The fixture sets the screen size and owns the World in which the
 * helpers create entities. A test builds canvases with NewCanvas, fills them with Square and reads
 * the result of InterfaceTree::Paint, or of PaintScene for canvases in the scene.
 * InterfaceRaycaster then tells what lies under a point.
 */
#include "engine/ui/Canvas.h"

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
class CanvasTest : public testing::Test {
protected:
    CanvasTest() { Screen::Current().SetSize({1920, 1080}); }

    /// Adds a square of 100 × 100 units at the lower left corner of its parent.
    static Image& Square(Entity& parent, Color color) {
        Image& image = Entity::Create("Square", &parent).Add<Image>();
        image.GetRect().Dock(Side::BottomLeft, {100, 100});
        image.SetColor(color);
        return image;
    }
    Entity& NewCanvas(int order, Entity* parent = nullptr) {
        Entity& entity = Entity::Create("Canvas", parent);
        entity.Add<Canvas>().SetSortingOrder(order);
        return entity;
    }
    /// Returns the red values of all that is drawn, from back to front.
    std::string Painted() {
        std::string all;
        auto& vertices = InterfaceTree::Of(world).Paint().vertices;
        // A square gives four vertices, so the first of them stands for it. The lowest byte of the
        // packed color is red; the highest is alpha, which GroupsFadeAndMasksClip reads.
        for (size_t i = 0; i < vertices.size(); i += 4) all += std::to_string(vertices[i].color & 255) + " ";
        return all;
    }
    // Dividing by 255 makes the byte that Painted reads equal to the value: Red(3) is painted as
    // 3.
    static Color Red(int value) { return {float(value) / 255, 0, 0, 1}; }

    World world;
};
}  // namespace

TEST_F(CanvasTest, DrawsInOrderAndSkipsInactiveEntities) {
    Entity& top = NewCanvas(5);
    Entity& low = NewCanvas(1);
    Entity& equal = NewCanvas(1);
    Square(top, Red(1));
    Image& second = Square(low, Red(2));
    Square(low, Red(3));
    Square(equal, Red(4));
    // The two canvases of order 1 keep the order in which they were created, so 2 and 3 come
    // before 4.
    EXPECT_EQ(Painted(), "2 3 4 1 ");
    second.Owner().SetAsLastSibling();
    top.Get<Canvas>()->SetSortingOrder(0);
    EXPECT_EQ(Painted(), "1 3 2 4 ");
    low.Get<Canvas>()->SetEnabled(false);
    EXPECT_TRUE(second.Owner().ActiveInHierarchy());
    EXPECT_EQ(Painted(), "1 4 ");
    low.Get<Canvas>()->SetEnabled(true);
    second.Owner().SetActive(false);
    EXPECT_EQ(Painted(), "1 3 4 ");

    // A nested canvas is drawn with its parent until it overrides the sorting.
    Entity& inner = NewCanvas(-1, &top);
    Square(inner, Red(5));
    // The order -1 of the nested canvas has no effect yet, so 5 follows its parent's own square.
    // Once it overrides, -1 sorts before the 0 of top.
    EXPECT_EQ(Painted(), "1 5 3 4 ");
    inner.Get<Canvas>()->SetOverridesSorting(true);
    EXPECT_EQ(Painted(), "5 1 3 4 ");
}

/// Otherwise two edges of a dark layer over the whole screen would be too bright.
TEST_F(CanvasTest, EachTexelOfABoxCoversOnePixel) {
    Atlas atlas;
    for (const Rect& area : {Rect{0, 0, 1280, 720}, Rect{3, 4, 21, 8}}) {
        for (const float radius : {0.0f, 4.0f}) {
            BrushMesh mesh;
            Brush(area, 1, mesh, atlas, world).Draw(area, BoxShape{.radius = radius});
            ASSERT_FALSE(mesh.vertices.empty());
            for (size_t i = 0; i < mesh.vertices.size(); i += 4) {
                // Vertices i and i + 2 are opposite corners of a quad, so their difference is its
                // size in pixels and in texels. Absolute values allow for pieces whose texture
                // runs backwards.
                const auto &low = mesh.vertices[i], &high = mesh.vertices[i + 2];
                const Vector2 pixels = high.position - low.position, texels = high.uv - low.uv;
                EXPECT_EQ(low.position, (Vector2{std::round(low.position.x), std::round(low.position.y)}));
                // The middle repeats a single texel.
                if (texels.x != 0) EXPECT_EQ(std::abs(texels.x), pixels.x);
                if (texels.y != 0) EXPECT_EQ(std::abs(texels.y), pixels.y);
            }
        }
    }
}

TEST_F(CanvasTest, GroupsFadeAndMasksClip) {
    Entity& canvas = NewCanvas(0);
    auto& outer = canvas.Add<CanvasGroup>();
    Entity& panel = Entity::Create("Panel", &canvas);
    auto& inner = panel.Add<CanvasGroup>();
    RectTransform::Of(panel).Dock(Side::BottomLeft, {80, 60}, {20, 0});
    auto& mask = panel.Add<Mask>();
    Square(panel, Red(9));
    outer.SetAlpha(0.5f);
    inner.SetAlpha(0.5f);
    auto& tree = InterfaceTree::Of(world);
    // The alphas multiply: 0.5 × 0.5 × 255 = 63.75, which rounds to 64.
    EXPECT_EQ(tree.Paint().vertices[0].color >> 24, 64u);
    EXPECT_EQ(tree.Paint().commands[0].clip, (Rect{20, 0, 80, 60}));
    // The square reaches up to 100, but the panel that masks it ends at 60, so a pointer at 70
    // misses and one at 50 hits.
    EXPECT_EQ(InterfaceRaycaster::Top({30, 70}), nullptr);
    EXPECT_NE(InterfaceRaycaster::Top({30, 50}), nullptr);
    // The insets take 10 from the left and 20 from the top: x goes from 20 to 30, the width from
    // 80 to 70 and the height from 60 to 40.
    mask.SetInsets({10, 20, 0, 0});
    EXPECT_EQ(tree.Paint().commands[0].clip, (Rect{30, 0, 70, 40}));
    inner.SetIgnoresParentGroups(true);
    EXPECT_EQ(tree.Paint().vertices[0].color >> 24, 128u);
    inner.SetAlpha(0);
    EXPECT_TRUE(tree.Paint().vertices.empty());
    inner.SetBlocksRaycasts(false);
    EXPECT_EQ(InterfaceRaycaster::Top({40, 30}), nullptr);

    // A group above the canvas fades it as well.
    Entity& view = Entity::Create("View");
    view.Add<CanvasGroup>().SetAlpha(0.25f);
    Square(NewCanvas(1, &view), Red(1));
    // The square in the panel has alpha 0 and isn't drawn, so the first vertex belongs to the new
    // canvas although it sorts higher: 0.25 × 255 rounds to 64.
    EXPECT_EQ(tree.Paint().vertices[0].color >> 24, 64u);
}

TEST_F(CanvasTest, PointersFindTheTopMostTarget) {
    Entity& low = NewCanvas(0);
    Entity& high = NewCanvas(1);
    Image& behind = Square(low, Color::White);
    Image& front = Square(high, Color::White);
    auto at = InterfaceRaycaster::At({50, 50});
    // Hits come from front to back, the reverse of the drawing order.
    ASSERT_EQ(at.size(), 2u);
    EXPECT_EQ(at[0].entity, &front.Owner());
    EXPECT_EQ(at[1].canvas, low.Get<Canvas>());
    front.SetRaycastTarget(false);
    EXPECT_EQ(InterfaceRaycaster::Top({50, 50}), &behind.Owner());
    front.SetRaycastTarget(true);
    high.Get<Canvas>()->SetReceivesPointers(false);
    EXPECT_EQ(InterfaceRaycaster::Top({50, 50}), &behind.Owner());
}

TEST_F(CanvasTest, CanvasesInTheSceneAreDrawnByACamera) {
    Screen::Current().SetSize({1280, 720});
    Entity& eye = Entity::Create("Camera");
    auto& camera = eye.Add<Camera>();
    Entity& sign = Entity::Create("Sign");
    auto& canvas = sign.Add<Canvas>();
    canvas.SetMode(Canvas::Mode::World);
    canvas.SetSortingOrder(99);
    RectTransform::Of(sign).SetSize({200, 100});
    // 200 × 100 units at this scale make a sign of 2 × 1 around (1, 0, 10). Its lower left corner
    // is at (0, -0.5, 10), the point that the camera is asked for below.
    sign.SetLocalScale({0.01f, 0.01f, 0.01f});
    sign.SetPosition({1, 0, 10});
    Image& image = Square(sign, Color::White);

    auto& tree = InterfaceTree::Of(world);
    EXPECT_TRUE(tree.Paint().commands.empty());
    ASSERT_EQ(tree.PaintScene().commands.size(), 1u);
    const Matrix4& matrix = tree.PaintScene().matrices[size_t(tree.PaintScene().commands[0].matrix)];
    Vector2 corner = tree.PaintScene().vertices[0].position;
    EXPECT_EQ(corner, (Vector2{-100, -50}));
    // The vertices stay in the units of the canvas, and the command's matrix takes them to clip
    // space. That runs from -1 to 1 and a viewport from 0 to 1, hence seen * 2 - 1.
    Vector4 clip = matrix * Vector4{corner.x, corner.y, 0, 1};
    Vector3 seen = camera.WorldToViewport({0, -0.5f, 10});
    EXPECT_NEAR(clip.x / clip.w, seen.x * 2 - 1, 1e-4f);
    EXPECT_NEAR(clip.y / clip.w, seen.y * 2 - 1, 1e-4f);

    // The square fills the left half of the sign, from x = 0 to 1, so this is its middle. The
    // camera's picture may differ in size from the screen, so the result is scaled.
    Vector3 middle = camera.WorldToScreen({0.5f, 0, 10});
    Vector2 pixel{middle.x * 1280 / float(camera.Width()), middle.y * 720 / float(camera.Height())};
    EXPECT_EQ(InterfaceRaycaster::Top(pixel), &image.Owner());
    // A canvas on the screen covers the sign although its order 0 is lower than 99.
    Image& over = Square(NewCanvas(0), Color::White);
    over.GetRect().Fill();
    EXPECT_EQ(InterfaceRaycaster::Top(pixel), &over.Owner());
    over.Owner().SetActive(false);
    eye.SetRotation(Quaternion::Euler(0, 180, 0));
    EXPECT_EQ(InterfaceRaycaster::Top(pixel), nullptr);
    camera.SetEnabled(false);
    EXPECT_TRUE(tree.PaintScene().commands.empty());
}

TEST_F(CanvasTest, RedrawsOnlyWhatChanged) {
    class Counter : public Graphic {
    public:
        int drawn = 0;
        void OnDraw(Brush&) override { ++drawn; }
    };
    Entity& canvas = NewCanvas(0);
    auto& counter = Entity::Create("Counter", &canvas).Add<Counter>();
    Image& moving = Square(canvas, Color::White);
    auto& tree = InterfaceTree::Of(world);
    tree.Paint();
    uint32_t version = tree.Version();
    for (int i = 0; i < 10; ++i) {
        world.RunFrame();
        tree.Paint();
    }
    EXPECT_EQ(tree.Version(), version);
    // Counter draws no vertices, so the first vertex is the moving square's. It moves by 5 while
    // the counter isn't drawn again.
    moving.Owner().SetLocalPosition(moving.Owner().LocalPosition() + Vector3{5, 0, 0});
    EXPECT_EQ(tree.Paint().vertices[0].position, (Vector2{5, 0}));
    EXPECT_EQ(counter.drawn, 1);
    counter.GetRect().SetWidth(7);
    tree.Paint();
    EXPECT_EQ(counter.drawn, 2);
    // The first pass changes the width from 7 to 9 and draws a third time. The second sets 9
    // again, and switching off and on alone must not cause a fourth.
    for (float width : {9, 9}) {  // The width changes while the counter is inactive.
        counter.Owner().SetActive(false);
        counter.GetRect().SetWidth(width);
        counter.Owner().SetActive(true);
        tree.Paint();
        EXPECT_EQ(counter.drawn, 3);
    }
}
