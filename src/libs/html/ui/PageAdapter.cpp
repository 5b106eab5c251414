#include "libs/html/ui/PageAdapter.h"

#include "engine/base/Text.h"
#include "engine/device/Device.h"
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
    if (!format.font) format.font = fonts.Find(Engine::Style::Current().Text("body").font);
    format.size = float(std::min(size * PixelsPerPoint, Largest));
    if (style & RFontStyle::Bold) format.style = format.style | Engine::FontStyle::Bold;
    if (style & RFontStyle::Italic) format.style = format.style | Engine::FontStyle::Italic;
    return std::make_shared<PageFont>(std::move(format));
}

std::unique_ptr<IPageDownloader> PageAdapter::CreateDownloader() {
    return std::make_unique<PageDownloader>();
}

std::string PageAdapter::Language() const {
    return Engine::Fonts::Current().Language();
}

void PageAdapter::SetToClipboard(const std::string& text) {
    Engine::Device::Current().CopyText(text);
}

void PageAdapter::SaveToFile(const RImage& image, const std::string& source) {
    SaveDownload(static_cast<const PageImage&>(image).File(), source);
}

std::unique_ptr<RContextMenu> PageAdapter::GetContextMenu() {
    return std::make_unique<PageMenu>();
}

}  // namespace Html
