#include "engine/render/Texture.h"

namespace Engine {
namespace {
/// Without a graphics device there is nothing to keep but the size.
class SizeOnlyTexture final : public Texture {
public:
    explicit SizeOnlyTexture(const TextureOptions& options) : Texture(options) {}
    void Update(int, int, int, int, std::span<const std::byte>) override {}
};
}  // namespace

std::shared_ptr<Texture> Texture::Create(const TextureOptions& options, std::span<const std::byte>) {
    return std::make_shared<SizeOnlyTexture>(options);
}

}  // namespace Engine
