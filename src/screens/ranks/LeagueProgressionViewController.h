#pragma once

#include "data/progress/LeagueCollection.h"
#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// How long the league's period still lasts, or that its results are being counted.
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
    /// What the text says; it is written anew once a second only.
    int64_t shownSeconds = -1;
};

/// A league of the ladder and what a victory earns there.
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

/// All leagues, where the player stands among them, and what a victory earns him.
class LeagueProgressionViewController final : public ViewControllerImplementation<LeagueProgressionView>,
                                              ScreenServices {
public:
    explicit LeagueProgressionViewController(const ScreenServices& services);

private:
    void Present() override;
};

}  // namespace Stratolance
