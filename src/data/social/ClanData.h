#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Requirement for creating or joining a clan: the index of the lowest rank that is allowed to.
struct CreateClanConfig {
    int minRankIndex = 0;
    void Describe(Engine::Fields& fields);
};
using JoinClanConfig = CreateClanConfig;

/// An option of the clan search.
struct PrivacyConfig {
    // Keys of the options, which are also their localization keys.
    static constexpr const char* Any = "clanTypeAny";
    static constexpr const char* Open = "clanTypeOpen";
    static constexpr const char* ByRequest = "clanTypeByRequest";

    /// Value that is sent to the server.
    std::string name;
    std::string key;
    int index = 0;
    void Describe(Engine::Fields& fields);
};

struct LanguageConfig {
    std::string name;
    /// Localization key of the language's name.
    std::string key;
    /// Language code of the clans to find.
    std::string value;
    void Describe(Engine::Fields& fields);
};

struct RoleConfig {
    std::string name;
    /// Localization key of the role's name.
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
    /// Roles from the lowest one to the owner.
    std::vector<RoleConfig> roles;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the rules for clans. Roles are identified by their index.
class ClanData : public RemoteConfigurableData<ClanConfig> {
public:
    const Stratolance::CreateClanConfig& CreateClanConfig() const { return RemoteConfig().createClan; }
    const Stratolance::JoinClanConfig& JoinClanConfig() const { return RemoteConfig().joinClan; }
    int MaxMembers() const { return RemoteConfig().maxMembers; }
    const std::vector<PrivacyConfig>& PrivacyFilters() const { return RemoteConfig().privacyFilters; }
    const std::vector<LanguageConfig>& Languages() const { return RemoteConfig().languages; }
    const std::vector<RoleConfig>& Roles() const { return RemoteConfig().roles; }

    /// Returns the nearest role if the index is out of range. The role has no name if none are configured.
    RoleConfig GetRoleByIndex(int index) const;
    bool HasNextRole(int role) const { return role < OwnerRole(); }
    bool IsNextRoleOwner(int role) const;
    bool HasPreviousRole(int role) const { return role > 0; }

    // Rights of a member, depending on their own role and that of the other member.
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
