#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// From which rank on players may do something.
struct CreateClanConfig {
    int minRankIndex = 0;
    void Describe(Engine::Fields& fields);
};
using JoinClanConfig = CreateClanConfig;

/// A choice of the clan search.
struct PrivacyConfig {
    // Keys, which are also those of the texts
    static constexpr const char* Any = "clanTypeAny";
    static constexpr const char* Open = "clanTypeOpen";
    static constexpr const char* ByRequest = "clanTypeByRequest";

    /// What is sent to the server.
    std::string name;
    std::string key;
    int index = 0;
    void Describe(Engine::Fields& fields);
};

struct LanguageConfig {
    std::string name;
    /// Of the language's name.
    std::string key;
    /// The code by which clans are found.
    std::string value;
    void Describe(Engine::Fields& fields);
};

struct RoleConfig {
    std::string name;
    /// Of the text that players see.
    std::string key;
    int index = 0;
    void Describe(Engine::Fields& fields);
};

struct ClanConfig {
    Stratolance::CreateClanConfig createClan;
    Stratolance::JoinClanConfig joinClan;
    int maxMembers = 0;
    std::vector<PrivacyConfig> privacyFilters;
    std::vector<LanguageConfig> languages;
    /// From the lowest to the owner.
    std::vector<RoleConfig> roles;

    void Describe(Engine::Fields& fields);
};

/// The rules of clans. Roles are given by their index.
class ClanData : public RemoteConfigurableData<ClanConfig> {
public:
    const Stratolance::CreateClanConfig& CreateClanConfig() const { return RemoteConfig().createClan; }
    const Stratolance::JoinClanConfig& JoinClanConfig() const { return RemoteConfig().joinClan; }
    int MaxMembers() const { return RemoteConfig().maxMembers; }
    const std::vector<PrivacyConfig>& PrivacyFilters() const { return RemoteConfig().privacyFilters; }
    const std::vector<LanguageConfig>& Languages() const { return RemoteConfig().languages; }
    const std::vector<RoleConfig>& Roles() const { return RemoteConfig().roles; }

    /// The nearest one for an index beyond the roles; one without a name when there are none.
    RoleConfig GetRoleByIndex(int index) const;
    bool HasNextRole(int role) const { return role < OwnerRole(); }
    bool IsNextRoleOwner(int role) const;
    bool HasPreviousRole(int role) const { return role > 0; }

    // What a member may do to another
    bool CanRoleBanOther(int role, int other) const { return IsAbove(role, other, 1); }
    bool CanRolePromoteOther(int role, int other) const { return IsAbove(role, other, 2); }
    bool CanRoleDemoteOther(int role, int other) const { return IsAbove(role, other, 1); }
    bool CanRoleApproveNewMembers(int role) const { return role > 0; }

private:
    static constexpr int ViceCommanderRole = 2;
    int OwnerRole() const { return int(Roles().size()) - 1; }
    bool IsAbove(int role, int other, int steps) const {
        return role == OwnerRole() || (role >= ViceCommanderRole && role >= other + steps);
    }
};

}  // namespace Stratolance
