#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"

namespace Stratolance::Match {

/// Title and skip button of a cutscene.
class CutsceneView final : public RegularView {
public:
    Engine::Ref<Engine::Text> gameModeText;
    Engine::Ref<Engine::Button> skipButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override { fields("gameModeText", gameModeText)("skipButton", skipButton); }
};

}  // namespace Stratolance::Match
