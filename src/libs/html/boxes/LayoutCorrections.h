#pragma once

namespace Html {

class CssBox;

/// Rearranges the boxes of a page for layout, which requires that a box contains either only inline boxes or only
/// blocks. Pages that are only parsed don't need this.
void CorrectForLayout(CssBox& root);

}  // namespace Html
