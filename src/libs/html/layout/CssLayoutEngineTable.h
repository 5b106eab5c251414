#pragma once

#include <vector>

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// Lays out one table: finds how wide its columns are and places its cells, row by row.
class CssLayoutEngineTable {
public:
    static void PerformLayout(CssBox& tableBox);
    /// What the gaps between the columns add to a table's width, before it is laid out.
    static double GetTableSpacing(CssBox& tableBox);

private:
    /// A cell and the columns that it stands in.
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
    void InsertEmptyBoxes();
    void CountColumns();
    /// Of one row; spans end with the last column.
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
    /// Returns how far down the row reaches.
    double LayoutRow(size_t row, double left, double top, double& right);
    /// Makes all cells that end in a row as high as it. True when one would be cut by the end of a page and moves on to
    /// the next one, with its row.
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
    std::vector<CssBox*> bodyRows, allRows;
    /// One for each column that the page declares.
    std::vector<CssBox*> columns;
    /// Which row of the table's body comes first in allRows.
    size_t firstBodyRow = 0;
    size_t columnCount = 0;
    bool widthSpecified = false;
    /// NaN while a column has none.
    std::vector<double> columnWidths;
};

}  // namespace Html
