#include "core/utilities/ShareSheetUtils.h"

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

void ShareSheetUtils::InviteFriends(const std::string& link) {
    Engine::Device::Current().Share({LocalizationManager::GetLocalizedString("inviteFriendsTitle"),
                                     LocalizationManager::GetLocalizedString("inviteFriendsMessage"), link});
}

}  // namespace Stratolance
