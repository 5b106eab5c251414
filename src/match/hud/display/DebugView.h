#pragma once

#include <functional>

#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// A number that developers want to watch.
struct DebugValue {
    std::string title;
    std::function<float()> getter;

    float Value() const { return getter(); }
};

/// Lists such numbers, a line for each.
class DebugView final : public RegularView {
public:
    DebugView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    void SetVisible(bool visible) { viewContainer->SetActive(visible); }
    bool IsVisible() const { return viewContainer->ActiveSelf(); }
    void UpdateValues(const std::vector<DebugValue>& values);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> viewContainer, verticalLayoutContainer;
    /// Copied for each line.
    Engine::Ref<Engine::Text> originalLabel;
    std::vector<Engine::Ref<Engine::Text>> labels;
};

/// Reads its values every frame while they can be seen.
class DebugViewController final : public ViewControllerImplementation<DebugView> {
public:
    void SetDebugValues(std::vector<DebugValue> values) { debugValues = std::move(values); }
    void Present() override;
    void Dismiss() override { refreshing.Stop(); }

private:
    Engine::Routine Refresh();

    std::vector<DebugValue> debugValues;
    Engine::RoutineHandle refreshing;
};

}  // namespace Stratolance::Match
