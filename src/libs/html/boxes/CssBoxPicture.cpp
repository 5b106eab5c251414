/*
 * Holds an image as a word of the box, loads it and paints it. When loading ends, the handler's
 * callback stores the picture in the word and, if needed, asks the container for a refresh.
 * Painting draws background and borders here and leaves the inside to PaintContent of the derived
 * class, which can use DrawImage.
 */
#include "libs/html/boxes/CssBoxPicture.h"

#include <cmath>

#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/ImageLoadHandler.h"
#include "libs/html/layout/CssLayoutEngine.h"
#include "libs/html/painting/BordersDrawHandler.h"
#include "libs/html/painting/RenderUtils.h"
#include "libs/html/values/CssLength.h"

namespace Html {

CssBoxPicture::CssBoxPicture(Html::HtmlTag tag) : CssBox(std::move(tag)), imageWord(NewWord()) {}
CssBoxPicture::~CssBoxPicture() = default;

void CssBoxPicture::LoadImage(const std::string& src) {
    // The handler is stored before it starts, because the callback reads it and may run before
    // LoadImage returns.
    imageLoadHandler =
        std::make_unique<ImageLoadHandler>(*HtmlContainer(), [this](bool async) { OnLoadImageComplete(async); });
    imageLoadHandler->LoadImage(src, HtmlTag());
}

void CssBoxPicture::OnLoadImageComplete(bool async) {
    imageWord.SetImage(imageLoadHandler->Image());
    imageWord.SetImageRectangle(imageLoadHandler->Rectangle());
    loadingComplete = true;
    if (!Image()) OnFailed();
    // If the picture is there at once and late loading is avoided, no refresh is requested. A
    // failure needs a new layout, since it changes the content or the border.
    if (async || !HtmlContainer()->AvoidImagesLateLoading())
        HtmlContainer()->RequestRefresh(!Image() || IsLayoutRequired());
}

bool CssBoxPicture::IsLayoutRequired() const {
    const auto isFixed = [](const std::string& text) {
        const CssLength length(text);
        return length.Number() > 0 && length.Unit() == CssUnit::Pixels;
    };
    // With 100px by 50px the picture can't change the layout; with only one of them fixed, it can.
    return !isFixed(Width()) || !isFixed(Height());
}

void CssBoxPicture::MeasureWordsSize() {
    MeasureWordSpacing(MeasuredFont().GetWhitespaceWidth());
    CssLayoutEngine::MeasureImageSize(imageWord);
}

void CssBoxPicture::PaintImp(RGraphics& graphics) {
    const RPoint offset = ScrollOffset();
    RRect area = Rectangles().empty() ? RRect() : Rectangles().front().second;
    area.Offset(offset.x, offset.y);
    const bool clipped = RenderUtils::ClipGraphicsByOverflow(graphics, *this);
    PaintBackground(graphics, area, true);
    BordersDrawHandler::DrawBoxBorders(graphics, *this, area, true, true);

    RRect content = imageWord.Rectangle();
    content.Offset(offset.x, offset.y);
    const double above = ActualBorderTopWidth() + ActualPaddingTop();
    // The word's height includes border and padding. With 120 in total and 10 of them at each
    // edge, the content is 100 high and starts 10 lower.
    content.height -= above + ActualBorderBottomWidth() + ActualPaddingBottom();
    PaintContent(graphics, {std::floor(content.x), std::floor(content.y + above), content.width, content.height});
    if (clipped) graphics.PopClip();
}

bool CssBoxPicture::DrawImage(RGraphics& graphics, const RRect& area) {
    if (!Image()) return false;
    // Nothing to draw, but the image exists, so the caller mustn't show an icon instead.
    if (area.IsEmpty()) return true;
    const RRect& part = imageWord.ImageRectangle();
    if (part.IsEmpty()) {
        graphics.DrawImage(*Image(), area);
    } else {  // draws the whole image, and the clip rectangle hides all but the requested part
        // Scale from the part to the area. For a part of 100 by 100 at x = 200 and an area of 50
        // by 50, the scale is 0.5, and the image starts 100 to the left of the area.
        const double x = area.width / part.width, y = area.height / part.height;
        // Intersected with the current clip rectangle, so that nothing appears outside an
        // enclosing box.
        graphics.PushClip(RRect::Intersect(area, graphics.GetClip()));
        graphics.DrawImage(*Image(),
                           {area.x - part.x * x, area.y - part.y * y, Image()->Width() * x, Image()->Height() * y});
        graphics.PopClip();
    }
    if (!imageWord.Selected()) return true;
    const CssLineBox* line = DomUtils::GetCssLineBoxByWord(imageWord);
    // Drawn after the image, because the selection lies over it.
    graphics.DrawRectangle(GetSelectionBackBrush(true),
                           {imageWord.Left() + ScrollOffset().x, imageWord.Top() + ScrollOffset().y,
                            imageWord.Width() + 2, line ? line->LineHeight() : imageWord.Height()});
    return true;
}

}  // namespace Html
