#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

struct OptionsWidgetData {
    std::vector<std::string> optionTitles;
    /// True if the first option follows the last one.
    bool isCyclic = false;
    /// Called with the index of the option that the player has chosen.
    std::function<void(int)> onChooseOption;
};

/// Lets the player choose one of several texts with an arrow button on each side.
class OptionsWidget final : public Engine::Component {
public:
    void SetupWithData(OptionsWidgetData widgetData, int selectedIdx);
    int SelectedIndex() const { return idx; }
    /// Does nothing if there is no such option.
    void SetSelectedIndex(int index);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void Step(int by);
    void Redraw();

    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<Engine::Button> previousButton, nextButton;
    OptionsWidgetData data;
    int idx = 0;
};

}  // namespace Stratolance
