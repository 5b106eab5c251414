#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"

namespace Stratolance {

/// How long something takes or lasts, and beside it how long for members of the ace club. What counts for the player is
/// bright, the other one dimmed.
class DivAduzTimeView final : public Engine::Component {
public:
    /// Asks what the club is.
    Engine::Ref<Engine::Button> divAduzButton;

    /// Without a club, there is one time.
    void Show(Engine::TimeSpan time, Engine::TimeSpan withDivAduz, bool hasDivAduz, bool divAduzEnabled);
    void Hide() { Owner().SetActive(false); }

    void Describe(Engine::Fields& fields) override {
        fields("timeText", timeText)("divAduzTimeText", divAduzTimeText)("divAduzButton", divAduzButton);
    }

private:
    Engine::Ref<Engine::Text> timeText, divAduzTimeText;
};

}  // namespace Stratolance
