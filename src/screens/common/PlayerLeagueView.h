#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Shows the player's league and division, and the time left in the league's current period.
class PlayerLeagueView final : public Engine::Component {
public:
    void Setup(const std::string& leagueName, const Engine::Sprite& league, const Engine::Sprite& division,
               Engine::DateTime refreshTime);
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Image> leagueIcon, divisionIcon;
    Engine::Ref<Engine::Text> leagueNameText, timeLeftText;
    /// End of the league's current period. The smallest DateTime until Setup is called.
    Engine::DateTime refreshesAt;
};

}  // namespace Stratolance
