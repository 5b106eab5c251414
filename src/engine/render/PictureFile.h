#pragma once

#include <cstddef>
#include <filesystem>
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/Picture.h"
#include "engine/render/Texture.h"

namespace Engine {

/// PNG or JPEG; nothing when the bytes are no such picture or one that is too large.
std::optional<Picture> DecodePicture(std::span<const std::byte> file);
std::vector<std::byte> EncodePng(const Picture& picture);
/// quality from 1 to 100. Opacity is lost.
std::vector<std::byte> EncodeJpeg(const Picture& picture, int quality = 90);
/// As JPEG when the name ends in .jpg or .jpeg, otherwise as PNG. False when it can't be written.
bool SavePicture(const Picture& picture, const std::filesystem::path& file);

std::shared_ptr<Texture> MakeTexture(const Picture& picture, TextureOptions options = {});
/// For a picture that takes long to paint: nobody does where nothing is drawn. Its size is in the options.
std::shared_ptr<Texture> MakeTexture(const TextureOptions& options, const std::function<Picture()>& paint);
/// What a texture of 8-bit colour shows now; waits for the drawing. Black when the world draws nothing.
Picture ReadPicture(const Texture& texture);
/// What the current world shows, without the bars of a window.
Picture TakeScreenshot();

}  // namespace Engine
