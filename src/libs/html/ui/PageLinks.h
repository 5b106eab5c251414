#pragma once

#include "engine/ui/Control.h"
#include "libs/html/ui/PageView.h"

namespace Html {

/// Lies unseen on a link, so that players without a pointer find it among the buttons. Whatever a pointer does to it
/// goes to the page.
class PageLink final : public Engine::Control, public Engine::IPointerDrag {
public:
    /// One for each link of the page, in an object that has to be scrolled with it.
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
