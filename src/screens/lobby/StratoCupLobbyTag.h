/*
 * Switches a lobby label between two looks, with one of two backgrounds active and the text color
 * following the same flag.
 */
#pragma once

#include "core/utilities/ColorUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Shows in the lobby, during a Strato Cup, whether the chosen mode scores for it.
class StratoCupLobbyTag final : public Engine::Component {
public:
    static constexpr std::string_view ActiveTextHex = "#87E7FF", InactiveTextHex = "#8C8C8C";

    // Sets both backgrounds and the color on each call, so a change of mode needs no reset first.
    // If showTag is false, the look is still updated, but the whole entity is inactive.
    void Setup(bool showTag, bool gameModeScoresInStratoCup) {
        Owner().SetActive(showTag);
        activeBackground->SetActive(gameModeScoresInStratoCup);
        inactiveBackground->SetActive(!gameModeScoresInStratoCup);
        text->SetColor(ColorUtils::ToColor(gameModeScoresInStratoCup ? ActiveTextHex : InactiveTextHex));
    }

    void Describe(Engine::Fields& fields) override {
        fields("activeBackground", activeBackground)("inactiveBackground", inactiveBackground)("text", text);
    }

private:
    Engine::Ref<Engine::Entity> activeBackground, inactiveBackground;
    Engine::Ref<Engine::Text> text;
};

}  // namespace Stratolance
