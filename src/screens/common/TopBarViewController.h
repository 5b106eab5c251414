#pragma once

#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/ViewControllerFactory.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/common/TopBar.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {

/// Opens what a button of the top bar leads to, on top of the screen. False for what this version of the game doesn't
/// have.
bool OpenFromTopBar(ViewController& screen, const ScreenServices& services, const std::string& button);

/// Base of screens with the top bar: keeps it up to date and knows the way back. A screen changes what a button does by
/// overriding HandleTopBar.
template <class T>
class TopBarViewControllerImplementation : public ViewControllerImplementation<T>, protected ScreenServices {
public:
    TopBarViewControllerImplementation(const ScreenServices& services, const std::string& viewTitleKey)
        : ScreenServices(services), viewTitleKey(viewTitleKey) {}

    void Back() override { HandleBackClick(); }

protected:
    void Present() override {
        TopBar& bar = *this->view->topBar;
        if (viewTitleKey.empty()) {
            bar.SetViewTitle("");
        } else {
            ChangeViewTitle(viewTitleKey);
        }
        this->subscriptions += caches.player->AddCacheObserverCallback([this](const MetagamePlayerCache&) {
            this->view->topBar->SetupPlayer(caches, configs);
            ShowEnergy();
        });
        this->subscriptions +=
            caches.energy->AddCacheObserverCallback([this](const MetagameEnergyCache&) { ShowEnergy(); });
        this->subscriptions += bar.OnButtonClicked.Subscribe([this](const std::string& name) { HandleTopBar(name); });
    }

    void ChangeViewTitle(const std::string& key) { this->view->topBar->SetViewTitle(CapitalText(key)); }

    /// Leaves a screen that stands on another one; from a root the player goes home.
    virtual void HandleBackClick() {
        if (this->ParentViewController()) return this->Close();
        GoHome();
    }

    virtual void HandleTopBar(const std::string& button) {
        if (button == "back") return HandleBackClick();
        if (!OpenFromTopBar(*this, *this, button)) TellUnavailable();
    }

    /// For what this version of the game doesn't have.
    void TellUnavailable() {
        wireframe.DisplayToast(Dravo::LocalizationManager::GetLocalizedString("notAvailableYet"));
    }

private:
    void ShowEnergy() { this->view->topBar->SetupEnergy(*caches.energy, caches.player->HasDivAduzPass()); }
    void GoHome();

    std::string viewTitleKey;
};

/// The hangar, in place of the present root.
void PresentHangar(const ScreenServices& services);

template <class T>
void TopBarViewControllerImplementation<T>::GoHome() {
    PresentHangar(*this);
}

}  // namespace Stratolance
