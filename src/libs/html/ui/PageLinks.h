#pragma once

#include "engine/ui/Control.h"
#include "libs/html/ui/PageView.h"

namespace Html {

/// An invisible control on top of a link, so that players can select links with a gamepad or keyboard. It passes
/// pointer events on to the page.
class PageLink final : public Engine::Control, public Engine::IPointerDrag {
public:
    /// Creates a control for each link in the page. The returned entity must be scrolled with the page.
    static Engine::Entity& CreateAll(PageView& view);

    void MakeParts() override;
    void OnPointerDown(const Engine::PointerData& pointer) override { Press().OnPointerDown(pointer); }
    void OnPointerUp(const Engine::PointerData& pointer) override { Press().OnPointerUp(pointer); }
    bool WantsDrag(const Engine::PointerData& pointer) override { return Drag().WantsDrag(pointer); }
    void OnBeginDrag(const Engine::PointerData& pointer) override { Drag().OnBeginDrag(pointer); }
    void OnDrag(const Engine::PointerData& pointer) override { Drag().OnDrag(pointer); }

private:
    void ShowState() override {}
    PageView& Page() const { return *Owner().GetInParents<PageView>(); }
    Engine::IPointerPress& Press() const { return Page(); }
    Engine::IPointerDrag& Drag() const { return Page(); }
};

}  // namespace Html
