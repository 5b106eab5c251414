#pragma once

#include "data/progress/LeagueCollection.h"
#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Card of a league with its division.
class LeagueCard final : public Engine::Component {
public:
    void Setup(const League& league, const LeagueCollection& looks);
    void Describe(Engine::Fields& fields) override {
        fields("leagueImage", leagueImage)("divisionImage", divisionImage)("leagueTitle", leagueTitle);
    }

private:
    Engine::Ref<Engine::Image> leagueImage, divisionImage;
    Engine::Ref<Engine::Text> leagueTitle;
};

class LeagueChangeView final : public RegularView {
public:
    enum class PromotionStatus { PROMOTED, DEMOTED, UNCHANGED };

    /// Raised when the player taps the screen. Taps are ignored until the player has had time to see the result.
    Engine::Event<> OnScreenTap;
    Engine::Ref<Engine::Button> backdrop;

    void Setup(const League& previous, const League& current, const LeagueCollection& looks);
    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

private:
    Engine::Routine AcceptTaps();
    void Animate();

    Engine::Ref<LeagueCard> previousLeague, currentLeague;
    Engine::Ref<Engine::Text> previousReward, currentReward, infoText, continueText;
    Engine::Ref<Engine::Image> rays;
    PromotionStatus status = PromotionStatus::UNCHANGED;
    Engine::Subscription click;
};

/// Popup at the end of a league period. Tells the player which league they are in now, and what they have earned.
class LeagueChangeViewController final : public ViewControllerImplementation<LeagueChangeView>, ScreenServices {
public:
    explicit LeagueChangeViewController(const ScreenServices& services);

private:
    void Present() override;
    void Dismiss() override;
    void Back() override {
        if (view->backdrop->Interactable()) view->OnScreenTap();
    }
    void HandleTap();
    Engine::Routine CloseAfterRewards();
};

}  // namespace Stratolance
