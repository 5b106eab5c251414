#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollArea.h"
#include "libs/html/adapters/RControl.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/ui/PageAdapter.h"

namespace Html {

/// Shows a page in the UI. The page is laid out when it changes or the view is resized. It can be scrolled with the
/// wheel, by touch, or by links to places in the page. The mouse selects text.
class PageView final : public Engine::Graphic,
                       public Engine::IPointerHover,
                       public Engine::IPointerPress,
                       public Engine::IPointerDrag,
                       public RControl {
public:
    PageView();
    ~PageView() override;

    /// Creates a view that fills the host.
    static PageView& Create(Engine::Entity& host);

    /// Size of a page's pixel in canvas units.
    static constexpr float Unit = 2;

    HtmlContainerInt& Container() { return container; }
    Engine::ScrollArea& Area() const { return *area; }
    /// Replaces the current page and scrolls to the beginning.
    void SetPage(std::unique_ptr<CssBox> root, std::shared_ptr<const CssData> styles);

    /// Size of the view in the page's pixels.
    RSize VisibleSize() const { return {GetRect().Size().x / Unit, GetRect().Size().y / Unit}; }
    /// Converts a point in the view to a point on the screen. `point` is in the page's pixels, from the upper left
    /// corner of the view.
    Engine::Vector2 ToScreen(RPoint point) const;

    void OnDraw(Engine::Brush& brush) override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    void OnPointerEnter(const Engine::PointerData& pointer) override;
    void OnPointerExit(const Engine::PointerData& pointer) override;
    void OnPointerDown(const Engine::PointerData& pointer) override;
    void OnPointerUp(const Engine::PointerData& pointer) override;
    bool WantsDrag(const Engine::PointerData& pointer) override;
    void OnBeginDrag(const Engine::PointerData& pointer) override;
    void OnDrag(const Engine::PointerData& pointer) override;

    bool LeftMouseButton() const override { return pressed && !rightPressed; }
    bool RightMouseButton() const override { return rightPressed; }
    RPoint MouseLocation() const override { return mouse; }
    double Now() const override;
    void SetCursorDefault() override;
    void SetCursorHand() override;
    void SetCursorIBeam() override;
    void Invalidate() override { Redraw(); }

    RPoint FromScreen(Engine::Vector2 point) const;
    void HandleKey(Engine::KeyEvent::Key key);
    void LayOut();
    void ScrollTo(RPoint place);

    PageAdapter adapter;
    HtmlContainerInt container;
    Engine::Ref<Engine::ScrollArea> area;
    Engine::Ref<Engine::Entity> links;
    std::optional<RColor> paper;
    bool layoutWanted = false;
    Engine::Vector2 laidOutFor, scrolled;
    bool hovered = false, pressed = false, rightPressed = false, selecting = false;
    RPoint mouse;
    double lastPress = -1;
    Engine::Subscription keys;
};

}  // namespace Html
