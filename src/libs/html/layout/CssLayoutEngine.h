#pragma once

namespace Html {

class CssBox;
class CssRectImage;

/// Arranges the words of a block and of its inline boxes in lines.
namespace CssLayoutEngine {

/// WidestPage is the initial width of pages without a fixed width. Boxes wider than Unrestricted are then reduced to
/// the width of their content.
constexpr double WidestPage = 99999, Unrestricted = 90999;

void CreateLineBoxes(CssBox& blockBox);
/// Computes the image's size from the styles of its box and the size of the image itself. Includes border and padding.
void MeasureImageSize(CssRectImage& imageWord);
/// Moves the content of a table cell to its middle or bottom, if its styles require that.
void ApplyCellVerticalAlignment(CssBox& cell);

}  // namespace CssLayoutEngine

}  // namespace Html
