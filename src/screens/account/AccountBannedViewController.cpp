/*
 * Shows a banned player the reason for the ban, the time left and the ways to appeal. The
 * controller's Present takes the link addresses from the remote configuration, connects the
 * buttons and then hands the ban to the view, which picks the message and lets BannedView count
 * down against the UTC clock. When the time runs out, BannedView raises OnOver, AccountBannedView
 * passes it on as OnBanOver, and the controller calls onBanOver. Button clicks travel the same
 * way, from the view's events to the controller's subscriptions.
 */
#include "screens/account/AccountBannedViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "engine/device/Device.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/localization/WithColon.h"
#include "platform/services/support/CustomerSupport.h"
#include "screens/account/BanishmentUtils.h"
#include "screens/common/WebLinks.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<BannedView, AccountBannedView> registered;

}  // namespace

// BannedView

void BannedView::Describe(Engine::Fields& fields) {
    fields("abuseTypeText", abuseTypeText)("timeMessageText", timeMessageText);
}

bool BannedView::IsPermanent(Engine::DateTime bannedUntil) {
    // 20 * 365 gives 7300 days, ignoring leap days. A ban that ends in 30 days is timed, while one
    // that ends in 50 years, about 18262 days, counts as permanent.
    constexpr double Decades = 20 * 365;
    return (bannedUntil - AppDateTime::UtcNow()).TotalDays() > Decades;
}

void BannedView::Setup(Engine::DateTime bannedUntil, const std::string& abuseType) {
    timeMessageText->Owner().SetActive(!IsPermanent(bannedUntil));
    remainingBanTime = bannedUntil;
    // Arms OnOver only if the end still lies ahead. A ban that has already expired at this point
    // never raises the event, because OnFixedStep finds the flag false.
    lasts = bannedUntil > AppDateTime::UtcNow();
    // The reason label is optional. The check comes after the countdown state is set, so the
    // countdown also works without the label.
    if (!abuseTypeText) return;
    abuseTypeText->SetText(Dravo::LocalizationManager::GetLocalizedString("abuseTypeBanLabel") +
                           BanishmentUtils::ConvertSpectrumAbuseTypeToLegibleAbuseType(abuseType));
}

void BannedView::OnFixedStep() {
    const Engine::TimeSpan left = remainingBanTime - AppDateTime::UtcNow();
    // Exactly zero still counts as running, so the ban is over only once the difference is
    // negative.
    if (left >= Engine::TimeSpan::Zero()) return timeMessageText->SetText(FormatUtils::TimeSpanShort(left));
    // The exchange clears the flag before the handlers run, so later steps, which also find a
    // negative time, don't raise OnOver again until Setup arms it anew.
    if (std::exchange(lasts, false)) OnOver();
}

// AccountBannedView

void AccountBannedView::Describe(Engine::Fields& fields) {
    fields("messageText", messageText)("bannedView", bannedView)("accountIdText", accountIdText);
    fields("supportButton", supportButton)("fairPlayButton", fairPlayButton)("privacyPolicyButton",
                                                                             privacyPolicyButton);
    fields("appealsPortalButton", appealsPortalButton);
}

void AccountBannedView::Setup(Engine::DateTime bannedUntil, const std::string& abuseTypeKey,
                              const std::string& accountId) {
    // BannedView::Setup uses the same test to hide the remaining time, so the message and the
    // countdown follow one rule.
    messageText->SetText(Dravo::LocalizationManager::GetLocalizedString(
        BannedView::IsPermanent(bannedUntil) ? "accountBannedForGood" : "accountBannedMessage"));
    bannedView->Setup(bannedUntil, abuseTypeKey);
    bannedView->SetVisibleStatus(true);
    accountIdText->SetText(Dravo::WithColon(Dravo::LocalizationManager::GetLocalizedString("playerId")) + " " +
                           accountId);
}

void AccountBannedView::OnCreate() {
    supportButton->OnClick.Add([this] { OnSupportClicked(); });
    fairPlayButton->OnClick.Add([this] { OnFairPlay(); });
    privacyPolicyButton->OnClick.Add([this] { OnPrivacyPolicy(); });
    appealsPortalButton->OnClick.Add([this] { OnAppealsPortal(); });
    // bannedView is private, so the controller learns about the end of the ban through this
    // forwarded event.
    bannedView->OnOver.Add([this] { OnBanOver(); });
}

// AccountBannedViewController

AccountBannedViewController::AccountBannedViewController(const RemoteConfigCollection& configCollection,
                                                         Engine::DateTime bannedUntil, std::string abuseTypeKey,
                                                         std::string playerId, CustomerSupport& customerSupport)
    : configCollection(configCollection),
      bannedUntil(bannedUntil),
      abuseTypeKey(std::move(abuseTypeKey)),
      playerId(std::move(playerId)),
      customerSupport(customerSupport) {}

void AccountBannedViewController::Present() {
    const ConstantsData& constants = configCollection.Constants();
    // Connects one link button. The address is captured by value, so the handler doesn't depend on
    // the configuration later, and InPlayersLanguage is applied at the click.
    const auto leadsTo = [this](Engine::Event<>& click, Engine::Button& button, const std::string& address,
                                bool translated) {
        button.Owner().SetActive(!address.empty());
        subscriptions += click.Subscribe([address, translated] {
            FeedbackManager::PlayGeneralButton();
            Engine::Device::Current().OpenUrl(translated ? InPlayersLanguage(address) : address);
        });
    };
    leadsTo(view->OnFairPlay, *view->fairPlayButton, constants.FairPlay(), true);
    leadsTo(view->OnPrivacyPolicy, *view->privacyPolicyButton, constants.PrivacyPolicy(), true);
    // The appeals portal is opened at the address exactly as configured, without
    // InPlayersLanguage.
    leadsTo(view->OnAppealsPortal, *view->appealsPortalButton, constants.AppealsPortal(), false);

    // Checked once, when the screen is presented. The button doesn't appear later if support
    // finishes initializing while the screen is open.
    view->supportButton->Owner().SetActive(customerSupport.Initialized());
    subscriptions += view->OnSupportClicked.Subscribe([this] {
        FeedbackManager::PlayGeneralButton();
        customerSupport.CreateAndShowTicket({"ban_appeal"});
    });
    // The callback is looked up when the event arrives, so the owner may also set it after
    // Present. The screen doesn't close itself here; that is left to the callback.
    subscriptions += view->OnBanOver.Subscribe([this] {
        if (onBanOver) onBanOver();
    });
    // Comes after the subscriptions, so OnBanOver already has its listener when Setup arms the
    // countdown.
    view->Setup(bannedUntil, abuseTypeKey, playerId);
}

}  // namespace Stratolance
