/*
 * Supplies pages with fonts, icons, downloads, a menu and access to the clipboard, mostly by
 * passing requests on to the engine. The constructor registers two font families and maps common
 * CSS names to them, and CreateFont later turns a family into an engine font. The icons are built
 * from text patterns on first use and then kept by the adapter. Functions that take an image cast
 * it to PageImage, so they must be given images of that type.
 */
#include "libs/html/ui/PageAdapter.h"

#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/input/X11Clipboard.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Style.h"
#include "libs/html/ui/PageDownloader.h"
#include "libs/html/ui/PageFont.h"
#include "libs/html/ui/PageImage.h"
#include "libs/html/ui/PageMenu.h"
#include "libs/html/ui/SavedPictures.h"

namespace Html {
namespace {

constexpr const char* UsualFont = "default";
constexpr const char* TypewriterFont = "DejaVuSansMono";

/// An hourglass
constexpr std::string_view Loading[] = {
    "###########", " #       # ", " #       # ", "  # ### #  ", "   # # #   ", "    # #    ",
    "    # #    ", "   # # #   ", "  #  #  #  ", " #  ###  # ", " # ##### # ", "###########",
};
/// A cross
constexpr std::string_view LoadingFailed[] = {
    "             ", " ##       ## ", " ###     ### ", "  ###   ###  ", "   ### ###   ",
    "    #####    ", "     ###     ", "    #####    ", "   ### ###   ", "  ###   ###  ",
    " ###     ### ", " ##       ## ", "             ",
};

/// Creates an icon from its rows, in which "#" is a pixel of this colour.
std::unique_ptr<RImage> MakeIcon(std::span<const std::string_view> rows, Engine::Color colour) {
    // The first row sets the width, so no other row may be shorter.
    Engine::Picture picture(int(rows[0].size()), int(rows.size()));
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // Rows are listed from top to bottom, but the picture's y grows upwards. Of 12 rows,
            // row 0 goes to y = 11.
            if (rows[size_t(y)][size_t(x)] == '#') picture.At(x, picture.height - 1 - y) = Engine::PackColor(colour);
        }
    }
    // An icon has no original file, so it gets an empty one.
    return std::make_unique<PageImage>(picture, std::make_shared<const std::string>());
}

}  // namespace

PageAdapter::PageAdapter(RSize screen) : NamedColors(screen) {
    Fonts().AddFontFamily(UsualFont);
    for (const char* family : {"arial", "helvetica", "tahoma", "verdana", "sans-serif", "serif"}) {
        Fonts().AddFontFamilyMapping(family, UsualFont);
    }
    Fonts().AddFontFamily(TypewriterFont);
    for (const char* family : {"monospace", "courier", "courier new"}) {
        Fonts().AddFontFamilyMapping(family, TypewriterFont);
    }
}

std::shared_ptr<RFont> PageAdapter::CreateFont(const std::string& family, double size, RFontStyle style) {
    constexpr double PixelsPerPoint = 96.0 / 72, Largest = 500;
    Engine::Fonts& fonts = Engine::Fonts::Current();
    Engine::TextFormat format;
    if (Engine::EqualIgnoringCase(family, TypewriterFont)) format.font = fonts.Find(TypewriterFont);
    // Families other than the typewriter font use the font of the UI's body text. This is also the
    // fallback if the typewriter font isn't found.
    if (!format.font) format.font = fonts.Find(Engine::Style::Current().Text("body").font);
    // Converts points to pixels, so 12 points become 16. Sizes from 375 points upwards end at the
    // limit of 500 pixels.
    format.size = float(std::min(size * PixelsPerPoint, Largest));
    if (style & RFontStyle::Bold) format.style = format.style | Engine::FontStyle::Bold;
    if (style & RFontStyle::Italic) format.style = format.style | Engine::FontStyle::Italic;
    return std::make_shared<PageFont>(std::move(format));
}

std::unique_ptr<IPageDownloader> PageAdapter::CreateDownloader() {
    return std::make_unique<PageDownloader>();
}

const RImage* PageAdapter::GetLoadingImage() {
    // The adapter keeps ownership, so the returned pointer is valid only as long as the adapter
    // exists.
    if (!loadingImage) loadingImage = MakeIcon(Loading, {0.5f, 0.5f, 0.5f, 1});
    return loadingImage.get();
}

const RImage* PageAdapter::GetLoadingFailedImage() {
    if (!loadingFailedImage) loadingFailedImage = MakeIcon(LoadingFailed, {0.8f, 0.2f, 0.2f, 1});
    return loadingFailedImage.get();
}

std::string PageAdapter::Language() const {
    return Engine::Fonts::Current().Language();
}

void PageAdapter::SetToClipboard(const std::string& text) {
    Engine::Device::Current().CopyText(text);
}

void PageAdapter::SetToClipboard(const RImage& image) {
    // Converts the original file to PNG in the function that CopyPicture receives. The file must
    // be one that Decode accepts, because value() throws otherwise.
    Engine::CopyPicture([file = static_cast<const PageImage&>(image).File()] {
        const std::vector<std::byte> png = Engine::EncodePng(PageImage::Decode(file).value());
        return std::string(reinterpret_cast<const char*>(png.data()), png.size());
    });
}

void PageAdapter::SaveToFile(const RImage& image, const std::string& source) {
    SaveDownload(static_cast<const PageImage&>(image).File(), source);
}

std::unique_ptr<RContextMenu> PageAdapter::GetContextMenu() {
    return std::make_unique<PageMenu>();
}

}  // namespace Html
