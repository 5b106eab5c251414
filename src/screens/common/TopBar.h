#pragma once

#include <optional>

#include "engine/ui/Control.h"
#include "screens/common/FuelTankView.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

class MetagameCacheCollection;
class MetagameEnergyCache;
class RemoteConfigCollection;

/// The bar that most screens of the hangar have: who the player is, how far he has come and what he owns, with buttons
/// that lead on. A screen's layout leaves out what it doesn't need.
class TopBar final : public Engine::Component {
public:
    /// By the name of the button's field, without "Button": "back", "settings", "hardCurrency"…
    Engine::Event<const std::string&> OnButtonClicked;

    void SetupPlayer(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);
    void SetupEnergy(const MetagameEnergyCache& energy, bool hasDivAduz);
    void SetViewTitle(const std::string& title);
    /// The screen stands on another one, or the player can go home from it.
    void SetBackVisible(bool visible);
    /// Only the title and the way back, where the player can't go elsewhere.
    void ShowOnlyTitle();
    Engine::Button& BackButton() const { return *backButton; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }
    void OnFrame() override;

private:
    /// What the player gains is counted up before his eyes.
    struct Balance {
        int64_t amount = 0;
        std::optional<int64_t> shown;
    };
    void SetBalance(Balance& balance, Engine::Text* text, int64_t amount);
    void SetRank(const RemoteConfigCollection& configs, int64_t xp);

    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<PlayerFuelView> playerFuelView;
    Engine::Ref<Engine::Text> viewTitleText, rankText, hardCurrency, softCurrency, energyText;
    Engine::Ref<Engine::Image> rankImage;
    Engine::Ref<Engine::Slider> rankProgress;
    /// Where the way back is on other screens, so that nothing moves aside for that.
    Engine::Ref<Engine::Entity> homeMark;
    Engine::Ref<Engine::Button> backButton, fuelButton, rankingButton, settingsButton, changeNameButton,
        changeFlagButton, softCurrencyButton, hardCurrencyButton, ranksButton, communityButton, chatButton,
        leagueButton, screenshotButton;
    Balance hardBalance, softBalance;
    bool onlyTitle = false;
    Engine::Subscriptions clicks;
};

/// Base of views with the bar.
class TopBarView : public RegularView {
public:
    Engine::Ref<Stratolance::TopBar> topBar;
    void Describe(Engine::Fields& fields) override;
};

}  // namespace Stratolance
