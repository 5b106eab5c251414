#pragma once

#include <set>
#include <string>

#include "engine/render/GraphicsDevice.h"
#include "engine/render/ReadBack.h"
#include "engine/render/gl/GlContext.h"
#include "engine/render/gl/GlProgram.h"

namespace Engine {

class World;

/// Draws with OpenGL. Depth is stored reversed, 1 near and 0 far, which is more precise for distant surfaces.
class GlDevice final : public GraphicsDevice {
public:
    static GlDevice& Install(World& world, std::unique_ptr<GlContext> context, const DisplayFacts& display);
    GlDevice(std::unique_ptr<GlContext> context, const DisplayFacts& display);
    ~GlDevice() override;

    bool Draws() const override { return true; }
    std::shared_ptr<Texture> MakeTexture(const TextureOptions& options, std::span<const std::byte> pixels) override;
    const std::shared_ptr<Texture>& Screen() const override;
    std::vector<std::byte> Read(const Texture& texture, int slice) override;
    Task<std::vector<std::byte>> ReadLater(const Texture& texture) override;
    std::unique_ptr<ReadBack> MakeReadBack(int width, int height, int places);

    void SetTarget(const Target& target) override;
    void SetViewport(int x, int y, int width, int height) override;
    void ClearTarget(std::optional<Color> color, std::optional<float> depth) override;
    void SetMatrices(const Matrix4& view, const Matrix4& projection) override;
    void Draw(const DrawCall& call) override;
    void Copy(const Target& source, const Target& destination, const Material* material, int pass) override;
    void Paint(const PaintList& list) override;
    void BeginFrame() override;
    void FinishFrame() override;

private:
    struct Framebuffer {
        uint32_t color, depth;
        int slice, level;
        uint32_t name;
    };
    struct Reading {
        uint32_t buffer;
        void* fence;
        size_t size;
        TaskSource<std::vector<std::byte>> source;
    };

    void TakeThread() override { context->MakeCurrent(); }
    void ReadFacts();
    /// Deletes the OpenGL objects of textures, meshes and programs that no longer exist.
    void DeleteUnusedObjects();
    /// Returns true if the texture represents the window. Drawing into it goes directly to the window.
    bool IsWindow(const Texture& texture) const;
    /// Copies the window's content to the texture that represents it, so that it can be read. Does nothing for other
    /// textures.
    void FetchFromWindow(const Texture& texture);
    uint32_t FramebufferFor(const Texture& color, const Texture* depth, int slice, int level);
    /// Updates the mipmaps of the current target if something was drawn into it.
    void FinishTarget();
    void UseState(const Material& material, const Shader::Pass& pass);
    bool UseProgram(const Material& material, const Shader& shader, const Block* block, int pass, const Matrix4& place);
    void BindTextures(GlProgram& program);
    const GlMesh& Upload(const Mesh& mesh);
    void CountTriangles(int64_t triangles);

    std::unique_ptr<GlContext> context;
    std::shared_ptr<GlShared> shared = std::make_shared<GlShared>();
    mutable std::shared_ptr<Texture> screen;
    std::vector<Framebuffer> framebuffers;
    std::vector<Reading> readings;
    DrawStatistics counting;
    std::set<std::string> problems;

    // The current OpenGL state, to avoid redundant calls.
    struct State {
        uint32_t program = 0, array = 0, framebuffer = 0;
        int blend = -1, cull = -1, depth = -1, mask = -1;
        float slopeOffset = 0, stepOffset = 0;
        uint32_t textures[32] = {};
        bool compares[32] = {};
    } state;
    std::shared_ptr<Texture> targetTexture;
    bool targetDrawn = false;
    /// Number of triangles drawn into the target since the last flush. After enough of them, CountTriangles flushes, so
    /// that a software driver draws them while the next ones are prepared.
    int64_t waitingTriangles = 0;
    /// True after the target's first flush, which needs fewer triangles than the later ones.
    bool drawingBegan = false;

    /// Sampler for shadow maps. It compares depths, so that a shader reads how much light arrives, from 0 to 1.
    uint32_t shadowSampler = 0;
    std::shared_ptr<Texture> noShadow;
    uint32_t emptyArray = 0, paintArray = 0, paintVertices = 0, paintIndices = 0;
    std::shared_ptr<Material> paintMaterial;
    Block paintBlock;
};

}  // namespace Engine
