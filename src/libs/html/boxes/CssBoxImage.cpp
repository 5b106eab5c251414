/*
 * Loads the picture of an image element and decides what appears in its place. Loading starts at
 * the first measuring if the container avoids late loading, otherwise at the first painting. If it
 * fails and AddReplacement has made a box before, that box gets the alternative text, while this
 * one shrinks to nothing and paints nothing.
 */
#include "libs/html/boxes/CssBoxImage.h"

#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/ImageLoadHandler.h"
#include "libs/html/painting/RenderUtils.h"
#include "libs/html/parsing/Characters.h"
#include "libs/html/parsing/HtmlUtils.h"

namespace Html {

void CssBoxImage::MeasureWordsSize() {
    if (!IsLoading() && HtmlContainer()->AvoidImagesLateLoading()) LoadImage(Source());
    CssBoxPicture::MeasureWordsSize();
    if (!isReplaced) return;
    ImageWord().SetWidth(0);
    ImageWord().SetHeight(0);
}

void CssBoxImage::AddReplacement() {
    if (!Trimmed(GetAttribute("alt")).empty()) replacement = &CssBox::CreateBox(*ParentBox());
}

void CssBoxImage::OnFailed() {
    if (!replacement) return CssBoxPicture::OnFailed();
    isReplaced = true;
    replacement->SetText(SubString(HtmlUtils::EncodeHtml(GetAttribute("alt"))));
    replacement->ParseToWords();
}

void CssBoxImage::PaintImp(RGraphics& graphics) {
    // The load handler is kept when loading ends, so IsLoading stays true and repainting doesn't
    // request the picture again.
    if (!IsLoading()) LoadImage(Source());
    if (!isReplaced) CssBoxPicture::PaintImp(graphics);
}

void CssBoxImage::PaintContent(RGraphics& graphics, const RRect& area) {
    constexpr double Smallest = 19;
    if (DrawImage(graphics, area)) return;
    if (!LoadingComplete()) {
        RenderUtils::DrawImageLoadingIcon(graphics, *HtmlContainer(), area);
    } else if (area.width > Smallest && area.height > Smallest) {
        RenderUtils::DrawImageErrorIcon(graphics, *HtmlContainer(), area);
    }
}

}  // namespace Html
