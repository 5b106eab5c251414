/*
 * Turns the bytes of an image file into a picture, for a GIF just its first frame, and a picture
 * into a texture that repeats, keeping the file's original content beside it.
 */
#include "libs/html/ui/PageImage.h"

#include "engine/render/PictureFile.h"
#include "engine/ui/Sprite.h"

namespace Html {

std::optional<Engine::Picture> PageImage::Decode(const std::string& file) {
    const auto bytes = std::as_bytes(std::span(file));
    if (!file.starts_with("GIF8")) return Engine::DecodePicture(bytes);
    return std::move(Engine::MovingPicture::DecodeGif(bytes).frames.at(0).picture);
}

PageImage::PageImage(const Engine::Picture& picture, std::shared_ptr<const std::string> file)
    : texture(Engine::MakeTexture(picture,
                                  {.filter = Engine::TextureFilter::Trilinear, .wrap = Engine::TextureWrap::Repeat})),
      file(std::move(file)) {}

}  // namespace Html
