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
struct Rank;
class ViewController;

/// If the player left a match early or lost the connection to it, shows its result in the hangar and credits the
/// rewards. Also credits rewards that arrived after the player had left the results screen. Exists from the start of
/// the game until it is closed or restarted.
class MissedMatches {
public:
    MissedMatches(MetagameRequestorCollection& requestors, MetagameCacheCollection& caches,
                  const RemoteConfigCollection& configs, const GameCollections& collections);
    ~MissedMatches();

    /// Requests the rewards of the last match from the server, if the game was closed before it could report the
    /// result. A match that was still going on when the game was closed earns nothing.
    void ReportEarlierMatch();

    /// Raised when Tell has something new to show.
    Engine::Event<> OnNews;
    /// Credits the rewards of the missed matches and shows a popup for each match, one after the other, as soon as
    /// nothing else is open in the hangar.
    void Tell(ViewController& hangar);

    /// Call it when the player has seen the result on the match's own screen, so that Tell doesn't repeat it.
    static void SetSeen(const std::string& matchId);
    /// Call it if the rewards were credited on the match's own screen, so that they aren't credited again.
    static void SetPaid(const std::string& matchId);

private:
    struct Missed;

    void TellThatItDoesntCount(ViewController& hangar);
    void TellNext(ViewController& hangar);
    GenericPopupStyle Describe(const Missed& match) const;
    bool Credit(Missed& match);
    const Rank* CreditResult(const protos::EndMatchArgs& report);
    std::string DescribeEarnings(const protos::EndMatchResponseItem& earned) const;

    MetagameRequestorCollection& requestors;
    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    const GameCollections& collections;
    /// Matches that the player hasn't been told about yet, oldest first.
    std::vector<Missed> matches;
    /// True if the game was last closed in the middle of a match.
    bool brokeOff = false;
    Engine::Subscription pushes;
};

}  // namespace Stratolance
