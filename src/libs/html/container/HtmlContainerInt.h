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

/// A box, and styles that it has only while the pointer is over it.
struct HoverBoxBlock {
    const CssBox* cssBox;
    std::shared_ptr<const CssBlock> cssBlock;
};

/// Holds one page at a time for whoever has a surface to show it on: lays it out, paints it, and turns what the player
/// does with the mouse into selections, followed links and wishes to scroll.
///     container.SetHtml(text);  container.SetMaxSize(size);  container.PerformLayout();
///     container.PerformPaint(graphics);
class HtmlContainerInt {
public:
    explicit HtmlContainerInt(RAdapter& adapter);
    ~HtmlContainerInt();
    HtmlContainerInt(const HtmlContainerInt&) = delete;
    HtmlContainerInt& operator=(const HtmlContainerInt&) = delete;

    /// After the first layout of a page.
    Engine::Event<> LoadComplete;
    /// Links to other pages are followed by whoever hears this.
    Engine::Event<HtmlLinkClickedEventArgs&> LinkClicked;
    /// It wants to be painted again; if so told, after another layout.
    Engine::Event<bool> Refresh;
    /// A link leads to this place of the page.
    Engine::Event<RPoint> ScrollChange;
    Engine::Event<HtmlRenderErrorType, const std::string&> RenderError;
    Engine::Event<HtmlStylesheetLoadEventArgs&> StylesheetLoad;
    Engine::Event<HtmlImageLoadEventArgs&> ImageLoad;

    RAdapter& Adapter() const { return adapter; }
    const CssParser& Parser() const { return cssParser; }
    const CssValueParser& ValueParser() const { return cssParser.ValueParser(); }
    /// Null while there is no page.
    CssBox* Root() const { return root.get(); }
    const std::shared_ptr<const CssData>& Styles() const { return cssData; }

    /// Replaces the page. Null styles are the adapter's own. Throws std::length_error when the page takes too much work
    /// to read.
    void SetHtml(std::string html, std::shared_ptr<const CssData> baseCssData = {});
    /// With one that was read by DomParser and sorted by CorrectForLayout, on any thread.
    void SetPage(std::unique_ptr<CssBox> newRoot, std::shared_ptr<const CssData> styles);
    void Clear();
    std::string GetHtml(HtmlGenerationStyle style) const;

    /// Of the page that SetHtml has read. They are for whoever shows it: nothing here follows the pointer.
    const std::vector<HoverBoxBlock>& HoverBoxes() const { return hoverBoxes; }

    /// Where the page comes from, by which its relative addresses are meant.
    const std::string& Address() const { return address; }
    void SetAddress(std::string value) { address = std::move(value); }

    /// The upper left corner on the surface.
    RPoint Location() const { return location; }
    void SetLocation(RPoint value) { location = value; }
    /// A width of 0 makes the page as wide as it likes.
    RSize MaxSize() const { return maxSize; }
    void SetMaxSize(RSize value) { maxSize = value; }
    /// Texts and rows are kept whole at the end of pages this high.
    RSize PageSize() const { return pageSize; }
    void SetPageSize(RSize value) { pageSize = value; }
    double MarginTop() const { return marginTop; }
    void SetMarginTop(double value) { marginTop = std::max(value, 0.0); }
    /// What boxes with a fixed place are measured by.
    RSize VisibleSize() const { return maxSize.height > 0 ? maxSize : pageSize; }
    /// Added to a place of the page to find it on the surface.
    RPoint ScrollOffset() const { return scrollOffset; }
    void SetScrollOffset(RPoint value) { scrollOffset = value; }
    /// Of the page, once it is laid out.
    RSize ActualSize() const { return actualSize; }

    bool IsSelectionEnabled() const { return isSelectionEnabled; }
    void SetSelectionEnabled(bool value) { isSelectionEnabled = value; }
    bool IsContextMenuEnabled() const { return isContextMenuEnabled; }
    void SetContextMenuEnabled(bool value) { isContextMenuEnabled = value; }
    /// Loads all pictures with the page instead of those that are painted.
    bool AvoidImagesLateLoading() const { return avoidImagesLateLoading; }
    void SetAvoidImagesLateLoading(bool value) { avoidImagesLateLoading = value; }
    /// Empty ones leave selected text in its own colour, on the usual background.
    RColor SelectionForeColor() const { return selectionForeColor; }
    void SetSelectionForeColor(RColor value) { selectionForeColor = value; }
    RColor SelectionBackColor() const { return selectionBackColor; }
    void SetSelectionBackColor(RColor value) { selectionBackColor = value; }

    /// Part of the work of a layout, which then has less to do. True when there is no more of it.
    bool MeasureAhead(std::chrono::microseconds time);
    /// A page that takes too much work ends: it is reported, and there is none any more.
    void PerformLayout();
    /// How many there have been.
    int LayoutCount() const { return layoutCount; }
    void PerformPaint(RGraphics& graphics);

    // Points are on the surface.
    /// Of the innermost box there that has the attribute, or of one around it; null when none has.
    const std::string* GetAttributeAt(RPoint point, std::string_view attribute) const;
    std::vector<LinkElementData> GetLinks() const;
    /// Empty where there is no link.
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

    // For the boxes of the page.
    void RequestRefresh(bool layout) { Refresh(layout); }
    void ReportError(HtmlRenderErrorType type, std::string_view message, std::string_view reason = {});
    /// Addresses may be relative to the page's.
    void DownloadImage(const std::string& src, std::function<void(std::shared_ptr<RImage>)> callback);
    void DownloadText(const std::string& src, IPageDownloader::TextCallback callback);
    /// The page reaches at least that far from its upper left corner.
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
    /// Boxes whose words have no size yet, the first one last.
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
