/*
 * Lays out a table in one pass of steps that build on each other's fields. First the rows are put
 * in order and filled up with placeholders for cells that span rows, so that a cell's column
 * follows from what stands before it in its row. Then the column widths are read from the styles,
 * completed from the content and corrected to the minimum and maximum. Only then are the rows
 * placed from top to bottom, because the height of a cell depends on its width. Until the widths
 * are completed, columnWidths may contain NaN for columns without a width.
 */
#include "libs/html/layout/CssLayoutEngineTable.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <map>
#include <numeric>
#include <stdexcept>

#include "engine/base/Text.h"
#include "libs/html/boxes/CssSpacingBox.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/layout/CssLayoutEngine.h"
#include "libs/html/parsing/CssNumbers.h"
#include "libs/html/values/CssLength.h"

namespace Html {
namespace {

// Marks a column whose width isn't known yet. It equals nothing, not even itself, so it has to be
// tested with isnan.
constexpr double NoWidth = std::numeric_limits<double>::quiet_NaN();
/// Limits for the numbers that pages specify.
constexpr int MostColumns = 1000, MostRows = 65534;

// Missing, unreadable, zero and negative values give 1. With a maximum of 1000, "5000" gives 1000,
// and so does a number that is too large for an int.
int SpanOf(const CssBox& box, std::string_view attribute, int most) {
    const std::string text = Engine::Trim(box.GetAttribute(attribute));
    int span = 1;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), span);
    if (error == std::errc::result_out_of_range) return text.starts_with('-') ? 1 : most;
    return error == std::errc() ? std::clamp(span, 1, most) : 1;
}
// Returns null for ordinary cells, so the result also serves as a test for placeholders.
const CssSpacingBox* AsSpacing(const CssBox& cell) {
    return dynamic_cast<const CssSpacingBox*>(&cell);
}
int GetColSpan(const CssBox& cell) {
    // A placeholder takes up as many columns as the cell it stands for. Otherwise the cells behind
    // it would get wrong columns.
    const CssSpacingBox* spacing = AsSpacing(cell);
    return SpanOf(spacing ? spacing->ExtendedBox() : cell, "colspan", MostColumns);
}
int GetRowSpan(const CssBox& cell) {
    return SpanOf(cell, "rowspan", MostRows);
}
int GetSpan(const CssBox& column) {
    return SpanOf(column, "span", MostColumns);
}

bool IsCollapsed(const CssBox& table) {
    return table.BorderCollapse() == "collapse";
}
// With collapsed borders, neighbours overlap by 1, so that their two borders lie on each other.
double SpacingOf(CssBox& table) {
    return IsCollapsed(table) ? -1 : table.ActualBorderSpacingHorizontal();
}

}  // namespace

void CssLayoutEngineTable::PerformLayout(CssBox& tableBox) {
    try {
        CssLayoutEngineTable(tableBox).Layout();
    } catch (const std::length_error&) {
        // Must be caught before the general handler, which would report it and let the rest of the
        // page go on.
        throw;  // the page is too complex, so its whole layout ends
    } catch (const std::exception& error) {
        tableBox.HtmlContainer()->ReportError(HtmlRenderErrorType::Layout, "Failed table layout", error.what());
    }
}

void CssLayoutEngineTable::Layout() {
    // The widths of the content are asked for below, so the words have to be measured by then.
    MeasureWords(tableBox);
    AssignBoxKinds();
    // Has to precede the counting of columns, because placeholders shift the cells behind them to
    // the right.
    InsertEmptyBoxes();
    CountColumns();
    CalculateWidths();
    DetermineMissingColumnWidths();
    EnforceMinimumSize();
    EnforceMaximumSize();
    // The cells are placed from the client area of the table, so the padding is removed before
    // LayoutCells reads it.
    tableBox.SetPaddingBottom("0");
    tableBox.SetPaddingRight("0");
    tableBox.SetPaddingTop("0");
    tableBox.SetPaddingLeft("0");
    LayoutCells();
}

void CssLayoutEngineTable::MeasureWords(CssBox& box) {
    // Counts one unit of work per visited box, so the effort of large tables is reported while it
    // arises.
    tableBox.HtmlContainer()->SpendLayout(1);
    for (const auto& child : box.Boxes()) {
        if (child->Display() == "none") continue;
        child->RectanglesReset();
        child->MeasureWordsSize();
        MeasureWords(*child);
    }
}

// Rows and columns

void CssLayoutEngineTable::AddColumns(CssBox& box) {
    // A column element with a span of 3 gets three entries that point to the same box. Further
    // entries are dropped at the limit.
    const size_t count = std::min(columns.size() + size_t(GetSpan(box)), size_t(MostColumns));
    columns.resize(count, &box);
}

void CssLayoutEngineTable::AssignBoxKinds() {
    std::vector<CssBox*> bodyRows;
    for (const auto& box : tableBox.Boxes()) {
        const std::string& display = box->Display();
        if (display == "table-row") {
            bodyRows.push_back(box.get());
        } else if (display == "table-row-group") {
            for (const auto& row : box->Boxes()) {
                if (row->Display() == "table-row") bodyRows.push_back(row.get());
            }
        } else if (display == "table-header-group") {
            // Only the first header group goes to the top. A later one is put among the body rows,
            // as a single row. The check comes before the assignment, so the first group isn't
            // added twice. Footers work the same way.
            if (headerBox) bodyRows.push_back(box.get());
            if (!headerBox) headerBox = box.get();
        } else if (display == "table-footer-group") {
            if (footerBox) bodyRows.push_back(box.get());
            if (!footerBox) footerBox = box.get();
        } else if (display == "table-column" || (display == "table-column-group" && box->Boxes().empty())) {
            AddColumns(*box);
        } else if (display == "table-column-group") {
            for (const auto& column : box->Boxes()) AddColumns(*column);
        }
    }
    const auto addRowsOf = [this](const CssBox* group) {
        if (!group) return;
        for (const auto& row : group->Boxes()) allRows.push_back(row.get());
    };
    // The footer comes last even if the page names it before the body.
    addRowsOf(headerBox);
    allRows.insert(allRows.end(), bodyRows.begin(), bodyRows.end());
    addRowsOf(footerBox);
    groupEnds.assign(allRows.size(), allRows.size());
    // Goes backwards, so that a row can take over the end of the row below it if both have the
    // same parent. Parents A, A, B give the ends 2, 2, 3.
    for (size_t row = allRows.size(); row-- > 1;) {
        groupEnds[row - 1] = allRows[row - 1]->ParentBox() == allRows[row]->ParentBox() ? groupEnds[row] : row;
    }
}

size_t CssLayoutEngineTable::EndOf(const CssBox& cell, size_t row) const {
    // A cell can't reach beyond its row group: in row 1 with a span of 5 and a group that ends at
    // 3, the result is 3. The end is exclusive.
    return std::min(row + size_t(GetRowSpan(cell)), groupEnds[row]);
}

/// Adds placeholders for cells that span several rows to the rows below them. They stay in the page after the layout.
void CssLayoutEngineTable::InsertEmptyBoxes() {
    // The placeholders are still there in a second layout of the same table, which must not insert
    // them again.
    if (tableBox.HasSpacingBoxes()) return;
    tableBox.SetHasSpacingBoxes();
    constexpr size_t CostOfBox = 8;
    struct TallCell {
        CssBox* box;
        size_t begin, end;
    };
    std::map<int, TallCell> tall;  // by first column
    for (size_t r = 0; r < allRows.size(); ++r) {
        CssBox& row = *allRows[r];
        // Cells that ended above this row need no placeholder any more, and their columns are free
        // again.
        std::erase_if(tall, [r](const auto& cell) { return cell.second.end <= r; });
        tableBox.HtmlContainer()->SpendLayout(tall.size() * CostOfBox);
        // A copy of the tall cells from which those already placed in this row are removed. The
        // original is still needed for the rows below.
        std::map<int, TallCell> above = tall;
        int column = 0;
        const auto addPlaceholder = [&](auto found) {
            const TallCell& cell = found->second;
            row.Append(std::make_unique<CssSpacingBox>(*cell.box, int(cell.begin), int(cell.end - cell.begin)));
            column += GetColSpan(*cell.box);
            above.erase(found);
        };
        // The row is emptied and rebuilt from left to right. If a cell in column 0 spans two rows,
        // the second row first gets a placeholder there, and its own first cell goes to column 1.
        for (auto& cell : row.DetachBoxes()) {
            for (auto found = above.find(column); found != above.end(); found = above.find(column)) {
                addPlaceholder(found);
            }
            const size_t end = EndOf(*cell, r);
            // The pointer stays valid when the cell is moved back into the row, because only its
            // ownership changes.
            if (end > r + 1) tall[column] = {cell.get(), r, end};
            column += GetColSpan(*cell);
            row.Append(std::move(cell));
        }
        while (!above.empty()) addPlaceholder(above.begin());  // also if the row has too few cells
    }
}

/// Counts the declared columns and those in which a cell starts. Others would only add empty gaps.
void CssLayoutEngineTable::CountColumns() {
    columnCount = columns.size();
    for (const CssBox* row : allRows) {
        size_t column = 0;
        for (const auto& cell : row->Boxes()) {
            // Counts the start of a cell and not its span: a table whose only cell has a colspan
            // of 5 gets one column, unless more are declared.
            columnCount = std::max(columnCount, column + 1);
            column += size_t(GetColSpan(*cell));
        }
    }
    columnCount = std::min(columnCount, size_t(MostColumns));
}

std::vector<CssLayoutEngineTable::Cell> CssLayoutEngineTable::CellsOf(const CssBox& row) const {
    std::vector<Cell> cells;
    cells.reserve(row.Boxes().size());
    size_t column = 0;
    for (const auto& cell : row.Boxes()) {
        // Forces cells into the counted columns. With 3 columns, a cell in the third with a
        // colspan of 4 gets a span of 1, and cells further right share the last column. A row with
        // cells guarantees at least one column, so the subtraction can't wrap around.
        const size_t first = std::min(column, columnCount - 1), span = size_t(GetColSpan(*cell));
        cells.push_back({cell.get(), first, std::min(span, columnCount - first)});
        column += span;
    }
    tableBox.HtmlContainer()->SpendLayout(cells.size() + 1);
    return cells;
}

// Lengths

double CssLayoutEngineTable::GetHorizontalSpacing() const {
    return SpacingOf(tableBox);
}
double CssLayoutEngineTable::GetVerticalSpacing() const {
    return IsCollapsed(tableBox) ? -1 : tableBox.ActualBorderSpacingVertical();
}

double CssLayoutEngineTable::GetAvailableTableWidth() {
    const double around = tableBox.ParentBox()->AvailableWidth();
    // This getter also sets widthSpecified. CalculateWidths calls it early, through
    // GetAvailableCellWidth, and the later steps rely on the result.
    widthSpecified = CssLength(tableBox.Width()).Number() > 0;
    const double width = widthSpecified ? CssValueParser::ParseLength(tableBox.Width(), around, tableBox) : around;
    return std::min(width, GetMaxTableWidth());
}

double CssLayoutEngineTable::GetMaxTableWidth() {
    constexpr double Widest = 9999;
    if (CssLength(tableBox.MaxWidth()).Number() <= 0) return Widest;
    return CssValueParser::ParseLength(tableBox.MaxWidth(), tableBox.ParentBox()->AvailableWidth(), tableBox);
}

double CssLayoutEngineTable::GetAvailableCellWidth() {
    // There is one gap more than columns. A table of 300 with 3 columns, a spacing of 2 and
    // borders of 1 leaves 290 for the cells.
    return GetAvailableTableWidth() - GetHorizontalSpacing() * double(columnCount + 1) -
           tableBox.ActualBorderLeftWidth() - tableBox.ActualBorderRightWidth();
}

double CssLayoutEngineTable::GetWidthSum() const {
    double sum = std::accumulate(columnWidths.begin(), columnWidths.end(), 0.0);
    // A single unset column makes the sum NaN. So this may be called only after
    // DetermineMissingColumnWidths; PerformLayout reports the error otherwise.
    if (std::isnan(sum)) throw std::logic_error("CssTable Algorithm error: There's a NaN in column widths");
    return sum + GetHorizontalSpacing() * double(columnWidths.size() + 1) + tableBox.ActualBorderLeftWidth() +
           tableBox.ActualBorderRightWidth();
}

double CssLayoutEngineTable::GetCellWidth(const Cell& cell) const {
    const auto begin = columnWidths.begin() + ptrdiff_t(cell.column);
    // The gaps inside the span belong to the cell: columns of 50 and 60 with a spacing of 2 give
    // 112.
    return std::accumulate(begin, begin + ptrdiff_t(cell.span), 0.0) + double(cell.span - 1) * GetHorizontalSpacing();
}

// Estimates the spacing from the boxes alone, without a layout. It counts the cells of a row
// without their colspans, and stops early in long tables.
double CssLayoutEngineTable::GetTableSpacing(CssBox& tableBox) {
    constexpr size_t EnoughRows = 31;
    size_t columns = 0, rows = 0;
    for (const auto& box : tableBox.Boxes()) {
        if (box->Display() == "table-column") columns += size_t(GetSpan(*box));
        if (box->Display() == "table-row-group") {
            rows += box->Boxes().size();
            for (const auto& row : box->Boxes()) {
                if (row->Display() == "table-row") columns = std::max(columns, row->Boxes().size());
            }
        }
        if (box->Display() == "table-row") {
            ++rows;
            columns = std::max(columns, box->Boxes().size());
        }
        if (rows >= EnoughRows) break;
    }
    return double(columns + 1) * SpacingOf(tableBox);
}

// Widths of the columns

/// Reads the widths that the page specifies for columns, or if there are no <col> elements, for cells.
void CssLayoutEngineTable::CalculateWidths() {
    columnWidths.assign(columnCount, NoWidth);
    const double whole = GetAvailableCellWidth();
    for (size_t i = 0; i < columns.size(); ++i) {
        const CssLength length(columns[i]->Width());
        if (length.Number() <= 0) continue;
        if (length.IsPercentage()) {
            columnWidths[i] = ParseNumber(columns[i]->Width(), whole);
        } else if (length.Unit() == CssUnit::None || length.Unit() == CssUnit::Pixels) {
            // Widths in other units leave the column unset, and it is then sized like one without
            // a width.
            columnWidths[i] = length.Number();
        }
    }
    // Cells are asked only if no columns are declared, even if the declared ones have no width.
    if (!columns.empty()) return;
    constexpr size_t LooksAtAllRows = 20;
    for (const CssBox* row : allRows) {
        for (const Cell& cell : CellsOf(*row)) {
            if (cell.box->Display() != "table-cell") continue;
            // In the first columns the widest cell of all rows counts. Further to the right, the
            // first width found is kept.
            if (cell.column >= LooksAtAllRows && !std::isnan(columnWidths[cell.column])) continue;
            const double width = CssValueParser::ParseLength(cell.box->Width(), whole, *cell.box);
            if (width <= 0) continue;
            for (size_t i = cell.column; i < cell.column + cell.span; ++i) {
                // A cell of 90 over 3 columns asks for 30 in each. A larger width from another row
                // stays.
                columnWidths[i] = std::fmax(columnWidths[i], width / double(cell.span));  // fmax ignores NaN
            }
        }
    }
}

CssLayoutEngineTable::ContentWidths CssLayoutEngineTable::GetColumnsMinMaxWidthByContent(bool onlyNans) const {
    ContentWidths widths{std::vector<double>(columnCount), std::vector<double>(columnCount)};
    for (const CssBox* row : allRows) {
        for (const Cell& cell : CellsOf(*row)) {
            // A placeholder would count its cell a second time. With onlyNans, cells that begin in
            // a column with a known width are skipped, so their content counts as 0.
            if (AsSpacing(*cell.box) || (onlyNans && !std::isnan(columnWidths[cell.column]))) continue;
            const CssBox::ContentWidth content = cell.box->GetMinMaxWidth();
            for (size_t i = cell.column; i < cell.column + cell.span; ++i) {
                widths.min[i] = std::max(widths.min[i], content.min / double(cell.span));
                widths.max[i] = std::max(widths.max[i], content.max / double(cell.span));
            }
        }
    }
    return widths;
}

void CssLayoutEngineTable::DetermineMissingColumnWidths() {
    if (columnCount == 0) return;
    if (widthSpecified) {
        ShareOutWidth();
    } else {
        GrowToContent();
    }
}

/// Distributes the table's specified width among the columns.
void CssLayoutEngineTable::ShareOutWidth() {
    const double whole = GetAvailableCellWidth();
    // Keeps the state before the distribution, because the last step treats columns differently
    // that had no width at first.
    const std::vector<double> given = columnWidths;
    const auto isUnset = [](double width) { return std::isnan(width); };
    const size_t unsetAtFirst = size_t(std::ranges::count_if(given, isUnset));
    size_t unset = unsetAtFirst;
    double occupied = 0;
    for (double width : given) occupied += std::isnan(width) ? 0 : width;
    if (unset > 0) {
        const std::vector<double> content = GetColumnsMinMaxWidthByContent(true).max;
        // Columns that need less than an equal share get just their content, which raises the
        // share of the others, so the check is repeated. With 300 for contents of 50, 200 and 200,
        // the first gets 50, and the others 125 each instead of 100.
        for (bool changed = true; changed;) {
            changed = false;
            for (size_t i = 0; i < columnCount && unset > 0; ++i) {
                if (!isUnset(columnWidths[i]) || content[i] >= (whole - occupied) / double(unset)) continue;
                columnWidths[i] = content[i];
                occupied += content[i];
                --unset;
                changed = true;
            }
        }
        // If no column is unset any more, this divides by zero, but the result is then not used.
        const double share = (whole - occupied) / double(unset);
        for (double& width : columnWidths) {
            if (isUnset(width)) width = std::max(share, 0.0);
        }
    }
    // Goes on only if the columns are all set and space is left over.
    if (unset > 0 || occupied >= whole) return;
    for (size_t i = 0; i < columnCount; ++i) {
        // If the page set all widths, they grow in proportion: 100 and 200 become 150 and 300 in a
        // space of 450. Otherwise only columns that were unset at first grow, by equal parts:
        // contents of 50 and 70 become 90 and 110 in 200.
        if (unsetAtFirst == 0) columnWidths[i] += (whole - occupied) * columnWidths[i] / occupied;
        if (isUnset(given[i])) columnWidths[i] += (whole - occupied) / double(unsetAtFirst);
    }
}

/// Makes the columns as wide as their content, as far as there is enough space.
void CssLayoutEngineTable::GrowToContent() {
    const double whole = GetAvailableCellWidth();
    const ContentWidths content = GetColumnsMinMaxWidthByContent(true);
    double occupied = 0;
    for (size_t i = 0; i < columnCount; ++i) {
        // Starts with the narrowest width the content allows, so that the space left over can be
        // given out below.
        if (std::isnan(columnWidths[i])) columnWidths[i] = content.min[i];
        occupied += columnWidths[i];
    }
    for (size_t i = 0; i < columnCount; ++i) {
        double& width = columnWidths[i];
        if (content.max[i] <= width) continue;
        const double before = width;
        // A column takes at most an equal part of the remaining space, and what it doesn't need
        // goes to those behind it. With 200 for minimums of 20 and 20 and maximums of 30 and 300,
        // the first gets 30 and the second 170.
        width = std::min(width + std::max(whole - occupied, 0.0) / double(columnCount - i), content.max[i]);
        occupied += width - before;
    }
}

std::vector<double> CssLayoutEngineTable::GetColumnMinWidths() const {
    std::vector<double> widths(columnCount);
    for (const CssBox* row : allRows) {
        for (const Cell& cell : CellsOf(*row)) {
            if (AsSpacing(*cell.box)) continue;
            const size_t last = cell.column + cell.span - 1;
            double spanned = double(cell.span - 1) * GetHorizontalSpacing();
            for (size_t i = cell.column; i < last; ++i) spanned += widths[i];
            // A spanning cell puts its remaining need on its last column. If it needs 100 and the
            // columns before take 30 and the gap 2, the last one needs 68.
            widths[last] = std::max(widths[last], cell.box->GetMinimumWidth() - spanned);
        }
    }
    return widths;
}

/// Widens columns that are too narrow for their content. The next column becomes narrower.
void CssLayoutEngineTable::EnforceMinimumSize() {
    const std::vector<double> least = GetColumnMinWidths();
    for (size_t i = 0; i < columnCount; ++i) {
        const double missing = least[i] - columnWidths[i];
        if (missing <= 0) continue;
        columnWidths[i] = least[i];
        // If a column needs 50 and has 30, the next one shrinks from 100 to 80. It is checked
        // afterwards, so a lack can travel to the right. Only the last column makes the table
        // wider.
        if (i + 1 < columnCount) columnWidths[i + 1] = std::max(columnWidths[i + 1] - missing, 0.0);
    }
}

void CssLayoutEngineTable::EnforceMaximumSize() {
    const double maxWidth = GetMaxTableWidth();
    // Nothing to do if the columns already fit. Otherwise the widths so far are given up,
    // including specified ones, and computed again from the content.
    if (maxWidth >= CssLayoutEngine::Unrestricted || maxWidth >= GetWidthSum()) return;
    const ContentWidths content = GetColumnsMinMaxWidthByContent(false);
    columnWidths = content.min;
    if (maxWidth < GetWidthSum()) {
        Narrow(maxWidth);
    } else {
        Widen(maxWidth, content.max);
    }
}

// Ends the loops below even if the sum doesn't come within 0.1 of the goal.
constexpr int Rounds = 15;

// Lowers the widest columns together, step by step. With widths of 50, 80 and 80 and 30 too much,
// the distance to the next width is 30, but 15 from each of the two is enough, which gives 65.
void CssLayoutEngineTable::Narrow(double maxWidth) {
    double sum = GetWidthSum();
    for (int round = 0; round < Rounds && maxWidth < sum - 0.1; ++round) {
        double largest = 0, second = 0;
        size_t count = 0;
        for (double width : columnWidths) {
            // Widths that differ by less than 0.1 count as equal, so that rounding errors don't
            // split a group.
            if (width > largest + 0.1) {
                second = std::exchange(largest, width);
                count = 1;
            } else if (width > largest - 0.1) {
                ++count;
            }
        }
        if (count == 0) return;
        double decrease = second > 0 ? largest - second : (sum - maxWidth) / double(columnCount);
        decrease = std::min(decrease, (sum - maxWidth) / double(count));
        for (double& width : columnWidths) {
            if (width > largest - 0.1) width -= decrease;
        }
        sum = GetWidthSum();
    }
}

// Gives space first to columns that are narrower than their content. With widths of 20 and 20,
// contents of 50 and 200 and 100 to spare, both grow by 30, then the second takes the remaining 40
// and ends at 90.
void CssLayoutEngineTable::Widen(double maxWidth, const std::vector<double>& content) {
    double sum = GetWidthSum();
    for (int round = 0; round < Rounds && maxWidth > sum + 0.1; ++round) {
        size_t count = 0;
        for (size_t i = 0; i < columnCount; ++i) count += columnWidths[i] + 1 < content[i];
        const bool hit = count > 0;
        // If no column lacks more than 1, the rest is shared among all of them.
        double increment = (maxWidth - sum) / double(hit ? count : columnCount);
        for (size_t i = 0; i < columnCount && hit; ++i) {
            // The smallest lack limits the step, so that no column grows beyond its content while
            // others still need space.
            if (columnWidths[i] + 1 < content[i]) increment = std::min(increment, content[i] - columnWidths[i]);
        }
        for (size_t i = 0; i < columnCount; ++i) {
            if (!hit || columnWidths[i] + 1 < content[i]) columnWidths[i] += increment;
        }
        sum = GetWidthSum();
    }
}

// Rows

double CssLayoutEngineTable::LayoutRow(size_t row, double left, double top, double& right) {
    const double spacing = GetHorizontalSpacing();
    const bool turned = tableBox.Direction() == "rtl";
    const double all = std::accumulate(columnWidths.begin(), columnWidths.end(), spacing * double(columnCount - 1));
    double bottom = 0, x = left;
    for (const Cell& cell : CellsOf(*allRows[row])) {
        const CssSpacingBox* placeholder = AsSpacing(*cell.box);
        const double width = GetCellWidth(cell);
        // For right-to-left tables the position is mirrored within the columns. With left at 10,
        // columns of 200 in total and a first cell of 50, the cell starts at 160 and ends at 210.
        cell.box->SetLocation({turned ? 2 * left + all - x - width : x, top});
        cell.box->SetSize({width, 0});
        cell.box->PerformLayout();  // does nothing for placeholders
        if (placeholder) {
            // The height of a cell that spans rows counts in its last row, where its placeholder
            // leads to it. Earlier rows don't become higher because of it.
            const bool ends = size_t(placeholder->EndRow()) == row;
            if (ends) bottom = std::max(bottom, placeholder->ExtendedBox().ActualBottom());
        } else if (EndOf(*cell.box, row) == row + 1) {
            bottom = std::max(bottom, cell.box->ActualBottom());
        }
        right = std::max(right, x + width);
        x += width + spacing;
    }
    return bottom;
}

bool CssLayoutEngineTable::FinishRow(size_t row, double bottom, bool mayMove, double& top) {
    for (const auto& box : allRows[row]->Boxes()) {
        const CssSpacingBox* spacing = AsSpacing(*box);
        CssBox* cell = nullptr;
        if (!spacing && EndOf(*box, row) == row + 1) cell = box.get();
        if (spacing && size_t(spacing->EndRow()) == row) cell = &spacing->ExtendedBox();
        if (cell) {
            // The common bottom has to be set before the alignment, which distributes the space
            // between it and the content.
            cell->SetActualBottom(bottom);
            CssLayoutEngine::ApplyCellVerticalAlignment(*cell);
        }
        if (mayMove && tableBox.PageBreakInside() == "avoid" && box->BreakPage()) {
            // The cell was moved to another page, so the rest of the row is left as it is. The
            // caller lays out the whole row again from this new top.
            top = box->Location().y;
            return true;
        }
    }
    return false;
}

void CssLayoutEngineTable::LayoutCells() {
    const double spacing = GetHorizontalSpacing();
    double startX = std::max(tableBox.ClientLeft() + spacing, 0.0);
    const double startY = std::max(tableBox.ClientTop() + GetVerticalSpacing(), 0.0);
    // A specified width may be too small for the columns, and then their sum counts.
    const double own = widthSpecified ? std::max(GetAvailableTableWidth(), GetWidthSum()) : GetWidthSum();
    const double free = tableBox.ParentBox()->AvailableWidth() - own;
    const std::string& align = tableBox.TextAlign();
    const bool isCentred = tableBox.HasAutoMargins() || (align == "center" && !widthSpecified);
    const bool onRight = (align == "right" && !widthSpecified) || (align.empty() && tableBox.Direction() == "rtl");
    if (free > 0 && (isCentred || onRight)) {
        startX += isCentred ? free / 2 : free;
        // The table itself moves with its cells, so that its border still surrounds them.
        tableBox.SetLocation({startX - tableBox.ActualBorderLeftWidth() - spacing, tableBox.Location().y});
    }

    double top = startY, maxRight = startX, maxBottom = startY;
    bool moved = false;  // moves a row only once, because it may be as high as the page
    for (size_t row = 0; row < allRows.size();) {
        // If no cell ends in this row, its bottom is at least its top, so that the next row
        // doesn't jump upwards.
        maxBottom = std::max(LayoutRow(row, startX, top, maxRight), top);
        moved = FinishRow(row, maxBottom, !moved, top);
        if (moved) {
            if (row == 1) row = 0;  // keeps the first row together with the second
        } else {
            // With collapsed borders the spacing is -1, so the next row begins 1 higher and covers
            // the border.
            top = maxBottom + GetVerticalSpacing();
            ++row;
        }
    }
    // Keeps the specified width even if the cells end further left.
    const double least = widthSpecified ? tableBox.Location().x + GetAvailableTableWidth() : 0;
    tableBox.SetActualRight(std::max(maxRight + spacing + tableBox.ActualBorderRightWidth(), least));
    tableBox.SetActualBottom(maxBottom + GetVerticalSpacing() + tableBox.ActualBorderBottomWidth());
}

}  // namespace Html
