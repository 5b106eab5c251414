#pragma once

#include <memory>
#include <string>

#include "libs/html/adapters/RImage.h"
#include "libs/html/values/Geometry.h"

namespace Html {

class CssBox;
class CssRect;

/// Provides the selected part of a word. Indexes are byte positions in the text, offsets are pixels from the word's
/// left edge. -1 means that the selection continues beyond the word on that side.
class IWordSelection {
public:
    virtual ~IWordSelection() = default;

    virtual int GetSelectingStartIndex(const CssRect& word) const = 0;
    virtual int GetSelectedEndIndexOffset(const CssRect& word) const = 0;
    virtual double GetSelectedStartOffset(const CssRect& word) const = 0;
    virtual double GetSelectedEndOffset(const CssRect& word) const = 0;
};

/// A word or image on a line, with its position. Owned by its box.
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
    /// True for signs that stay on the same line as the word before them.
    virtual bool IsAttached() const { return false; }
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

    /// Width of the space after the word.
    double ActualWordSpacing() const;
    double FullWidth() const { return Width() + ActualWordSpacing(); }

    /// Null if the word isn't selected.
    const IWordSelection* Selection() const { return selection; }
    void SetSelection(const IWordSelection* value) { selection = value; }
    bool Selected() const { return selection != nullptr; }
    int SelectedStartIndex() const { return selection ? selection->GetSelectingStartIndex(*this) : -1; }
    int SelectedEndIndexOffset() const { return selection ? selection->GetSelectedEndIndexOffset(*this) : -1; }
    double SelectedStartOffset() const { return selection ? selection->GetSelectedStartOffset(*this) : -1; }
    double SelectedEndOffset() const { return selection ? selection->GetSelectedEndOffset(*this) : -1; }

    /// If the end of a printed page would cut the word, moves it to the next page and returns true.
    bool BreakPage();

private:
    CssBox& ownerBox;
    RRect rectangle;
    const IWordSelection* selection = nullptr;
};

/// A word, a run of preserved spaces, or a line break.
class CssRectWord final : public CssRect {
public:
    CssRectWord(CssBox& ownerBox, std::string text, bool hasSpaceBefore, bool hasSpaceAfter, bool isAttached = false)
        : CssRect(ownerBox),
          text(std::move(text)),
          hasSpaceBefore(hasSpaceBefore),
          hasSpaceAfter(hasSpaceAfter),
          isAttached(isAttached) {}

    bool HasSpaceBefore() const override { return hasSpaceBefore; }
    bool HasSpaceAfter() const override { return hasSpaceAfter; }
    bool IsSpaces() const override;
    bool IsLineBreak() const override { return text == "\n"; }
    bool IsAttached() const override { return isAttached; }
    const std::string& Text() const override { return text; }

private:
    std::string text;
    bool hasSpaceBefore, hasSpaceAfter, isAttached;
};

class CssRectImage final : public CssRect {
public:
    using CssRect::CssRect;

    bool IsImage() const override { return true; }

    /// Null until the image has been loaded.
    const std::shared_ptr<RImage>& Image() const { return image; }
    void SetImage(std::shared_ptr<RImage> value) { image = std::move(value); }
    /// Part of the image that is drawn. Empty for the whole image.
    const RRect& ImageRectangle() const { return imageRectangle; }
    void SetImageRectangle(const RRect& value) { imageRectangle = value; }

private:
    std::shared_ptr<RImage> image;
    RRect imageRectangle;
};

}  // namespace Html
