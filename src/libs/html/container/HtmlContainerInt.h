#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "libs/html/adapters/RAdapter.h"
#include "libs/html/adapters/RControl.h"
#include "libs/html/adapters/RGraphics.h"
#include "libs/html/boxes/CssBox.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlEvents.h"
#include "libs/html/parsing/CssParser.h"

namespace Html {

class SelectionHandler;

/// A box with styles that apply only while the mouse is over it.
struct HoverBoxBlock {
    const CssBox* cssBox;
    std::shared_ptr<const CssBlock> cssBlock;
};

/// Holds one page, lays it out and paints it. Turns mouse input into text selection, clicks on links and requests to
/// scroll.
///     container.SetHtml(text); container.SetMaxSize(size); container.PerformLayout();
///     container.PerformPaint(graphics);
class HtmlContainerInt {
public:
    explicit HtmlContainerInt(RAdapter& adapter);
    ~HtmlContainerInt();
    HtmlContainerInt(const HtmlContainerInt&) = delete;
    HtmlContainerInt& operator=(const HtmlContainerInt&) = delete;

    /// Raised after the first layout of a page.
    Engine::Event<> LoadComplete;
    /// Raised when a link is clicked. Links to other pages must be opened by the handler.
    Engine::Event<HtmlLinkClickedEventArgs&> LinkClicked;
    /// Raised when the page must be painted again. Passes true if it needs a new layout first.
    Engine::Event<bool> Refresh;
    /// Raised when a link to a place in the page is clicked. The handler should scroll there.
    Engine::Event<RPoint> ScrollChange;
    Engine::Event<HtmlRenderErrorType, const std::string&> RenderError;
    Engine::Event<HtmlStylesheetLoadEventArgs&> StylesheetLoad;
    Engine::Event<HtmlImageLoadEventArgs&> ImageLoad;

    RAdapter& Adapter() const { return adapter; }
    const CssParser& Parser() const { return cssParser; }
    const CssValueParser& ValueParser() const { return cssParser.ValueParser(); }
    /// Null if no page is loaded.
    CssBox* Root() const { return root.get(); }
    const std::shared_ptr<const CssData>& Styles() const { return cssData; }

    /// Replaces the page. If baseCssData is null, default styles are used. Throws std::length_error if the page is too
    /// complex to parse.
    void SetHtml(std::string html, std::shared_ptr<const CssData> baseCssData = {});
    /// Replaces the page with one that was already parsed with DomParser and prepared with CorrectForLayout. Both can
    /// be done on another thread.
    void SetPage(std::unique_ptr<CssBox> newRoot, std::shared_ptr<const CssData> styles);
    void Clear();
    std::string GetHtml(HtmlGenerationStyle style) const;

    /// Boxes with styles that apply only while the mouse is over them. Filled by SetHtml. The container itself doesn't
    /// apply these styles.
    const std::vector<HoverBoxBlock>& HoverBoxes() const { return hoverBoxes; }

    /// Address of the page. Relative links are resolved against it.
    const std::string& Address() const { return address; }
    void SetAddress(std::string value) { address = std::move(value); }

    /// Upper left corner of the page on the surface.
    RPoint Location() const { return location; }
    void SetLocation(RPoint value) { location = value; }
    /// Maximum size of the page. With a width of 0, the page is as wide as its content.
    RSize MaxSize() const { return maxSize; }
    void SetMaxSize(RSize value) { maxSize = value; }
    /// Size of a printed page. Lines and table rows aren't split at its end.
    RSize PageSize() const { return pageSize; }
    void SetPageSize(RSize value) { pageSize = value; }
    double MarginTop() const { return marginTop; }
    void SetMarginTop(double value) { marginTop = std::max(value, 0.0); }
    /// Size of the visible area, in which fixed boxes are positioned.
    RSize VisibleSize() const { return maxSize.height > 0 ? maxSize : pageSize; }
    /// Add it to page coordinates to get coordinates on the surface.
    RPoint ScrollOffset() const { return scrollOffset; }
    void SetScrollOffset(RPoint value) { scrollOffset = value; }
    /// Size of the whole page after the last layout.
    RSize ActualSize() const { return actualSize; }

    bool IsSelectionEnabled() const { return isSelectionEnabled; }
    void SetSelectionEnabled(bool value) { isSelectionEnabled = value; }
    bool IsContextMenuEnabled() const { return isContextMenuEnabled; }
    void SetContextMenuEnabled(bool value) { isContextMenuEnabled = value; }
    /// True if all images are loaded with the page, instead of when they are first painted.
    bool AvoidImagesLateLoading() const { return avoidImagesLateLoading; }
    void SetAvoidImagesLateLoading(bool value) { avoidImagesLateLoading = value; }
    /// Colours of selected text. If empty, selected text keeps its colour and gets the default background.
    RColor SelectionForeColor() const { return selectionForeColor; }
    void SetSelectionForeColor(RColor value) { selectionForeColor = value; }
    RColor SelectionBackColor() const { return selectionBackColor; }
    void SetSelectionBackColor(RColor value) { selectionBackColor = value; }

    /// Measures words for the given time, so that the next layout is faster. Returns true if all words have been
    /// measured.
    bool MeasureAhead(std::chrono::microseconds time);
    /// If the page is too complex, reports an error and removes the page.
    void PerformLayout();
    /// Number of layouts so far.
    int LayoutCount() const { return layoutCount; }
    void PerformPaint(RGraphics& graphics);

    // Points in the following functions are in surface coordinates.
    /// Returns the attribute's value from the innermost box at the point, or from the nearest ancestor that has the
    /// attribute. Null if there is none.
    const std::string* GetAttributeAt(RPoint point, std::string_view attribute) const;
    std::vector<LinkElementData> GetLinks() const;
    /// Empty if there is no link at the point.
    std::string GetLinkAt(RPoint point) const;
    std::optional<RRect> GetElementRectangle(std::string_view elementId) const;

    std::string SelectedText() const;
    std::string SelectedHtml() const;
    void ClearSelection();

    void HandleMouseDown(RControl& parent, RPoint point);
    void HandleMouseUp(RControl& parent, RPoint point, bool leftButton);
    void HandleMouseDoubleClick(RControl& parent, RPoint point);
    void HandleMouseMove(RControl& parent, RPoint point);
    void HandleMouseLeave(RControl& parent);
    void SelectAll(RControl& parent);
    void CopySelection();
    void HandleLinkClicked(const CssBox& link);

    void AddHoverBox(const CssBox& box, std::shared_ptr<const CssBlock> block) {
        hoverBoxes.push_back({&box, std::move(block)});
    }

    // The following functions are called by the boxes of the page.
    void RequestRefresh(bool layout) { Refresh(layout); }
    void ReportError(HtmlRenderErrorType type, std::string_view message, std::string_view reason = {});
    /// Relative addresses are resolved against the page's address.
    void DownloadImage(const std::string& src, std::function<void(std::shared_ptr<RImage>)> callback);
    void DownloadText(const std::string& src, IPageDownloader::TextCallback callback);
    /// Enlarges the page to at least this size.
    void WidenTo(RSize size) {
        actualSize = {std::max(actualSize.width, size.width), std::max(actualSize.height, size.height)};
    }
    void SpendLayout(size_t steps) { layoutLimit.Spend(steps); }

private:
    void Show(std::unique_ptr<CssBox> newRoot, std::shared_ptr<const CssData> styles);
    void CollectUnmeasured(CssBox& box);
    void LayOutRoot(double width);
    RPoint OnPage(RPoint point) const { return {point.x - scrollOffset.x, point.y - scrollOffset.y}; }
    bool IsMouseInContainer(RPoint point) const;
    template <class Work>
    void Guard(const char* message, Work work);

    RAdapter& adapter;
    CssParser cssParser;
    std::string address;
    std::shared_ptr<const CssData> cssData;
    std::unique_ptr<IPageDownloader> downloader;
    std::unique_ptr<CssBox> root;
    std::vector<HoverBoxBlock> hoverBoxes;
    std::unique_ptr<SelectionHandler> selectionHandler;
    /// Boxes with words that haven't been measured. The next one is at the end.
    std::vector<CssBox*> unmeasured;
    WorkLimit layoutLimit;
    int layoutCount = 0;

    RColor selectionForeColor, selectionBackColor;
    bool isSelectionEnabled = true, isContextMenuEnabled = true, avoidImagesLateLoading = false;
    bool loadComplete = false;
    RPoint location, scrollOffset;
    RSize maxSize, actualSize, pageSize;
    double marginTop = 0;
};

}  // namespace Html
