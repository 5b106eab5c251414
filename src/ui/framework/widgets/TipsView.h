#pragma once

#include "engine/ui/text/Text.h"

namespace Stratolance {

class TipsCollection;

/// Shows a tip to players who are waiting, and the next one after some seconds.
class TipsView final : public Engine::Component {
public:
    /// tips must outlive the view.
    void SetTips(TipsCollection& tips);

    void OnEnable() override;
    void Describe(Engine::Fields& fields) override { fields("tipText", tipText)("timeToNextTip", timeToNextTip); }

private:
    Engine::Routine ChangeTips();

    Engine::Ref<Engine::Text> tipText;
    float timeToNextTip = 5;
    TipsCollection* tipsCollection = nullptr;
    Engine::RoutineHandle changing;
};

}  // namespace Stratolance
