#pragma once

#include "engine/base/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Dravo::Modules::CustomerSupportModule {
class CustomerSupport;
}

namespace Stratolance {

using Dravo::Modules::CustomerSupportModule::CustomerSupport;
class RemoteConfigCollection;

/// Shows how long a ban still lasts, and its reason. The time is hidden if the ban is permanent.
class BannedView final : public Engine::Component {
public:
    /// abuseType is the reason as the moderation service sends it. The view translates it.
    void Setup(Engine::DateTime bannedUntil, const std::string& abuseType);
    /// Servers mark permanent bans with a date that is decades away.
    static bool IsPermanent(Engine::DateTime bannedUntil);
    void SetVisibleStatus(bool visible) { Owner().SetActive(visible); }
    /// Raised if the ban ends while the view is visible.
    Engine::Event<> OnOver;

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    Engine::DateTime remainingBanTime;
    bool lasts = false;
    Engine::Ref<Engine::Text> abuseTypeText, timeMessageText;
};

class AccountBannedView final : public RegularView {
public:
    Engine::Event<> OnSupportClicked, OnFairPlay, OnPrivacyPolicy, OnAppealsPortal, OnBanOver;

    void Setup(Engine::DateTime bannedUntil, const std::string& abuseTypeKey, const std::string& accountId);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

    Engine::Ref<Engine::Button> supportButton, fairPlayButton, privacyPolicyButton, appealsPortalButton;

private:
    Engine::Ref<BannedView> bannedView;
    Engine::Ref<Engine::Text> messageText, accountIdText;
};

/// Tells the player that they are banned. The player can't close the screen; onBanOver is called when the ban ends.
/// Links without a configured address are hidden.
class AccountBannedViewController final : public ViewControllerImplementation<AccountBannedView> {
public:
    AccountBannedViewController(const RemoteConfigCollection& configCollection, Engine::DateTime bannedUntil,
                                std::string abuseTypeKey, std::string playerId, CustomerSupport& customerSupport);

    /// Called when the ban is over and the player may play again.
    std::function<void()> onBanOver;

private:
    void Present() override;

    const RemoteConfigCollection& configCollection;
    Engine::DateTime bannedUntil;
    std::string abuseTypeKey, playerId;
    CustomerSupport& customerSupport;
};

}  // namespace Stratolance
