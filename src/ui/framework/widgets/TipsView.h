#pragma once

#include "engine/ui/text/Text.h"

namespace Stratolance {

class TipsCollection;

/// A hint for players who wait, and after a while the next one.
class TipsView final : public Engine::Component {
public:
    /// The collection outlives it.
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
