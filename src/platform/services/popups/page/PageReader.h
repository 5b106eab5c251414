#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/popups/page/PopupConfig.h"

namespace Html {
class CssBox;
}

namespace Harrowen::Platform::Popups {

/// Turns the text of a popup's page into what its renderer builds. It knows a small part of HTML: everything has its
/// place in its parent, nothing flows. Any thread may use it.
class PageReader {
public:
    /// The size is what the page fills; wider than high, it is a landscape page.
    PageReader(PlatformLogger logger, Engine::Vector2 size, int closeBlockTimeInSeconds)
        : logger(std::move(logger)), size(size), closeBlockTime(closeBlockTimeInSeconds) {}

    /// Throws std::runtime_error or std::invalid_argument for a page that can't be shown.
    void ParseHtml(std::string page);

    PopupConfig Config;
    /// In the order in which texts ask for them.
    std::vector<std::string> RequiredFonts;

private:
    void Read(Html::CssBox& box, ObjectConfig* parent);
    /// Null for elements that show nothing; what is in them then stands by itself.
    ObjectConfig* ReadElement(Html::CssBox& box, ObjectConfig* parent);
    ObjectConfig* ReadText(Html::CssBox& box, ObjectConfig* parent);
    void ReadPlace(const Html::CssBox& box, ObjectConfig& object) const;
    void PlaceByEdges(const Html::CssBox& box, ObjectConfig& object) const;
    void KeepInParent(ObjectConfig& object) const;
    void ReadComponents(Html::CssBox& box, ObjectConfig& object) const;
    void ReadImage(const Html::CssBox& box, ObjectConfig& object) const;
    bool IsLandscape() const { return size.x > size.y; }

    const PlatformLogger logger;
    const Engine::Vector2 size;
    const int closeBlockTime;
    bool hasBody = false;
};

}  // namespace Harrowen::Platform::Popups
