#include "libs/html/ui/PageImage.h"

#include "engine/render/PictureFile.h"

namespace Html {

PageImage::PageImage(const Engine::Picture& picture, std::shared_ptr<const std::string> file)
    : texture(Engine::MakeTexture(picture,
                                  {.filter = Engine::TextureFilter::Trilinear, .wrap = Engine::TextureWrap::Repeat})),
      file(std::move(file)) {}

}  // namespace Html
