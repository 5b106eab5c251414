/*
 * Lays out and paints a horizontal line as a box of its own, without arranging any words or
 * children. Layout settles the width and height and may add borders, which painting then draws
 * over the background.
 */
#include "libs/html/boxes/CssBoxHr.h"

#include "libs/html/layout/CssLayoutEngine.h"
#include "libs/html/painting/BordersDrawHandler.h"
#include "libs/html/painting/RenderUtils.h"
#include "libs/html/parsing/CssValueParser.h"

namespace Html {

void CssBoxHr::PerformLayoutImp() {
    if (Display() == "none") return;
    RectanglesReset();
    PlaceBelowSibling();

    // Fills the block around it: with 500 available, margins of 10 and borders of 1 on each side,
    // 478 remain.
    double width = ContainingBlock().AvailableWidth() - ActualMarginLeft() - ActualMarginRight() -
                   ActualBorderLeftWidth() - ActualBorderRightWidth();
    if (Width() != "auto" && !Width().empty()) width = CssValueParser::ParseLength(Width(), width, *this);
    const double least = GetMinimumWidth();
    if (width < least || width >= 9999) width = least;

    double height = ActualHeight();
    if (height < 1) height = Size().height + ActualBorderTopWidth() + ActualBorderBottomWidth();
    if (height < 1) height = 2;
    // A line this thin gets no background when painted, so without borders it would be invisible.
    if (height <= 2 && ActualBorderTopWidth() < 1 && ActualBorderBottomWidth() < 1) {
        SetBorderTopStyle("solid");
        SetBorderBottomStyle("solid");
        SetBorderTopWidth("1px");
        SetBorderBottomWidth("1px");
    }
    SetSize({width, height});
    SetActualBottom(Location().y + ActualPaddingTop() + ActualPaddingBottom() + height);
}

void CssBoxHr::PaintImp(RGraphics& graphics) {
    RRect area = Bounds();
    area.Offset(ScrollOffset().x, ScrollOffset().y);
    if (area.height > 2 && RenderUtils::IsColorVisible(ActualBackgroundColor())) {
        graphics.DrawRectangle(ActualBackgroundColor(), area);
    }
    BordersDrawHandler::DrawBorder(Border::Top, graphics, *this, ActualBorderTopColor(), area);
    // With a height of at most 1, the top border is already the whole line.
    if (area.height <= 1) return;
    BordersDrawHandler::DrawBorder(Border::Left, graphics, *this, ActualBorderLeftColor(), area);
    BordersDrawHandler::DrawBorder(Border::Right, graphics, *this, ActualBorderRightColor(), area);
    BordersDrawHandler::DrawBorder(Border::Bottom, graphics, *this, ActualBorderBottomColor(), area);
}

}  // namespace Html
