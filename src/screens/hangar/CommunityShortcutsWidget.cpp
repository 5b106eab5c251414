/*
 * Offers two buttons, each hidden if its link or text is empty. The referral text comes from the
 * configuration given to Setup, the chat link from the module's own settings, read in OnEnable.
 * The clicks are connected in OnEnable and cleared in OnDisable.
 */
#include "screens/hangar/CommunityShortcutsWidget.h"

#include "analytics/MMPAttributionManager.h"
#include "core/utilities/ShareSheetUtils.h"
#include "data/game/ConstantsData.h"
#include "engine/device/Device.h"
#include "libs/settings/ModuleData.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<CommunityShortcutsWidget> registered;

struct CommunitySettings : Dravo::ModuleData<CommunitySettings> {
    /// Link to a group chat outside the game. Empty hides its button.
    std::string groupChatInvitation;
    void Describe(Engine::Fields& fields) { fields("groupChatInvitation", groupChatInvitation); }
};

}  // namespace

void CommunityShortcutsWidget::Setup(const ConstantsData& constants) {
    constantsData = &constants;
    referralButton->Owner().SetActive(!constants.Referral().empty());
}

void CommunityShortcutsWidget::OnEnable() {
    groupChatButton->Owner().SetActive(!CommunitySettings::Data().groupChatInvitation.empty());
    clicks += referralButton->OnClick.Subscribe([this] { InviteFriends(); });
    // Reads the link when clicked, so the handler needs no copy of it and no access to the widget.
    clicks += groupChatButton->OnClick.Subscribe(
        [] { Engine::Device::Current().OpenUrl(CommunitySettings::Data().groupChatInvitation); });
}

// Needs the pointer that Setup stores, so Setup must have run before the button can be tapped. The
// tap is reported before the share sheet is opened.
void CommunityShortcutsWidget::InviteFriends() const {
    MMPAttributionManager::OnReferralButtonTap();
    ShareSheetUtils::InviteFriends(constantsData->Referral());
}

void CommunityShortcutsWidget::Describe(Engine::Fields& fields) {
    fields("referralButton", referralButton)("groupChatButton", groupChatButton);
}

}  // namespace Stratolance
