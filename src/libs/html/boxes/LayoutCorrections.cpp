#include "libs/html/boxes/LayoutCorrections.h"

#include <algorithm>

#include "libs/html/boxes/CssBoxImage.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/boxes/TableCorrections.h"

namespace Html {
namespace {

/// Adds space between the children of a flex or grid container, which usually have no spaces between them.
void KeepItemsApart(const CssBox& box) {
    for (const auto& child : box.Boxes()) {
        if (child->HtmlTag() && child->IsInline() && child->MarginRight() == "0") child->SetMarginRight(".6em");
    }
}

/// Replaces display types that layout doesn't support, such as flex, with similar ones. Their content stays complete.
void CorrectDisplays(CssBox& box) {
    constexpr std::string_view Known[] = {"none",
                                          "block",
                                          "inline",
                                          "inline-block",
                                          "list-item",
                                          "table",
                                          "inline-table",
                                          "table-row",
                                          "table-row-group",
                                          "table-header-group",
                                          "table-footer-group",
                                          "table-column",
                                          "table-column-group",
                                          "table-cell",
                                          "table-caption"};
    constexpr std::string_view Inline[] = {"contents", "initial", "unset", "inherit"};
    const std::string display = box.Display();
    if (std::ranges::find(Known, display) == std::end(Known)) {
        const bool isInline = std::ranges::find(Inline, display) != std::end(Inline);
        box.SetDisplay(isInline ? "inline" : display.starts_with("inline") ? "inline-block" : "block");
        KeepItemsApart(box);
    }
    // Layout can't position these boxes, so they are shown in the normal flow, where they don't cover anything.
    if (box.Position() == "absolute" || (box.Position() == "fixed" && box.Top() == "auto")) box.SetPosition("static");
    for (const auto& child : box.Boxes()) {
        // Pages give embedded videos their height by this padding, and lay the video over it.
        if (child->Position() == "absolute" && box.Height() == "0px") {
            box.SetHeight("auto");
            box.SetPaddingBottom("0");
        }
        CorrectDisplays(*child);
    }
}

/// Images are always inline. An image that should be a block is put into a block of its own.
void CorrectImgBoxes(CssBox& box) {
    for (auto& child : box.DetachBoxes()) {
        const bool isBlock = dynamic_cast<CssBoxPicture*>(child.get()) && child->IsBlock();
        if (isBlock) child->SetDisplay("inline");
        CssBox& parent = isBlock ? CssBox::CreateBlock(box) : box;
        if (isBlock && child->HasAutoMargins()) parent.SetTextAlign("center");
        CssBox& placed = parent.Append(std::move(child));
        if (auto* image = dynamic_cast<CssBoxImage*>(&placed)) image->AddReplacement();
        if (!isBlock) CorrectImgBoxes(placed);
    }
}

/// Turns line breaks into blocks. The first break after a text only ends the line; further ones add an empty line.
void CorrectLineBreaksBlocks(CssBox& box, bool& isLineEmpty) {
    for (const auto& child : box.Boxes()) {
        if (child->Display() == "none") continue;
        if (child->IsBrElement()) {
            child->SetDisplay("block");
            if (isLineEmpty) child->SetHeight(".95em");
            isLineEmpty = true;
            continue;
        }
        const bool isInline = child->IsInline();
        isLineEmpty |= !isInline;
        if (!child->Words().empty()) isLineEmpty = false;
        CorrectLineBreaksBlocks(*child, isLineEmpty);
        isLineEmpty |= !isInline;
    }
}

/// Turns inline boxes that contain a block into blocks. Returns true if the box is a block afterwards.
bool CorrectBlockInsideInline(CssBox& box) {
    bool hasBlock = false;
    for (const auto& child : box.Boxes()) hasBlock |= CorrectBlockInsideInline(*child);
    if (hasBlock && box.IsInline()) box.SetDisplay("block");
    return !box.IsInline() && box.Display() != "none";
}

/// Puts inline boxes that have blocks as siblings into blocks of their own.
void CorrectInlineBoxesParent(CssBox& box) {
    if (DomUtils::ContainsInlinesOnly(box)) return;
    CssBox* lines = nullptr;
    for (auto& child : box.DetachBoxes()) {
        if (child->IsInline()) {
            if (!lines) lines = &CssBox::CreateBlock(box);
            lines->Append(std::move(child));
        } else if (child->Display() == "none") {  // doesn't interrupt the line
            box.Insert(std::move(child), lines);
        } else {
            lines = nullptr;
            CorrectInlineBoxesParent(box.Append(std::move(child)));
        }
    }
}

/// In lists that are read from right to left, moves the room for the bullets to the right side.
void TurnLists(const CssBox& box) {
    constexpr std::string_view Lists[] = {"ul", "ol", "dir", "menu"};
    for (const auto& child : box.Boxes()) {
        const bool isList = std::ranges::find(Lists, child->TagName()) != std::end(Lists);
        const bool isTurned = child->Direction() == "rtl";
        if (isTurned && isList && child->PaddingRight() == "0") {
            child->SetPaddingRight(child->PaddingLeft());
            child->SetPaddingLeft("0");
        }
        if (isTurned && child->TagName() == "dd" && child->MarginRight() == "0") {
            child->SetMarginRight(child->MarginLeft());
            child->SetMarginLeft("0");
        }
        TurnLists(*child);
    }
}

void SeparateAllSigns(CssBox& box) {
    box.SeparateSigns();
    for (const auto& child : box.Boxes()) SeparateAllSigns(*child);
}

}  // namespace

void CorrectForLayout(CssBox& root) {
    CorrectDisplays(root);
    CorrectTables(root);
    TurnLists(root);
    SeparateAllSigns(root);
    CorrectImgBoxes(root);
    bool isLineEmpty = true;
    CorrectLineBreaksBlocks(root, isLineEmpty);
    CorrectBlockInsideInline(root);
    CorrectInlineBoxesParent(root);
}

}  // namespace Html
