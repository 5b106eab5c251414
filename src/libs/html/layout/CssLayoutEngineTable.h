#pragma once

#include <vector>

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// Lays out one table: computes the widths of its columns and places its cells row by row.
class CssLayoutEngineTable {
public:
    static void PerformLayout(CssBox& tableBox);
    /// Returns the total width of the gaps between the table's columns. Can be called before the table has been laid
    /// out.
    static double GetTableSpacing(CssBox& tableBox);

private:
    /// A cell with its first column and the number of columns that it spans.
    struct Cell {
        CssBox* box;
        size_t column, span;
    };
    struct ContentWidths {
        std::vector<double> min, max;
    };

    explicit CssLayoutEngineTable(CssBox& tableBox) : tableBox(tableBox) {}

    void Layout();
    void MeasureWords(CssBox& box);
    void AssignBoxKinds();
    void AddColumns(CssBox& box);
    /// Returns the index behind the last row that the cell spans.
    size_t EndOf(const CssBox& cell, size_t row) const;
    void InsertEmptyBoxes();
    void CountColumns();
    /// Returns the cells of a row. Spans are cut off at the last column.
    std::vector<Cell> CellsOf(const CssBox& row) const;
    void CalculateWidths();
    void DetermineMissingColumnWidths();
    void ShareOutWidth();
    void GrowToContent();
    void EnforceMinimumSize();
    void EnforceMaximumSize();
    void Narrow(double maxWidth);
    void Widen(double maxWidth, const std::vector<double>& content);
    std::vector<double> GetColumnMinWidths() const;
    ContentWidths GetColumnsMinMaxWidthByContent(bool onlyNans) const;
    void LayoutCells();
    /// Returns the lowest position of the row's content.
    double LayoutRow(size_t row, double left, double top, double& right);
    /// Sets the height of all cells that end in this row. If the end of a printed page would cut a cell, moves the row
    /// to the next page, updates `top` and returns true.
    bool FinishRow(size_t row, double bottom, bool mayMove, double& top);

    double GetHorizontalSpacing() const;
    double GetVerticalSpacing() const;
    double GetAvailableTableWidth();
    double GetMaxTableWidth();
    double GetAvailableCellWidth();
    double GetWidthSum() const;
    double GetCellWidth(const Cell& cell) const;

    CssBox& tableBox;
    CssBox *headerBox = nullptr, *footerBox = nullptr;
    std::vector<CssBox*> allRows;
    /// The <col> elements, repeated for each column that they span.
    std::vector<CssBox*> columns;
    /// For each row, the index behind the last row of its head, body or foot. No cell reaches beyond it.
    std::vector<size_t> groupEnds;
    size_t columnCount = 0;
    bool widthSpecified = false;
    /// NaN for columns whose width isn't known yet.
    std::vector<double> columnWidths;
};

}  // namespace Html
