#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/render/CommandList.h"
#include "engine/render/PaintList.h"
#include "engine/world/Task.h"

namespace Engine {

class World;

/// Properties of the computer's graphics hardware. In a headless world, the name is empty and the numbers are plausible
/// defaults.
struct DeviceFacts {
    std::string name, vendor, version;
    /// "OpenGL 4.5" or "None".
    std::string interface = "None";
    /// Supported shader model times ten: 50 means 5.0.
    int shaderLevel = 0;
    int memoryMegabytes = 0;
    int maxTextureSize = 16384;
    /// Number of textures that a shader can draw into at once.
    int targetCount = 8;
    /// True if textures in the format R16 support linear filtering.
    bool filtersR16 = true;
    /// True if the processor does the rendering, because there is no graphics card.
    bool software = false;
};

/// Properties of the screen or window that shows the world.
struct DisplayFacts {
    int width = 1280, height = 720;
    float dotsPerInch = 96;
    float refreshRate = 60;

    friend bool operator==(const DisplayFacts&, const DisplayFacts&) = default;
};

/// Draw calls and triangles of the last complete frame, and the memory that textures and meshes use now.
struct DrawStatistics {
    int draws = 0;
    int64_t triangles = 0;
    int64_t textureBytes = 0, meshBytes = 0;
};

/// The arguments of GraphicsDevice::Draw.
struct DrawCall {
    const Mesh* mesh = nullptr;
    const Material* material = nullptr;
    const Matrix4* place = nullptr;
    const Block* block = nullptr;
    int part = 0, pass = 0;
    /// Number of vertices or indices, as in CommandList::DrawProcedural; 0 for an ordinary mesh.
    int count = 0;
    int instances = 1;
    /// Replaces the material's shader but reads the material's values. Null to use the material's own.
    const Shader* shader = nullptr;
};

/// Draws everything in one world. A new world has a device that draws nothing and costs nothing; DisplayWindow::Open
/// and OpenOffscreen replace it with one that draws.
class GraphicsDevice {
public:
    static GraphicsDevice& Current();
    static GraphicsDevice& Of(World& world);
    /// Gives the world a device that draws into memory. Throws if the machine has no OpenGL 4.5.
    static GraphicsDevice& OpenOffscreen(World& world, int width, int height);

    virtual ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;

    /// Returns false if the world is headless, so that nothing is drawn.
    virtual bool Draws() const { return false; }
    const DeviceFacts& Facts() const { return facts; }
    const DisplayFacts& Display() const { return display; }
    Event<> OnDisplayChanged;
    /// Called once per frame, after all cameras. The UI calls Paint here.
    Event<> OnDrawInterface;
    void SetDisplay(const DisplayFacts& value);
    const DrawStatistics& Statistics() const { return statistics; }

    virtual std::shared_ptr<Texture> MakeTexture(const TextureOptions& options, std::span<const std::byte> pixels);
    /// Returns the image that the display shows. Null if the device draws nothing.
    virtual const std::shared_ptr<Texture>& Screen() const;
    /// Returns the pixels of a texture in its own format. Waits until all drawing has finished. Empty if the device
    /// draws nothing.
    virtual std::vector<std::byte> Read(const Texture& texture, int slice = 0);
    /// Like Read, but doesn't wait: the task completes some frames later.
    virtual Task<std::vector<std::byte>> ReadLater(const Texture& texture);

    // These do at once what the command of the same name does in a CommandList.
    void Run(const CommandList& list);
    virtual void SetTarget(const Target&) {}
    virtual void SetViewport(int, int, int, int) {}
    virtual void ClearTarget(std::optional<Color>, std::optional<float>) {}
    virtual void SetMatrices(const Matrix4&, const Matrix4&) {}
    virtual void Draw(const DrawCall&) {}
    virtual void Copy(const Target&, const Target&, const Material*, int) {}
    /// Draws a UI onto the current target.
    virtual void Paint(const PaintList&) {}
    std::shared_ptr<Texture> GetTransient(ShaderName name, const TextureOptions& options);
    void ReleaseTransient(ShaderName name);
    /// Returns a pooled texture to draw into. Return it with GiveBack, so that the next frame can reuse it.
    std::shared_ptr<Texture> Borrow(TextureOptions options);
    void GiveBack(std::shared_ptr<Texture> texture);

    Block& Globals() { return globals; }
    void SetGlobalKeyword(ShaderName keyword, bool on);

    /// Colour and depth of the camera that is drawing. An empty Target refers to them or, if they are null, to the
    /// display.
    std::shared_ptr<Texture> cameraColor, cameraDepth;

    virtual void BeginFrame() {}
    /// Finishes the frame's image, which is then shown.
    virtual void FinishFrame() {}

protected:
    GraphicsDevice() = default;
    /// Makes the device current on this thread. Called before work that may run between the frames of other worlds.
    virtual void TakeThread() {}
    /// Replaces the world's device.
    static GraphicsDevice& Install(World& world, std::unique_ptr<GraphicsDevice> device);
    /// Deletes pooled textures that haven't been borrowed for some frames.
    void AgePool();

    /// Returns the texture that a Target refers to. Null if it names a transient texture that doesn't exist.
    std::shared_ptr<Texture> Resolve(const Target& target) const;

    DeviceFacts facts;
    DisplayFacts display;
    DrawStatistics statistics;
    Block globals;
    std::vector<ShaderName> globalKeywords;

private:
    struct Transient {
        ShaderName name;
        std::shared_ptr<Texture> texture;
    };
    std::vector<Transient> transients;
    struct Pooled {
        std::shared_ptr<Texture> texture;
        int idleFrames = 0;
    };
    std::vector<Pooled> pool;
};

}  // namespace Engine
