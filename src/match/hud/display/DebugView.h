#pragma once

#include <functional>

#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// A number that developers want to watch, with its title.
struct DebugValue {
    std::string title;
    std::function<float()> getter;

    float Value() const { return getter(); }
};

/// Lists debug values, one per line.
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
    /// Template that is cloned for each line.
    Engine::Ref<Engine::Text> originalLabel;
    std::vector<Engine::Ref<Engine::Text>> labels;
};

/// Updates the debug values every frame while they are visible.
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
