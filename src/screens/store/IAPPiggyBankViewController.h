#pragma once

#include "engine/world/Task.h"
#include "screens/common/TopBarViewController.h"
#include "screens/store/IAPPiggyBankView.h"

namespace Stratolance {

struct Reward;

/// Popup in which the player opens the piggy bank, for real money or, at the first level, for free. If the bank has
/// been full for too long, closing the popup resets it.
class IAPPiggyBankViewController final : public ViewControllerImplementation<IAPPiggyBankView>, private ScreenServices {
public:
    static constexpr const char* IAPPiggyBankPlacement = "iappiggybankpopup";

    explicit IAPPiggyBankViewController(const ScreenServices& services);

private:
    void Present() override;
    void Back() override;
    void Dismiss() override;
    void RefreshView();

    void BuyHandler();
    void ClaimFreeBank();
    Engine::Task<> HandleIap(std::string productId);
    void SetBuying(bool value);
    void TellResult(const char* messageKey);
    /// received also contains the bonus for a first purchase.
    void HandleCompleted(const Reward& received);

    bool triedToBuyPiggyBank = false, isBuying = false, closedByPlayer = false;
};

class IAPPiggyBankFeatureInfoViewController final : public ViewControllerImplementation<IAPPiggyBankFeatureInfoView>,
                                                    private ScreenServices {
public:
    explicit IAPPiggyBankFeatureInfoViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;
};

}  // namespace Stratolance
