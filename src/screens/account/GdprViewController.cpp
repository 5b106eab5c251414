/*
 * Shows the consent popup with an accept button and two links to legal documents. Accepting
 * records the consent and closes the screen, while the links open in the player's language and
 * leave it open.
 */
#include "screens/account/GdprViewController.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "engine/device/Device.h"
#include "libs/installation/GDPRHelper.h"
#include "screens/common/WebLinks.h"

namespace Stratolance {

const Engine::RegisterComponents<GdprView> registered;

void GdprView::Describe(Engine::Fields& fields) {
    fields("acceptButton", acceptButton)("termsOfServiceButton", termsOfServiceButton);
    fields("privacyPoliciesButton", privacyPoliciesButton);
}

void GdprViewController::Present() {
    subscriptions += view->acceptButton->OnClick.Subscribe([this] {
        // Consent is stored before the screen closes, so code that reacts to the closing already
        // finds it granted.
        Dravo::GDPRHelper::GrantConsent();
        Close();
    });
    const auto leadsTo = [this](Engine::Button& button, const std::string& address) {
        button.Owner().SetActive(!address.empty());
        // The address is copied into the handler, because the parameter is only a reference that
        // may not outlive this call.
        subscriptions +=
            button.OnClick.Subscribe([address] { Engine::Device::Current().OpenUrl(InPlayersLanguage(address)); });
    };
    const ConstantsData& constants = configCollection.Constants();
    leadsTo(*view->termsOfServiceButton, constants.TermsOfService());
    leadsTo(*view->privacyPoliciesButton, constants.PrivacyPolicy());
}

}  // namespace Stratolance
