#pragma once

#include "engine/base/Picture.h"
#include "engine/render/Texture.h"
#include "libs/html/adapters/RImage.h"

namespace Html {

/// A picture on a page. Its pixels are the page's.
class PageImage final : public RImage {
public:
    /// On the main thread.
    explicit PageImage(const Engine::Picture& picture);

    double Width() const override { return texture->Width(); }
    double Height() const override { return texture->Height(); }
    /// Goes on beyond its edges.
    const std::shared_ptr<Engine::Texture>& GetTexture() const { return texture; }

private:
    std::shared_ptr<Engine::Texture> texture;
};

}  // namespace Html
