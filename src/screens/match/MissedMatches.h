#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"

namespace protos {
class EndMatchArgs;
class EndMatchResponseItem;
}  // namespace protos

namespace Stratolance {

class GameCollections;
struct GenericPopupStyle;
class MetagameCacheCollection;
class MetagameRequestorCollection;
class RemoteConfigCollection;
class ViewController;

/// Shows the player in the hangar the results of matches that they left early or lost the connection to, and credits
/// the rewards. Also credits rewards that arrived after the player had left the results screen. Lives as long as one
/// run of the game.
class MissedMatches {
public:
    MissedMatches(MetagameRequestorCollection& requestors, MetagameCacheCollection& caches,
                  const RemoteConfigCollection& configs, const GameCollections& collections);
    ~MissedMatches();

    /// Asks the server for the rewards of the last match, if an earlier run of the game ended before it could report
    /// the result. A match that was interrupted by the end of that run brings nothing.
    void ReportEarlierMatch();

    /// Raised if there is something to tell the player.
    Engine::Event<> OnNews;
    /// Credits what the matches have brought and shows a popup for each of them, one after the other, as soon as
    /// nothing else is open in the hangar.
    void Tell(ViewController& hangar);

    /// Call it if the player sees the result on the match's own screen. Tell leaves that match out.
    static void SetSeen(const std::string& matchId);
    /// Call it if the rewards were credited on the match's own screen, so that they aren't credited again.
    static void SetPaid(const std::string& matchId);

private:
    struct Missed;

    void TellThatItDoesntCount(ViewController& hangar);
    void TellNext(ViewController& hangar);
    GenericPopupStyle Describe(const Missed& match) const;
    void Credit(Missed& match);
    void CreditResult(const protos::EndMatchArgs& report);
    std::string DescribeEarnings(const protos::EndMatchResponseItem& earned) const;

    MetagameRequestorCollection& requestors;
    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    const GameCollections& collections;
    /// Matches that the player hasn't been told about yet, oldest first.
    std::vector<Missed> matches;
    /// True if an earlier run of the game ended in the middle of a match.
    bool brokeOff = false;
    Engine::Subscription pushes;
};

}  // namespace Stratolance
