#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"

namespace Stratolance::Match {

/// Title and skip button of a cutscene.
class CutsceneView final : public RegularView {
public:
    /// Contains the title and its dark background.
    Engine::Ref<Engine::RectTransform> title;
    Engine::Ref<Engine::Text> gameModeText;
    Engine::Ref<Engine::Button> skipButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override {
        fields("title", title)("gameModeText", gameModeText)("skipButton", skipButton);
    }
};

}  // namespace Stratolance::Match
