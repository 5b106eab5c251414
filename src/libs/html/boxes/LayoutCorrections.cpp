#include "libs/html/boxes/LayoutCorrections.h"

#include <algorithm>

#include "libs/html/boxes/CssBoxImage.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/boxes/TableCorrections.h"

namespace Html {
namespace {

/// Such items have no blanks between them, only the distance that the box gives them.
void KeepItemsApart(const CssBox& box) {
    for (const auto& child : box.Boxes()) {
        if (child->HtmlTag() && child->IsInline() && child->MarginRight() == "0") child->SetMarginRight(".6em");
    }
}

/// What layout knows. Boxes that arrange their content in another way become blocks, whose content is all there.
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
    // Where such boxes are to stand is not known here; in the flow they cover nothing.
    if (box.Position() == "absolute" || (box.Position() == "fixed" && box.Top() == "auto")) box.SetPosition("static");
    for (const auto& child : box.Boxes()) CorrectDisplays(*child);
}

/// A picture is content, so one that is to be a block needs a block around it.
void CorrectImgBoxes(CssBox& box) {
    for (auto& child : box.DetachBoxes()) {
        const bool isBlock = dynamic_cast<CssBoxPicture*>(child.get()) && child->IsBlock();
        if (isBlock) child->SetDisplay("inline");
        CssBox& placed = (isBlock ? CssBox::CreateBlock(box) : box).Append(std::move(child));
        if (auto* image = dynamic_cast<CssBoxImage*>(&placed)) image->AddReplacement();
        if (!isBlock) CorrectImgBoxes(placed);
    }
}

/// Line breaks become blocks. The first one after a text only ends its line, others are as high as a line.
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

/// An inline box with a block in it becomes one itself. Returns whether the box is a block now.
bool CorrectBlockInsideInline(CssBox& box) {
    bool hasBlock = false;
    for (const auto& child : box.Boxes()) hasBlock |= CorrectBlockInsideInline(*child);
    if (hasBlock && box.IsInline()) box.SetDisplay("block");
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
    CorrectDisplays(root);
    CorrectTables(root);
    TurnLists(root);
    CorrectImgBoxes(root);
    bool isLineEmpty = true;
    CorrectLineBreaksBlocks(root, isLineEmpty);
    CorrectBlockInsideInline(root);
    CorrectInlineBoxesParent(root);
}

}  // namespace Html
