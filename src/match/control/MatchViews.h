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

/// What the client's match tells the screens. Each interface does nothing by itself, which is what a match without
/// screens uses. Pictures are names, empty for none.
namespace Stratolance::Match {

class GameplayShipsController;
class JetSystemsController;
class MatchReferee;
struct MatchData;

/// Everything that the pilot has in front of him.
class IPlayerHud : public IPlayerDisplay {
public:
    void SetBlind(bool blind) override { (void)blind; }
    virtual void SetHudAndSubviewsActive(bool visible) { (void)visible; }
    // In so many seconds
    virtual void ShowBlackOverlay(float duration) { (void)duration; }
    virtual void HideBlackOverlay(float duration) { (void)duration; }

    /// The slot that is chosen now.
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
    /// Milliseconds to the match server and back; corrections of the own jet, and those of late.
    virtual void UpdateNetworkData(int rtt, int rollbacks, int recentRollbacks) {
        (void)rtt, (void)rollbacks, (void)recentRollbacks;
    }
};

/// The kill feed.
class IDeathLog {
public:
    struct Player {
        std::string name;
        Team team = Team::None;
    };
    virtual ~IDeathLog() = default;
    /// The cause is null for who has only himself to blame.
    virtual void AppendLog(const Player* cause, const Player& target, DamageType damageType) {
        (void)cause, (void)target, (void)damageType;
    }
};

class IScoreTable {
public:
    virtual ~IScoreTable() = default;
    virtual void SetPlayerQuitMatch(int jetIndex) { (void)jetIndex; }
};

/// The bar that tells how the match stands and how long it lasts.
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
    /// Every frame. Seconds left, negative in overtime.
    virtual void SetTimer(float eta, bool infinite) { (void)eta, (void)infinite; }
    virtual void OnJetDisabled(int jetIndex, Team team, bool willRespawn) {
        (void)jetIndex, (void)team, (void)willRespawn;
    }
    virtual void OnJetRespawn(int jetIndex, Team team) { (void)jetIndex, (void)team; }
};

/// What covers the scene until the match begins: who plays, and how long it takes.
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
    /// By their names.
    virtual void ShowWhoIsMissing(const std::string& players) { (void)players; }
    virtual void ShowMatchInfo() {}
    /// Completes at that moment, in Unix milliseconds of this machine's clock. Later when something was explained to
    /// the player first; the result is the moment that it has become.
    virtual Engine::Task<int64_t> CountDown(int64_t startTime) { co_return startTime; }
    virtual void Hide() {}
};

/// Of one match.
struct MatchViews {
    /// Without screens.
    MatchViews();

    IPlayerHud* hud;
    IDeathLog* deathLog;
    IScoreTable* scoreTable;
    IShipProgression* shipProgression;
    ITimerView* timer;
};

namespace Detail {
/// They have no state.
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
