#pragma once

#include <string>
#include <string_view>

namespace Stratolance {

namespace DeepLinkUtils {
constexpr const char* BaseURL = "stratolance://play";
/// Returns a link that opens the game. arg is the link's query, such as "team=ID".
std::string BuildLink(std::string_view arg);
}  // namespace DeepLinkUtils

namespace ShareSheetUtils {
/// Opens the device's share dialog with an invitation to the party.
void ShareParty(const std::string& partyId);
/// Extracts the party's id from text that a player typed or pasted, which is either the id or a whole invitation. Empty
/// if there is none.
std::string FindPartyId(std::string_view invitation);
/// Opens the device's share dialog with an invitation to the game. The link may be empty.
void InviteFriends(const std::string& link);
}  // namespace ShareSheetUtils

}  // namespace Stratolance
