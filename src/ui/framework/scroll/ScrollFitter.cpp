#include "ui/framework/scroll/ScrollFitter.h"

#include "engine/ui/Layout.h"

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
}

}  // namespace Stratolance
