/*
 * Shows a video's title, preview picture and play sign in place of an iframe, using data fetched
 * from the video's service. The constructor picks the service by the host of the iframe's address;
 * for other hosts it only sets the error border. The first measuring starts the download, and
 * OnVideoData later passes the answer to the service's own reader, which fills in the title and
 * addresses and may set a size. Painting then loads the picture and draws over it. The readers
 * search the answer as plain text, so they depend on the order of its keys.
 */
#include "libs/html/boxes/CssBoxFrame.h"

#include <stdexcept>

#include <fmt/format.h>

#include "engine/base/Text.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/ImageLoadHandler.h"
#include "libs/html/painting/RenderUtils.h"
#include "libs/html/parsing/WebReference.h"

namespace Html {

struct CssBoxFrame::Service {
    const char *domain, *name;
    /// Address for data about a video. {} is replaced by its id.
    const char* dataUrl;
    // May throw if the answer lacks something. OnVideoData catches that, and fields set before the
    // throw keep their values.
    void (CssBoxFrame::*read)(const std::string& text);
};

const CssBoxFrame::Service CssBoxFrame::Services[2] = {
    {"youtube.com", "YouTube", "https://gdata.youtube.com/feeds/api/videos/{}?v=2&alt=json",
     &CssBoxFrame::ReadFirstService},
    {"vimeo.com", "Vimeo", "https://vimeo.com/api/v2/video/{}.json", &CssBoxFrame::ReadSecondService}};

namespace {

constexpr RColor Shade{0xA0000000};

/// Returns the first quoted text at or after `from`.
std::string QuotedAt(const std::string& text, size_t from) {
    const size_t begin = text.find('"', from);
    // A quote right behind a backslash belongs to the text, so the search goes on to the next one.
    // Without an opening quote, `end` is npos too, and the check below covers both cases.
    size_t end = begin == text.npos ? text.npos : text.find('"', begin + 1);
    while (end != text.npos && text[end - 1] == '\\') end = text.find('"', end + 1);
    if (end == text.npos) throw std::runtime_error("a text has no end");
    return Engine::Replace(text.substr(begin + 1, end - begin - 1), "\\\"", "\"");
}

/// Returns the address that starts at `begin` and ends at the next quote. Empty if there is none.
std::string AddressAt(const std::string& text, size_t begin) {
    const size_t end = begin == text.npos ? text.npos : text.find('"', begin);
    return end == text.npos ? std::string() : Engine::Replace(text.substr(begin, end - begin), "\\", "");
}

// Also matches addresses that begin with https.
constexpr const char* AnyWebAddress = "http";

std::string AddressAfter(const std::string& text, const char* key) {
    const size_t place = text.find(key);
    return place == text.npos ? std::string() : AddressAt(text, text.find(AnyWebAddress, place));
}

}  // namespace

CssBoxFrame::CssBoxFrame(Html::HtmlTag tag) : CssBoxPicture(std::move(tag)) {
    const std::string host = HostOf(Src());
    for (const Service& known : Services) {
        if (!service && Engine::FindIgnoringCase(host, known.domain) != host.npos) service = &known;
    }
    if (!service) SetErrorBorder();
}

void CssBoxFrame::MeasureWordsSize() {
    // Measuring runs again with later layouts. The flag is set before the download starts, so the
    // data is requested only once per box.
    if (IsVideo() && !std::exchange(dataRequested, true)) LoadVideoData();
    CssBoxPicture::MeasureWordsSize();
}

void CssBoxFrame::LoadVideoData() {
    const std::string path = PathOf(Src());  // such as /embed/id
    // For /embed/id, `before` is 6 and `end` is 9, the length of the path, which leaves "id". A
    // path such as /embed/ has an empty id and is reported as an error below.
    const size_t before = path.find('/', 1), end = std::min(path.find('/', before + 1), path.size());
    if (before == path.npos || before + 1 == end) {
        SetLoadingComplete();
        SetErrorBorder();
        return HtmlContainer()->ReportError(HtmlRenderErrorType::Iframe,
                                            fmt::format("Failed to get {} video data: {}", service->name, Src()));
    }
    const std::string url = fmt::format(fmt::runtime(service->dataUrl), path.substr(before + 1, end - before - 1));
    // Capturing `this` is safe, because the container cancels its downloads before it destroys the boxes.
    HtmlContainer()->DownloadText(url, [this](int status, const std::string& text) { OnVideoData(status, text); });
}

void CssBoxFrame::OnVideoData(int status, const std::string& text) {
    constexpr int Found = 200, NotFound = 404;
    HtmlContainerInt& container = *HtmlContainer();
    // A missing video isn't reported as an error. The title tells the reader instead.
    if (status == NotFound) {
        videoTitle = "The video is not found, possibly removed by the user.";
    } else if (status != Found) {
        container.ReportError(HtmlRenderErrorType::Iframe, fmt::format("Failed to load {} video data", service->name));
    } else {
        try {
            (this->*service->read)(text);
        } catch (const std::exception& error) {
            container.ReportError(HtmlRenderErrorType::Iframe,
                                  fmt::format("Failed to parse {} video response", service->name), error.what());
        }
    }
    // Failed downloads, missing videos and answers without a picture all end here. No picture will
    // follow, so the loading icon must stop.
    if (videoImageUrl.empty()) {
        SetLoadingComplete();
        SetErrorBorder();
    }
    container.RequestRefresh(IsLayoutRequired());
}

void CssBoxFrame::SetDefaultSize(const char* width, const char* height) {
    if (Width().empty() || Width() == "auto") SetWidth(width);
    if (Height().empty() || Height() == "auto") SetHeight(height);
}

void CssBoxFrame::ReadFirstService(const std::string& text) {
    constexpr struct {
        const char *word, *width, *height;
    } Qualities[] = {{"sddefault", "640px", "480px"},
                     {"hqdefault", "480px", "360px"},
                     {"mqdefault", "320px", "180px"},
                     {"default", "120px", "90px"}};
    // The title is read first, so that it is kept if the search for a picture throws.
    if (const size_t title = text.find("\"media$title\""); title != text.npos) {
        const size_t value = text.find("\"$t\"", title);
        // Skips the 4 characters of the key "$t" with its quotes, so that the next quote opens the
        // value.
        if (value != text.npos) videoTitle = QuotedAt(text, value + 4);
    }
    if (const size_t thumbnail = text.find("\"media$thumbnail\""); thumbnail != text.npos) {
        size_t found = text.npos;
        // Goes from the largest picture to the smallest. "default" must stay last, because the
        // other words contain it. The last entry also ends the search when nothing was found, and
        // then the throw below follows.
        for (const auto& [word, width, height] : Qualities) {
            found = text.find(word, thumbnail);
            if (found == text.npos && word != std::end(Qualities)[-1].word) continue;
            SetDefaultSize(width, height);
            break;
        }
        if (found == text.npos) throw std::runtime_error("no picture");
        // The quality is named near the end of the address, so the search goes backwards from it
        // to the address's start.
        videoImageUrl = AddressAt(text, text.rfind(AnyWebAddress, found));
    }
    videoLinkUrl = AddressAfter(text, "\"link\"");
}

void CssBoxFrame::ReadSecondService(const std::string& text) {
    constexpr struct {
        const char *key, *width, *height;
    } Sizes[] = {
        {"\"thumbnail_large\"", "640", "360"}, {"thumbnail_medium", "200", "150"}, {"thumbnail_small", "100", "75"}};
    constexpr size_t TitleLength = 7;
    if (const size_t title = text.find("\"title\""); title != text.npos)
        videoTitle = QuotedAt(text, title + TitleLength);
    // Takes the largest size that the answer mentions. The last one is used even if its key is
    // missing; the picture's address is then empty, and OnVideoData shows the error border.
    for (const auto& [key, width, height] : Sizes) {
        if (text.find(key) == text.npos && key != std::end(Sizes)[-1].key) continue;
        SetDefaultSize(width, height);
        videoImageUrl = AddressAfter(text, key);
        break;
    }
    videoLinkUrl = AddressAfter(text, "\"url\"");
}

void CssBoxFrame::PaintImp(RGraphics& graphics) {
    // The picture is requested by painting, not when its address arrives.
    if (!videoImageUrl.empty() && !IsLoading()) LoadImage(videoImageUrl);
    CssBoxPicture::PaintImp(graphics);
}

void CssBoxFrame::PaintContent(RGraphics& graphics, const RRect& area) {
    if (!DrawImage(graphics, area) && IsVideo() && !LoadingComplete()) {
        RenderUtils::DrawImageLoadingIcon(graphics, *HtmlContainer(), area);
    }
    // Title and play sign come after the picture, so that they lie on top of it. Small frames
    // leave them out: the sign is 60 by 40 and needs some space around it.
    if (!videoTitle.empty() && ImageWord().Width() > 40 && ImageWord().Height() > 40) DrawTitle(graphics, area);
    if (IsVideo() && ImageWord().Width() > 70 && ImageWord().Height() > 50) DrawPlay(graphics, area);
}

void CssBoxFrame::DrawTitle(RGraphics& graphics, const RRect& area) {
    const RFont& font = HtmlContainer()->Adapter().GetFont("Arial", 9, RFontStyle::Regular);
    graphics.DrawRectangle(Shade, {area.x, area.y, area.width, font.Height() + 7});
    // Cuts a long title at the edge of the frame, while staying within the area that is already
    // being painted.
    graphics.PushClip(RRect::Intersect(area, graphics.GetClip()));
    graphics.DrawString(videoTitle, font, RColor::WhiteSmoke, {area.x + 3, area.y + 3}, false);
    graphics.PopClip();
}

void CssBoxFrame::DrawPlay(RGraphics& graphics, const RRect& area) {
    constexpr double Width = 60, Height = 40;
    // Centers the sign: in an area of 200 by 100 at the origin, it starts at 70, 30, and its
    // triangle points right to 111, 50.
    const double left = area.x + (area.width - Width) * 0.5, top = area.y + (area.height - Height) * 0.5;
    graphics.DrawRectangle(Shade, {left, top, Width, Height});
    const RPoint triangle[] = {{left + 21, top + 30}, {left + 21, top + 10}, {left + 41, top + 20}};
    graphics.DrawPolygon(RColor::White, triangle);
}

}  // namespace Html
