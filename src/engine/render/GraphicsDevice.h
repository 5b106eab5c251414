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

/// What is known of the machine's graphics. A headless world has plausible numbers and no name.
struct DeviceFacts {
    std::string name, vendor, version;
    /// "OpenGL 4.5" or "None".
    std::string interface = "None";
    int shaderLevel = 0;
    int memoryMegabytes = 0;
    int maxTextureSize = 16384;
    int targetCount = 8;
    /// Whether pictures with one channel of 16 bits can be smoothed between pixels.
    bool filtersR16 = true;
    /// Pictures are computed by the processor.
    bool software = false;
};

/// The screen or window that the world is shown on.
struct DisplayFacts {
    int width = 1280, height = 720;
    float dotsPerInch = 96;
    float refreshRate = 60;

    friend bool operator==(const DisplayFacts&, const DisplayFacts&) = default;
};

/// Of the last complete frame, and of what lies in memory now.
struct DrawStatistics {
    int draws = 0;
    int64_t triangles = 0;
    int64_t textureBytes = 0, meshBytes = 0;
};

/// One thing to draw at once.
struct DrawCall {
    const Mesh* mesh = nullptr;
    const Material* material = nullptr;
    const Matrix4* place = nullptr;
    const Block* block = nullptr;
    int part = 0, pass = 0;
    /// As in CommandList::DrawProcedural; 0 for an ordinary mesh.
    int count = 0;
    int instances = 1;
    /// In place of the material's own, whose values it gets.
    const Shader* shader = nullptr;
};

/// Draws for one world. Every world begins with one that draws nothing and costs nothing; DisplayWindow::Open and
/// OpenOffscreen bring one that does.
class GraphicsDevice {
public:
    static GraphicsDevice& Current();
    static GraphicsDevice& Of(World& world);
    /// Draws into memory. Throws when the machine has no OpenGL 4.5.
    static GraphicsDevice& OpenOffscreen(World& world, int width, int height);

    virtual ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;

    /// False for the one that draws nothing.
    virtual bool Draws() const { return false; }
    const DeviceFacts& Facts() const { return facts; }
    const DisplayFacts& Display() const { return display; }
    Event<> OnDisplayChanged;
    /// Once a frame, after all cameras: interfaces Paint their lists now.
    Event<> OnDrawInterface;
    void SetDisplay(const DisplayFacts& value);
    const DrawStatistics& Statistics() const { return statistics; }

    virtual std::shared_ptr<Texture> MakeTexture(const TextureOptions& options, std::span<const std::byte> pixels);
    /// The picture that is being shown, as large as the display. Null when nothing is drawn.
    virtual const std::shared_ptr<Texture>& Screen() const;
    /// The pixels of a texture in its own format; waits for the drawing. Empty when nothing is drawn.
    virtual std::vector<std::byte> Read(const Texture& texture, int slice = 0);
    /// The same without waiting; arrives some frames later.
    virtual Task<std::vector<std::byte>> ReadLater(const Texture& texture);

    // What command lists and cameras do, at once. Names are as there.
    void Run(const CommandList& list);
    virtual void SetTarget(const Target&) {}
    virtual void SetViewport(int, int, int, int) {}
    virtual void ClearTarget(std::optional<Color>, std::optional<float>) {}
    virtual void SetMatrices(const Matrix4&, const Matrix4&) {}
    virtual void Draw(const DrawCall&) {}
    virtual void Copy(const Target&, const Target&, const Material*, int) {}
    /// Onto the target that is set.
    virtual void Paint(const PaintList&) {}
    std::shared_ptr<Texture> GetTransient(ShaderName name, const TextureOptions& options);
    void ReleaseTransient(ShaderName name);
    /// A texture to draw into, from the pool that transient ones come from.
    std::shared_ptr<Texture> Borrow(TextureOptions options);
    void GiveBack(std::shared_ptr<Texture> texture);

    Block& Globals() { return globals; }
    void SetGlobalKeyword(ShaderName keyword, bool on);

    /// What an empty Target means, set by the camera that is drawing; null for the display.
    std::shared_ptr<Texture> cameraColor, cameraDepth;

    virtual void BeginFrame() {}
    /// Shows the picture.
    virtual void FinishFrame() {}

protected:
    GraphicsDevice() = default;
    /// Before work that may come between the frames of other worlds.
    virtual void TakeThread() {}
    /// Gives a world its device.
    static GraphicsDevice& Install(World& world, std::unique_ptr<GraphicsDevice> device);
    /// Lets go of textures that nobody borrowed for some frames.
    void AgePool();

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
