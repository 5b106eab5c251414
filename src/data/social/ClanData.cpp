/*
 * Reads the configuration of clans and looks up roles by their position in the list, where the
 * last one is the owner.
 */
#include "data/social/ClanData.h"

#include <algorithm>

namespace Stratolance {

void ClanConfig::Describe(Engine::Fields& fields) {
    fields("CreateClan", createClan)("JoinClan", joinClan)("MaxMembers", maxMembers);
    fields("PrivacyFilters", privacyFilters)("Languages", languages)("Roles", roles);
}

RoleConfig ClanData::GetRoleByIndex(int index) const {
    // The check for an empty list comes first, because clamp needs an upper bound of at least 0.
    // With four roles, 7 becomes 3.
    return Roles().empty() ? RoleConfig() : Roles()[size_t(std::clamp(index, 0, OwnerRole()))];
}

bool ClanData::IsNextRoleOwner(int role) const {
    // The bounds are tested before the index is converted to size_t and used.
    return role + 1 >= 0 && HasNextRole(role) && Roles()[size_t(role + 1)].name == "Owner";
}

void CreateClanConfig::Describe(Engine::Fields& fields) {
    fields("MinRankIndex", minRankIndex);
}
void PrivacyConfig::Describe(Engine::Fields& fields) {
    fields("Name", name)("Key", key)("Index", index);
}
void LanguageConfig::Describe(Engine::Fields& fields) {
    fields("Name", name)("Key", key)("Value", value);
}
void RoleConfig::Describe(Engine::Fields& fields) {
    fields("Name", name)("Key", key)("Index", index);
}

}  // namespace Stratolance
