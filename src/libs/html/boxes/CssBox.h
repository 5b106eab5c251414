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

/// A node of a page: one for every element and one, without a tag, for every run of text between them. It owns its
/// children, its words and the lines that layout makes in it; who reads the page owns the root.
class CssBox : public CssBoxProperties {
public:
    using BoxList = std::vector<std::unique_ptr<CssBox>>;
    using WordList = std::vector<std::unique_ptr<CssRect>>;

    explicit CssBox(std::optional<Html::HtmlTag> tag = {});
    ~CssBox() override;

    /// The box of an element, at the end of its parent. The element's name decides what kind of box it is.
    static CssBox& CreateBox(Html::HtmlTag tag, CssBox& parent);
    /// A plain box that looks like its parent, before one of the parent's children or at the end.
    static CssBox& CreateBox(CssBox& parent, std::optional<Html::HtmlTag> tag = {}, const CssBox* before = nullptr);
    static CssBox& CreateBlock(CssBox& parent, std::optional<Html::HtmlTag> tag = {}, const CssBox* before = nullptr);
    /// The root of a page.
    static std::unique_ptr<CssBox> CreateBlock();

    /// Null for the root.
    CssBox* ParentBox() const { return parentBox; }
    const BoxList& Boxes() const { return boxes; }
    CssBox& Append(std::unique_ptr<CssBox> box) { return Insert(std::move(box), nullptr); }
    /// The box to come after must be a child; null for the end.
    CssBox& Insert(std::unique_ptr<CssBox> box, const CssBox* before);
    /// Takes the box out of its parent, which must have one.
    std::unique_ptr<CssBox> Detach();
    BoxList DetachBoxes() { return std::exchange(boxes, {}); }
    /// Takes over all children of another box.
    void SetAllBoxes(CssBox& fromBox);
    size_t IndexInParent() const;

    /// What shows the page; null when nothing does.
    HtmlContainerInt* HtmlContainer() const;
    void SetHtmlContainer(HtmlContainerInt* container) { htmlContainer = container; }

    /// Null for text and for boxes that the page did not ask for.
    const Html::HtmlTag* HtmlTag() const { return htmlTag ? &*htmlTag : nullptr; }
    /// The name of its element; empty without one.
    std::string_view TagName() const { return htmlTag ? std::string_view(htmlTag->name) : std::string_view(); }
    const std::string& GetAttribute(std::string_view name) const;
    const std::string& GetAttribute(std::string_view name, const std::string& defaultValue) const;
    virtual const std::string& HrefLink() const { return GetAttribute("href"); }
    virtual const std::string& Src() const { return GetAttribute("src"); }
    virtual bool Disabled() const { return htmlTag && htmlTag->HasAttribute("disabled"); }

    bool IsBrElement() const { return TagName() == "br"; }
    bool IsInline() const;
    bool IsBlock() const { return Display() == "block"; }
    /// Not so places that links lead to.
    virtual bool IsClickable() const {
        return TagName() == "a" && (!HrefLink().empty() || !htmlTag->HasAttribute("id"));
    }
    /// It, or a box around it, keeps its place while the page scrolls.
    virtual bool IsFixed() const;
    bool IsImage() const { return words.size() == 1 && words[0]->IsImage(); }
    /// None of its words can be seen; children don't count.
    bool IsSpaceOrEmpty() const;
    bool HasJustInlineSiblings() const;
    /// The nearest box around it that is as wide as its content may be.
    CssBox& ContainingBlock();

    /// As the page wrote it. Words() has it as it is read.
    const SubString& Text() const { return text; }
    void SetText(SubString value);
    void ParseToWords();
    const WordList& Words() const { return words; }
    /// The words with blanks where the page has white space. Words also end at hyphens and after Chinese letters.
    std::string JoinedWords() const;

    /// Filled by layout.
    const std::vector<std::unique_ptr<CssLineBox>>& LineBoxes() const { return lineBoxes; }
    CssLineBox& AddLineBox() { return *lineBoxes.emplace_back(std::make_unique<CssLineBox>(*this)); }
    void ClearLineBoxes() { lineBoxes.clear(); }
    const CssLineBox* FirstHostingLineBox() const { return firstHostingLineBox; }
    void SetFirstHostingLineBox(const CssLineBox* line) { firstHostingLineBox = line; }
    const CssLineBox* LastHostingLineBox() const { return lastHostingLineBox; }
    void SetLastHostingLineBox(const CssLineBox* line) { lastHostingLineBox = line; }
    /// What the box covers on each line that it is on, from the first line to the last.
    const std::vector<std::pair<const CssLineBox*, RRect>>& Rectangles() const { return rectangles; }
    /// Forgets them, and what else the last layout has found out.
    void RectanglesReset();
    void AddRectangle(const CssLineBox& line, const RRect& rectangle);
    /// On the last line that has been laid out; null when the box is not there.
    const RRect* RectangleOn(const CssLineBox& line) const;
    /// The first rectangle, or the whole box when it is on no line.
    RRect FirstRectangle() { return rectangles.empty() ? Bounds() : rectangles.front().second; }
    /// The first word of the box or of the boxes in it that is on the line; null when there is none.
    const CssRect* FirstWordOccourence(const CssLineBox& line) const { return line.FirstWordOf(*this); }

    // Layout and painting need a container; pages that are only read have none.

    /// As a container's font measures it.
    const RFont& MeasuredFont();
    /// Places the box in its parent, and its content in the box. Text is brought into lines by the block around it.
    void PerformLayout();
    /// Gives the words their sizes, once; pictures get theirs each time.
    virtual void MeasureWordsSize();
    /// Only one of them. False when all have theirs.
    bool MeasureNextWord();
    /// The border, the padding and, if so wanted, the margin of one side.
    double LeftEdge(bool withMargin);
    double RightEdge(bool withMargin);
    /// The room that the widest word needs, with everything around it up to the edges of this box.
    double GetMinimumWidth();
    struct ContentWidth {
        /// As narrow as it may be, and on as few lines as can be.
        double min = 0, max = 0;
    };
    ContentWidth GetMinMaxWidth();
    /// How far down the box or anything in it reaches.
    double GetMaximumBottom() const;
    void OffsetTop(double amount);
    /// Moves a box that the end of a page would cut to the next page. False when it may stay.
    bool BreakPage();
    /// A table whose rows have got placeholders for the cells that are several rows high.
    bool HasSpacingBoxes() const { return hasSpacingBoxes; }
    void SetHasSpacingBoxes() { hasSpacingBoxes = true; }

    void Paint(RGraphics& graphics);
    void PaintBackground(RGraphics& graphics, const RRect& rectangle, bool isFirst);

    /// For developers: what the box is, in one line.
    std::string ToString() const;

protected:
    CssBox* GetParent() const override { return parentBox; }
    RColor GetActualColor(std::string_view color) const override;
    std::optional<RPoint> GetActualLocation(std::string_view x, std::string_view y) override;

    CssRect& AddWord(std::unique_ptr<CssRect> word) { return *words.emplace_back(std::move(word)); }

    virtual void PerformLayoutImp();
    virtual void PaintImp(RGraphics& graphics);
    /// Where blocks stand: below the one before, with one margin between them.
    void PlaceBelowSibling();
    /// How far what is painted has been scrolled; boxes with a fixed place don't move.
    RPoint ScrollOffset() const;
    RColor GetSelectionBackBrush(bool forceAlpha) const;

private:
    /// The widest word, and the width of what is around it up to the edges of this box.
    struct Widest {
        double word = 0, around = 0;
    };
    struct ContentWidths;

    const Widest& FindWidest();
    void AddContentWidths(ContentWidths& widths);
    double MarginBelow();
    double MarginTopCollapse(const CssBox* previous);
    double MarginBottomCollapse();
    double CalculateActualRight();
    double GetWidthMarginDeep();
    void WidenPage();
    int GetIndexForList() const;
    std::string ListMarker() const;
    void CreateListItemBox();
    /// All that the box and everything in it cover on the page.
    const RRect& GetExtent();
    void PaintWords(RGraphics& graphics, RPoint offset);
    void PaintWord(RGraphics& graphics, const CssRect& word, RPoint offset, RColor color);
    void PaintSelectedWord(RGraphics& graphics, const CssRect& word, RPoint offset);
    void PaintDecoration(RGraphics& graphics, const RRect& rectangle, bool isFirst, bool isLast);

    CssBox* parentBox = nullptr;
    /// Where it was among its siblings when somebody last asked.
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
    RRect extent;
    /// The layout that it is of.
    int extentLayout = 0;
    std::optional<Widest> widest;
    /// Painting asks for it several times for each box.
    mutable std::optional<bool> isFixed;
    /// What stands before an item of a list.
    std::unique_ptr<CssBox> listItemBox;
    int listIndex = 0;
    /// Of the picture behind the box.
    std::unique_ptr<ImageLoadHandler> imageLoadHandler;
};

}  // namespace Html
