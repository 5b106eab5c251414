#pragma once

#include <memory>
#include <string>

#include "engine/base/Picture.h"
#include "engine/render/Texture.h"
#include "libs/html/adapters/RImage.h"

namespace Html {

/// A picture on a page. Its pixels are the page's.
class PageImage final : public RImage {
public:
    /// On the main thread. The file is what the picture was read from.
    PageImage(const Engine::Picture& picture, std::shared_ptr<const std::string> file);

    double Width() const override { return texture->Width(); }
    double Height() const override { return texture->Height(); }
    /// Goes on beyond its edges.
    const std::shared_ptr<Engine::Texture>& GetTexture() const { return texture; }
    const std::string& File() const { return *file; }

private:
    std::shared_ptr<Engine::Texture> texture;
    std::shared_ptr<const std::string> file;
};

}  // namespace Html
