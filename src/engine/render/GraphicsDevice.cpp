/*
 * Keeps one graphics device for each world and implements what needs no graphics hardware:
 * textures that only have a size, named transient textures, the pool behind them and the built-in
 * textures. GetTransient borrows a texture from the pool and publishes it in the globals under its
 * name; ReleaseTransient clears that entry and gives the texture back, and AgePool drops those
 * that stay idle. Built-in textures are made by the current world's device, so they depend on
 * which device is installed at that moment.
 */
#include "engine/render/GraphicsDevice.h"

#include "engine/base/Picture.h"
#include "engine/render/Quality.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
/// A texture in a headless world, which only has a size.
class SizeOnlyTexture final : public Texture {
public:
    explicit SizeOnlyTexture(const TextureOptions& options) : Texture(options) {}
    void Update(int, int, int, int, std::span<const std::byte>) override {}
};

class NullDevice final : public GraphicsDevice {};

// Filled from the start, so that Current and Of can dereference the device before Install has run.
struct DeviceSlot {
    std::unique_ptr<GraphicsDevice> device = std::make_unique<NullDevice>();
};
WorldLocal<DeviceSlot> deviceSlot;

struct PlainTextures {
    std::shared_ptr<Texture> white = Make(0xFFFFFFFF), black = Make(0xFF000000), grey = Make(0xFF808080),
                             flatNormal = Make(0xFFFF8080);

    static std::shared_ptr<Texture> Make(uint32_t pixel) {
        return Texture::Create({}, std::as_bytes(std::span(&pixel, 1)));
    }
};
WorldLocal<PlainTextures> plain;
}  // namespace

void DrawWorldFrame(World& world);

GraphicsDevice& GraphicsDevice::Current() {
    return *deviceSlot->device;
}
GraphicsDevice& GraphicsDevice::Of(World& world) {
    return *deviceSlot.Get(world).device;
}
GraphicsDevice& GraphicsDevice::Install(World& world, std::unique_ptr<GraphicsDevice> device) {
    auto& place = deviceSlot.Get(world).device;
    // Has to be read before the next line destroys the old device.
    device->display.dotsPerInch = place->display.dotsPerInch;
    place = std::move(device);
    // The existing plain textures came from the old device. This runs after the swap because
    // PlainTextures creates its textures through GraphicsDevice::Current.
    if (plain.Exists(world)) plain.Replace(world, std::make_unique<PlainTextures>());
    if (place->Facts().software) Quality::Of(world).SpareProcessors();
    FindSystem(world.Loop(), typeid(Phase::FinishRendering))->update = [&world] { DrawWorldFrame(world); };
    return *place;
}

GraphicsDevice::~GraphicsDevice() = default;

void GraphicsDevice::SetDisplay(const DisplayFacts& value) {
    if (value == display) return;
    // Stored before the event is raised, so that handlers which call Display see the new value.
    display = value;
    OnDisplayChanged();
}

std::shared_ptr<Texture> GraphicsDevice::MakeTexture(const TextureOptions& options, std::span<const std::byte>) {
    return std::make_shared<SizeOnlyTexture>(options);
}
const std::shared_ptr<Texture>& GraphicsDevice::Screen() const {
    // The function returns a reference, so the null pointer needs storage that outlives the call.
    static const std::shared_ptr<Texture> none;
    return none;
}
std::vector<std::byte> GraphicsDevice::Read(const Texture&, int) {
    return {};
}
// Here the task is already complete when it is returned, since the result of Read is available at
// once.
Task<std::vector<std::byte>> GraphicsDevice::ReadLater(const Texture& texture) {
    TaskSource<std::vector<std::byte>> source;
    source.Complete(Read(texture));
    return source.GetTask();
}

// Keeps each keyword in the list at most once, so that a single erase is enough to turn it off.
void GraphicsDevice::SetGlobalKeyword(ShaderName keyword, bool on) {
    auto found = std::find(globalKeywords.begin(), globalKeywords.end(), keyword);
    if (on && found == globalKeywords.end()) globalKeywords.push_back(keyword);
    if (!on && found != globalKeywords.end()) globalKeywords.erase(found);
}

// A transient name takes precedence, then an explicit texture, then the camera's colour, then the
// screen.
std::shared_ptr<Texture> GraphicsDevice::Resolve(const Target& target) const {
    if (!target.transient) return target.texture ? target.texture : cameraColor ? cameraColor : Screen();
    for (auto& one : transients) {
        if (one.name == *target.transient) return one.texture;
    }
    return nullptr;
}

std::shared_ptr<Texture> GraphicsDevice::GetTransient(ShaderName name, const TextureOptions& options) {
    // Keeps names unique. If the name was in use with the same options, its texture goes to the
    // end of the pool and Borrow picks that very texture again.
    ReleaseTransient(name);
    std::shared_ptr<Texture> texture = Borrow(options);
    transients.push_back({name, texture});
    globals.Set(name, texture);
    return texture;
}

void GraphicsDevice::ReleaseTransient(ShaderName name) {
    for (size_t i = 0; i < transients.size(); ++i) {
        if (transients[i].name != name) continue;
        // Without this, shaders could still read the texture through the globals after someone
        // else has borrowed it.
        globals.Set(name, std::shared_ptr<Texture>());
        GiveBack(std::move(transients[i].texture));
        transients.erase(transients.begin() + ptrdiff_t(i));
        return;
    }
}

std::shared_ptr<Texture> GraphicsDevice::Borrow(TextureOptions options) {
    // Set before the search, because Borrow creates its textures with this flag and the options
    // have to match exactly.
    options.target = true;
    // Takes the texture that was returned last, so that each texture serves the same purpose in every frame.
    auto found =
        std::find_if(pool.rbegin(), pool.rend(), [&](const Pooled& one) { return one.texture->Options() == options; });
    if (found == pool.rend()) return MakeTexture(options, {});
    std::shared_ptr<Texture> texture = std::move(found->texture);
    // The base of a reverse iterator lies one element further on, so the iterator is advanced
    // first. For the last of three textures, found.base() is the end and std::next(found).base()
    // is index 2.
    pool.erase(std::next(found).base());
    return texture;
}

void GraphicsDevice::GiveBack(std::shared_ptr<Texture> texture) {
    pool.push_back({std::move(texture), 0});
}

// A texture survives eight calls after it was given back and is dropped in the ninth. Borrowing
// removes it from the pool, and GiveBack starts the count at 0 again.
void GraphicsDevice::AgePool() {
    // Waits some frames, so that a camera that draws only every other frame keeps its targets.
    std::erase_if(pool, [](Pooled& one) { return ++one.idleFrames > 8; });
}

const std::shared_ptr<Texture>& Texture::White() {
    return plain->white;
}
const std::shared_ptr<Texture>& Texture::Black() {
    return plain->black;
}
const std::shared_ptr<Texture>& Texture::Grey() {
    return plain->grey;
}
const std::shared_ptr<Texture>& Texture::FlatNormal() {
    return plain->flatNormal;
}

namespace {
/// Returns smooth random heights that can be tiled without visible seams.
std::vector<float> TileableNoise(int side, uint32_t seed) {
    std::vector<float> heights(size_t(side) * size_t(side));
    Random random(seed);
    float strength = 0.5f;
    // Adds layers of doubling detail and falling strength. A side of 256 gives five layers, with 8
    // to 128 cells, whose strengths add up to about 1.06, which bounds the heights in both
    // directions.
    for (int cells = 8; cells <= side / 2; cells *= 2, strength *= 0.55f) {
        std::vector<float> corners(size_t(cells) * size_t(cells));
        for (float& corner : corners) corner = random.Range(-1.0f, 1.0f);
        // The remainder makes the noise tile: with 8 cells, the right neighbour of column 7 is
        // column 0.
        auto corner = [&](int x, int y) { return corners[size_t(y % cells) * size_t(cells) + size_t(x % cells)]; };
        for (int y = 0; y < side; ++y) {
            for (int x = 0; x < side; ++x) {
                // For example, with side 256 and 8 cells, x = 100 gives u = 3.125: column 3 and,
                // after the subtraction below, a fraction of 0.125.
                float u = float(x * cells) / float(side), v = float(y * cells) / float(side);
                int column = int(u), row = int(v);
                u -= float(column), v -= float(row);
                // Flattens the curve at the cell borders, so that the slopes taken in NoisePixels
                // don't jump there.
                u = u * u * (3 - 2 * u), v = v * v * (3 - 2 * v);
                heights[size_t(y) * size_t(side) + size_t(x)] +=
                    strength * Lerp(Lerp(corner(column, row), corner(column + 1, row), u),
                                    Lerp(corner(column, row + 1), corner(column + 1, row + 1), u), v);
            }
        }
    }
    return heights;
}

// Stores the slopes of the first noise in x and y, its height, and a second, independent noise in
// the four channels, each centred on 0.5.
std::vector<uint32_t> NoisePixels(int side) {
    const std::vector<float> heights = TileableNoise(side, 1), other = TileableNoise(side, 2);
    // The mask wraps neighbours across the edges, so -1 becomes 255 for a side of 256. This works
    // only if the side is a power of two.
    auto at = [&](int x, int y) { return heights[size_t(y & (side - 1)) * size_t(side) + size_t(x & (side - 1))]; };
    std::vector<uint32_t> pixels;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // Until the push, pixels.size() equals y * side + x, so the second noise is read at
            // the same position.
            pixels.push_back(
                PackColor({0.5f + (at(x - 1, y) - at(x + 1, y)) * 2.5f, 0.5f + (at(x, y - 1) - at(x, y + 1)) * 2.5f,
                           0.5f + at(x, y) * 0.7f, 0.5f + other[pixels.size()] * 0.7f}));
        }
    }
    return pixels;
}

struct NoiseTexture {
    std::shared_ptr<Texture> texture;

    NoiseTexture() {
        constexpr int Side = 256;
        static const std::vector<uint32_t> pixels = NoisePixels(Side);  // shared by all worlds
        TextureOptions options;
        options.width = options.height = Side;
        options.filter = TextureFilter::Trilinear;
        options.wrap = TextureWrap::Repeat;
        options.mipmaps = true;
        options.anisotropy = 4;
        texture = Texture::Create(options, std::as_bytes(std::span(pixels)));
    }
};
WorldLocal<NoiseTexture> noise;
}  // namespace

const std::shared_ptr<Texture>& Texture::Noise() {
    return noise->texture;
}

// Returns null for an unknown name. Names are case-sensitive.
std::shared_ptr<Texture> Texture::Named(std::string_view name) {
    if (name == "white") return White();
    if (name == "black") return Black();
    if (name == "grey") return Grey();
    if (name == "normal") return FlatNormal();
    if (name == "noise") return Noise();
    return nullptr;
}

std::shared_ptr<Texture> Texture::Create(const TextureOptions& options, std::span<const std::byte> pixels) {
    return GraphicsDevice::Current().MakeTexture(options, pixels);
}

int BytesPerPixel(TextureFormat format) {
    // Indexed by the numeric value of the format, so the entries have to follow the order of
    // TextureFormat.
    static constexpr int Bytes[] = {1, 2, 4, 4, 2, 2, 4, 8, 4, 4};
    return Bytes[int(format)];
}

}  // namespace Engine
