#pragma once

namespace Html {

class CssBox;

/// Layout knows two kinds of box: those with lines of text and inline boxes in them, and those with blocks. Pages mix
/// both. This sorts the boxes of a page that is to be drawn; pages that are only read stay as they were written.
void CorrectForLayout(CssBox& root);

}  // namespace Html
