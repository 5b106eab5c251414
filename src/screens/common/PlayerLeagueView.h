#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// The player's league and division, and how long its period still lasts.
class PlayerLeagueView final : public Engine::Component {
public:
    void Setup(const std::string& leagueName, const Engine::Sprite& league, const Engine::Sprite& division,
               Engine::DateTime refreshTime);
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Image> leagueIcon, divisionIcon;
    Engine::Ref<Engine::Text> leagueNameText, timeLeftText;
    /// The smallest date until Setup.
    Engine::DateTime refreshesAt;
};

}  // namespace Stratolance
