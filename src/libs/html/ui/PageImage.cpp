#include "libs/html/ui/PageImage.h"

#include "engine/render/PictureFile.h"

namespace Html {

PageImage::PageImage(const Engine::Picture& picture)
    : texture(Engine::MakeTexture(picture,
                                  {.filter = Engine::TextureFilter::Trilinear, .wrap = Engine::TextureWrap::Repeat})) {}

}  // namespace Html
