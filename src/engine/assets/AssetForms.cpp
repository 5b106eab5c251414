/*
 * Turns the location of an asset into text, an entity template, a texture or a sprite. Reading,
 * checking, decoding and drawing run on a worker thread, and the value is built from their result
 * after the co_await. A location without a file may stand for something made by its name, so
 * templates, textures and sprites try that first. Failures travel as exceptions to whoever awaits
 * the task.
 */
#include "engine/assets/AssetForms.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Sprite.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

/// Height in pixels of textures that code draws. Fine enough for the paint of an aircraft seen from close by.
constexpr int DrawnTextureHeight = 512;

std::string ReadChecked(const AssetLocation& location) {
    auto bytes = location.file.empty() ? std::nullopt : ReadFile(location.file);
    if (!bytes) throw std::runtime_error("there is no asset " + location.address);
    if (!location.sha256.empty() && Hex(Sha256(*bytes)) != location.sha256) {
        // Assets::Missing compares only sizes, so a damaged file of the right size would count as
        // present and Download would skip it. The error code keeps a failed removal from replacing
        // the message below.
        std::error_code ignored;
        std::filesystem::remove(location.file, ignored);  // so that it is downloaded again
        throw std::runtime_error("the file of the asset " + location.address + " is damaged");
    }
    return std::move(*bytes);
}

// Without a file, a name that can't be drawn gives a picture of one pixel instead of an error.
Picture LoadPicture(const AssetLocation& location, const SpriteSource& draw) {
    if (location.file.empty()) {
        auto drawn = draw ? draw(location.address, DrawnTextureHeight) : std::nullopt;
        return drawn ? std::move(drawn->picture) : Picture(1, 1);
    }
    std::string bytes = ReadChecked(location);
    auto picture = DecodePicture(std::as_bytes(std::span(bytes)));
    if (!picture) throw std::runtime_error("the asset " + location.address + " isn't a picture");
    return std::move(*picture);
}

}  // namespace

// A child goes into its parent's scene, whichever scene is active. A default-constructed template
// has null content too and would be taken for a view with an empty name, so test it before calling
// this.
Entity& EntityTemplate::Make(Entity* parent) const {
    if (!content) return MakeView(name, parent).Owner();
    Scene& scene = parent ? parent->GetScene() : World::Current().GetScenes().Active();
    return MakeEntity(*content, scene, parent, name);
}

Task<std::string> ReadAsset(AssetLocation location) {
    return RunOnWorker([location = std::move(location)] { return ReadChecked(location); });
}

Task<EntityTemplate> AssetForm<EntityTemplate>::Load(AssetLocation location) {
    // Other addresses without a file go on to ReadChecked, which throws.
    if (location.file.empty() && ComponentType::Find(location.address)) co_return EntityTemplate(location.address, {});
    auto parse = [location] { return std::make_shared<const Json>(ParseJson(ReadChecked(location))); };
    auto content = co_await RunOnWorker(std::move(parse));
    co_return EntityTemplate(location.address, std::move(content));
}

Task<std::shared_ptr<Texture>> AssetForm<Texture>::Load(AssetLocation location) {
    if (location.file.empty()) {
        if (auto plain = Texture::Named(location.address)) co_return plain;
    }
    // The sprite source is fetched here, before the worker starts, and travels in the capture.
    auto load = [location, draw = GetSpriteSource()] { return LoadPicture(location, draw); };
    Picture picture = co_await RunOnWorker(std::move(load));
    co_return MakeTexture(picture, {.filter = TextureFilter::Trilinear, .wrap = TextureWrap::Repeat, .mipmaps = true});
}

Task<Sprite> AssetForm<Sprite>::Load(AssetLocation location) {
    if (location.file.empty()) co_return Sprite(location.address);
    auto load = [location, draw = GetSpriteSource()] { return LoadPicture(location, draw); };
    Picture picture = co_await RunOnWorker(std::move(load));
    co_return Sprite(MakeTexture(picture));
}

}  // namespace Engine
