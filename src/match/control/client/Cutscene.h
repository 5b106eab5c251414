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

/// A film before or after a match: a component of a template that is made for one showing.
class ICutscene {
public:
    struct Cast {
        std::string gamemodeKey;
        /// Of its title; empty for the game mode's name.
        std::string titleKey;
        MatchType matchType = MatchType::Offline;
        /// Whose film it is.
        Team team = Team::None;
        // Null leaves a place empty. The first of the jets is the player's, or the best winner's.
        std::array<const JetSystemsController*, 3> jets{}, opponents{};
        std::array<const Ship*, 3> ships{};
        bool isStartCutscene = true;
    };

    /// What its timeline tells: "ShowMvp" and "ShowOstrel".
    Engine::Event<const std::string&> OnSignal;

    virtual ~ICutscene() = default;
    /// Takes the player's camera and controls away.
    virtual void SetupCinematic(const Cast& cast) = 0;
    /// Whether it sounds like a victory.
    virtual void SetupAudioEvent(bool playWinVo) = 0;
    /// Completes when it is over, or skipped. The last picture stays.
    virtual Engine::Task<> Perform() = 0;
    /// Gives the camera back.
    virtual void FinishCinematic() = 0;
};

}  // namespace Stratolance::Match
