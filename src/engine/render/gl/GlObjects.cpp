/*
 * Creates the OpenGL objects behind textures and meshes, fills them, and counts their bytes in the
 * shared state. Constructing a GlTexture fixes its storage, filtering and first content, and
 * Update can later replace part of a flat one. A GlMesh gets its objects at its first Upload and
 * reuses the buffers afterwards. The destructors make no OpenGL calls: they queue the names in the
 * shared lists, from which the device deletes them.
 */
#include "engine/render/gl/GlObjects.h"

#include <epoxy/gl.h>

#include <cstddef>

namespace Engine {
// The enum value is the row number, so the rows must stay in the order of TextureFormat, and a new
// format needs its row at the same position.
const GlFormat& GlFormat::Of(TextureFormat format) {
    static constexpr GlFormat Formats[] = {
        {GL_R8, GL_RED, GL_UNSIGNED_BYTE},     {GL_RG8, GL_RG, GL_UNSIGNED_BYTE},
        {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE}, {GL_SRGB8_ALPHA8, GL_RGBA, GL_UNSIGNED_BYTE},
        {GL_R16, GL_RED, GL_UNSIGNED_SHORT},   {GL_R16F, GL_RED, GL_HALF_FLOAT},
        {GL_RG16F, GL_RG, GL_HALF_FLOAT},      {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT},
        {GL_R32F, GL_RED, GL_FLOAT},           {GL_DEPTH_COMPONENT32F, GL_DEPTH_COMPONENT, GL_FLOAT},
    };
    return Formats[int(format)];
}

namespace {
// Counts the levels down to a single pixel, rounding down: 256 x 64 gives 1 + 8 = 9, and so does
// 300 x 200.
int Levels(const TextureOptions& options) {
    if (!options.mipmaps) return 1;
    return 1 + int(std::log2(std::max({options.width, options.height, options.depth})));
}

/// Computes the mipmaps of a cube texture on the processor. If the software driver generated them, it would block at
/// every later read of the texture.
void FillCubeMipmaps(uint32_t texture, int side, std::span<const std::byte> pixels) {
    std::vector<std::byte> finer(pixels.begin(), pixels.end()), coarser;
    // Level 0 is already uploaded by the constructor. Each round halves the side, so a side of 4
    // fills level 1 with 2 x 2 and level 2 with 1 x 1 per face.
    for (int level = 1; side > 1; ++level) {
        const int half = side / 2;
        const size_t row = size_t(side) * 4;
        coarser.resize(size_t(half) * size_t(half) * 6 * 4);
        std::byte* to = coarser.data();
        for (int y = 0; y < half * 6; ++y) {
            // The faces lie one after another, so y / half is the face and y % half the row in it.
            // With side 4 and y = 3, that is face 1, row 1, which starts at byte (4 + 2) * 16 =
            // 96.
            const std::byte* from = &finer[(size_t(y / half) * size_t(side) + size_t(y % half) * 2) * row];
            for (int x = 0; x < half; ++x, from += 8) {
                for (int channel = 0; channel < 4; ++channel) {
                    // Averages a square of 2 x 2 pixels. Adding 2 rounds to the nearest value: 10,
                    // 11, 11 and 11 give 45 / 4 = 11 instead of 10.
                    const std::byte* at = from + channel;
                    *to++ = std::byte((int(at[0]) + int(at[4]) + int(at[row]) + int(at[row + 4]) + 2) / 4);
                }
            }
        }
        glTextureSubImage3D(texture, level, 0, 0, 0, half, half, 6, GL_RGBA, GL_UNSIGNED_BYTE, coarser.data());
        // The level just made is the source of the next. The larger buffer becomes the
        // destination, so later rounds don't allocate.
        std::swap(finer, coarser);
        side = half;
    }
}
}  // namespace

// Needs a current context, because unlike Update it doesn't make one current itself.
GlTexture::GlTexture(const TextureOptions& options, std::shared_ptr<GlShared> given, std::span<const std::byte> pixels)
    : Texture(options), shared(std::move(given)) {
    if (options.width < 1 || options.height < 1 || options.depth < 1)
        throw std::invalid_argument("a texture needs a size");
    const GlFormat& format = GlFormat::Of(options.format);
    // Software rendering computes with 32-bit floats. Converting them to 16 bits costs more than the larger texture.
    const bool computed = shared->software && options.target && options.format == TextureFormat::Rgba16F;
    // Only the storage changes. Uploads still describe the caller's pixels with the requested
    // format, and OpenGL converts them.
    const GLenum stored = computed ? GL_RGBA32F : format.stored;
    GLenum kind = options.cube ? GL_TEXTURE_CUBE_MAP : options.depth > 1 ? GL_TEXTURE_3D : GL_TEXTURE_2D;
    glCreateTextures(kind, 1, &name);
    // A cube takes the second branch, where one call allocates all six faces. The storage is
    // immutable, so size and level count are final.
    if (options.depth > 1)
        glTextureStorage3D(name, Levels(options), stored, options.width, options.height, options.depth);
    else
        glTextureStorage2D(name, Levels(options), stored, options.width, options.height);

    // This decides only about sampling. A Nearest texture with mipmaps still gets all its levels,
    // but its filter reads level 0 alone.
    bool mips = options.mipmaps && options.filter != TextureFilter::Nearest;
    // With software rendering, blending between mipmaps costs more than it is worth.
    bool trilinear = options.filter == TextureFilter::Trilinear && !shared->software;
    bool nearest = options.filter == TextureFilter::Nearest;
    glTextureParameteri(name, GL_TEXTURE_MAG_FILTER, nearest ? GL_NEAREST : GL_LINEAR);
    glTextureParameteri(name, GL_TEXTURE_MIN_FILTER,
                        nearest     ? GL_NEAREST
                        : !mips     ? GL_LINEAR
                        : trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                    : GL_LINEAR_MIPMAP_NEAREST);
    static constexpr GLint Wraps[] = {GL_CLAMP_TO_EDGE, GL_REPEAT, GL_MIRRORED_REPEAT};
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R})
        glTextureParameteri(name, axis, options.cube ? GL_CLAMP_TO_EDGE : Wraps[int(options.wrap)]);
    // With software rendering, anisotropic filtering costs far more than it is worth.
    if (options.anisotropy > 1 && !shared->software)
        glTextureParameterf(name, GL_TEXTURE_MAX_ANISOTROPY, float(options.anisotropy));
    shared->textureBytes += Bytes();

    // Calculates in size_t because int is too small: a cube with side 16384 and 4 bytes per pixel
    // needs 6,442,450,944 bytes.
    size_t side = size_t(options.width) * size_t(options.height) * size_t(BytesPerPixel(options.format));
    size_t whole = side * size_t(options.cube ? 6 : options.depth);
    // New storage has undefined content, so level 0 is set to zero. For a depth texture this means
    // far, since depth is reversed.
    if (pixels.empty()) {
        static constexpr float Nothing[4] = {};
        glClearTexImage(name, 0, format.channels, GL_FLOAT, Nothing);
        return;
    }
    if (pixels.size() != whole) throw std::invalid_argument("the pixels don't fit the texture");
    // By default OpenGL expects rows to start at multiples of 4 bytes. A one-byte format 3 pixels
    // wide would then be read skewed.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (options.cube || options.depth > 1) {
        glTextureSubImage3D(name, 0, 0, 0, 0, options.width, options.height, options.cube ? 6 : options.depth,
                            format.channels, format.type, pixels.data());
    } else {
        glTextureSubImage2D(name, 0, 0, 0, options.width, options.height, format.channels, format.type, pixels.data());
    }
    if (!options.mipmaps) return;
    // The processor path averages plain bytes, four per pixel. Other formats, including sRGB,
    // whose values aren't linear, go to the driver.
    if (shared->software && options.cube && options.format == TextureFormat::Rgba8)
        FillCubeMipmaps(name, options.width, pixels);
    else
        glGenerateTextureMipmap(name);
}

// The lock and the queue let a texture die where no context is current. Holding the shared state
// by shared_ptr keeps the lists alive until then.
GlTexture::~GlTexture() {
    std::lock_guard guard(shared->lock);
    shared->deadTextures.push_back(name);
    shared->textureBytes -= Bytes();
}

// A full chain adds about a third, as 1 + 1/4 + 1/16 and so on approaches 4/3. The constructor
// adds this value and the destructor subtracts it, so it must not change in between.
int64_t GlTexture::Bytes() const {
    const TextureOptions& o = Options();
    int64_t bytes = int64_t(o.width) * o.height * (o.cube ? 6 : o.depth) * BytesPerPixel(o.format);
    return o.mipmaps ? bytes * 4 / 3 : bytes;
}

void GlTexture::Update(int x, int y, int width, int height, std::span<const std::byte> pixels) {
    const TextureOptions& o = Options();
    // An empty area or a missing context returns quietly, before the checks that throw.
    if (width <= 0 || height <= 0 || !shared->context) return;
    if (x < 0 || y < 0 || x + width > o.width || y + height > o.height || o.cube || o.depth > 1 ||
        pixels.size() != size_t(width) * size_t(height) * size_t(BytesPerPixel(o.format)))
        throw std::invalid_argument("the pixels don't fit the texture");
    shared->context->MakeCurrent();
    const GlFormat& format = GlFormat::Of(o.format);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTextureSubImage2D(name, 0, x, y, width, height, format.channels, format.type, pixels.data());
    // Rebuilds the whole chain however small the area is, so one large update is cheaper than many
    // small ones.
    if (o.mipmaps) glGenerateTextureMipmap(name);
}

// The names are zero if the mesh was never uploaded. The byte fields hold buffer capacities,
// exactly what Fill added to the total.
GlMesh::~GlMesh() {
    std::lock_guard guard(shared->lock);
    if (array) shared->deadArrays.push_back(array);
    if (vertices) shared->deadBuffers.push_back(vertices);
    if (indices) shared->deadBuffers.push_back(indices);
    shared->meshBytes -= vertexBytes + indexBytes;
}

namespace {
/// Copies data to a buffer. Reallocates it only if it is too small, so that meshes that change every frame don't
/// allocate.
void Fill(uint32_t buffer, int64_t& capacity, std::atomic<int64_t>& total, const void* data, size_t size) {
    // The first allocation fits exactly, later ones leave half as much again in reserve. With a
    // capacity of 1000, a request for 1200 allocates 1800 and adds 800 to the total, and 1500 then
    // fits. Buffers never shrink.
    if (int64_t(size) > capacity) {
        int64_t grown = capacity ? int64_t(size) * 3 / 2 : int64_t(size);
        glNamedBufferData(buffer, grown, nullptr, GL_DYNAMIC_DRAW);
        total += grown - capacity;
        capacity = grown;
    } else {
        // Gives up the old content, so that the driver needn't wait for draws that still read it.
        glInvalidateBufferData(buffer);
    }
    glNamedBufferSubData(buffer, 0, GLsizeiptr(size), data);
}
}  // namespace

void GlMesh::Upload(const Mesh& mesh) {
    if (!array) {
        glCreateVertexArrays(1, &array);
        glCreateBuffers(1, &vertices);
        glCreateBuffers(1, &indices);
        // The vertex array remembers the buffer's name. Fill reallocates under the same name, so
        // attaching it once is enough.
        glVertexArrayElementBuffer(array, indices);
    }
    if (!mesh.vertices.empty()) {
        // The capacity is zero only before the first Fill, so the layout is described once.
        if (!vertexBytes) {
            glVertexArrayVertexBuffer(array, 0, vertices, 0, sizeof(MeshVertex));
            struct Attribute {
                GLint size;
                GLenum type;
                GLboolean normalized;
                size_t offset;
            };
            // The position in this list is the attribute's location in the vertex shader, so the
            // order matters. Color bytes are normalized, so 255 arrives as 1.
            const Attribute attributes[] = {{3, GL_FLOAT, GL_FALSE, offsetof(MeshVertex, position)},
                                            {3, GL_FLOAT, GL_FALSE, offsetof(MeshVertex, normal)},
                                            {2, GL_FLOAT, GL_FALSE, offsetof(MeshVertex, uv)},
                                            {4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(MeshVertex, color)}};
            for (GLuint i = 0; i < 4; ++i) {
                auto& a = attributes[i];
                glEnableVertexArrayAttrib(array, i);
                glVertexArrayAttribFormat(array, i, a.size, a.type, a.normalized, GLuint(a.offset));
                glVertexArrayAttribBinding(array, i, 0);
            }
        }
        Fill(vertices, vertexBytes, shared->meshBytes, mesh.vertices.data(), mesh.vertices.size() * sizeof(MeshVertex));
    }
    // A single index above 65535 makes the whole buffer 32 bits wide. Otherwise 30000 indices take
    // 60000 bytes instead of 120000.
    bool wide = std::any_of(mesh.indices.begin(), mesh.indices.end(), [](uint32_t index) { return index > 0xFFFF; });
    // Has to match the data in the buffer, and can change with every upload.
    shortIndices = !wide;
    if (wide) {
        Fill(indices, indexBytes, shared->meshBytes, mesh.indices.data(), mesh.indices.size() * 4);
    } else if (!mesh.indices.empty()) {
        // Keeps its memory between calls, so that repeated uploads on a thread rarely allocate.
        thread_local std::vector<uint16_t> narrow;
        narrow.assign(mesh.indices.begin(), mesh.indices.end());
        Fill(indices, indexBytes, shared->meshBytes, narrow.data(), narrow.size() * 2);
    }
    version = mesh.Version();
}

}  // namespace Engine
