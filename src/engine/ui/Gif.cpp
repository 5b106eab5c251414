/*
 * Decodes a GIF in memory into complete pictures with display times, using giflib. The library
 * fetches its bytes through Read, while ReadAll goes from record to record until the terminator.
 * An extension record may set `control`, which applies to the next frame only. Frames are drawn
 * over a canvas that persists between them, since a frame may change just a part of the picture.
 * Errors are thrown as std::runtime_error.
 */
#include <gif_lib.h>

#include <cstring>

#include "engine/ui/Sprite.h"

namespace Engine {
namespace {
/// Maximum number of pixels, over all frames. Each frame counts twice: the whole picture, and the part that changes.
constexpr int64_t MostPixels = 64 << 20;

/// Decodes frame by frame, so that the raw data of all frames never has to be in memory at once.
class GifReader {
public:
    explicit GifReader(std::span<const std::byte> file) : file(file) {
        // The library keeps `this` as its UserData, so the reader must not move while the file is
        // open.
        gif.reset(DGifOpen(this, &GifReader::Read, nullptr));
        Expect(gif != nullptr);
        // Checks the size from the header before the canvas is allocated.
        Take(int64_t(gif->SWidth) * gif->SHeight);
        canvas = Picture(gif->SWidth, gif->SHeight);
    }

    MovingPicture ReadAll() {
        MovingPicture result;
        for (;;) {
            GifRecordType type = UNDEFINED_RECORD_TYPE;
            // A file that ends before its terminator fails here or while reading a record, even if
            // some frames were complete.
            Expect(DGifGetRecordType(gif.get(), &type) == GIF_OK);
            if (type == IMAGE_DESC_RECORD_TYPE) {
                result.frames.push_back(ReadFrame());
            } else if (type == EXTENSION_RECORD_TYPE) {
                ReadExtension();
            } else if (type == TERMINATE_RECORD_TYPE) {
                Expect(!result.frames.empty());
                return result;
            }
        }
    }

private:
    static int Read(GifFileType* gif, GifByteType* out, int count) {
        auto& self = *static_cast<GifReader*>(gif->UserData);
        // At the end of the data this returns fewer bytes than requested, which the library treats
        // as an error.
        size_t size = std::min(size_t(count), self.file.size() - self.at);
        std::memcpy(out, self.file.data() + self.at, size);
        self.at += size;
        return int(size);
    }
    static void Expect(bool success) {
        if (!success) throw std::runtime_error("the file isn't a valid GIF");
    }
    /// Counts pixels and fails if there are too many.
    void Take(int64_t pixels) {
        Expect(pixels > 0);
        // A full frame of 1280 × 720 counts 2 × 921,600 pixels and the canvas counts once. So 35
        // frames take 65,433,600 of the 67,108,864 allowed, and a 36th is too many.
        taken += pixels;
        if (taken > MostPixels) {
            throw std::runtime_error("the GIF is too large: the limit is about 35 pictures of 1280 × 720 pixels");
        }
    }

    void ReadExtension() {
        int code = 0;
        GifByteType* data = nullptr;
        Expect(DGifGetExtension(gif.get(), &code, &data) == GIF_OK);
        // The first byte is the length of the block, and the contents follow. The loop below also
        // reads the blocks of extensions that aren't used, to reach the next record.
        if (code == GRAPHICS_EXT_FUNC_CODE && data) DGifExtensionToGCB(data[0], data + 1, &control);
        while (data) Expect(DGifGetExtensionNext(gif.get(), &data) == GIF_OK);
    }

    MovingPicture::Frame ReadFrame() {
        Expect(DGifGetImageDesc(gif.get()) == GIF_OK);
        const GifImageDesc& area = gif->Image;
        Take(int64_t(area.Width) * area.Height);
        Take(int64_t(canvas.width) * canvas.height);
        // Must be saved before the first line is drawn.
        Picture before = control.DisposalMode == DISPOSE_PREVIOUS ? canvas : Picture();
        line.resize(size_t(area.Width));
        if (area.Interlace) {
            // Interlaced rows are stored in four passes. With 10 rows, they arrive as 0, 8, then
            // 4, then 2, 6, then 1, 3, 5, 7, 9.
            static constexpr int first[] = {0, 4, 2, 1}, step[] = {8, 8, 4, 2};
            for (int pass = 0; pass < 4; ++pass) {
                for (int y = first[pass]; y < area.Height; y += step[pass]) ReadLine(y);
            }
        } else {
            for (int y = 0; y < area.Height; ++y) ReadLine(y);
        }
        // Like browsers, shows frames with an invisibly short delay for a tenth of a second.
        MovingPicture::Frame frame{canvas, control.DelayTime < 2 ? 0.1f : float(control.DelayTime) / 100};
        // Disposal prepares the canvas for the next frame, so it comes after the current one has
        // been captured.
        if (control.DisposalMode == DISPOSE_PREVIOUS) canvas = std::move(before);
        if (control.DisposalMode == DISPOSE_BACKGROUND) {
            for (int y = 0; y < area.Height; ++y) {
                for (int x = 0; x < area.Width; ++x) Set(area.Left + x, area.Top + y, 0);
            }
        }
        // Otherwise a frame without a control extension would inherit the delay and transparency
        // of the one before.
        control = Plain;
        return frame;
    }

    void ReadLine(int y) {
        const GifImageDesc& area = gif->Image;
        Expect(DGifGetLine(gif.get(), line.data(), area.Width) == GIF_OK);
        const ColorMapObject* colors = area.ColorMap ? area.ColorMap : gif->SColorMap;
        for (int x = 0; colors && x < area.Width; ++x) {
            int color = line[size_t(x)];
            // Skipped pixels keep what earlier frames left on the canvas.
            if (color == control.TransparentColor || color >= colors->ColorCount) continue;
            const GifColorType& c = colors->Colors[color];
            // Red is in the lowest byte and alpha in the highest: red 255, green 128, blue 0
            // becomes 0xFF0080FF.
            Set(area.Left + x, area.Top + y,
                uint32_t(c.Red) | uint32_t(c.Green) << 8 | uint32_t(c.Blue) << 16 | 0xFF000000u);
        }
    }

    /// Rows of a GIF start at the top, those of a Picture at the bottom.
    void Set(int x, int y, uint32_t pixel) {
        // Cuts off whatever extends beyond the canvas. In a picture 100 pixels high, row 0 is
        // stored as row 99.
        if (x < canvas.width && y < canvas.height) canvas.At(x, canvas.height - 1 - y) = pixel;
    }

    static constexpr GraphicsControlBlock Plain{DISPOSAL_UNSPECIFIED, false, 10, NO_TRANSPARENT_COLOR};
    std::span<const std::byte> file;
    size_t at = 0;
    struct Close {
        void operator()(GifFileType* open) const { DGifCloseFile(open, nullptr); }
    };
    std::unique_ptr<GifFileType, Close> gif;
    Picture canvas;
    GraphicsControlBlock control = Plain;
    std::vector<GifPixelType> line;
    int64_t taken = 0;
};
}  // namespace

MovingPicture MovingPicture::DecodeGif(std::span<const std::byte> file) {
    return GifReader(file).ReadAll();
}

}  // namespace Engine
