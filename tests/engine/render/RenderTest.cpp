/*
 * Draws small pictures off screen and compares chosen pixels with expected colours, from single
 * command lists up to whole camera frames with shadows and render passes. The fixture copies the
 * game's shaders to a temporary folder and opens a world on it, so a test can add or break shaders
 * without touching the originals. Low-level tests record a CommandList, run it and read the target
 * through ColorOf. Scene tests add entities and call Frame, which advances the world once and
 * returns a screenshot. Messages of the world collect in log, where tests look for expected errors
 * or for silence.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/render/Frame.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Lighting.h"
#include "engine/render/Particles.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Quality.h"
#include "engine/render/ReadBack.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// Red is in the lowest byte and alpha in the highest, so a test gets red with & 0xFF, green with
// >> 8 & 0xFF and blue with >> 16 & 0xFF.
constexpr uint32_t Red = 0xFF0000FF, Green = 0xFF00FF00, Blue = 0xFFFF0000, White = 0xFFFFFFFF, Black = 0xFF000000;

// Keeps only a reference, so the string must outlive the world that owns the sink.
struct LogText final : LogSink {
    std::string& text;
    explicit LogText(std::string& text) : text(text) {}
    void Write(LogLevel, std::string_view message) override { text.append(message).append("\n"); }
};

/// Draws off screen, with the game's shaders and some of the test's own.
struct RenderTest : testing::Test {
    // The shaders must be written before the materials that look them up by name. All members,
    // including the world and its device, exist by the time this body runs.
    RenderTest() {
        world.SetSink(std::make_unique<LogText>(log));
        // Fills whatever is drawn with one colour.
        WriteShader("Plain", R"(
#pragma property _Color 1 1 1 1
#pragma keywords _BLUE
#include "Common.glsl"
uniform vec4 _Color;
#pragma pass Forward
#pragma cull back
#pragma depth always off
#pragma blend _SrcBlend _DstBlend
#pragma vertex
void main() { gl_Position = _ObjectToWorld * vec4(vertexPosition, 1); }
#pragma fragment
out vec4 result;
void main() {
    result = _Color;
#ifdef _BLUE
    result = vec4(0, 0, 1, 1);
#endif
}
)");
        // Covers the whole target with _Value, which may come from a block, a material or a global property.
        WriteShader("Fill", R"(
#include "Common.glsl"
uniform vec4 _Value;
uniform sampler2D _Source;
#pragma pass
#pragma cull off
#pragma depth always off
#pragma vertex
void main() { gl_Position = FullScreenPosition(gl_VertexID); }
#pragma fragment
out vec4 result;
void main() { result = _Value; }
#pragma pass Sampled
#pragma cull off
#pragma depth always off
#pragma vertex
void main() { gl_Position = FullScreenPosition(gl_VertexID); }
#pragma fragment
out vec4 result;
void main() { result = texelFetch(_Source, ivec2(0), 0); }
)");
        plain = Material::Create("Plain");
        // Plain takes its blend factors from material properties. With One as the source factor,
        // the drawn colour counts in full whatever its alpha.
        plain->Set("_SrcBlend", int(BlendFactor::One));
        fill = Material::Create("Fill");
    }

    // Runs inside the initialiser of world, so that the shaders are in place when the world opens
    // the folder. It may use only members declared before world, which is why content comes first.
    const std::filesystem::path& CopyShaders() const {
        std::filesystem::copy("content/shaders", content / "shaders",
                              std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
        return content;
    }
    // Replaces an existing file of that name. The temporary stream is closed at the end of the
    // statement, so the whole text is in the file on return. Loaded shaders notice the change only
    // through Shader::ReloadChanged.
    void WriteShader(const std::string& name, std::string_view text) {
        std::ofstream(content / "shaders" / (name + ".glsl")) << text;
    }
    // A depth above 1 makes a volume texture, whose slices are drawn to and read one at a time.
    std::shared_ptr<Texture> MakeTarget(int side, int depth = 1) {
        TextureOptions options;
        options.width = options.height = side;
        options.depth = depth;
        options.target = true;
        return Texture::Create(options);
    }
    // Copies the bytes rather than casting the pointer, which avoids alignment and aliasing
    // trouble. The vector must hold at least four bytes.
    static uint32_t First(const std::vector<std::byte>& pixels) {
        uint32_t pixel = 0;
        std::memcpy(&pixel, pixels.data(), 4);
        return pixel;
    }
    // Looks at the first pixel of the slice only, so it speaks for the whole target just when the
    // draw covers it evenly.
    uint32_t ColorOf(const std::shared_ptr<Texture>& texture, int slice = 0) {
        return First(device.Read(*texture, slice));
    }
    // The picture has the size of the off-screen device, 64 by 48, so its centre is at (32, 24).
    Picture Frame() {
        world.RunFrame(1.0 / 60);
        return TakeScreenshot();
    }
    /// Adds a camera that looks forward from the origin and shows colours unchanged.
    Camera& AddCamera() {
        auto& camera = Entity::Create("Camera").Add<Camera>();
        camera.clearMode = ClearMode::Color;
        camera.background = Color::Black;
        camera.postEffects = false;
        return camera;
    }
    // The base colour is black and the colour comes from emission, so it shows without any light
    // in the scene. Each cube gets a material of its own, so changing one leaves the others alone.
    MeshRenderer& AddCube(Vector3 position, Color color) {
        auto& renderer = Entity::Create("Cube").Add<MeshRenderer>();
        renderer.Owner().SetPosition(position);
        renderer.mesh = Mesh::Cube(2);
        auto material = Material::Create("Lit");
        material->SetKeyword("_EMISSION", true);
        material->Set("_BaseColor", Color::Black);
        material->Set("_EmissionColor", color);
        renderer.SetSharedMaterial(material);
        return renderer;
    }

    // Declared before world, and therefore destroyed after it, because the world's log sink writes
    // here until the end.
    std::string log;
    // Grows with each rewritten shader, so that each file time is later than the one before.
    int hours = 0;
    const Support::TemporaryFolder content;
    World world{{.content = CopyShaders()}};
    GraphicsDevice& device = GraphicsDevice::OpenOffscreen(world, 64, 48);
    // Declared last, so these materials are released while the world and its device still exist.
    std::shared_ptr<Material> plain, fill;
};

TEST_F(RenderTest, DrawsInterfaces) {
    PaintList list;
    // Adds a rectangle as two triangles and completes the command with its index range. Indices
    // count from the start of the shared vertex list: the second box has firstIndex 6 and the
    // indices 4, 5, 6, 4, 6, 7.
    auto box = [&](Rect area, uint32_t color, PaintCommand command) {
        auto first = uint32_t(list.vertices.size());
        list.vertices.push_back({{area.x, area.y}, {0, 0}, color});
        list.vertices.push_back({{area.x, area.Top()}, {0, 1}, color});
        list.vertices.push_back({{area.Right(), area.Top()}, {1, 1}, color});
        list.vertices.push_back({{area.Right(), area.y}, {1, 0}, color});
        command.firstIndex = uint32_t(list.indices.size());
        command.indexCount = 6;
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) list.indices.push_back(first + corner);
        list.commands.push_back(command);
    };
    Rect all{0, 0, 64, 48};
    uint8_t half = 128;
    auto coverage = Texture::Create({.format = TextureFormat::R8}, std::as_bytes(std::span(&half, 1)));
    auto green = Texture::Create({}, std::as_bytes(std::span(&Green, 1)));
    // Doubles the box from 0.25 to 0.5 into clip space from 0.5 to 1. On the 64 by 48 picture that
    // is x from 48 to 64 and y from 36 to 48, which contains the pixel (50, 38) checked below.
    list.matrices.push_back(Matrix4::Scaling({2, 2, 1}));
    // The box is 48 high but its clip ends at 24, so (2, 30) lies inside the box and must still
    // stay black.
    box({0, 0, 40, 48}, Red, {.clip = {0, 0, 64, 24}});
    box({8, 0, 8, 48}, White, {.texture = green.get(), .clip = all});
    // The coverage of 128 out of 255 mixes blue over the red box: blue becomes 0x80 and the
    // remaining red is 127, or 0x7F.
    box({24, 0, 8, 48}, Blue, {.texture = coverage.get(), .mode = PaintCommand::Glyph, .clip = all});
    box({0.25f, 0.25f, 0.25f, 0.25f}, White, {.clip = all, .matrix = 0});
    box({48, 0, 8, 8}, White, {.material = plain.get(), .clip = all, .matrix = -1});

    // Painting happens inside the frame, when the device raises its event. The subscription is
    // held in a variable so that it lasts until then.
    auto drawing = device.OnDrawInterface.Subscribe([&] { device.Paint(list); });
    Picture picture = Frame();
    EXPECT_EQ(picture.At(2, 2), Red);
    EXPECT_EQ(picture.At(2, 30), Black) << "outside the clip";
    EXPECT_EQ(picture.At(12, 2), Green) << "the later one lies on top";
    EXPECT_EQ(picture.At(28, 2), 0xFF80007Fu) << "the edge covers half of the pixel";
    EXPECT_EQ(picture.At(50, 38), White) << "the vertices are in clip space";
    EXPECT_EQ(picture.At(50, 4), White) << "drawn with a material of its own";
}

TEST_F(RenderTest, BlocksOverrideMaterialsAndMaterialsOverrideGlobals) {
    auto target = MakeTarget(2);
    Matrix4 place;
    Block block;
    block.Set("_Value", Vector4{1, 0, 0, 1});
    CommandList list;
    list.SetTarget(target);
    // The material has no _Value yet, so the first run falls back to this global blue.
    list.SetGlobal("_Value", Vector4{0, 0, 1, 1});
    list.DrawProcedural(place, fill, 0, 3);
    list.Run();
    EXPECT_EQ(ColorOf(target), Blue);
    // A material is read when the list runs, so it may change after recording.
    fill->Set("_Value", Vector4{0, 1, 0, 1});
    list.Run();
    EXPECT_EQ(ColorOf(target), Green);

    // The list is not cleared between runs, so each run repeats the earlier draws as well. Each
    // draw covers the whole target, which leaves the colour of the last one.
    list.DrawProcedural(place, fill, 0, 3, 1, &block);
    block.Set("_Value", Vector4{1, 1, 1, 1});
    list.Run();
    EXPECT_EQ(ColorOf(target), Red) << "a block is copied when the draw is recorded";
    list.DrawProcedural(place, fill, 0, 3);
    list.Run();
    EXPECT_EQ(ColorOf(target), Green) << "a block applies only to its own draw";
}

// Sends red from the transient texture to target and from there to copy, so a break at any step
// shows in the final colour.
TEST_F(RenderTest, TransientTargetsPassPicturesBetweenPasses) {
    auto target = MakeTarget(2), copy = MakeTarget(2);
    fill->Set("_Value", Vector4{1, 0, 0, 1});
    CommandList list;
    TextureOptions small;
    list.GetTransient("_Source", small);
    // The target is given by name, since the transient texture exists only while the list runs.
    // The same name is the sampler that the Sampled pass reads.
    list.SetTarget(ShaderName("_Source"));
    list.DrawProcedural({}, fill, 0, 3);
    // Moves the output away from _Source before the next draw samples it, as a texture can't be
    // read reliably while it is being drawn to.
    list.SetTarget(target);
    list.DrawProcedural({}, fill, fill->FindPass("Sampled"), 3);
    list.Blit(target, copy);
    list.ReleaseTransient("_Source");
    // The second run shows that the list can obtain the transient texture again after releasing
    // it.
    for (int i = 0; i < 2; ++i) {
        list.Run();
        EXPECT_EQ(ColorOf(copy), Red);
    }
    // Releasing must also remove the global binding, or later draws could sample a texture that is
    // no longer theirs.
    EXPECT_FALSE(device.Globals().Has("_Source"));
}

TEST_F(RenderTest, FillsVolumeTexturesSliceBySlice) {
    auto volume = MakeTarget(2, 4);
    CommandList list;
    for (int slice = 0; slice < 4; ++slice) {
        list.SetTarget({volume, slice});
        // Neighbouring slices get different colours, so a clear that lands in the wrong slice is
        // noticed.
        list.ClearTarget(slice % 2 ? Color{1, 0, 0, 1} : Color{0, 0, 1, 1});
    }
    list.Run();
    for (int slice = 0; slice < 4; ++slice) EXPECT_EQ(ColorOf(volume, slice), slice % 2 ? Red : Blue);
}

// Index 65535 is the highest that 16 bits hold, and graphics interfaces can reserve it as a
// primitive restart marker. The triangle uses it as an ordinary corner.
TEST_F(RenderTest, MeshesMayUseAllIndicesOf16Bits) {
    auto mesh = std::make_shared<Mesh>();
    // The unused vertices lie outside clip space, which runs from -1 to 1, so a wrongly read index
    // distorts the triangle.
    mesh->vertices.resize(65536, {{5, 5, 0}});
    mesh->vertices[0].position = {-1, -1, 0};
    mesh->vertices[1].position = {-1, 3, 0};
    // With the corners (-1, -1), (-1, 3) and (3, -1), one triangle covers the whole target.
    mesh->vertices[65535].position = {3, -1, 0};
    mesh->indices = {0, 1, 65535};
    auto target = MakeTarget(4);
    CommandList list;
    list.SetTarget(target);
    list.Draw(mesh, Matrix4(), plain);
    list.Run();
    EXPECT_EQ(ColorOf(target), White);
    // The triangle is counter-clockwise now, so the camera sees its back.
    mesh->indices = {0, 65535, 1};
    // Announces the edited indices before the mesh is drawn again.
    mesh->Changed();
    // Drops the old commands. The target is still white from the first run, so it must be cleared
    // to show that nothing is drawn.
    list.Clear();
    list.SetTarget(target);
    list.ClearTarget(Color::Black);
    list.Draw(mesh, Matrix4(), plain);
    list.Run();
    EXPECT_EQ(ColorOf(target), Black);
}

TEST_F(RenderTest, ProceduralDrawsPassOnlyIndicesToTheShader) {
    // Each instance draws one column of the picture. The vertex index selects its corner.
    WriteShader("Columns", R"(
#include "Common.glsl"
uniform vec4 _Columns[4];
VARYING vec4 color;
#pragma pass
#pragma cull off
#pragma depth always off
#pragma vertex
void main() {
    vec2 corner = vec2(gl_VertexID % 256, gl_VertexID / 256);
    gl_Position = vec4((float(gl_InstanceID) + corner.x) / 2 - 1, corner.y * 2 - 1, 0, 1);
    color = _Columns[gl_InstanceID];
}
#pragma fragment
out vec4 result;
void main() { result = color; }
)");
    auto material = Material::Create("Columns");
    auto indices = std::make_shared<Mesh>();
    // The shader splits each index into a corner: 0 is (0, 0), 256 is (0, 1), 1 is (1, 0) and 257
    // is (1, 1). The mesh has no vertices, so the values must arrive unchanged.
    indices->indices = {0, 256, 1, 256, 257, 1};
    auto target = MakeTarget(4);
    Vector4 colors[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 1, 1}};
    Block block;
    block.SetArray("_Columns", colors);
    CommandList list;
    list.SetTarget(target);
    // Three instances fill three of the four columns. Instance 2 spans x from 2 / 2 - 1 = 0 to
    // 0.5, which is the third pixel column, and the fourth column stays empty.
    list.DrawProcedural(indices, {}, material, 0, 6, 3, &block);
    list.Run();
    Picture picture = ReadPicture(*target);
    EXPECT_THAT(std::vector(picture.pixels.begin(), picture.pixels.begin() + 4), ElementsAre(Red, Green, Blue, 0u));
    EXPECT_EQ(picture.At(2, 3), Blue);
}

TEST_F(RenderTest, MaterialsChooseTheirBlendFactors) {
    auto target = MakeTarget(1);
    // Sets both factors on each call because the material keeps them from the call before. The
    // mask drops alpha, so only the colour channels are compared.
    auto draw = [&](int source, int destination) {
        plain->Set("_SrcBlend", source);
        plain->Set("_DstBlend", destination);
        plain->Set("_Color", Vector4{1, 0, 0, 0.2f});
        CommandList list;
        list.SetTarget(target);
        list.ClearTarget(Color{0, 0, 1, 1});
        list.Draw(Mesh::Quad(2), Matrix4(), plain);
        list.Run();
        return ColorOf(target) & 0xFFFFFF;
    };
    // Alpha 0.2 gives a fifth of red, 51 or 0x33, and leaves four fifths of blue, 204 or 0xCC.
    EXPECT_EQ(draw(5, 10), 0xCC0033u);
    EXPECT_EQ(draw(1, 0), 0x0000FFu);
    // Both colours count in full here, so red and blue add up.
    EXPECT_EQ(draw(1, 1), 0xFF00FFu);
}

TEST_F(RenderTest, ABrokenShaderKeepsItsLastWorkingVersion) {
    auto target = MakeTarget(1);
    CommandList list;
    list.SetTarget(target);
    list.Draw(Mesh::Quad(2), Matrix4(), plain);
    list.Run();
    EXPECT_EQ(ColorOf(target), White);

    // The last line lacks a semicolon after vec4(1, 0, 0, 1). It is the sixth line of the shader,
    // which the log must name.
    std::string text =
        "#pragma pass Forward\n#pragma vertex\nvoid main() { gl_Position = vec4(vertexPosition, 1); }\n"
        "#pragma fragment\nout vec4 result;\nvoid main() { result = vec4(1, 0, 0, 1) }\n";
    // Rewrites the shader, reloads it and runs the same recorded list, so a new version has to
    // reach draws that already exist. The file time is moved hours ahead because quick rewrites
    // could otherwise get equal times.
    auto replace = [&](const std::string& with) {
        WriteShader("Plain", with);
        std::filesystem::last_write_time(content / "shaders/Plain.glsl",
                                         std::filesystem::file_time_type::clock::now() + std::chrono::hours(++hours));
        Shader::ReloadChanged();
        list.Run();
        return ColorOf(target);
    };
    EXPECT_EQ(replace(text), White);
    EXPECT_THAT(log, HasSubstr("shaders/Plain.glsl:6"));
    EXPECT_EQ(replace(text + "more nonsense\n"), White);
    EXPECT_EQ(replace("#pragma pass Forward\n#pragma blend Much Little\n"), White);
    EXPECT_THAT(log, HasSubstr("shaders/Plain.glsl:2: unknown: Much"));
    // The last " }" closes the fragment function, so this inserts the missing semicolon and the
    // shader compiles.
    text.insert(text.rfind(" }"), ";");
    EXPECT_EQ(replace(text), Red);
    // This shader compiles, but its _BLUE variant doesn't. The material keeps drawing with the last variant that works.
    EXPECT_EQ(replace("#pragma keywords _BLUE\n" + text + "#ifdef _BLUE\nnonsense\n#endif\n"), Red);
    // Selects the variant with the nonsense line, so the next run has to fall back to the red one.
    plain->SetKeyword("_BLUE", true);
    list.Run();
    EXPECT_EQ(ColorOf(target), Red);
    EXPECT_EQ(Material::Create("Missing"), nullptr);
}

TEST_F(RenderTest, CamerasDrawWhatTheySee) {
    Camera& camera = AddCamera();
    // The near and far cubes share the line of sight, so the red one hides the blue one in the
    // centre of the picture.
    MeshRenderer &near = AddCube({0, 0, 5}, Color{1, 0, 0, 1}), &far = AddCube({0, 0, 9}, Color{0, 0, 1, 1}),
                 &behind = AddCube({0, 0, -5}, Color{0, 1, 0, 1});
    Picture picture = Frame();
    EXPECT_EQ(picture.At(32, 24) & 0xFF, 0xFFu);
    EXPECT_EQ(picture.At(2, 2), Black);
    EXPECT_TRUE(near.Visible() && far.Visible());
    EXPECT_FALSE(behind.Visible());

    near.Owner().SetLayer(3);
    // Takes layer 3 out of the mask, which removes the red cube and uncovers the blue one.
    camera.layerMask = ~(1u << 3);
    picture = Frame();
    EXPECT_GE(picture.At(32, 24) >> 16 & 0xFF, 0xF0u) << "the farther object is visible";
    EXPECT_FALSE(near.Visible());

    auto overlay = &Entity::Create("Overlay").Add<Camera>();
    // Without this the overlay would also count as a camera in its own right. It sees just layer 3
    // and so brings the red cube back through the first camera.
    overlay->drawsAlone = false;
    overlay->layerMask = 1u << 3;
    camera.overlay = overlay;
    EXPECT_EQ(Frame().At(32, 24) & 0xFF, 0xFFu);
    camera.overlay = nullptr;

    camera.SetReplacement(Shader::Find("Fill"));
    // Fill ignores the mesh and covers the whole target, so even the corner turns green. The value
    // comes from the cube's own material, which shows that a replacement shader still reads it.
    far.SharedMaterial()->Set("_Value", Vector4{0, 1, 0, 1});
    EXPECT_EQ(Frame().At(2, 2), Green);
    camera.SetReplacement(nullptr);

    Camera& second = AddCamera();
    second.order = 1;
    // Clearing depth alone keeps the first camera's colours. The higher order makes this camera
    // draw second.
    second.clearMode = ClearMode::Depth;
    second.layerMask = 1u << 3;
    near.Owner().SetPosition({2, 0, 5});
    picture = Frame();
    EXPECT_GE(picture.At(32, 24) >> 16 & 0xFF, 0xF0u) << "drawn by the first camera";
    EXPECT_EQ(picture.At(50, 24) & 0xFF, 0xFFu) << "drawn by the second camera";
    second.SetEnabled(false);

    // Draws into a texture that others can show.
    camera.target = MakeTarget(16);
    EXPECT_EQ(Frame().At(32, 24), Black);
    EXPECT_GE(ReadPicture(*camera.target).At(8, 8) >> 16 & 0xFF, 0xF0u);
}

TEST_F(RenderTest, DistantTrailsHaveNoGaps) {
    AddCamera();
    auto& trail = Entity::Create("Trail").Add<TrailRenderer>();
    auto material = Material::Create("Particle");
    material->SetKeyword("_RIBBON", true);
    trail.SetSharedMaterial(material);
    // The trail is 300 units long, or about 25 pixels at 12 units each. It spans roughly columns
    // 20 to 44, so the columns 22 to 41 checked below lie well inside its ends.
    trail.width = 3;  // a quarter of a pixel
    for (const float x : {-150.0f, 150.0f}) {
        // The slight slope moves the line across several pixel rows, where a thin ribbon easily
        // misses pixel centres. The frame after each move lets the trail take up the new position.
        trail.Owner().SetPosition({x, x / 10, 500});
        Frame();
    }
    const Picture picture = Frame();
    for (int x = 22; x < 42; ++x) {
        bool drawn = false;
        for (int y = 0; y < 48; ++y) drawn = drawn || picture.At(x, y) != Black;
        EXPECT_TRUE(drawn) << x;
    }
}

TEST_F(RenderTest, ShadowsFallOnWhatLiesBelow) {
    Camera& camera = AddCamera();
    camera.Owner().SetPosition({0, 10, -10});
    camera.Owner().LookAt({0, 0, 0});
    auto& sun = Entity::Create("Sun").Add<Light>();
    // Turns the light to shine straight down, so the roof's shadow falls on the floor around the
    // origin, where the camera looks.
    sun.Owner().SetRotation(Quaternion::Euler(90, 0, 0));
    auto& floor = Entity::Create("Floor").Add<MeshRenderer>();
    floor.mesh = Mesh::Cube(1);
    floor.Owner().SetLocalScale({40, 0.1f, 40});
    floor.SetSharedMaterial(Material::Create("Lit"));
    auto& roof = Entity::Create("Roof").Add<MeshRenderer>();
    roof.mesh = Mesh::Cube(3);
    // The roof is above the camera's view, so only its shadow is visible.
    roof.Owner().SetPosition({0, 40, 0});
    roof.SetSharedMaterial(Material::Create("Lit"));
    Picture picture = Frame();
    // Compares green as a measure of brightness: the centre lies under the roof and (6, 24) far to
    // its side.
    uint32_t shaded = picture.At(32, 24) >> 8 & 0xFF, lit = picture.At(6, 24) >> 8 & 0xFF;
    EXPECT_LT(shaded + 20, lit);
    // If only the roof casts shadows, they need a smaller part of the shadow map. The picture must stay the same.
    floor.castShadows = false;
    const Picture alone = Frame();
    for (size_t i = 0; i < picture.pixels.size(); ++i)
        ASSERT_NEAR(alone.pixels[i] >> 8 & 0xFF, picture.pixels[i] >> 8 & 0xFF, 4) << "pixel " << i;
    // With no caster left, the centre must be about as bright as the side was.
    roof.castShadows = false;
    picture = Frame();
    EXPECT_NEAR(picture.At(32, 24) >> 8 & 0xFF, lit, 12);
}

// Notes each call in a shared list, which must outlive the pass. The pass named "broken" throws
// after its note, so the list shows that it was reached.
struct NotingPass final : Pass {
    NotingPass(FramePoint point, std::string name, std::vector<std::string>& notes)
        : Pass(point), name(std::move(name)), notes(notes) {}
    void Configure(CommandList&, CameraFrame&) override { notes.push_back("configure " + name); }
    void Execute(CameraFrame&) override {
        notes.push_back(name);
        if (name == "broken") throw std::runtime_error("no luck");
    }
    void Cleanup(CommandList&) override { notes.push_back("clean " + name); }

    std::string name;
    std::vector<std::string>& notes;
};

TEST_F(RenderTest, PassesRunAtTheirEventInTheOrderOfEnqueuing) {
    struct Noting final : Feature {
        explicit Noting(std::vector<std::string>& notes)
            : post(FramePoint::BeforePost, "post", notes),
              broken(FramePoint::BeforeOpaque, "broken", notes),
              opaque(FramePoint::BeforeOpaque, "opaque", notes) {}
        void AddPasses(CameraFrame& frame) override {
            // The order of enqueuing differs from the order of the frame points, so the test can
            // tell the two apart.
            for (Pass* pass : {static_cast<Pass*>(&post), static_cast<Pass*>(&broken), static_cast<Pass*>(&opaque)})
                frame.Enqueue(*pass);
        }
        // The passes are enqueued by reference and therefore belong to the feature, which keeps
        // them alive during the frame.
        NotingPass post, broken, opaque;
    };
    std::vector<std::string> notes;
    AddCamera();
    {
        Noting feature(notes);
        Frame();
    }
    // Passes run by frame point, and at the same point in the order of enqueuing. The exception
    // stops neither the later passes nor any cleanup, and cleanup follows the order of enqueuing.
    EXPECT_THAT(notes, ElementsAre("configure broken", "broken", "configure opaque", "opaque", "configure post", "post",
                                   "clean post", "clean broken", "clean opaque"));
    EXPECT_THAT(log, HasSubstr("no luck"));
    notes.clear();
    Frame();
    EXPECT_THAT(notes, ElementsAre()) << "the feature was removed";
}

TEST_F(RenderTest, WorldsOnOneThreadDrawIndependently) {
    auto target = MakeTarget(1);
    CommandList list;
    list.SetTarget(target);
    list.ClearTarget(Color{1, 0, 0, 1});
    {
        World other({.content = content});
        GraphicsDevice::OpenOffscreen(other, 8, 8);
        other.RunFrame(1.0 / 60);
        // Makes the first world current again for the rest of the block, while the other world
        // still exists. It is destroyed before other is.
        World::Use back(world);
        list.Run();
        EXPECT_EQ(ColorOf(target), Red);
        other.RunFrame(1.0 / 60);
    }
    // Runs once more after the other world and its device are gone, which must not disturb this
    // one.
    list.Run();
    EXPECT_EQ(ColorOf(target), Red);
    EXPECT_EQ(log, "");
}

TEST_F(RenderTest, ReadsPicturesBackSomeFramesLater) {
    auto target = MakeTarget(1);
    target->Update(0, 0, 1, 1, std::as_bytes(std::span(&Green, 1)));
    auto reading = device.ReadLater(*target);
    // Reading back takes some frames, so the loop waits for it but gives up after 100.
    for (int i = 0; i < 100 && !reading.Done(); ++i) world.RunFrame(1.0 / 60);
    ASSERT_TRUE(reading.Done());
    EXPECT_EQ(First(reading.Result()), Green);
}

TEST_F(RenderTest, ReadsPicturesBackInOrder) {
    auto target = MakeTarget(1);
    // Keeps two readings of 2 by 2 pixels, which makes 16 bytes each, although the target has a
    // single pixel.
    const auto reading = ReadBack::Make(2, 2, 2);
    for (const uint32_t& color : {Green, Red}) {
        // Overwrites the target while the first reading is pending, so each reading must hold the
        // colour from the time of its Begin.
        target->Update(0, 0, 1, 1, std::as_bytes(std::span(&color, 1)));
        EXPECT_TRUE(reading->Begin(target));
    }
    EXPECT_FALSE(reading->Begin(target)) << "all buffers are in use";
    std::vector<std::byte> pixels;
    for (const uint32_t color : {Green, Red}) {
        ASSERT_TRUE(reading->Take(pixels, true));
        EXPECT_EQ(pixels.size(), 16u);
        EXPECT_EQ(First(pixels), color);
    }
    EXPECT_FALSE(reading->Take(pixels, true));
}
}  // namespace
