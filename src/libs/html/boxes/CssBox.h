#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "libs/html/boxes/CssBoxProperties.h"
#include "libs/html/boxes/CssLineBox.h"
#include "libs/html/boxes/CssRect.h"
#include "libs/html/boxes/HtmlTag.h"
#include "libs/html/parsing/SubString.h"

namespace Html {

class HtmlContainerInt;
class ImageLoadHandler;
class RGraphics;

/// A node in the tree of a page: each element has a box, and so has each run of text between elements (a box without a
/// tag). A box owns its children, its words and the lines that layout creates in it. The owner of the page owns the
/// root.
class CssBox : public CssBoxProperties {
public:
    using BoxList = std::vector<std::unique_ptr<CssBox>>;
    using WordList = std::vector<std::unique_ptr<CssRect>>;

    explicit CssBox(std::optional<Html::HtmlTag> tag = {});
    ~CssBox() override;

    /// Creates the box for an element and appends it to the parent. The element's name decides its type.
    static CssBox& CreateBox(Html::HtmlTag tag, CssBox& parent);
    /// Creates a box with the parent's inherited style. It is inserted before the given child, or at the end if
    /// `before` is null.
    static CssBox& CreateBox(CssBox& parent, std::optional<Html::HtmlTag> tag = {}, const CssBox* before = nullptr);
    static CssBox& CreateBlock(CssBox& parent, std::optional<Html::HtmlTag> tag = {}, const CssBox* before = nullptr);
    /// Creates the root of a page.
    static std::unique_ptr<CssBox> CreateBlock();

    /// Null for the root.
    CssBox* ParentBox() const { return parentBox; }
    const BoxList& Boxes() const { return boxes; }
    CssBox& Append(std::unique_ptr<CssBox> box) { return Insert(std::move(box), nullptr); }
    /// `before` must be a child of this box, or null to append at the end.
    CssBox& Insert(std::unique_ptr<CssBox> box, const CssBox* before);
    /// Removes the box from its parent and returns it. The box must have a parent.
    std::unique_ptr<CssBox> Detach();
    BoxList DetachBoxes() { return std::exchange(boxes, {}); }
    /// Moves all children of another box to this one.
    void SetAllBoxes(CssBox& fromBox);
    size_t IndexInParent() const;

    /// The container that shows the page. Null if the page isn't shown.
    HtmlContainerInt* HtmlContainer() const;
    void SetHtmlContainer(HtmlContainerInt* container) { htmlContainer = container; }

    /// Null for text and for boxes that layout has added.
    const Html::HtmlTag* HtmlTag() const { return htmlTag ? &*htmlTag : nullptr; }
    /// Name of the box's element. Empty if it has none.
    std::string_view TagName() const { return htmlTag ? std::string_view(htmlTag->name) : std::string_view(); }
    const std::string& GetAttribute(std::string_view name) const;
    const std::string& GetAttribute(std::string_view name, const std::string& defaultValue) const;
    virtual const std::string& HrefLink() const { return GetAttribute("href"); }
    virtual const std::string& Src() const { return GetAttribute("src"); }
    virtual bool Disabled() const { return htmlTag && htmlTag->HasAttribute("disabled"); }

    bool IsBrElement() const { return TagName() == "br"; }
    bool IsInline() const;
    bool IsBlock() const { return Display() == "block"; }
    /// True for links. An <a> that only marks a place in the page isn't one.
    virtual bool IsClickable() const {
        return TagName() == "a" && (!HrefLink().empty() || !htmlTag->HasAttribute("id"));
    }
    /// True if this box or a box around it stays in place while the page scrolls.
    virtual bool IsFixed() const;
    bool IsImage() const { return words.size() == 1 && words[0]->IsImage(); }
    /// True if the box's own words are all blank. Children aren't checked.
    bool IsSpaceOrEmpty() const;
    bool HasJustInlineSiblings() const;
    /// Returns the nearest block, list item, table or table cell around the box. The root returns itself.
    CssBox& ContainingBlock();

    /// Text as written in the page. See Words() for the parsed text.
    const SubString& Text() const { return text; }
    void SetText(SubString value);
    void ParseToWords();
    /// Turns the signs behind words that run against the line's direction into words of their own, because they follow
    /// the line: in an Arabic line, the full stop behind a Latin word is on its left. Does the same to signs behind
    /// Chinese and similar characters, so that no line begins with them.
    void SeparateSigns();
    const WordList& Words() const { return words; }
    /// Joins the words to a text, with spaces where the page has white space. No space is added after hyphens and Asian
    /// letters, which also end a word.
    std::string JoinedWords() const;

    /// The lines of text in this block. Created by layout.
    const std::vector<std::unique_ptr<CssLineBox>>& LineBoxes() const { return lineBoxes; }
    CssLineBox& AddLineBox() { return *lineBoxes.emplace_back(std::make_unique<CssLineBox>(*this)); }
    void ClearLineBoxes() { lineBoxes.clear(); }
    const CssLineBox* FirstHostingLineBox() const { return firstHostingLineBox; }
    void SetFirstHostingLineBox(const CssLineBox* line) { firstHostingLineBox = line; }
    const CssLineBox* LastHostingLineBox() const { return lastHostingLineBox; }
    void SetLastHostingLineBox(const CssLineBox* line) { lastHostingLineBox = line; }
    /// The area that the box covers on each of its lines, from first to last.
    const std::vector<std::pair<const CssLineBox*, RRect>>& Rectangles() const { return rectangles; }
    /// Clears the rectangles and other results of the last layout.
    void RectanglesReset();
    void AddRectangle(const CssLineBox& line, const RRect& rectangle);
    /// Returns the last entry of Rectangles() if it is on this line, otherwise null.
    const RRect* RectangleOn(const CssLineBox& line) const;
    /// Returns the rectangle on the first line, or the bounds of the whole box if it isn't part of a line.
    RRect FirstRectangle() { return rectangles.empty() ? Bounds() : rectangles.front().second; }
    /// Returns the line's first word that is in this box or in a box inside it. Null if there is none.
    const CssRect* FirstWordOccourence(const CssLineBox& line) const { return line.FirstWordOf(*this); }

    // Layout and painting. These functions need a container, which pages that are only parsed don't have.

    /// The platform's font that measures this box's text.
    const RFont& MeasuredFont();
    /// Positions the box in its parent and arranges its content. Text is arranged in lines by the block around it.
    void PerformLayout();
    /// Measures the words that haven't been measured yet. Images are measured each time.
    virtual void MeasureWordsSize();
    /// Measures one word. Returns false if all words have been measured.
    bool MeasureNextWord();
    /// Width of border and padding on one side, optionally with the margin.
    double LeftEdge(bool withMargin);
    double RightEdge(bool withMargin);
    /// Returns the width that the widest word needs, including the borders and padding around it within this box.
    double GetMinimumWidth();
    struct ContentWidth {
        /// Width with as many line breaks as possible, and with as few as possible.
        double min = 0, max = 0;
    };
    ContentWidth GetMinMaxWidth();
    /// Returns where the box ends without the height that its style or its row in a table gives it.
    double ContentBottom() const { return contentBottom; }
    void OffsetTop(double amount);
    /// If the end of a printed page would cut the box, moves it to the next page and returns true.
    bool BreakPage();
    /// True if this is a table with placeholders for cells that span several rows.
    bool HasSpacingBoxes() const { return hasSpacingBoxes; }
    void SetHasSpacingBoxes() { hasSpacingBoxes = true; }

    void Paint(RGraphics& graphics);
    void PaintBackground(RGraphics& graphics, const RRect& rectangle, bool isFirst);

    /// Returns a one-line description for debugging.
    std::string ToString() const;

protected:
    CssBox* GetParent() const override { return parentBox; }
    RColor GetActualColor(std::string_view color) const override;
    std::optional<RPoint> GetActualLocation(std::string_view x, std::string_view y) override;

    CssRect& AddWord(std::unique_ptr<CssRect> word) { return *words.emplace_back(std::move(word)); }

    virtual void PerformLayoutImp();
    virtual void PaintImp(RGraphics& graphics);
    /// Positions a block below its previous sibling. Their margins are combined into one.
    void PlaceBelowSibling();
    /// Returns how far the page has been scrolled, or 0 for boxes with a fixed position.
    RPoint ScrollOffset() const;
    RColor GetSelectionBackBrush(bool forceAlpha) const;

private:
    /// Width of the widest word, and of the borders and padding around it within this box.
    struct Widest {
        double word = 0, around = 0;
    };
    struct ContentWidths;

    double WidestWord() const;
    const Widest& FindWidest();
    void AddContentWidths(ContentWidths& widths);
    CssBox* LastBlock() const;
    bool IsOpen(double edge) const;
    bool IsOpenBelow();
    double MarginBelow();
    double MarginTopCollapse(const CssBox* previous);
    double MarginBottomCollapse();
    double CalculateActualRight();
    double GetWidthMarginDeep();
    void WidenPage();
    int GetIndexForList() const;
    std::string ListMarker() const;
    const CssRect* FirstWordOnLine() const;
    void CreateListItemBox();
    /// Returns the rectangle that contains the box and everything in it.
    const RRect& GetExtent();
    void PaintWords(RGraphics& graphics, RPoint offset);
    void PaintWord(RGraphics& graphics, const CssRect& word, RPoint offset, RColor color);
    void PaintSelectedWord(RGraphics& graphics, const CssRect& word, RPoint offset);
    void PaintDecoration(RGraphics& graphics, const RRect& rectangle, bool isFirst, bool isLast);

    CssBox* parentBox = nullptr;
    /// Cached index in the parent. May be outdated.
    mutable size_t place = 0;
    mutable HtmlContainerInt* htmlContainer = nullptr;
    std::optional<Html::HtmlTag> htmlTag;
    BoxList boxes;
    WordList words;
    SubString text;
    std::vector<std::unique_ptr<CssLineBox>> lineBoxes;
    std::vector<std::pair<const CssLineBox*, RRect>> rectangles;
    const CssLineBox* firstHostingLineBox = nullptr;
    const CssLineBox* lastHostingLineBox = nullptr;
    const RFont* measuredFont = nullptr;
    size_t measuredWords = 0;
    bool hasSpacingBoxes = false;
    double contentBottom = 0;
    RRect extent;
    /// Number of the layout for which `extent` was computed.
    int extentLayout = 0;
    std::optional<Widest> widest;
    /// Cached because painting needs it several times per box.
    mutable std::optional<bool> isFixed;
    /// Bullet or number of a list item.
    std::unique_ptr<CssBox> listItemBox;
    int listIndex = 0;
    /// Loads the background image.
    std::unique_ptr<ImageLoadHandler> imageLoadHandler;
};

}  // namespace Html
