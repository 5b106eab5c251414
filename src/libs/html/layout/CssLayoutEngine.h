#pragma once

namespace Html {

class CssBox;
class CssRectImage;

/// Brings the words of a block, and of the inline boxes in it, into lines.
namespace CssLayoutEngine {

/// A page without a width of its own begins this wide; boxes from the second width on are cut to their content.
constexpr double WidestPage = 99999, Unrestricted = 90999;

void CreateLineBoxes(CssBox& blockBox);
/// By what its box says, the picture itself and the room around it.
void MeasureImageSize(CssRectImage& imageWord);
/// Moves what is in a table's cell down, if that is wished for.
void ApplyCellVerticalAlignment(CssBox& cell);

}  // namespace CssLayoutEngine

}  // namespace Html
