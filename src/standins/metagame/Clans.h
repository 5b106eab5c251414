#pragma once

#include <string>
#include <vector>

#include "standins/metagame/Request.h"

namespace Stratolance::Local {

/// A clan from the database, loaded for one request. Changes are lost unless Save is called.
class StoredClan {
public:
    /// Loads a clan. Its id is empty if there is no such clan or if it can't be decoded. Doesn't throw in that case, so
    /// that one damaged clan doesn't block requests about other clans.
    StoredClan(Request& request, const std::string& id);
    StoredClan(Request& request, localserver::ClanRecord record) : record(std::move(record)), request(request) {}

    explicit operator bool() const { return !record.clan().id().empty(); }
    protos::Clan& Clan() { return *record.mutable_clan(); }
    protos::ClanMember* FindMember(const std::string& playerId);
    /// Returns the time until which the clan has enough recently active members to take part in a war, in Unix seconds.
    int64_t EligibleUntil() const;
    int OwnerRole() const;
    bool HasApplied(const std::string& playerId) const;
    /// Removes the player's application. Returns false if there was none.
    bool Withdraw(const std::string& playerId);
    /// Also withdraws the player's applications, those to other clans included.
    void AddMember(Account& player, int role);
    /// If the owner leaves, another member becomes the owner, see AppointOwner. Save deletes the clan if nobody is
    /// left.
    void RemoveMember(const std::string& playerId);
    /// If the owner can't lead the clan, makes the member with the highest role who can do so the new owner. A
    /// neighbour clan keeps its founder until it has so many real players that they could fight a war alone. Removes
    /// members who have deleted their account. Returns true if it has changed anything.
    bool AppointOwner();
    bool IsLedByNeighbour() const;
    bool HasOnlyNeighbours() const;
    /// True if players have founded the clan, but only neighbours are left in it.
    bool IsAbandoned() const;
    void Save();
    /// Returns the clan as the given player sees it: only members see it as their own clan.
    protos::Clan DescribeFor(const std::string& playerId) const;
    /// Sends the player a letter whose title is the clan's name. The name also replaces the placeholder in the text.
    void WriteTo(Account& player, const std::string& textKey) const;
    /// Sends the clan's new state to all members except one.
    void PushToMembers(const std::string& except) const;

    localserver::ClanRecord record;

private:
    const protos::ClanMember* Owner() const;
    /// False for neighbours, and for players who are banned for good.
    bool CanLead(const protos::ClanMember& member) const;
    /// Makes sure that exactly one member has the owner's role. That is the last one in the configuration, which may
    /// have gained or lost roles since the clan was saved.
    void AdaptRoles();

    Request& request;
};

/// Returns the ids of clans that the player belongs or belonged to, has applied to or has fought for. May contain
/// others. This is much faster than loading all clans.
std::vector<std::string> ClansThatKnow(Request& request, const std::string& playerId);

/// Returns the player's clan. The message is empty if they have none.
protos::Clan ClanOf(Request& request, const Account& player);

}  // namespace Stratolance::Local
