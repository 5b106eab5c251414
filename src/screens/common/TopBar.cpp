/*
 * Fills the bar with the player's name, currencies, rank and energy, and reports button clicks by
 * name. Each widget is tested before use, so a bar may lack some of them. The Setup methods copy
 * current values into the widgets, so they must be called again after a change. ShowOnlyTitle sets
 * onlyTitle, which SetupPlayer and SetupEnergy read before they show a button again.
 */
#include "screens/common/TopBar.h"

#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<TopBar> registered;
}

void TopBar::Describe(Engine::Fields& fields) {
    fields("playerNameView", playerNameView)("viewTitleText", viewTitleText)("rankText", rankText);
    fields("hardCurrency", hardCurrency)("softCurrency", softCurrency);
    fields("playerFuelView", playerFuelView)("energyText", energyText)("rankImage", rankImage);
    fields("rankProgress", rankProgress)("homeMark", homeMark);
    fields("backButton", backButton)("fuelButton", fuelButton)("rankingButton", rankingButton);
    fields("settingsButton", settingsButton)("changeNameButton", changeNameButton);
    fields("changeFlagButton", changeFlagButton);
    fields("softCurrencyButton", softCurrencyButton)("hardCurrencyButton", hardCurrencyButton);
    fields("ranksButton", ranksButton)("communityButton", communityButton)("chatButton", chatButton);
    fields("leagueButton", leagueButton)("screenshotButton", screenshotButton);
}

void TopBar::OnCreate() {
    // These names are what OnButtonClicked receives, so a change here needs the same change where
    // the names are handled. A button that the bar lacks gives a null pointer and is skipped
    // below.
    const std::pair<const char*, Engine::Button*> buttons[] = {{"back", backButton.Get()},
                                                               {"fuel", fuelButton.Get()},
                                                               {"ranking", rankingButton.Get()},
                                                               {"settings", settingsButton.Get()},
                                                               {"changeName", changeNameButton.Get()},
                                                               {"changeFlag", changeFlagButton.Get()},
                                                               {"softCurrency", softCurrencyButton.Get()},
                                                               {"hardCurrency", hardCurrencyButton.Get()},
                                                               {"ranks", ranksButton.Get()},
                                                               {"community", communityButton.Get()},
                                                               {"chat", chatButton.Get()},
                                                               {"league", leagueButton.Get()},
                                                               {"screenshot", screenshotButton.Get()}};
    for (auto [name, button] : buttons) {
        // The handler owns a copy of the name and refers to this bar, so it doesn't depend on the
        // local array after OnCreate returns.
        if (button) button->OnClick.Add([this, name = std::string(name)] { OnButtonClicked(name); });
    }
}

void TopBar::SetupPlayer(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                         const GameCollections& collections) {
    const MetagamePlayerCache& player = *caches.player;
    if (playerNameView) {
        playerNameView->SetupPlayerName(player.Name(), player.HasDivAduzPass(), caches.clan->Tag());
        // The bar shows the rank in its own text and picture, which SetRank fills.
        playerNameView->SetRankObjectVisibility(false);
        playerNameView->SetupFlag(Engine::Sprite(collections.flags.GetByCountryCode(player.CountryCode()).Sprite()));
    }
    // The title-only mode wins over the chat's availability, so a refresh of the player doesn't
    // bring the button back.
    if (chatButton) chatButton->Owner().SetActive(!onlyTitle && ChatClient::IsOffered(caches, configs));
    if (hardCurrency) hardCurrency->SetText(FormatUtils::FormatInteger(player.HardCurrency()));
    if (softCurrency) softCurrency->SetText(FormatUtils::FormatInteger(player.SoftCurrency()));
    SetRank(configs, player.XP());
}

void TopBar::SetRank(const RemoteConfigCollection& configs, int64_t xp) {
    const RankData& ranks = configs.Ranks();
    const Rank* rank = ranks.GetByXp(xp);
    // If no rank matches the XP, the rank widgets keep what they showed before.
    if (!rank) return;
    if (rankText) rankText->SetText(rank->DisplayName());
    if (rankImage) rankImage->SetPicture(Engine::Sprite(rank->Sprite()));
    if (!rankProgress) return;
    // The last rank shows a full bar.
    const Rank* next = ranks.GetNext(*rank);
    // Progress is measured within the rank, not from zero. If the rank starts at 1000 and the next
    // at 1500, 1200 XP gives 200 of 500, so 0.4. Without a next rank needed is 0, which selects
    // the full bar below and also avoids a division by zero.
    const int64_t needed = next ? next->xpNeeded - rank->xpNeeded : 0;
    rankProgress->SetValue(needed > 0 ? float(double(xp - rank->xpNeeded) / double(needed)) : 1);
}

void TopBar::SetupEnergy(const MetagameEnergyCache& energy, bool hasDivAduz) {
    // Both conditions are needed: energy may be switched off altogether, or the bar may be in
    // title-only mode.
    if (fuelButton) fuelButton->Owner().SetActive(energy.Enabled() && !onlyTitle);
    if (playerFuelView) {
        FuelTankView& tank = playerFuelView->FuelView();
        tank.SetupDivAduz(hasDivAduz);
        tank.ZeroFill();
        // Three charges of five fill the tank to 0.6. The lower limits turn a negative charge
        // count into an empty tank and keep a maximum of 0 from becoming the divisor.
        tank.SetFillRatio(float(std::max(0, energy.Charges())) / float(std::max(1, energy.MaxChargesRaw())));
        // Both branches set the background and the tank's mode, so that a bar that showed
        // unlimited energy returns to normal when it ends.
        if (energy.HasUnlimitedEnergy()) {
            playerFuelView->SetGreenBackground();
            tank.ShowUnlimitedFuel();
        } else {
            playerFuelView->SetNormalBackground();
            tank.ShowNormalFuel();
        }
    }
    // The text doesn't depend on the tank, so a bar can have either one without the other.
    if (!energyText) return;
    energyText->SetText(energy.HasUnlimitedEnergy() ? "∞"
                                                    : FormatUtils::FormatInteger(energy.Charges()) + "/" +
                                                          FormatUtils::FormatInteger(energy.MaxCharges()));
}

void TopBar::SetViewTitle(const std::string& title) {
    if (viewTitleText) viewTitleText->SetText(title);
}

void TopBar::ShowOnlyTitle() {
    // Remembered as well as applied, so the order of this call and the Setup methods doesn't
    // matter for the chat and fuel buttons.
    onlyTitle = true;
    // The back button is left out on purpose of this list, so its visibility stays under the
    // control of SetBackVisible.
    for (auto& button :
         {fuelButton, settingsButton, changeNameButton, changeFlagButton, softCurrencyButton, hardCurrencyButton,
          communityButton, chatButton, leagueButton, screenshotButton, rankingButton, ranksButton}) {
        if (button) button->Owner().SetActive(false);
    }
}

// The home mark and the back button are opposites: showing one hides the other.
void TopBar::SetBackVisible(bool visible) {
    if (backButton) backButton->Owner().SetActive(visible);
    if (homeMark) homeMark->SetActive(!visible);
}

void TopBarView::Describe(Engine::Fields& fields) {
    fields("topBar", topBar);
}

}  // namespace Stratolance
