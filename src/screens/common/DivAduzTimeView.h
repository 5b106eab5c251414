#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"

namespace Stratolance {

/// Shows a duration, and the duration for members of the ace club (players with the DivAduz pass). The duration that
/// applies to the player is bright, the other is dimmed.
class DivAduzTimeView final : public Engine::Component {
public:
    /// Opens an explanation of the ace club.
    Engine::Ref<Engine::Button> divAduzButton;

    /// Shows only the normal time if divAduzEnabled is false. If label isn't empty, it is shown instead
    /// of the normal time.
    void Show(Engine::TimeSpan time, Engine::TimeSpan withDivAduz, bool hasDivAduz, bool divAduzEnabled,
              const std::string& label = "");
    void Hide() { Owner().SetActive(false); }

    void Describe(Engine::Fields& fields) override {
        fields("timeText", timeText)("divAduzTimeText", divAduzTimeText)("divAduzButton", divAduzButton);
    }

private:
    Engine::Ref<Engine::Text> timeText, divAduzTimeText;
};

}  // namespace Stratolance
