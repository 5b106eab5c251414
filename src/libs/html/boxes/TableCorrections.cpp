#include "libs/html/boxes/TableCorrections.h"

#include <string_view>

#include "libs/html/boxes/CssBox.h"

namespace Html {
namespace {

bool IsTable(std::string_view display) {
    return display == "table" || display == "inline-table";
}
bool IsRowGroup(std::string_view display) {
    return display == "table-row-group" || display == "table-header-group" || display == "table-footer-group";
}
bool IsColumn(std::string_view display) {
    return display == "table-column" || display == "table-column-group";
}
bool IsBlank(const CssBox& box) {
    return box.Boxes().empty() && !box.HtmlTag() && box.IsSpaceOrEmpty();
}

/// Rows and groups are not painted, so their cells take over the colour behind them.
void HandDownBackground(const CssBox& from, CssBox& to) {
    if (to.BackgroundColor() == "transparent") to.SetBackgroundColor(from.BackgroundColor());
}

/// Children that are not what the box needs get such a box around them, neighbours one together.
template <class Fits>
void WrapOthers(CssBox& box, const char* display, Fits fits) {
    CssBox* wrapper = nullptr;
    for (auto& child : box.DetachBoxes()) {
        if (fits(*child) || child->Display() == "none") {
            wrapper = nullptr;
            box.Append(std::move(child));
        } else if (!IsBlank(*child)) {
            if (!wrapper) {
                wrapper = &CssBox::CreateBox(box);
                wrapper->SetDisplay(display);
            }
            wrapper->Append(std::move(child));
        }
    }
}

void CorrectRow(CssBox& row) {
    WrapOthers(row, "table-cell", [](const CssBox& child) { return child.Display() == "table-cell"; });
    for (const auto& cell : row.Boxes()) HandDownBackground(row, *cell);
}

void CorrectGroup(CssBox& group) {
    WrapOthers(group, "table-row", [](const CssBox& child) { return child.Display() == "table-row"; });
    for (const auto& row : group.Boxes()) {
        HandDownBackground(group, *row);
        CorrectRow(*row);
    }
}

/// Only one head and one foot have a place of their own.
void KeepFirstGroup(const CssBox& table, std::string_view display) {
    bool found = false;
    for (const auto& child : table.Boxes()) {
        if (child->Display() != display) continue;
        if (found) child->SetDisplay("table-row-group");
        found = true;
    }
}

/// Captions and, as in browsers, whatever else stands between the rows of an HTML table go before it.
void MoveOthersBefore(CssBox& table) {
    CssBox& parent = *table.ParentBox();
    const bool isElement = table.TagName() == "table";
    for (auto& child : table.DetachBoxes()) {
        const std::string display = child->Display();
        const bool isCaption = display == "table-caption";
        const bool isPart = display == "none" || display == "table-row" || display == "table-cell" ||
                            IsRowGroup(display) || IsColumn(display);
        if (isPart || (!isElement && !isCaption)) {
            table.Append(std::move(child));
        } else if (!IsBlank(*child)) {
            const bool isCentred = table.TextAlign() == "center" || table.Width() == "100%" || table.HasAutoMargins();
            if (isCaption) child->SetDisplay("block");
            if (isCaption && !isCentred && child->TextAlign() == "center") child->SetTextAlign(table.TextAlign());
            parent.Insert(std::move(child), &table);
        }
    }
}

void CorrectTable(CssBox& table) {
    MoveOthersBefore(table);
    KeepFirstGroup(table, "table-header-group");
    KeepFirstGroup(table, "table-footer-group");
    WrapOthers(table, "table-row", [](const CssBox& child) {
        return child.Display() == "table-row" || IsRowGroup(child.Display()) || IsColumn(child.Display());
    });
    for (const auto& child : table.Boxes()) {
        if (IsRowGroup(child->Display())) CorrectGroup(*child);
        if (child->Display() == "table-row") CorrectRow(*child);
    }
}

/// Whether layout looks for a part of a table in this box.
bool Holds(std::string_view display, std::string_view part) {
    if (part == "table-cell") return display == "table-row";
    if (part == "table-row") return IsTable(display) || IsRowGroup(display);
    if (part == "table-column") return IsTable(display) || display == "table-column-group";
    return IsTable(display);
}

}  // namespace

void CorrectTables(CssBox& root) {
    // Children may come before the one that is looked at, and have been corrected with the box around them.
    for (size_t i = 0; i < root.Boxes().size(); ++i) {
        CssBox& child = *root.Boxes()[i];
        if (IsTable(child.Display())) {
            CorrectTable(child);
            i = child.IndexInParent();
        } else if (child.Display().starts_with("table-") && !Holds(root.Display(), child.Display())) {
            child.SetDisplay("block");
        }
    }
    for (const auto& child : root.Boxes()) CorrectTables(*child);
}

}  // namespace Html
