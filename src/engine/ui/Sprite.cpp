#include "engine/ui/Sprite.h"

#include <gif_lib.h>

#include "engine/ui/SpriteStore.h"
#include "engine/world/World.h"

namespace Engine {

void JsonForm<Edges>::Read(const Json& json, Edges& value, JsonReader& reader) {
    if (json.is_array()) {
        Detail::ReadComponents(json, "ltrb", &value.left, 4, reader);
    } else {
        float all = 0;
        reader.Read(json, all);
        value = {all, all, all, all};
    }
}
Json JsonForm<Edges>::Write(const Edges& value, const JsonWriter& writer) {
    return {writer.Write(value.left), writer.Write(value.top), writer.Write(value.right), writer.Write(value.bottom)};
}

void JsonForm<Sprite>::Read(const Json& json, Sprite& value, JsonReader& reader) {
    std::string name;
    reader.Read(json, name);
    value = Sprite(std::move(name));
}
Json JsonForm<Sprite>::Write(const Sprite& value, const JsonWriter&) {
    return value.Name();
}

void SetSpriteSource(SpriteSource source) {
    SpriteStore::Of(World::Current()).SetSource(std::move(source));
}

// GIFs

namespace {
struct GifReader {
    std::span<const std::byte> file;
    size_t at = 0;

    static int Read(GifFileType* gif, GifByteType* out, int count) {
        auto& self = *static_cast<GifReader*>(gif->UserData);
        size_t size = std::min(size_t(count), self.file.size() - self.at);
        std::memcpy(out, self.file.data() + self.at, size);
        self.at += size;
        return int(size);
    }
};

/// More would fill the memory of a phone; no picture of a popup comes near.
constexpr int64_t MostPixels = 64 << 20;

void DrawFrame(Picture& canvas, const SavedImage& image, const ColorMapObject& colors, int transparent) {
    const GifImageDesc& area = image.ImageDesc;
    for (int y = 0; y < area.Height; ++y) {
        for (int x = 0; x < area.Width; ++x) {
            int color = image.RasterBits[size_t(y) * size_t(area.Width) + size_t(x)];
            int column = area.Left + x, row = canvas.height - 1 - area.Top - y;
            bool inside = column >= 0 && column < canvas.width && row >= 0 && row < canvas.height;
            if (color == transparent || color >= colors.ColorCount || !inside) continue;
            const GifColorType& c = colors.Colors[color];
            canvas.At(column, row) = uint32_t(c.Red) | uint32_t(c.Green) << 8 | uint32_t(c.Blue) << 16 | 0xFF000000u;
        }
    }
}

void Clear(Picture& canvas, const GifImageDesc& area) {
    for (int y = area.Top; y < std::min(area.Top + area.Height, canvas.height); ++y) {
        for (int x = area.Left; x < std::min(area.Left + area.Width, canvas.width); ++x) {
            canvas.At(x, canvas.height - 1 - y) = 0;
        }
    }
}
}  // namespace

MovingPicture MovingPicture::DecodeGif(std::span<const std::byte> file) {
    GifReader reader{file};
    int error = 0;
    std::unique_ptr<GifFileType, void (*)(GifFileType*)> gif(DGifOpen(&reader, &GifReader::Read, &error),
                                                             [](GifFileType* open) { DGifCloseFile(open, nullptr); });
    if (!gif || DGifSlurp(gif.get()) == GIF_ERROR || gif->ImageCount == 0 || gif->SWidth <= 0 || gif->SHeight <= 0 ||
        int64_t(gif->SWidth) * gif->SHeight * gif->ImageCount > MostPixels) {
        throw std::runtime_error("the file is no readable GIF");
    }
    MovingPicture result;
    Picture canvas(gif->SWidth, gif->SHeight);
    for (int i = 0; i < gif->ImageCount; ++i) {
        const SavedImage& image = gif->SavedImages[i];
        GraphicsControlBlock control{DISPOSAL_UNSPECIFIED, false, 10, NO_TRANSPARENT_COLOR};
        DGifSavedExtensionToGCB(gif.get(), i, &control);
        const ColorMapObject* colors = image.ImageDesc.ColorMap ? image.ImageDesc.ColorMap : gif->SColorMap;
        Picture before = control.DisposalMode == DISPOSE_PREVIOUS ? canvas : Picture();
        if (colors) DrawFrame(canvas, image, *colors, control.TransparentColor);
        // Like browsers: a delay that nobody could see means a tenth of a second.
        result.frames.push_back({canvas, control.DelayTime < 2 ? 0.1f : float(control.DelayTime) / 100});
        if (control.DisposalMode == DISPOSE_BACKGROUND) Clear(canvas, image.ImageDesc);
        if (control.DisposalMode == DISPOSE_PREVIOUS) canvas = std::move(before);
    }
    return result;
}

}  // namespace Engine
