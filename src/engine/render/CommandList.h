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

/// What is drawn into: a texture, a transient one by its name, or, when made from nothing, the picture of the camera
/// that is drawing; between cameras that is the display.
struct Target {
    std::shared_ptr<Texture> texture;
    std::optional<ShaderName> transient;
    /// Slice of a volume or side of a cube.
    int slice = 0;
    int level = 0;

    Target() = default;
    Target(std::shared_ptr<Texture> texture, int slice = 0, int level = 0)
        : texture(std::move(texture)), slice(slice), level(level) {}
    Target(ShaderName transient) : transient(transient) {}
};

/// Drawing steps that are recorded now and run later, once or often. Clear keeps the memory, so a list that is filled
/// anew each frame allocates nothing.
class CommandList {
public:
    explicit CommandList(std::string name = {}) : name(std::move(name)) {}
    const std::string& Name() const { return name; }
    void Clear();
    bool Empty() const { return commandCount == 0; }

    /// The viewport becomes the whole of it. Only the camera's own picture has depth besides colour.
    void SetTarget(Target target = {});
    void SetViewport(int x, int y, int width, int height);
    /// Depth 1 is the farthest.
    void ClearTarget(std::optional<Color> color, std::optional<float> depth = {});
    /// view looks along +z, as Camera's does.
    void SetMatrices(const Matrix4& view, const Matrix4& projection);

    /// Global values hold on after the list has run.
    template <class T>
    void SetGlobal(ShaderName name, const T& value) {
        NextBlock().Set(name, value);
        Add(SetGlobals{blockCount - 1});
    }
    void SetGlobalTexture(ShaderName name, ShaderName transient) { Add(SetTransientGlobal{name, transient}); }
    void SetGlobalKeyword(ShaderName keyword, bool on) { Add(SetKeyword{keyword, on}); }

    /// A texture from the device's pool until it is released; also readable as the global texture of that name.
    void GetTransient(ShaderName name, const TextureOptions& options) { Add(TakeTransient{name, options}); }
    void ReleaseTransient(ShaderName name) { Add(DropTransient{name}); }

    /// Fills the target from a source. A material gets the source as "_MainTex"; without one it is copied.
    void Blit(Target source, Target destination, std::shared_ptr<const Material> material = {}, int pass = 0);

    // A draw keeps a copy of its block. Materials, global values and places of objects are read when the list runs.
    void Draw(Renderer& renderer, std::shared_ptr<const Material> material, int part = 0, int pass = 0);
    void Draw(std::shared_ptr<const Mesh> mesh, const Matrix4& place, std::shared_ptr<const Material> material,
              int part = 0, int pass = 0, const Block* block = nullptr);
    /// Without vertex data: the shader works from gl_VertexID and gl_InstanceID.
    void DrawProcedural(const Matrix4& place, std::shared_ptr<const Material> material, int pass, int vertices,
                        int instances = 1, const Block* block = nullptr);
    /// The same with vertex numbers taken from the beginning of a mesh's indices.
    void DrawProcedural(std::shared_ptr<const Mesh> indices, const Matrix4& place,
                        std::shared_ptr<const Material> material, int pass, int count, int instances = 1,
                        const Block* block = nullptr);

    /// Runs on the current world's device; done when the call returns, as far as later drawing can tell.
    void Run() const;

    struct PutBack {
        void operator()(CommandList* list) const;
    };
    /// An empty list from the world's pool; goes back when the pointer ends.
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
    struct ChangeMatrices {
        size_t first;
    };
    struct SetGlobals {
        size_t block;
    };
    struct SetTransientGlobal {
        ShaderName name, transient;
    };
    struct SetKeyword {
        ShaderName keyword;
        bool on;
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
        /// -1 for none.
        int block;
        /// Vertices or indices to draw without vertex data; 0 for an ordinary mesh.
        int count = 0;
        int instances = 1;
    };
    using Command =
        std::variant<ChangeTarget, ChangeViewport, ClearPixels, ChangeMatrices, SetGlobals, SetTransientGlobal,
                     SetKeyword, TakeTransient, DropTransient, Copy, DrawObject, DrawMesh>;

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
