/*
 * Manages the life of one page: SetHtml parses and corrects it, Show installs it, PerformLayout
 * computes its size, PerformPaint draws it and Clear removes it. Mouse input is converted from
 * surface to page coordinates and handed to the selection handler, and clicks that it doesn't use
 * may follow a link. The selection handler, the hover list and the list of unmeasured boxes refer
 * to boxes owned by root, so they are dropped before the tree. Queries and input do nothing or
 * return empty results while no page is loaded.
 */
#include "libs/html/container/HtmlContainerInt.h"

#include <cmath>
#include <stdexcept>

#include <fmt/format.h>

#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "libs/html/boxes/LayoutCorrections.h"
#include "libs/html/container/SelectionHandler.h"
#include "libs/html/layout/CssLayoutEngine.h"
#include "libs/html/parsing/DomParser.h"
#include "libs/html/parsing/WebReference.h"

namespace Html {

// Only a reference to the adapter is kept, so it must outlive the container.
HtmlContainerInt::HtmlContainerInt(RAdapter& adapter)
    : adapter(adapter), cssParser(&adapter, adapter.Screen()), downloader(adapter.CreateDownloader()) {}

// Members are destroyed in reverse order of declaration, which would delete root before the
// downloader. The explicit reset turns that around.
HtmlContainerInt::~HtmlContainerInt() {
    downloader.reset();  // first, because the answers of its downloads refer to the boxes
}

// An empty text just removes the current page, and LoadComplete isn't raised for it.
void HtmlContainerInt::SetHtml(std::string html, std::shared_ptr<const CssData> baseCssData) {
    Clear();
    if (html.empty()) return;
    if (!baseCssData) baseCssData = std::make_shared<CssData>();
    try {
        auto newRoot = DomParser(cssParser, this).GenerateCssTree(std::move(html), baseCssData, "all");
        // Must come before Show, which stores pointers to boxes of the finished tree.
        CorrectForLayout(*newRoot);
        Show(std::move(newRoot), std::move(baseCssData));
    } catch (...) {
        // Parsing may already have added hover boxes that point into the failed tree. Clear drops
        // them before the caller sees the exception.
        Clear();
        throw;
    }
}

// The new root must not be null, because Show dereferences it.
void HtmlContainerInt::SetPage(std::unique_ptr<CssBox> newRoot, std::shared_ptr<const CssData> styles) {
    Clear();
    Show(std::move(newRoot), std::move(styles));
}

void HtmlContainerInt::Show(std::unique_ptr<CssBox> newRoot, std::shared_ptr<const CssData> styles) {
    root = std::move(newRoot);
    cssData = std::move(styles);
    // Makes the next successful layout raise LoadComplete again for the new page.
    loadComplete = false;
    root->SetHtmlContainer(this);
    selectionHandler = std::make_unique<SelectionHandler>(*root);
    CollectUnmeasured(*root);
}

// Work is taken from the end of the list, so children are visited backwards and a box is added
// after its children. For a box with the paragraphs A and B, B is added before A, and A is
// measured first. Hidden boxes are skipped with everything in them.
void HtmlContainerInt::CollectUnmeasured(CssBox& box) {
    if (box.Display() == "none") return;
    for (auto child = box.Boxes().rbegin(); child != box.Boxes().rend(); ++child) CollectUnmeasured(**child);
    if (!box.Words().empty() && !box.IsImage()) unmeasured.push_back(&box);
}

// A new downloader replaces the old one first, so that its answers can't reach boxes that are
// about to be deleted. Lists with plain pointers to boxes are emptied before root is deleted.
void HtmlContainerInt::Clear() {
    downloader = adapter.CreateDownloader();
    selectionHandler.reset();
    unmeasured.clear();
    hoverBoxes.clear();
    root.reset();
    actualSize = {};
}

std::string HtmlContainerInt::GetHtml(HtmlGenerationStyle style) const {
    return DomUtils::GenerateHtml(root.get(), style);
}

// Layout and painting

bool HtmlContainerInt::MeasureAhead(std::chrono::microseconds time) {
    // The time is checked between words, so the call can run over by the measurement of one word.
    // A box stays at the end of the list until it has no more words to measure, so the next call
    // continues where this one stopped.
    const auto end = std::chrono::steady_clock::now() + time;
    while (!unmeasured.empty() && std::chrono::steady_clock::now() < end) {
        if (!unmeasured.back()->MeasureNextWord()) unmeasured.pop_back();
    }
    return unmeasured.empty();
}

void HtmlContainerInt::PerformLayout() {
    constexpr size_t MostSteps = 500'000;  // about a tenth of a second
    actualSize = {};
    if (!root) return;
    ++layoutCount;
    unmeasured.clear();  // the layout measures the remaining words
    // Set once per call, so both passes below share the same budget.
    layoutLimit = WorkLimit(MostSteps);
    try {
        // With a maximum width of 0, the first pass uses the widest page to find out how wide the
        // content is. If that gives 612.3, the second pass uses 613. The width is computed before
        // LayOutRoot resets actualSize.
        LayOutRoot(maxSize.width > 0 ? maxSize.width : CssLayoutEngine::WidestPage);
        // Centred content needs the page's final width, so a second layout is necessary.
        if (maxSize.width <= 0.1) LayOutRoot(std::ceil(actualSize.width));
    } catch (const std::length_error& error) {
        // The page is removed before the error is raised, so handlers find an empty container.
        Clear();
        return ReportError(HtmlRenderErrorType::Layout, "The page can't be laid out", error.what());
    }
    // The flag is set before the event is raised, so a handler that starts another layout doesn't
    // raise it a second time.
    if (!std::exchange(loadComplete, true)) LoadComplete();
}

// The height starts at 0, and actualSize grows again as boxes call WidenTo during the layout.
void HtmlContainerInt::LayOutRoot(double width) {
    actualSize = {};
    root->SetSize({width, 0});
    root->SetLocation(location);
    root->PerformLayout();
}

// A maximum height selects the area at the page's location, limited by both sizes: a maximum of
// 800 x 600 with a page size of 500 x 700 clips to 500 x 600. Otherwise one printed page below the
// top margin is painted.
void HtmlContainerInt::PerformPaint(RGraphics& graphics) {
    RRect clip{0, marginTop, pageSize.width, pageSize.height};
    if (maxSize.height > 0) {
        clip = {location.x, location.y, std::min(maxSize.width, pageSize.width),
                std::min(maxSize.height, pageSize.height)};
    }
    graphics.PushClip(clip);
    if (root) root->Paint(graphics);
    graphics.PopClip();
}

// Queries

const std::string* HtmlContainerInt::GetAttributeAt(RPoint point, std::string_view attribute) const {
    return root ? DomUtils::GetAttribute(DomUtils::GetCssBox(*root, OnPage(point)), attribute) : nullptr;
}

std::vector<LinkElementData> HtmlContainerInt::GetLinks() const {
    std::vector<CssBox*> boxes;
    if (root) DomUtils::GetAllLinkBoxes(*root, boxes);
    std::vector<LinkElementData> links;
    for (CssBox* box : boxes) {
        links.push_back({box->GetAttribute("id"), box->GetAttribute("href"), DomUtils::GetPlace(*box)});
    }
    return links;
}

std::string HtmlContainerInt::GetLinkAt(RPoint point) const {
    const CssBox* link = root ? DomUtils::GetLinkBox(*root, OnPage(point)) : nullptr;
    return link ? link->HrefLink() : std::string();
}

std::optional<RRect> HtmlContainerInt::GetElementRectangle(std::string_view elementId) const {
    CssBox* box = root ? DomUtils::GetBoxById(*root, elementId) : nullptr;
    return box ? std::optional(DomUtils::GetPlace(*box)) : std::nullopt;
}

// Mouse and keyboard

/// Reports exceptions as errors of the page, so that they don't reach the caller.
template <class Work>
void HtmlContainerInt::Guard(const char* message, Work work) {
    // Show and Clear set and drop root and selectionHandler together, so the work can use both
    // without checking them.
    if (!root) return;
    try {
        work();
    } catch (const std::exception& error) {
        ReportError(HtmlRenderErrorType::KeyboardMouse, message, error.what());
    }
}

bool HtmlContainerInt::IsMouseInContainer(RPoint point) const {
    const RPoint from{location.x, location.y + scrollOffset.y};
    return point.x >= from.x && point.x <= from.x + actualSize.width && point.y >= from.y &&
           point.y <= from.y + actualSize.height;
}

// Presses outside the page are passed on too, with a flag, unlike moves and double clicks, which
// are ignored there.
void HtmlContainerInt::HandleMouseDown(RControl& parent, RPoint point) {
    Guard("Failed mouse down handle",
          [&] { selectionHandler->HandleMouseDown(parent, OnPage(point), IsMouseInContainer(point)); });
}

void HtmlContainerInt::HandleMouseUp(RControl& parent, RPoint point, bool leftButton) {
    Guard("Failed mouse up handle", [&] {
        // The selection handler comes first, because it must learn of each release, even of other
        // buttons or outside the page. If it returns true, the release doesn't count as a click on
        // a link.
        if (selectionHandler->HandleMouseUp(parent, leftButton) || !leftButton || !IsMouseInContainer(point)) return;
        if (const CssBox* link = DomUtils::GetLinkBox(*root, OnPage(point))) HandleLinkClicked(*link);
    });
}

void HtmlContainerInt::HandleMouseDoubleClick(RControl& parent, RPoint point) {
    Guard("Failed mouse double click handle", [&] {
        if (IsMouseInContainer(point)) selectionHandler->SelectWord(parent, OnPage(point));
    });
}

void HtmlContainerInt::HandleMouseMove(RControl& parent, RPoint point) {
    Guard("Failed mouse move handle", [&] {
        if (IsMouseInContainer(point)) selectionHandler->HandleMouseMove(parent, OnPage(point));
    });
}

void HtmlContainerInt::HandleMouseLeave(RControl& parent) {
    Guard("Failed mouse leave handle", [&] { selectionHandler->HandleMouseLeave(parent); });
}

void HtmlContainerInt::SelectAll(RControl& parent) {
    Guard("Failed key down handle", [&] { selectionHandler->SelectAll(parent); });
}

void HtmlContainerInt::CopySelection() {
    Guard("Failed key down handle", [&] { selectionHandler->CopySelectedHtml(); });
}

std::string HtmlContainerInt::SelectedText() const {
    return selectionHandler ? selectionHandler->GetSelectedText() : std::string();
}

std::string HtmlContainerInt::SelectedHtml() const {
    return selectionHandler ? selectionHandler->GetSelectedHtml() : std::string();
}

void HtmlContainerInt::ClearSelection() {
    if (!selectionHandler) return;
    selectionHandler->ClearSelection();
    // Only the colours change, so painting again is enough and no layout is needed.
    RequestRefresh(false);
}

// Handlers get the link first and can stop the rest by setting handled. After that, only links
// within the page, which start with "#", are followed here.
void HtmlContainerInt::HandleLinkClicked(const CssBox& link) {
    const std::string href = link.HrefLink();
    static const HtmlTag::AttributeMap None;
    HtmlLinkClickedEventArgs args{href, link.HtmlTag() ? link.HtmlTag()->attributes : None};
    LinkClicked(args);
    if (args.handled || !href.starts_with('#')) return;
    // The name is tried as written, then unescaped: "#a%20b" looks for "a%20b" and then for "a b".
    const std::string name = href.substr(1), plain = Engine::UnescapeUrl(name);
    CssBox* target = DomUtils::GetLinkTarget(*root, name);
    if (!target) target = DomUtils::GetLinkTarget(*root, plain);
    if (target) return ScrollChange(DomUtils::GetPlace(*target).Location());
    // Reached only if no target has the name, so an element called "top" wins over the start of
    // the page.
    if (plain.empty() || Engine::EqualIgnoringCase(plain, "top")) ScrollChange({});
}

// Functions for the boxes

void HtmlContainerInt::ReportError(HtmlRenderErrorType type, std::string_view message, std::string_view reason) {
    RenderError(type, reason.empty() ? std::string(message) : fmt::format("{}: {}", message, reason));
}

// The callback gets null if there is no picture. For an empty source, a missing downloader or an
// unsupported scheme, that happens before this function returns, so callers must be ready for it.
// An empty source isn't reported as an error.
void HtmlContainerInt::DownloadImage(const std::string& src, std::function<void(std::shared_ptr<RImage>)> callback) {
    constexpr size_t LongestName = 200;
    const std::string target = src.empty() ? src : ResolveReference(address, src);
    if (src.empty() || !downloader) return callback(nullptr);
    if (!IsWebAddress(target) && SchemeOf(target) != "data") {
        // Addresses in messages are cut, because a "data" address contains the whole picture.
        ReportError(HtmlRenderErrorType::Image, "Failed load image, invalid source", target.substr(0, LongestName));
        return callback(nullptr);
    }
    downloader->DownloadImage(target, [=, this](std::shared_ptr<RImage> image, std::string_view error) {
        if (!image) {
            ReportError(HtmlRenderErrorType::Image, "Failed to load image from URL",
                        fmt::format("{} ({})", target.substr(0, LongestName), error));
        }
        callback(std::move(image));
    });
}

// Unlike pictures, texts can't come from "data" addresses. A refused request calls back at once
// with 0 and reports no error.
void HtmlContainerInt::DownloadText(const std::string& src, IPageDownloader::TextCallback callback) {
    const std::string target = ResolveReference(address, src);
    if (!downloader || !IsWebAddress(target)) return callback(0, {});
    downloader->DownloadText(target, std::move(callback));
}

}  // namespace Html
