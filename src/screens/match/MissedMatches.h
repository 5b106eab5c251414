#pragma once

#include <memory>
#include <string>

#include "engine/base/Event.h"

namespace protos {
class MatchEndedPush;
}

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;
class MetagameRequestorCollection;
class RemoteConfigCollection;
class ViewController;

/// Tells the player in the hangar how a match ended that he left, or whose server he lost, and hands him what it has
/// brought; also what was still on its way when he had seen the result. It belongs to one run of the game.
class MissedMatches {
public:
    MissedMatches(MetagameRequestorCollection& requestors, MetagameCacheCollection& caches,
                  const RemoteConfigCollection& configs, const GameCollections& collections);
    ~MissedMatches();

    /// Asks what the last match brought, if an earlier run of the game ended before the server knew how it went. One
    /// in the middle of which that run ended has brought nothing.
    void ReportEarlierMatch();

    /// There is something to tell.
    Engine::Event<> OnNews;
    /// As soon as nothing stands on the hangar's screen.
    void Tell(ViewController& hangar);

    /// The player sees the result where he has flown.
    static void SetSeen(const std::string& matchId);
    /// And there he got what it has brought.
    static void SetPaid(const std::string& matchId);

private:
    void TellThatItDoesntCount(ViewController& hangar);
    void Credit();
    void CreditResult();
    std::string DescribeEarnings() const;

    MetagameRequestorCollection& requestors;
    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    const GameCollections& collections;
    /// Null when there is nothing to tell.
    std::unique_ptr<protos::MatchEndedPush> ended;
    /// The caches have what it brought.
    bool credited = false;
    /// He has flown it to its end.
    bool wasThere = false;
    /// An earlier run of the game ended while he flew.
    bool brokeOff = false;
    Engine::Subscription pushes;
};

}  // namespace Stratolance
