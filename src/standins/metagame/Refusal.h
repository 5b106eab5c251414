#pragma once

#include <stdexcept>
#include <string>
#include <utility>

namespace Stratolance::Local {

/// Ends a request with an error and undoes what it did. The game then logs in again to see how things stand, so this is
/// only for what it never asks while both sides agree.
class Refusal : public std::runtime_error {
public:
    Refusal(std::string code, const std::string& message) : std::runtime_error(message), code(std::move(code)) {}

    const std::string code;
};

/// Also those that replies carry.
namespace Codes {
constexpr const char* BadRequest = "QV-400";
constexpr const char* NotLoggedIn = "QV-401";
constexpr const char* Banned = "QV-403";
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
}  // namespace Codes

}  // namespace Stratolance::Local
