#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/popups/page/PopupConfig.h"

namespace Html {
class CssBox;
}

namespace Harrowen::Platform::Popups {

/// Converts the HTML of a popup's page into a PopupConfig for the renderer. Supports only a small part of HTML: each
/// element has a fixed place in its parent, and text doesn't flow. Any thread may use it.
class PageReader {
public:
    /// `size` is the area that the page fills. If it is wider than it is tall, the page's landscape styles are used.
    PageReader(PlatformLogger logger, Engine::Vector2 size, int closeBlockTimeInSeconds)
        : logger(std::move(logger)), size(size), closeBlockTime(closeBlockTimeInSeconds) {}

    /// Throws std::runtime_error or std::invalid_argument if the page can't be shown.
    void ParseHtml(std::string page);

    PopupConfig Config;
    /// Font families of the page's texts, in order of their first use.
    std::vector<std::string> RequiredFonts;

private:
    void Read(Html::CssBox& box, ObjectConfig* parent);
    /// Null if the element itself shows nothing. Its children are then placed on the page instead of in a parent.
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
