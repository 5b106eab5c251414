/*
 * Reads textures back to memory in a scaled size without stalling the renderer, using a ring of
 * places that each hold a small texture, a buffer and a fence. Begin scales into the next free
 * place, and Take moves the oldest one on from scaling to copying to the finished pixels. Since
 * the copy only starts inside Take, a caller that doesn't wait must keep calling it. Results come
 * out in the order of the Begin calls.
 */
#include <epoxy/gl.h>

#include "engine/render/ReadBack.h"
#include "engine/render/gl/GlDevice.h"

namespace Engine {
namespace {

/// Scales the image first, and copies it only when that has finished, because drivers block on a copy whose source
/// isn't ready.
class GlReadBack final : public ReadBack {
public:
    // Four bytes per pixel: 320 by 180 needs 230400 bytes per place.
    GlReadBack(GlDevice& device, std::shared_ptr<GlShared> shared, int width, int height, int count)
        : device(device), shared(std::move(shared)), size(size_t(width) * size_t(height) * 4) {
        TextureOptions options;
        options.width = width;
        options.height = height;
        // Begin draws the scaled image into this texture.
        options.target = true;
        places.resize(size_t(count));
        for (Place& place : places) {
            place.scaled = device.MakeTexture(options, {});
            glCreateBuffers(1, &place.buffer);
            glNamedBufferStorage(place.buffer, GLsizeiptr(size), nullptr, GL_CLIENT_STORAGE_BIT);
        }
    }
    ~GlReadBack() override {
        while (taken > 0) Drop();
        // Locked only after the fences are gone. The buffers are left to the device, like other
        // dead objects.
        std::lock_guard guard(shared->lock);
        for (const Place& place : places) shared->deadBuffers.push_back(place.buffer);
    }

    bool Begin(const std::shared_ptr<Texture>& source) override {
        // Refuses when the ring is full, or has no places at all, which also keeps the modulo
        // below from dividing by 0. The context check must precede any use of `device`, which no
        // longer exists once the context is null.
        if (taken == places.size() || !shared->context) return false;
        shared->context->MakeCurrent();
        // With 3 places, `oldest` 2 and `taken` 1, the next one is (2 + 1) % 3 = 0.
        Place& place = places[(oldest + taken) % places.size()];
        device.Copy(Target(source), Target(place.scaled), nullptr, 0);
        place.fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        place.isCopied = false;
        ++taken;
        return true;
    }

    // Returns false and leaves `pixels` alone if nothing is ready. With `wait`, it sits out both
    // steps and delivers in one call.
    bool Take(std::vector<std::byte>& pixels, bool wait) override {
        if (taken == 0 || !shared->context) return false;
        shared->context->MakeCurrent();
        Place& place = places[oldest];
        if (!IsReached(place, wait)) return false;
        if (!place.isCopied) {
            Copy(place);
            // The fence is now that of the copy, so without `wait` this usually ends the call, and
            // a later one fetches the pixels.
            if (!IsReached(place, wait)) return false;
        }
        pixels.resize(size);
        glGetNamedBufferSubData(place.buffer, 0, GLsizeiptr(size), pixels.data());
        Drop();
        return true;
    }

private:
    struct Place {
        std::shared_ptr<Texture> scaled;
        GLuint buffer = 0;
        /// Signalled when the current step, scaling or copying, has finished.
        GLsync fence = nullptr;
        bool isCopied = false;
    };

    static bool IsReached(const Place& place, bool wait) {
        const GLuint64 patience = wait ? GL_TIMEOUT_IGNORED : 0;
        // The flush makes sure that the fence reaches the GPU; without it, polling might never see
        // it signalled.
        return glClientWaitSync(place.fence, GL_SYNC_FLUSH_COMMANDS_BIT, patience) != GL_TIMEOUT_EXPIRED;
    }
    void Copy(Place& place) const {
        const Texture& scaled = *place.scaled;
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, place.buffer);
        // While a pack buffer is bound, the null pointer means offset 0 in that buffer, so the
        // call needn't wait for the pixels.
        glGetTextureSubImage(static_cast<const GlTexture&>(scaled).name, 0, 0, 0, 0, scaled.Width(), scaled.Height(), 1,
                             GL_RGBA, GL_UNSIGNED_BYTE, GLsizei(size), nullptr);
        // Left bound, it would turn the pointers of later reads into buffer offsets.
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        glDeleteSync(place.fence);
        place.fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        place.isCopied = true;
    }
    // Frees the oldest place for reuse. Requires `taken` > 0, since the count is unsigned.
    void Drop() {
        if (shared->context) {
            shared->context->MakeCurrent();
            glDeleteSync(places[oldest].fence);
        }
        oldest = (oldest + 1) % places.size();
        --taken;
    }

    GlDevice& device;
    const std::shared_ptr<GlShared> shared;
    const size_t size;
    /// A ring buffer. `oldest` is the first slot in use, `taken` the number of them.
    std::vector<Place> places;
    size_t oldest = 0, taken = 0;
};

}  // namespace

std::unique_ptr<ReadBack> GlDevice::MakeReadBack(int width, int height, int places) {
    // The constructor creates OpenGL objects right away.
    context->MakeCurrent();
    return std::make_unique<GlReadBack>(*this, shared, width, height, places);
}

// Returns null if the current device isn't an OpenGL one.
std::unique_ptr<ReadBack> ReadBack::Make(int width, int height, int places) {
    auto* device = dynamic_cast<GlDevice*>(&GraphicsDevice::Current());
    return device ? device->MakeReadBack(width, height, places) : nullptr;
}

}  // namespace Engine
