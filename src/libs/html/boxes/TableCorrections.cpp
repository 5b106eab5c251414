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

/// Layout doesn't paint rows and groups of rows, so their cells get the background colour.
void HandDownBackground(const CssBox& from, CssBox& to) {
    if (to.BackgroundColor() == "transparent") to.SetBackgroundColor(from.BackgroundColor());
}

/// Puts children that don't fit into new boxes with the given display type. Neighbouring children share a box.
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

/// Keeps only the first header or footer group. Others become normal groups of rows.
void KeepFirstGroup(const CssBox& table, std::string_view display) {
    bool found = false;
    for (const auto& child : table.Boxes()) {
        if (child->Display() != display) continue;
        if (found) child->SetDisplay("table-row-group");
        found = true;
    }
}

/// Moves captions in front of the table. In HTML tables, other content between the rows is moved as well, as in
/// browsers.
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

/// True if a box with this display type can directly contain the given part of a table.
bool Holds(std::string_view display, std::string_view part) {
    if (part == "table-cell") return display == "table-row";
    if (part == "table-row") return IsTable(display) || IsRowGroup(display);
    if (part == "table-column") return IsTable(display) || display == "table-column-group";
    return IsTable(display);
}

}  // namespace

void CorrectTables(CssBox& root) {
    // CorrectTable may insert boxes before the current child. They have already been corrected with the box around
    // them, so the index skips them.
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
