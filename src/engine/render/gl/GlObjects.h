#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/GlContext.h"

namespace Engine {

/// Data that a device shares with its textures, meshes and programs. Since these can be destroyed on any thread, even
/// after the device, their destructors only add their OpenGL names to the lists here. The device deletes the OpenGL
/// objects in its next frame.
struct GlShared {
    /// Null after the device was destroyed.
    GlContext* context = nullptr;
    bool software = false;
    std::mutex lock;
    std::vector<uint32_t> deadTextures, deadBuffers, deadArrays, deadPrograms;
    std::atomic<int64_t> textureBytes{0}, meshBytes{0};
};

/// OpenGL's constants for a texture format.
struct GlFormat {
    uint32_t stored, channels, type;

    static const GlFormat& Of(TextureFormat format);
};

struct GlTexture final : Texture {
    GlTexture(const TextureOptions& options, std::shared_ptr<GlShared> shared, std::span<const std::byte> pixels);
    ~GlTexture() override;
    void Update(int x, int y, int width, int height, std::span<const std::byte> pixels) override;
    int64_t Bytes() const;

    uint32_t name = 0;
    std::shared_ptr<GlShared> shared;
};

struct GlMesh final : Mesh::Uploaded {
    explicit GlMesh(std::shared_ptr<GlShared> shared) : shared(std::move(shared)) {}
    ~GlMesh() override;
    void Upload(const Mesh& mesh);

    std::shared_ptr<GlShared> shared;
    uint32_t array = 0, vertices = 0, indices = 0;
    int64_t vertexBytes = 0, indexBytes = 0;
    bool shortIndices = false;
    uint32_t version = ~0u;
};

}  // namespace Engine
