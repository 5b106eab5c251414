#pragma once

#include <functional>

#include "engine/ui/text/Text.h"
#include "platform/api/ServiceOptions.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/popups/page/PopupConfig.h"

namespace Harrowen::Platform::Popups {

/// Creates the entities that a popup's page consists of, on a canvas above everything else. They survive changes of the
/// scene. Main thread only.
class NativePopupRenderer {
public:
    /// Sorting order of the canvas of every page. Anything that must appear above pages needs a higher order.
    static constexpr int SortingOrder = 32767;
    /// Called with the link that the player has tapped.
    using ClickHandler = std::function<void(const std::string& link)>;
    using CustomRenderers = std::map<std::string, std::shared_ptr<ICustomObjectRenderer>>;

    /// `fonts` maps the font families of pages to font files. Families that it doesn't contain use the file for
    /// "default".
    NativePopupRenderer(PlatformLogger logger, std::map<std::string, std::string> fonts, CustomRenderers renderers)
        : logger(std::move(logger)), fonts(std::move(fonts)), customRenderers(std::move(renderers)) {}

    /// Returns the root entity of the page, which is inactive at first. If the screen's size changes, the page is
    /// scaled so that all of it stays visible.
    Engine::Entity& RenderPopup(const PopupConfig& popup, Engine::Vector2 size, const ClickHandler& onClick) const;

private:
    /// Data that is needed only while a page is created.
    struct Page;
    void Render(const ObjectConfig& object, Engine::Entity& parent, Engine::Vector2 parentSize, Page& page) const;
    void AddComponent(const ComponentConfig& component, Engine::Entity& entity, Page& page) const;
    void AddTimer(const TimerConfig& timer, Engine::Entity& parent) const;
    Engine::Text& AddText(const LabelConfig& label, Engine::Entity& entity) const;
    void AddPicture(const ImageConfig& image, Engine::Entity& entity, Page& page) const;
    void AddButton(const ButtonConfig& button, Engine::Entity& entity, const Page& page) const;
    void AddVideo(const VideoConfig& video, Engine::Entity& parent) const;
    void AddCustom(const CustomConfig& custom, Engine::Entity& entity) const;
    Engine::Side AnchorOf(const LabelConfig& label) const;
    std::shared_ptr<Engine::Font> FontOf(const std::string& family) const;

    const PlatformLogger logger;
    const std::map<std::string, std::string> fonts;
    const CustomRenderers customRenderers;
};

}  // namespace Harrowen::Platform::Popups
