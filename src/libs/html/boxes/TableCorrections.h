#pragma once

namespace Html {

class CssBox;

/// Repairs the structure of tables, because layout expects only rows and cells in them. Adds missing rows and cells,
/// moves captions above their table, and turns table parts outside a table into blocks.
void CorrectTables(CssBox& root);

}  // namespace Html
