#pragma once

#include "screens/ranks/LeagueProgressionViewController.h"

namespace Stratolance {

/// Above the league's board: which league it is, what a victory earns there, and when the places count.
class LeagueInfoPanel final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> leagueInfoButton, leagueResultsButton;

    void Setup(const League& currentLeague, const Engine::Sprite& league, const Engine::Sprite& division,
               Engine::DateTime periodEnd, int64_t matchBonus);
    void Describe(Engine::Fields& fields) override;
    /// The results are asked for once the period is over.
    void OnFrame() override { leagueResultsButton->Owner().SetActive(!timeLeftSection->Running()); }

private:
    Engine::Ref<TimeLeftSection> timeLeftSection;
    Engine::Ref<Engine::Text> rewardsText;
    Engine::Ref<Engine::Image> leagueIcon, divisionIcon;
};

}  // namespace Stratolance
