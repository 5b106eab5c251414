/*
 * Measures a scroll area's content after a layout pass and requests that height, up to
 * largestHeight, through the entity's LayoutElement.
 */
#include "ui/framework/scroll/ScrollFitter.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<ScrollFitter> registered;
}

void ScrollFitter::OnLateFrame() {
    auto area = Get<Engine::ScrollArea>();
    if (!area || !area->Content()) return;
    Engine::LayOutNow(Owner());
    if (std::exchange(contentHeight, area->Content()->Height()) == contentHeight) return;
    auto& wish = Owner().GetOrAdd<Engine::LayoutElement>();
    wish.minHeight = wish.preferredHeight = std::min(contentHeight, largestHeight);
    wish.Changed();
    // In some scripts, such as Arabic, letters reach below the last line's area.
    constexpr float BelowLastLine = 12;
    // At a content height of 450 the mask reaches 12 units lower; at 900 it ends at the edge,
    // where scrolled content must be cut off.
    if (auto* mask = area->Viewport().Owner().Get<Engine::Mask>()) {
        mask->SetInsets({.bottom = contentHeight <= largestHeight ? -BelowLastLine : 0});
    }
}

}  // namespace Stratolance
