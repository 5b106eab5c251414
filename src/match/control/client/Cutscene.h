#pragma once

#include <array>
#include <string>

#include "data/match/Team.h"
#include "engine/base/Event.h"
#include "engine/world/Task.h"
#include "match/control/records/MatchData.h"

namespace Stratolance::Match {

class JetSystemsController;
class Ship;

/// A cutscene before or after a match. Implemented by a component of the cutscene's template.
class ICutscene {
public:
    struct Cast {
        std::string gamemodeKey;
        /// Localization key of the title. If it is empty, the game mode's name is shown.
        std::string titleKey;
        MatchType matchType = MatchType::Offline;
        /// The team that the cutscene shows.
        Team team = Team::None;
        // The jets and ships to show; null leaves a place empty. The first jet is the player's own, or the best
        // winner's after the match.
        std::array<const JetSystemsController*, 3> jets{}, opponents{};
        std::array<const Ship*, 3> ships{};
        bool isStartCutscene = true;
    };

    /// Raised when the cutscene shows the best player ("ShowMvp") or the best three ("ShowOstrel").
    Engine::Event<const std::string&> OnSignal;

    virtual ~ICutscene() = default;
    /// Takes over the player's camera and disables the controls.
    virtual void SetupCinematic(const Cast& cast) = 0;
    /// Chooses between the sounds for a victory and for a defeat.
    virtual void SetupAudioEvent(bool playWinVo) = 0;
    /// Completes when the cutscene is over or was skipped. The last image stays visible.
    virtual Engine::Task<> Perform() = 0;
    /// Returns the camera to the player.
    virtual void FinishCinematic() = 0;
};

}  // namespace Stratolance::Match
