#pragma once

#include "screens/ranks/LeagueProgressionViewController.h"

namespace Stratolance {

/// Panel above a league's board: the league, what a victory earns in it, and the time left in the period.
class LeagueInfoPanel final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> leagueInfoButton, leagueResultsButton;

    void Setup(const League& currentLeague, const Engine::Sprite& league, const Engine::Sprite& division,
               Engine::DateTime periodEnd, int64_t matchBonus);
    void Describe(Engine::Fields& fields) override;
    /// Results can only be requested once the period is over.
    void OnFrame() override { leagueResultsButton->Owner().SetActive(!timeLeftSection->Running()); }

private:
    Engine::Ref<TimeLeftSection> timeLeftSection;
    Engine::Ref<Engine::Text> rewardsText;
    Engine::Ref<Engine::Image> leagueIcon, divisionIcon;
};

}  // namespace Stratolance
