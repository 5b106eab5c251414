#pragma once

#include <string>

#include "standins/metagame/Request.h"

namespace Stratolance::Local {

/// A clan as kept, for the time of a request. Save writes it.
class StoredClan {
public:
    /// Empty, with no id, when there is no such clan, or it can't be read. That one must not keep others from theirs.
    StoredClan(Request& request, const std::string& id);
    StoredClan(Request& request, localserver::ClanRecord record) : record(std::move(record)), request(request) {}

    explicit operator bool() const { return !record.clan().id().empty(); }
    protos::Clan& Clan() { return *record.mutable_clan(); }
    protos::ClanMember* FindMember(const std::string& playerId);
    /// In Unix seconds: until then enough members have flown lately to fight a war.
    int64_t EligibleUntil() const;
    int OwnerRole() const;
    bool HasApplied(const std::string& playerId) const;
    void AddMember(Account& player, int role);
    /// The last one closes the clan; another takes the place of an owner.
    void RemoveMember(const std::string& playerId);
    void Save();
    /// With what it is to that player: only members have it as theirs.
    protos::Clan DescribeFor(const std::string& playerId) const;
    /// Tells all members but this one what it has become.
    void PushToMembers(const std::string& except) const;

    localserver::ClanRecord record;

private:
    Request& request;
};

/// The player's clan; without one a record that says so.
protos::Clan ClanOf(Request& request, const Account& player);

}  // namespace Stratolance::Local
