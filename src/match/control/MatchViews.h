#pragma once

#include <string>
#include <vector>

#include "data/match/Team.h"
#include "engine/world/Task.h"
#include "match/jets/player/PlayerDisplay.h"
#include "match/jets/state/Damage.h"

namespace Stratolance {
class ConsumableDisplayInfo;
}

/// Interfaces through which a match in the player's game updates the screens. Their default functions do nothing, so a
/// match without screens uses them unchanged. Images are given by name; an empty name means no image.
namespace Stratolance::Match {

class GameplayShipsController;
class JetSystemsController;
class MatchReferee;
struct MatchData;

/// The player's head-up display.
class IPlayerHud : public IPlayerDisplay {
public:
    void SetBlind(bool blind) override { (void)blind; }
    virtual void SetHudAndSubviewsActive(bool visible) { (void)visible; }
    // The overlay fades in or out over `duration` seconds
    virtual void ShowBlackOverlay(float duration) { (void)duration; }
    virtual void HideBlackOverlay(float duration) { (void)duration; }

    /// Shows the selected missile slot.
    virtual void RefreshMissile() {}
    virtual void SetupAvailableEnhancements() {}
    virtual void HideEnhancementsMenuButton() {}
    virtual void SetFlareAmount(int amount) { (void)amount; }
    virtual void SetFlareIcon(const std::string& icon) { (void)icon; }
    virtual void HideFlareButton() {}
    virtual void ResetInputs() {}

    virtual void SetObjectiveContainer(bool enabled, const std::string& textKey, const std::string& image) {
        (void)enabled, (void)textKey, (void)image;
    }
    /// Shows the round trip to the match server in milliseconds, the number of corrections of the player's jet, and the
    /// number of recent ones.
    virtual void UpdateNetworkData(int rtt, int rollbacks, int recentRollbacks) {
        (void)rtt, (void)rollbacks, (void)recentRollbacks;
    }
};

/// The kill feed: lists who destroyed whom.
class IDeathLog {
public:
    struct Player {
        std::string name;
        Team team = Team::None;
    };
    virtual ~IDeathLog() = default;
    /// cause is null if the target caused its own destruction.
    virtual void AppendLog(const Player* cause, const Player& target, DamageType damageType) {
        (void)cause, (void)target, (void)damageType;
    }
};

class IScoreTable {
public:
    virtual ~IScoreTable() = default;
    virtual void SetPlayerQuitMatch(int jetIndex) { (void)jetIndex; }
};

/// The bar that shows the score and the remaining time.
class IShipProgression {
public:
    virtual ~IShipProgression() = default;
    virtual void AddPlayer(const std::string& flag, bool isAlly) { (void)flag, (void)isAlly; }
    virtual void SetPlayersPerTeam(int count) { (void)count; }
    virtual void SetStartingEta(float seconds) { (void)seconds; }
    virtual void Setup(Team localPlayerTeam, const GameplayShipsController& ships,
                       const std::vector<JetSystemsController*>& jets, const MatchData& matchData,
                       MatchReferee& matchReferee) {
        (void)localPlayerTeam, (void)ships, (void)jets, (void)matchData, (void)matchReferee;
    }
    /// Called every frame with the remaining seconds, which are negative in overtime.
    virtual void SetTimer(float eta, bool infinite) { (void)eta, (void)infinite; }
    virtual void OnJetDisabled(int jetIndex, Team team, bool willRespawn) {
        (void)jetIndex, (void)team, (void)willRespawn;
    }
    virtual void OnJetRespawn(int jetIndex, Team team) { (void)jetIndex, (void)team; }
};

/// Screen that covers the scene until the match begins. Shows the players and the time until the start.
class ITimerView {
public:
    struct PlayerInfo {
        bool isPlayer = false;
        std::string name, clanTag;
        bool hasDivAduz = false;
        std::string flag;
        Team team = Team::None;
        std::string rankTitle, rankIcon;
        std::string jet, jetName;
        std::vector<const ConsumableDisplayInfo*> missileSlots;
        std::string paintJob, decal1, decal2;
    };

    virtual ~ITimerView() = default;
    virtual void SetMatchInfo(const std::string& gamemodeKey, const std::string& environmentKey, Team team,
                              bool isOnline, const std::vector<std::string>& liveEvents) {
        (void)gamemodeKey, (void)environmentKey, (void)team, (void)isOnline, (void)liveEvents;
    }
    virtual void AddPlayer(const PlayerInfo& player) { (void)player; }
    virtual void ShowMatchInfo() {}
    /// Completes at the start of the match, with the start time. Times are Unix milliseconds on the local clock. If the
    /// player has to read an explanation first, it completes later, with the actual start time.
    virtual Engine::Task<int64_t> CountDown(int64_t startTime) { co_return startTime; }
    virtual void Hide() {}
};

/// The views of one match.
struct MatchViews {
    /// Creates views that do nothing, for matches without screens.
    MatchViews();

    IPlayerHud* hud;
    IDeathLog* deathLog;
    IScoreTable* scoreTable;
    IShipProgression* shipProgression;
    ITimerView* timer;
};

namespace Detail {
/// Views that do nothing. All matches share them, because they have no state.
template <class View>
inline View nothing;
}  // namespace Detail

inline MatchViews::MatchViews()
    : hud(&Detail::nothing<IPlayerHud>),
      deathLog(&Detail::nothing<IDeathLog>),
      scoreTable(&Detail::nothing<IScoreTable>),
      shipProgression(&Detail::nothing<IShipProgression>),
      timer(&Detail::nothing<ITimerView>) {}

}  // namespace Stratolance::Match
