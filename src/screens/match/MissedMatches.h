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
    /// Hands the player what the matches have brought, and tells of them one after the other, as soon as nothing stands
    /// on the hangar's screen.
    void Tell(ViewController& hangar);

    /// The player sees the result where he has flown.
    static void SetSeen(const std::string& matchId);
    /// And there he got what it has brought.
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
    /// Matches that the player wasn't told of, oldest first.
    std::vector<Missed> matches;
    /// An earlier run of the game ended while he flew.
    bool brokeOff = false;
    Engine::Subscription pushes;
};

}  // namespace Stratolance
