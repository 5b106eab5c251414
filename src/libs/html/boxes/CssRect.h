#pragma once

#include <memory>
#include <string>

#include "libs/html/adapters/RImage.h"
#include "libs/html/values/Geometry.h"

namespace Html {

class CssBox;
class CssRect;

/// Which part of a selected word is selected: letters before the start index and pixels before the start offset are
/// not, nor is what follows the end. -1 where the selection goes on.
class IWordSelection {
public:
    virtual ~IWordSelection() = default;

    virtual int GetSelectingStartIndex(const CssRect& word) const = 0;
    virtual int GetSelectedEndIndexOffset(const CssRect& word) const = 0;
    virtual double GetSelectedStartOffset(const CssRect& word) const = 0;
    virtual double GetSelectedEndOffset(const CssRect& word) const = 0;
};

/// One piece of a box's content that lines are made of, and where it stands. The box owns it.
class CssRect {
public:
    explicit CssRect(CssBox& ownerBox) : ownerBox(ownerBox) {}
    virtual ~CssRect() = default;

    CssBox& OwnerBox() const { return ownerBox; }

    virtual bool HasSpaceBefore() const { return false; }
    virtual bool HasSpaceAfter() const { return false; }
    virtual bool IsImage() const { return false; }
    virtual bool IsSpaces() const { return true; }
    virtual bool IsLineBreak() const { return false; }
    virtual const std::string& Text() const;

    const RRect& Rectangle() const { return rectangle; }
    void SetRectangle(const RRect& value) { rectangle = value; }
    double Left() const { return rectangle.x; }
    void SetLeft(double value) { rectangle.x = value; }
    double Top() const { return rectangle.y; }
    void SetTop(double value) { rectangle.y = value; }
    double Width() const { return rectangle.width; }
    void SetWidth(double value) { rectangle.width = value; }
    double Height() const { return rectangle.height; }
    void SetHeight(double value) { rectangle.height = value; }
    double Right() const { return rectangle.Right(); }
    void SetRight(double value) { rectangle.width = value - rectangle.x; }
    double Bottom() const { return rectangle.Bottom(); }
    void SetBottom(double value) { rectangle.height = value - rectangle.y; }

    /// The room for blanks behind it.
    double ActualWordSpacing() const;
    double FullWidth() const { return Width() + ActualWordSpacing(); }

    /// Null unless the word is selected.
    const IWordSelection* Selection() const { return selection; }
    void SetSelection(const IWordSelection* value) { selection = value; }
    bool Selected() const { return selection != nullptr; }
    int SelectedStartIndex() const { return selection ? selection->GetSelectingStartIndex(*this) : -1; }
    int SelectedEndIndexOffset() const { return selection ? selection->GetSelectedEndIndexOffset(*this) : -1; }
    double SelectedStartOffset() const { return selection ? selection->GetSelectedStartOffset(*this) : -1; }
    double SelectedEndOffset() const { return selection ? selection->GetSelectedEndOffset(*this) : -1; }

    /// Moves a word that the end of a page would cut to the next page. False when it may stay.
    bool BreakPage();

private:
    CssBox& ownerBox;
    RRect rectangle;
    const IWordSelection* selection = nullptr;
};

/// A word, a run of blanks that count, or a line break.
class CssRectWord final : public CssRect {
public:
    CssRectWord(CssBox& ownerBox, std::string text, bool hasSpaceBefore, bool hasSpaceAfter)
        : CssRect(ownerBox), text(std::move(text)), hasSpaceBefore(hasSpaceBefore), hasSpaceAfter(hasSpaceAfter) {}

    bool HasSpaceBefore() const override { return hasSpaceBefore; }
    bool HasSpaceAfter() const override { return hasSpaceAfter; }
    bool IsSpaces() const override;
    bool IsLineBreak() const override { return text == "\n"; }
    const std::string& Text() const override { return text; }

private:
    std::string text;
    bool hasSpaceBefore, hasSpaceAfter;
};

class CssRectImage final : public CssRect {
public:
    using CssRect::CssRect;

    bool IsImage() const override { return true; }

    /// Null until it is loaded.
    const std::shared_ptr<RImage>& Image() const { return image; }
    void SetImage(std::shared_ptr<RImage> value) { image = std::move(value); }
    /// The part of the picture that is drawn; empty for all of it.
    const RRect& ImageRectangle() const { return imageRectangle; }
    void SetImageRectangle(const RRect& value) { imageRectangle = value; }

private:
    std::shared_ptr<RImage> image;
    RRect imageRectangle;
};

}  // namespace Html
