#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/Picture.h"
#include "engine/render/Texture.h"
#include "libs/html/adapters/RImage.h"

namespace Html {

/// An image on a page. Its size is in the page's pixels.
class PageImage final : public RImage {
public:
    /// Decodes an image file. Empty if it is none. Any thread may call this.
    static std::optional<Engine::Picture> Decode(const std::string& file);
    /// Call it on the main thread. `file` is the content of the original image file.
    PageImage(const Engine::Picture& picture, std::shared_ptr<const std::string> file);

    double Width() const override { return texture->Width(); }
    double Height() const override { return texture->Height(); }
    /// The texture repeats beyond its edges.
    const std::shared_ptr<Engine::Texture>& GetTexture() const { return texture; }
    const std::string& File() const { return *file; }

private:
    std::shared_ptr<Engine::Texture> texture;
    std::shared_ptr<const std::string> file;
};

}  // namespace Html
