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

/// Decodes a PNG or JPEG file. Empty if the file is damaged, too large or in another format.
std::optional<Picture> DecodePicture(std::span<const std::byte> file);
std::vector<std::byte> EncodePng(const Picture& picture);
/// The quality ranges from 1 to 100. The picture's opacity is lost.
std::vector<std::byte> EncodeJpeg(const Picture& picture, int quality = 90);
/// Writes a JPEG if the file name ends in .jpg or .jpeg, otherwise a PNG. Returns false if the file can't be written.
bool SavePicture(const Picture& picture, const std::filesystem::path& file);

std::shared_ptr<Texture> MakeTexture(const Picture& picture, TextureOptions options = {});
/// Calls `paint` only if the current world draws anything. Use it for pictures that take long to compute. `options`
/// must contain the picture's size.
std::shared_ptr<Texture> MakeTexture(const TextureOptions& options, const std::function<Picture()>& paint);
/// Returns the current content of a texture with 8-bit colours. Waits until all drawing has finished. Black if the
/// world is headless.
Picture ReadPicture(const Texture& texture);
/// Returns the image that the current world shows, without the window's frame.
Picture TakeScreenshot();

}  // namespace Engine
