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
#include "libs/html/boxes/IHtmlContainer.h"
#include "libs/html/parsing/SubString.h"

namespace Html {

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
    IHtmlContainer* HtmlContainer() const;
    void SetHtmlContainer(IHtmlContainer* container) { htmlContainer = container; }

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
    virtual bool IsClickable() const { return TagName() == "a" && !htmlTag->HasAttribute("id"); }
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
    void RectanglesReset() { rectangles.clear(); }
    void AddRectangle(const CssLineBox& line, const RRect& rectangle);
    /// Null when the box is not on the line.
    const RRect* RectangleOn(const CssLineBox& line) const;
    void OffsetRectangle(const CssLineBox& line, double gap);
    /// The first rectangle, or the whole box when it is on no line.
    RRect FirstRectangle() { return rectangles.empty() ? Bounds() : rectangles.front().second; }
    /// The first word of the box or of the boxes in it that is on the line; null when there is none.
    const CssRect* FirstWordOccourence(const CssLineBox& line) const;

    /// Layout and painting, which pages that are only read never ask for.
    virtual void MeasureWordsSize(RGraphics&) {}
    virtual void PerformLayoutImp(RGraphics&) {}
    virtual void PaintImp(RGraphics&) {}

    /// For developers: what the box is, in one line.
    std::string ToString() const;

protected:
    CssBox* GetParent() const override { return parentBox; }
    RColor GetActualColor(std::string_view color) const override;
    std::optional<RPoint> GetActualLocation(std::string_view x, std::string_view y) override;

    CssRect& AddWord(std::unique_ptr<CssRect> word) { return *words.emplace_back(std::move(word)); }

private:
    CssBox* parentBox = nullptr;
    /// Where it was among its siblings when somebody last asked.
    mutable size_t place = 0;
    mutable IHtmlContainer* htmlContainer = nullptr;
    std::optional<Html::HtmlTag> htmlTag;
    BoxList boxes;
    WordList words;
    SubString text;
    std::vector<std::unique_ptr<CssLineBox>> lineBoxes;
    std::vector<std::pair<const CssLineBox*, RRect>> rectangles;
    const CssLineBox* firstHostingLineBox = nullptr;
    const CssLineBox* lastHostingLineBox = nullptr;
};

}  // namespace Html
