#pragma once

#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/render/Material.h"
#include "engine/world/Ref.h"

namespace Engine {

class Renderer;

/// What a command draws into: a texture, or the name of a transient texture (see CommandList::GetTransient). A
/// default-constructed Target means the image of the camera that is drawing or, between cameras, the display.
struct Target {
    std::shared_ptr<Texture> texture;
    std::optional<ShaderName> transient;
    /// Slice of a volume texture, or side of a cube.
    int slice = 0;
    /// Mipmap level.
    int level = 0;

    Target() = default;
    Target(std::shared_ptr<Texture> texture, int slice = 0, int level = 0)
        : texture(std::move(texture)), slice(slice), level(level) {}
    Target(ShaderName transient) : transient(transient) {}
};

/// Drawing commands that are recorded now and run later, once or repeatedly. Clear keeps the memory, so refilling a
/// list each frame allocates nothing.
class CommandList {
public:
    explicit CommandList(std::string name = {}) : name(std::move(name)) {}
    const std::string& Name() const { return name; }
    void Clear();
    bool Empty() const { return commandCount == 0; }

    /// Sets the target of the following commands and resets the viewport to its full size. Only the default target has
    /// a depth buffer.
    void SetTarget(Target target = {});
    void SetViewport(int x, int y, int width, int height);
    /// Clears colour, depth or both. Depth 1 is the farthest.
    void ClearTarget(std::optional<Color> color, std::optional<float> depth = {});
    /// The view matrix must look along +z, like Camera::View.
    void SetMatrices(const Matrix4& view, const Matrix4& projection);

    /// Sets a global shader value. It stays set after the list has run.
    template <class T>
    void SetGlobal(ShaderName name, const T& value) {
        NextBlock().Set(name, value);
        Add(SetGlobals{blockCount - 1});
    }
    void SetGlobalTexture(ShaderName name, ShaderName transient) { Add(SetTransientGlobal{name, transient}); }

    /// Borrows a texture from the device's pool until ReleaseTransient. Shaders can read it as a global texture with
    /// that name.
    void GetTransient(ShaderName name, const TextureOptions& options) { Add(TakeTransient{name, options}); }
    void ReleaseTransient(ShaderName name) { Add(DropTransient{name}); }

    /// Copies the source over the whole destination. If there is a material, draws with it instead; its shader reads
    /// the source as "_MainTex".
    void Blit(Target source, Target destination, std::shared_ptr<const Material> material = {}, int pass = 0);

    // Draw commands copy their block and matrix. Materials, global values and the renderer's position are read when the
    // list runs.
    void Draw(Renderer& renderer, std::shared_ptr<const Material> material, int part = 0, int pass = 0);
    void Draw(std::shared_ptr<const Mesh> mesh, const Matrix4& place, std::shared_ptr<const Material> material,
              int part = 0, int pass = 0, const Block* block = nullptr);
    /// Draws without vertex data. The vertex shader computes positions from gl_VertexID and gl_InstanceID.
    void DrawProcedural(const Matrix4& place, std::shared_ptr<const Material> material, int pass, int vertices,
                        int instances = 1, const Block* block = nullptr);
    /// Like the other DrawProcedural, but gl_VertexID comes from the first `count` indices of a mesh.
    void DrawProcedural(std::shared_ptr<const Mesh> indices, const Matrix4& place,
                        std::shared_ptr<const Material> material, int pass, int count, int instances = 1,
                        const Block* block = nullptr);

    /// Runs all commands on the current world's device. Whatever is drawn after this call sees the result.
    void Run() const;

    /// Returns a list to the pool.
    struct PutBack {
        void operator()(CommandList* list) const;
    };
    /// Returns an empty list from the current world's pool. It goes back to the pool when the pointer is destroyed.
    static std::unique_ptr<CommandList, PutBack> Take(std::string_view name);

private:
    friend class GraphicsDevice;
    struct ChangeTarget {
        Target target;
    };
    struct ChangeViewport {
        int x, y, width, height;
    };
    struct ClearPixels {
        std::optional<Color> color;
        std::optional<float> depth;
    };
    /// Index of the view matrix; the projection follows it.
    struct ChangeMatrices {
        size_t first;
    };
    struct SetGlobals {
        size_t block;
    };
    struct SetTransientGlobal {
        ShaderName name, transient;
    };
    struct TakeTransient {
        ShaderName name;
        TextureOptions options;
    };
    struct DropTransient {
        ShaderName name;
    };
    struct Copy {
        Target source, destination;
        std::shared_ptr<const Material> material;
        int pass;
    };
    struct DrawObject {
        Ref<Renderer> renderer;
        std::shared_ptr<const Material> material;
        int part, pass;
    };
    struct DrawMesh {
        std::shared_ptr<const Mesh> mesh;
        std::shared_ptr<const Material> material;
        size_t matrix;
        int part, pass;
        /// Index of the block, or -1 without one.
        int block;
        /// Number of vertices or indices of a DrawProcedural command; 0 for an ordinary mesh.
        int count = 0;
        int instances = 1;
    };
    using Command = std::variant<ChangeTarget, ChangeViewport, ClearPixels, ChangeMatrices, SetGlobals,
                                 SetTransientGlobal, TakeTransient, DropTransient, Copy, DrawObject, DrawMesh>;

    void Add(Command command);
    Block& NextBlock();
    int KeepBlock(const Block* block);
    size_t KeepMatrix(const Matrix4& matrix);

    std::string name;
    std::vector<Command> commands;
    std::vector<Block> blocks;
    std::vector<Matrix4> matrices;
    size_t commandCount = 0, blockCount = 0;
};

}  // namespace Engine
