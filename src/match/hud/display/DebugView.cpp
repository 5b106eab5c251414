/*
 * Writes titled numbers into a column of labels, refreshed each frame by a routine that runs from
 * Present to Dismiss.
 */
#include "match/hud/display/DebugView.h"

#include "engine/base/Format.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<DebugView> registered;

void DebugView::Describe(Engine::Fields& fields) {
    fields("viewContainer", viewContainer)("verticalLayoutContainer", verticalLayoutContainer);
    fields("originalLabel", originalLabel);
}

void DebugView::UpdateValues(const std::vector<DebugValue>& values) {
    // Labels are only added, not removed. After a shorter list, the surplus ones are deactivated
    // below and kept for later.
    while (labels.size() < values.size()) {
        labels.emplace_back(originalLabel->Owner().Clone(verticalLayoutContainer.Get()).Get<Engine::Text>());
    }
    for (size_t i = 0; i < labels.size(); ++i) {
        labels[i]->Owner().SetActive(i < values.size());
        if (i < values.size()) labels[i]->SetText(Engine::Format("{0} = {1:0.00}", values[i].title, values[i].Value()));
    }
}

void DebugViewController::Present() {
    refreshing = view->StartRoutine(Refresh());
}

Engine::Routine DebugViewController::Refresh() {
    // Has no end of its own; Dismiss stops it through the handle.
    for (;; co_await Engine::NextFrame()) {
        // While the list is hidden, the getters aren't called.
        if (view->IsVisible()) view->UpdateValues(debugValues);
    }
}

}  // namespace Stratolance::Match
