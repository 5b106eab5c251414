#pragma once

#include <functional>

#include "engine/ui/text/Text.h"
#include "platform/api/ServiceOptions.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/popups/page/PopupConfig.h"

namespace Harrowen::Platform::Popups {

/// Builds what a popup's page shows, on a canvas over everything else that outlives the scenes. Main thread only.
class NativePopupRenderer {
public:
    /// Of every page's canvas. What must be seen above pages has a higher one.
    static constexpr int SortingOrder = 32767;
    /// Gets the link that was touched.
    using ClickHandler = std::function<void(const std::string& link)>;
    using CustomRenderers = std::map<std::string, std::shared_ptr<ICustomObjectRenderer>>;

    /// The fonts are file names by the families of pages; a family without one has that of "default".
    NativePopupRenderer(PlatformLogger logger, std::map<std::string, std::string> fonts, CustomRenderers renderers)
        : logger(std::move(logger)), fonts(std::move(fonts)), customRenderers(std::move(renderers)) {}

    /// The page's root, switched off. A page keeps its size whatever becomes of the screen, and is always seen whole.
    Engine::Entity& RenderPopup(const PopupConfig& popup, Engine::Vector2 size, const ClickHandler& onClick) const;

private:
    /// One page in the making.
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
