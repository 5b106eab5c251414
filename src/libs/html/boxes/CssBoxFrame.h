#pragma once

#include "libs/html/boxes/CssBoxPicture.h"

namespace Html {

/// Placeholder for an iframe, whose page is never loaded. For videos of two known services it shows the title and a
/// preview image, and links to the video's page. Other iframes are shown as an empty frame.
class CssBoxFrame final : public CssBoxPicture {
public:
    explicit CssBoxFrame(Html::HtmlTag tag);

    bool IsVideo() const { return service != nullptr; }
    bool IsClickable() const override { return true; }
    /// Returns the address of the video's page if it is known, otherwise the iframe's address.
    const std::string& HrefLink() const override { return videoLinkUrl.empty() ? Src() : videoLinkUrl; }

private:
    struct Service;
    static const Service Services[2];

    void MeasureWordsSize() override;
    void PaintImp(RGraphics& graphics) override;
    void PaintContent(RGraphics& graphics, const RRect& area) override;
    void DrawTitle(RGraphics& graphics, const RRect& area);
    void DrawPlay(RGraphics& graphics, const RRect& area);

    void LoadVideoData();
    void OnVideoData(int status, const std::string& text);
    void ReadFirstService(const std::string& text);
    void ReadSecondService(const std::string& text);
    /// Sets the size if the page doesn't specify one.
    void SetDefaultSize(const char* width, const char* height);

    const Service* service = nullptr;
    bool dataRequested = false;
    std::string videoTitle, videoImageUrl, videoLinkUrl;
};

}  // namespace Html
