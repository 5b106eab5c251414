#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

struct OptionsWidgetData {
    std::vector<std::string> optionTitles;
    /// Goes on with the first one after the last.
    bool isCyclic = false;
    /// The player has chosen the option of that index.
    std::function<void(int)> onChooseOption;
};

/// One of several texts, chosen by an arrow on either side.
class OptionsWidget final : public Engine::Component {
public:
    void SetupWithData(OptionsWidgetData widgetData, int selectedIdx);
    int SelectedIndex() const { return idx; }
    /// Nothing happens when there is no such option.
    void SetSelectedIndex(int index);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    void Step(int by);
    void Redraw();

    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<Engine::Button> previousButton, nextButton;
    OptionsWidgetData data;
    int idx = 0;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
