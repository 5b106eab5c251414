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

/// Opens the screen that a button of the top bar leads to, on top of the given screen. Returns false if this version of
/// the game has no such screen.
bool OpenFromTopBar(ViewController& screen, const ScreenServices& services, const std::string& button);

/// Base class of screens with a top bar. Keeps the bar up to date and handles the back button. Override HandleTopBar to
/// change what a button does.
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
            this->view->topBar->SetupPlayer(caches, configs, collections);
            ShowEnergy();
        });
        this->subscriptions +=
            caches.energy->AddCacheObserverCallback([this](const MetagameEnergyCache&) { ShowEnergy(); });
        this->subscriptions += bar.OnButtonClicked.Subscribe([this](const std::string& name) { HandleTopBar(name); });
    }

    void ChangeViewTitle(const std::string& key) { this->view->topBar->SetViewTitle(CapitalText(key)); }

    /// Closes the screen if it was opened on top of another one. Otherwise returns to the hangar.
    virtual void HandleBackClick() {
        if (this->ParentViewController()) return this->Close();
        GoHome();
    }

    virtual void HandleTopBar(const std::string& button) {
        if (button == "back") return HandleBackClick();
        if (!OpenFromTopBar(*this, *this, button)) TellUnavailable();
    }

    /// Shows a toast that says that this version of the game doesn't have the feature yet.
    void TellUnavailable() {
        wireframe.DisplayToast(Dravo::LocalizationManager::GetLocalizedString("notAvailableYet"));
    }

private:
    void ShowEnergy() { this->view->topBar->SetupEnergy(*caches.energy, caches.player->HasDivAduzPass()); }
    void GoHome();

    std::string viewTitleKey;
};

/// Replaces the current root screen with the hangar.
void PresentHangar(const ScreenServices& services);

template <class T>
void TopBarViewControllerImplementation<T>::GoHome() {
    PresentHangar(*this);
}

}  // namespace Stratolance
