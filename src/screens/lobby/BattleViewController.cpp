/*
 * Lets the player pick a game mode from a row of cards, choose loadouts and start a match.
 * Present() builds the cards, and SelectFirst() picks one once they are laid out. Select() then
 * keeps currentGameMode, the focus, the scroll position and the fuel display in step. Start()
 * sends online modes to the lobby and practice modes to the match scene. startingMatch, set once a
 * practice match has been prepared, blocks further starts and the back button while the scene
 * loads.
 */
#include "screens/lobby/BattleViewController.h"

#include "analytics/AnalyticsManager.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/EnergyData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/MatchmakingData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "screens/events/StratoCupEventDetailsPopupViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/PartySetupViewController.h"
#include "screens/match/GameplayInitializer.h"

namespace Stratolance {

const Engine::RegisterComponents<BattleView> registered;

static constexpr uint32_t BattleOpenedSound = AudioEvents::BattleButton, PracticeStartSound = AudioEvents::StartMatch;

void BattleView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("cardsScroll", cardsScroll)("cardTemplate", cardTemplate)("startButton", startButton);
    fields("partyButton", partyButton)("missileLoadoutView", missileLoadoutView);
    fields("countermeasureLoadoutView", countermeasureLoadoutView)("enhancementLoadoutView", enhancementLoadoutView);
    fields("fuelButton", fuelButton)("fuelTankView", fuelTankView)("rewardBonusText", rewardBonusText);
}

GameModeCard& BattleView::AddCard() {
    return AddRow(*cardTemplate, cardsScroll->Content()->Owner());
}

// Scrolls until the card's left edge lies SnapPadding inside the viewport, as far as the row
// allows. The scroll position runs from 0 to 1 over the overflow: with a row of 2000, a viewport
// of 1000 and a card at 640, the target is (640 - 140) / 1000 = 0.5.
void BattleView::SnapTo(const GameModeCard& card) {
    constexpr float SnapPadding = 140, SnapDuration = 0.3f;
    const Engine::RectTransform& row = *cardsScroll->Content();
    const float overflow = row.Width() - cardsScroll->Viewport().Width();
    // A row that fits has nothing to scroll, and the division below needs an overflow above 0.
    if (overflow <= 0) return;
    // Distance of the card's left edge from that of the row, wherever their pivots lie. This
    // relies on AddCard() putting the cards directly under the row, as LocalPosition() is relative
    // to the parent.
    const float left =
        Engine::RectTransform::Of(card.Owner()).LocalRect().x + card.Owner().LocalPosition().x - row.LocalRect().x;
    // Stops a scroll that still runs from an earlier selection, which would otherwise pull the
    // list against the new one.
    Engine::KillTweens(*cardsScroll);
    Engine::Animate(
        *cardsScroll, [this] { return cardsScroll->HorizontalPosition(); },
        [this](float value) { cardsScroll->SetHorizontalPosition(value); },
        std::clamp((left - SnapPadding) / overflow, 0.0f, 1.0f), SnapDuration);
}

void BattleViewController::Present() {
    TopBarViewControllerImplementation::Present();
    view->topBar->ShowOnlyTitle();
    const GameMode modes[] = {GameMode::Practice("payload"),    GameMode::Practice("payload", Team::TeamId2),
                              GameMode::Practice("skirmish"),   GameMode::Practice("deathmatch"),
                              GameMode::Practice("freeForAll"), GameMode::Online("payload"),
                              GameMode::Online("skirmish"),     GameMode::Online("deathmatch")};
    for (const GameMode& mode : modes) {
        GameModeCard* card = &view->AddCard();
        card->Setup(mode, *this);
        cards.push_back(card);
        // The handlers ask the card for its mode, because modes is a local array that is gone by
        // the time of a click.
        subscriptions += card->button->OnClick.Subscribe([this, card] {
            Select(*card);
            FeedbackManager::PlayCardSelection(card->Mode().key);
        });
        subscriptions += card->eventLiveTag->OnClick.Subscribe([this, card] {
            PresentViewController(factory.CreateStratoCupEventDetailsPopupViewController(card->Mode().key));
        });
    }
    SetupLoadouts(Loadouts(), *this, *this, [this] { return startingMatch; }, subscriptions);
    subscriptions += caches.consumables->AddCacheObserverCallback([this](const auto&) { ShowLoadouts(); });
    subscriptions += caches.energy->AddCacheObserverCallback([this](const auto&) { ShowFuel(); });
    subscriptions += view->fuelButton->OnClick.Subscribe([this] { HandleTopBar("fuel"); });
    view->partyButton->Owner().SetActive(!caches.party->HasParty());
    subscriptions += view->partyButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreatePartySetupViewController("payload")); });
    subscriptions += view->startButton->OnClick.Subscribe([this] { Start(); });
    AudioManager::SendAudioEvent(BattleOpenedSound);
    view->StartRoutine(SelectFirst());
}

void BattleViewController::HandleBackClick() {
    if (startingMatch) return;
    AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
    TopBarViewControllerImplementation::HandleBackClick();
}

Engine::Routine BattleViewController::SelectFirst() {
    // Wait until the layout has placed the cards, because scrolling depends on their positions.
    co_await Engine::NextFrame();
    co_await Engine::NextFrame();
    const std::string key = offered.empty() ? caches.matchParams->GameMode().key : offered;
    // Stays chosen if no card matches, whether or not its own button can be pressed. The loop has
    // no break, so the last of several matches wins.
    GameModeCard* chosen = cards[0];
    for (GameModeCard* card : cards) {
        if (card->Mode() == GameMode::Practice(key) && card->button->Interactable()) chosen = card;
    }
    Select(*chosen);
}

void BattleViewController::Select(const GameModeCard& selected) {
    // Must be set before ShowFuel(), which reads it.
    currentGameMode = selected.Mode();
    for (GameModeCard* card : cards) card->SetFocused(card == &selected);
    view->SnapTo(selected);
    ShowFuel();
}

LoadoutRows BattleViewController::Loadouts() const {
    return {{{view->missileLoadoutView.Get(), ConsumableType::Missile},
             {view->countermeasureLoadoutView.Get(), ConsumableType::Countermeasure},
             {view->enhancementLoadoutView.Get(), ConsumableType::Enhancement}}};
}

void BattleViewController::ShowLoadouts() {
    MetagameConsumablesCache& consumables = *caches.consumables;
    for (auto [loadout, type] : Loadouts()) {
        // Items that were used up free their slots.
        const std::vector<std::string> equipped = consumables.GetLoadout(type);
        // Runs over a copy, so removals don't disturb the loop. Each index is looked up just
        // before its removal, because an earlier removal may have moved the items behind it.
        for (const std::string& id : equipped) {
            const auto index = consumables.GetAmount(id) == 0 ? consumables.GetIndexInLoadout(type, id) : std::nullopt;
            if (index) consumables.RemoveFromLoadout(type, *index);
        }
        loadout->ShowLoadout(type, *this);
        loadout->DeselectAll();
    }
}

void BattleViewController::ShowFuel() {
    const bool takesFuel = caches.energy->Enabled() && currentGameMode.IsOnlineMode();
    view->fuelButton->Owner().SetActive(takesFuel);
    view->rewardBonusText->Owner().SetActive(takesFuel);
    ShowMatchFuel(*view->fuelTankView, *this);
    const MatchmakingData& matchmaking = configs.Matchmaking();
    // The multiplier counts only if matches may start without fuel and the player still has enough
    // for one. Otherwise the text says 1x. The conversion to int drops any fraction, so 2.5 would
    // show as 2x.
    const bool rewarded = matchmaking.PermitStartMatchWithoutEnergy() && caches.energy->HasEnoughEnergyForPvP();
    view->rewardBonusText->SetText(std::to_string(rewarded ? int(matchmaking.ConsumedEnergyXPMultiplier()) : 1) + "x " +
                                   CapitalText("rewards"));
}

void BattleViewController::Start() {
    if (!currentGameMode.IsValid() || startingMatch) return;
    // Saved before the confirmation, so the mode is remembered even if the player then turns the
    // practice match down.
    EnvPlayerPrefs::SetLastPlayedGameMode(currentGameMode.key, currentGameMode.team);
    if (currentGameMode.IsOnlineMode()) return StartOnlineMatch();
    // Players without a battle who have not completed this step go straight into practice, without
    // the confirmation.
    if (caches.player->TotalBattles() == 0 && !caches.player->HasCompletedOnboardingStep("SecondBattleStep")) {
        return StartOfflineMatch();
    }
    PresentViewController(factory.CreatePracticeConfirmationPopup([this] { StartOfflineMatch(); }));
}

void BattleViewController::StartOnlineMatch() {
    if (!caches.energy->HasEnoughEnergyForPvP() && !configs.Matchmaking().PermitStartMatchWithoutEnergy()) {
        return PresentViewController(ViewControllerFactory::CreateNoticePopup(
            {CapitalText("notEnoughEnergyTitle"), Dravo::LocalizationManager::GetLocalizedString(
                                                      "notEnoughEnergyMessage", configs.Energy().ChargesPerMatch())}));
    }
    OnOnlineStartMatch();
    // The lobby asks before a battle without fuel, warns about empty loadout slots, and shows the search.
    caches.matchParams->Update(currentGameMode, caches.matchParams->EnvironmentKey());
    auto lobby = factory.CreateLobbyViewController();
    // Taken before the move leaves lobby empty, because the start is triggered only after the
    // lobby has been presented.
    LobbyViewController& shown = *lobby;
    wireframe.PresentViewController(std::move(lobby));
    shown.HandleStartClicked();
}

void BattleViewController::StartOfflineMatch() {
    // Checked again, because the popup can call this some time after Start() made its own check.
    if (startingMatch) return;
    const std::string map = configs.EnvironmentData().GetRandomEnvironmentKey();
    // If this fails, startingMatch stays false and the player can try again.
    if (!gameplayInitializer.SetupForPractice(currentGameMode.key, map, int(currentGameMode.team))) {
        return wireframe.DisplayToast(Dravo::LocalizationManager::GetLocalizedString("matchNotFound"));
    }
    startingMatch = true;
    OnOfflineStartMatch();
    AudioManager::SendAudioEvent(PracticeStartSound);
    AnalyticsManager::RequestedPracticeMatch(currentGameMode.key);
    gameplayInitializer.LoadMatchScene();
}

}  // namespace Stratolance
