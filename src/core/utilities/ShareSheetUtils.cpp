/*
 * Sends invitations through the device's share dialog and reads the party's id back from such a
 * text. ShareParty writes the id after "team=" and FindPartyId searches for the same word, so both
 * must change together.
 */
#include "core/utilities/ShareSheetUtils.h"

#include <algorithm>
#include <cctype>

#include <fmt/format.h>

#include "engine/device/Device.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

std::string DeepLinkUtils::BuildLink(std::string_view arg) {
    return fmt::format("{}?{}", BaseURL, arg);
}

void ShareSheetUtils::ShareParty(const std::string& partyId) {
    Engine::Device::Current().Share({LocalizationManager::GetLocalizedString("inviteFriendsTitle"),
                                     LocalizationManager::GetLocalizedString("invitePartyMessage", partyId),
                                     DeepLinkUtils::BuildLink("team=" + partyId)});
}

std::string ShareSheetUtils::FindPartyId(std::string_view invitation) {
    // The check for negative values comes first, because isalnum is undefined for them and bytes
    // of non-ASCII letters can be negative.
    const auto isOfId = [](char one) { return one == '_' || (one >= 0 && std::isalnum(one)); };
    constexpr std::string_view BeforeId = "team=";
    // The last "team=" counts. From "play?team=ab_12!" the id is "ab_12".
    if (const size_t link = invitation.rfind(BeforeId); link != invitation.npos) {
        invitation.remove_prefix(link + BeforeId.size());
        return {invitation.begin(), std::ranges::find_if_not(invitation, isOfId)};
    }
    // An invitation without a link ends with the id.
    while (!invitation.empty() && !isOfId(invitation.back())) invitation.remove_suffix(1);
    // Walks back over the id's characters: "Join ab_12." has already lost its full stop and yields
    // "ab_12". Text without such characters yields an empty id.
    size_t begin = invitation.size();
    while (begin > 0 && isOfId(invitation[begin - 1])) --begin;
    return std::string(invitation.substr(begin));
}

void ShareSheetUtils::InviteFriends(const std::string& link) {
    Engine::Device::Current().Share({LocalizationManager::GetLocalizedString("inviteFriendsTitle"),
                                     LocalizationManager::GetLocalizedString("inviteFriendsMessage"), link});
}

}  // namespace Stratolance
