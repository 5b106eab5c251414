/*
 * Declares the popup that lists arena opponents and the controller that fills it. The view only
 * holds references to its widgets, while the controller creates the rows, listens to them and
 * sends the challenge.
 */
#pragma once

#include "screens/arena/ArenaPlayerRows.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class ArenaChallengeLineupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Ref<Engine::Entity> rowsContainer;
    // Copied into rowsContainer once for each opponent.
    Engine::Ref<ArenaLineupEntry> rowTemplate;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        // Both close the popup when clicked; the controller connects them in Present.
        fields("closeButton", closeButton)("backdrop", backdrop);
        fields("rowsContainer", rowsContainer)("rowTemplate", rowTemplate);
    }
};

/// Lists the opponents whom the player may challenge now.
class ArenaChallengeLineupViewController final : public ViewControllerImplementation<ArenaChallengeLineupView>,
                                                 ScreenServices {
public:
    explicit ArenaChallengeLineupViewController(const ScreenServices& services) : ScreenServices(services) {
        SoundsAtClick = true;
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;
    void CreateArenaLineUps();
    void HandleChallenge(const ArenaPlayerEntry& opponent);

    // Returns 0 if the arena's data isn't cached.
    int64_t SquadPower() const;
};

}  // namespace Stratolance
