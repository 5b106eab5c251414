#include "libs/html/boxes/LayoutCorrections.h"

#include <algorithm>

#include "libs/html/boxes/CssBoxPicture.h"
#include "libs/html/boxes/DomUtils.h"

namespace Html {
namespace {

/// A picture is content, so one that is to be a block needs a block around it.
void CorrectImgBoxes(CssBox& box) {
    for (auto& child : box.DetachBoxes()) {
        if (dynamic_cast<CssBoxPicture*>(child.get()) && child->IsBlock()) {
            child->SetDisplay("inline");
            CssBox::CreateBlock(box).Append(std::move(child));
        } else {
            CorrectImgBoxes(box.Append(std::move(child)));
        }
    }
}

/// Line breaks become blocks. The first one after a text only ends its line, others are as high as a line. The flag
/// tells whether a block, and not a text, came last.
void CorrectLineBreaksBlocks(CssBox& box, bool& followingBlock) {
    followingBlock |= box.IsBlock();
    for (const auto& child : box.Boxes()) {
        CorrectLineBreaksBlocks(*child, followingBlock);
        followingBlock = child->Words().empty() && (followingBlock || child->IsBlock());
    }
    for (const auto& child : box.Boxes()) {
        if (child->IsBrElement()) {
            child->SetDisplay("block");
            if (followingBlock) child->SetHeight(".95em");
        }
        if (!child->Words().empty()) followingBlock = false;
        if (child->IsBlock()) followingBlock = true;
    }
}

/// An inline box with a block in it becomes one itself. Returns whether the box is a block now.
bool CorrectBlockInsideInline(CssBox& box) {
    bool hasBlock = false;
    for (const auto& child : box.Boxes()) hasBlock |= CorrectBlockInsideInline(*child);
    if (hasBlock && box.Display() == "inline") box.SetDisplay("block");
    return !box.IsInline() && box.Display() != "none";
}

/// Beside blocks, text and inline boxes get blocks of their own.
void CorrectInlineBoxesParent(CssBox& box) {
    if (DomUtils::ContainsInlinesOnly(box)) return;
    CssBox* lines = nullptr;
    for (auto& child : box.DetachBoxes()) {
        if (child->IsInline()) {
            if (!lines) lines = &CssBox::CreateBlock(box);
            lines->Append(std::move(child));
        } else if (child->Display() == "none") {  // does not break the line
            box.Insert(std::move(child), lines);
        } else {
            lines = nullptr;
            CorrectInlineBoxesParent(box.Append(std::move(child)));
        }
    }
}

/// The marks of a list stand where its lines begin, and so must the room for them.
void TurnLists(const CssBox& box) {
    constexpr std::string_view Lists[] = {"ul", "ol", "dir", "menu", "dd"};
    for (const auto& child : box.Boxes()) {
        const bool isList = std::ranges::find(Lists, child->TagName()) != std::end(Lists);
        if (isList && child->Direction() == "rtl" && child->MarginRight() == "0") {
            child->SetMarginRight(child->MarginLeft());
            child->SetMarginLeft("0");
        }
        TurnLists(*child);
    }
}

}  // namespace

void CorrectForLayout(CssBox& root) {
    TurnLists(root);
    CorrectImgBoxes(root);
    bool followingBlock = true;
    CorrectLineBreaksBlocks(root, followingBlock);
    CorrectBlockInsideInline(root);
    CorrectInlineBoxesParent(root);
}

}  // namespace Html
