#pragma once

#include "engine/ui/Control.h"
#include "screens/common/FuelTankView.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;
class MetagameEnergyCache;
class RemoteConfigCollection;

/// The bar at the top of most hangar screens. It shows the player's name, rank and balances, with buttons that open
/// other screens. A screen's layout file leaves out the parts that it doesn't need.
class TopBar final : public Engine::Component {
public:
    /// Raised with the name of the button's field without "Button": "back", "settings", "hardCurrency"…
    Engine::Event<const std::string&> OnButtonClicked;

    void SetupPlayer(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                     const GameCollections& collections);
    void SetupEnergy(const MetagameEnergyCache& energy, bool hasDivAduz);
    void SetViewTitle(const std::string& title);
    /// Shows the back button, or homeMark in its place if visible is false.
    void SetBackVisible(bool visible);
    /// Hides all buttons but the back button, for screens that lead nowhere else or have buttons of their own for that.
    void ShowOnlyTitle();
    Engine::Button& BackButton() const { return *backButton; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void SetRank(const RemoteConfigCollection& configs, int64_t xp);

    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<PlayerFuelView> playerFuelView;
    Engine::Ref<Engine::Text> viewTitleText, rankText, hardCurrency, softCurrency, energyText;
    Engine::Ref<Engine::Image> rankImage;
    Engine::Ref<Engine::Slider> rankProgress;
    /// Shown in place of a hidden back button, so that the other widgets keep their positions.
    Engine::Ref<Engine::Entity> homeMark;
    Engine::Ref<Engine::Button> backButton, fuelButton, rankingButton, settingsButton, changeNameButton,
        changeFlagButton, softCurrencyButton, hardCurrencyButton, ranksButton, communityButton, chatButton,
        leagueButton, screenshotButton;
    bool onlyTitle = false;
};

/// Base class of views with a top bar.
class TopBarView : public RegularView {
public:
    Engine::Ref<Stratolance::TopBar> topBar;
    void Describe(Engine::Fields& fields) override;
};

}  // namespace Stratolance
