#pragma once

/// Error codes with which the metagame server refuses a request. The client also uses them itself if it knows that the
/// server would refuse.
namespace Harrowen::MetagameBase::MetagameClientErrors {

constexpr const char* Internal = "QV-500";
constexpr const char* Maintenance = "QV-503";
constexpr const char* TooManyAccounts = "QV-429";  // too many accounts were created from one IP address within an hour
constexpr const char* UpdateRequired = "QV-426";
constexpr const char* BadRequest = "QV-400";
constexpr const char* NotLoggedIn = "QV-401";
constexpr const char* AccountDeleted = "QV-403";
constexpr const char* NotEnoughCurrency = "QV-CURR-000";
constexpr const char* NotEnoughEnergy = "QV-ENRG-000";
constexpr const char* NotEnoughRank = "QV-RANK-000";
constexpr const char* InvalidProduct = "QV-PURC-000";
constexpr const char* NameCantBeBlank = "QV-NAME-000";
constexpr const char* NameSize = "QV-NAME-001";
constexpr const char* TagCantBeBlank = "QV-TAG-000";
constexpr const char* ClanDuplicateName = "QV-CLAN-000";
constexpr const char* NameNotAllowed = "QV-MOD-000";
constexpr const char* DescriptionNotAllowed = "QV-MOD-001";
constexpr const char* BattlePassEnded = "QV-BP-000";
constexpr const char* BattlePassNotPurchased = "QV-BP-001";
constexpr const char* Forbidden = "403";  // the player is banned

}  // namespace Harrowen::MetagameBase::MetagameClientErrors
