#pragma once

#include "analytics/AnalyticsEvent.h"
#include "engine/base/Event.h"
#include "match/control/client/PlayerAccount.h"

namespace Stratolance {

class MetagameCacheCollection;
class MetagameRequestorCollection;
class RemoteConfigCollection;
namespace Match {
class MatchControllerClient;
}  // namespace Match

/// Sends the analytics events of the player's match: how it began, what they did in it and how it ended.
class MatchAnalytics final : public Match::IMatchAnalytics {
public:
    /// requestors is null if the game runs without a server.
    MatchAnalytics(const Match::MatchControllerClient& match, const MetagameCacheCollection& caches,
                   const MetagameRequestorCollection* requestors, const RemoteConfigCollection& configs)
        : match(match), caches(caches), requestors(requestors), configs(configs) {}

    void MatchConnectionSuccess() override { ReportConnection("MatchConnectionSuccess"); }
    void MatchConnectionError() override { ReportConnection("MatchConnectionError"); }
    void MatchStarted() override;
    void MatchStatusReport(float framesPerSecond) override;
    void MatchAbortDueForceTermination(const std::string& reason) override;
    void PlayerDisconnectedDuringMatch(const std::string& reason, int socketError) override;
    void PlayerReceivedServerEndMatch(Match::MatchStatus status) override;
    void MatchResults(const Match::MatchResult& result, int dogTags) override;

    void TargetDestroyed(const Match::DamageSource& source) override;
    void PlayerDied(const Match::DamageSource& source) override;
    void EnhancementUsed(const std::string& id) override;
    void CountermeasureUsed(const std::string& id) override;
    void MissileUsed(const std::string& id, Match::TargetableComponent* target) override;
    void MissileHit(const std::string& id, Match::TargetableComponent* target,
                    const Match::DamageReport& report) override;

    // Events that the match's screen reports

    void InstantRespawn(const AnalyticsPayment& payment);
    void SoftCurrencyEarned(const Match::MatchSoftCurrencyEarnings& earnings);
    /// Sends the event for a player who leaves before the end of the match.
    void MatchQuit();

private:
    using Event = AnalyticsEvent;

    // Functions that begin an event, or add parameters that several events share
    Event Begin(const char* id) const;
    /// Begins an event about something that happened in the fight.
    Event BeginAction(const char* id, bool withBotCount) const;
    Event& AddParty(Event& event) const;
    Event& AddBoosts(Event& event, bool withMultiplierTime) const;
    Event& AddAircraftStats(Event& event) const;
    Event& AddSelectedAircraft(Event& event) const;
    Event& AddRatings(Event& event) const;
    Event& AddGame(Event& event) const;
    Event& AddOutcome(Event& event, const Match::MatchResult& result) const;

    void ReportConnection(const char* id) const;
    std::string PlayerTeam() const;
    std::string Region() const;
    std::string Powers(bool allies) const;

    const Match::MatchControllerClient& match;
    const MetagameCacheCollection& caches;
    const MetagameRequestorCollection* requestors;
    const RemoteConfigCollection& configs;

    // Damage that the player has dealt
    float missileDamage = 0, machineGunDamage = 0;
    /// Details of each missile that hit a target, separated by commas.
    std::string missileHits;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
