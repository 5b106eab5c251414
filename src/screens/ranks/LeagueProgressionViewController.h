#pragma once

#include "data/progress/LeagueCollection.h"
#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Shows how long the league's period still lasts, or that its results are being counted.
class TimeLeftSection final : public Engine::Component {
public:
    void Setup(Engine::DateTime periodEnd) { endDate = periodEnd; }
    /// False once the period is over.
    bool Running() const;

    void Describe(Engine::Fields& fields) override {
        fields("timeLeftText", timeLeftText)("waitingForResultObject", waitingForResultObject);
    }
    void OnFrame() override;

private:
    Engine::Ref<Engine::Text> timeLeftText;
    Engine::Ref<Engine::Entity> waitingForResultObject;
    Engine::DateTime endDate;
    /// Seconds that the text shows. Used to update the text only once per second.
    int64_t shownSeconds = -1;
};

/// Card of a league with the bonus for a victory in it.
class LeaguePanel final : public Engine::Component {
public:
    void Setup(const LeagueData& looks, int64_t winBonus, const std::string& divisionSprite, bool isPlayers);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> leagueName, leagueBaseCurrency;
    Engine::Ref<Engine::Image> leagueIcon, leagueDivisionIcon;
    Engine::Ref<Engine::Entity> selected;
};

class LeagueProgressionView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Ref<LeaguePanel> panelTemplate;
    Engine::Ref<Engine::Entity> panels;
    Engine::Ref<TimeLeftSection> timeLeftSection;
    Engine::Ref<Engine::Text> detailedRewardsText, totalMatchRewardText;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Popup with all leagues, the player's place among them, and what a victory earns the player.
class LeagueProgressionViewController final : public ViewControllerImplementation<LeagueProgressionView>,
                                              ScreenServices {
public:
    explicit LeagueProgressionViewController(const ScreenServices& services);

private:
    void Present() override;
};

}  // namespace Stratolance
