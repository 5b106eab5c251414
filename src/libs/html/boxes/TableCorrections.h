#pragma once

namespace Html {

class CssBox;

/// Layout finds only cells in rows in tables. Gives rows and cells to what stands beside them, puts captions above
/// their tables, and makes blocks of parts without a table.
void CorrectTables(CssBox& root);

}  // namespace Html
