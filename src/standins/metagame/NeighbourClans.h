#pragma once

#include <string>
#include <string_view>

namespace Stratolance::Local {

class Account;
class Request;
class StoredClan;

/// A clan of neighbours, who are simulated players. Real players can join it or fight wars against it.
struct NeighbourClan {
    const char *id, *name, *tag, *description;
    int honor, members;
    bool takesEverybody;
};

constexpr NeighbourClan NeighbourClans[] = {
    {"6513270e269e0d37f2a74de452e6b438", "Night Falcons", "NFC", "We fly when the others sleep.", 3480, 16, false},
    {"d23f0824128b2f330c5c7fd0a6a3a450", "Copper Sky", "CPS", "Calm pilots, steady hands. Everybody is welcome.", 1965,
     14, true},
    {"9531985d5d9dc9f81818e811892f902b", "Last Horizon", "LHZ", "Payload escorts are our trade.", 1420, 12, true},
    {"36f675cc81e74ef5e8e25d940ed90475", "Thunderheads", "THD", "Loud, fast and never on time.", 870, 11, true},
    {"6b0d549b6f03675a1600a35a099950d8", "Silver Talons", "SLT", "Veterans. Show us your log book before you ask.",
     2100, 13, false},
    {"8d116ece1738f7d93d9c172411e20b8f", "Polar Aces", "PLR", "From the cold, with missiles.", 540, 8, true},
    {"90c192cfd3ac94af0f21ddb66cad4a26", "Red Meridian", "RMD", "Two wars a week, no excuses.", 310, 6, false},
};

bool IsNeighbourClan(std::string_view clanId);
/// Creates the neighbour clans that don't exist yet.
void FoundNeighbourClans(Request& request);
/// Accepts the player into a clan that they have applied to, if a neighbour leads it and it isn't full. Returns true if
/// the player has a new clan.
bool AnswerApplications(Request& request, Account& player);
/// Lets neighbours join the clan, or apply to it: one, or as many as a clan with fewer than five members lacks. The
/// same occasion always chooses the same neighbours.
void VisitClan(Request& request, StoredClan& clan, const std::string& occasion = {});

}  // namespace Stratolance::Local
