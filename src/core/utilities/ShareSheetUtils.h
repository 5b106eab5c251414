#pragma once

#include <string>
#include <string_view>

namespace Stratolance {

namespace DeepLinkUtils {
constexpr const char* BaseURL = "stratolance://play";
/// An address that opens the game; arg is its query.
std::string BuildLink(std::string_view arg);
}  // namespace DeepLinkUtils

namespace ShareSheetUtils {
/// Lets the player invite others to the party by any program of the device.
void ShareParty(const std::string& partyId);
/// Of what a player has typed or pasted: just the code, or the whole invitation.
std::string FindPartyId(std::string_view invitation);
/// To the game itself. The link may be empty.
void InviteFriends(const std::string& link);
}  // namespace ShareSheetUtils

}  // namespace Stratolance
