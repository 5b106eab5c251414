/*
 * Lets the player pick an online game mode, or leads a new player into a prepared practice match.
 * Present fills the cards and restores the mode from the match parameters; Select then keeps
 * `current` and the confirm button in step with the cards. Confirm is where the choice is saved,
 * for the next visit, for the match and for the party. SelectForOnboarding must run after Present,
 * which would overwrite its mode and map.
 */
#include "screens/lobby/GameModeSelectionViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/OnboardingConfigData.h"
#include "data/match/EnvironmentData.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/events/StratoCupEventDetailsPopupViewController.h"
#include "screens/lobby/BattleViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<GameModeSelectionView> registered;

static constexpr uint32_t ModesOpenedSound = AudioEvents::BattleButton, ModeConfirmedSound = AudioEvents::ConfirmButton;

void GameModeSelectionView::Describe(Engine::Fields& fields) {
    fields("backButton", backButton)("confirmButton", confirmButton)("practiceButton", practiceButton);
    fields("payloadModeCard", payloadModeCard)("skirmishModeCard", skirmishModeCard);
    fields("deathmatchModeCard", deathmatchModeCard)("freeForAllModeCard", freeForAllModeCard);
    fields("cardsContainer", cardsContainer)("onboardingGameModeGroup", onboardingGameModeGroup);
    fields("onboardingAttackCard", onboardingAttackCard)("onboardingDefendCard", onboardingDefendCard);
    fields("onboardingSkirmishCard", onboardingSkirmishCard)("DialogTransformRight", DialogTransformRight);
}

// Replaces the row of cards with a single onboarding card. `payloadCard` matters only for payload
// practice and should be the attack or the defend card. Cards are compared by address, so another
// card would leave all three hidden.
void GameModeSelectionView::SetupForOnboarding(bool payloadPractice, GameModeCard& payloadCard) {
    cardsContainer->SetActive(false);
    onboardingGameModeGroup->SetActive(true);
    const GameModeCard& shown = payloadPractice ? payloadCard : *onboardingSkirmishCard;
    for (auto& card : {onboardingAttackCard, onboardingDefendCard, onboardingSkirmishCard}) {
        card->Owner().SetActive(card.Get() == &shown);
    }
}

GameModeSelectionViewController::GameModeSelectionViewController(const ScreenServices& services)
    : ScreenServices(services) {
    // The screen plays its own sounds when it opens, is confirmed or goes back.
    UseAutomaticSounds = false;
}

void GameModeSelectionViewController::Present() {
    const std::pair<GameModeCard*, const char*> modes[] = {{view->payloadModeCard.Get(), "payload"},
                                                           {view->skirmishModeCard.Get(), "skirmish"},
                                                           {view->deathmatchModeCard.Get(), "deathmatch"},
                                                           {view->freeForAllModeCard.Get(), "freeForAll"}};
    for (auto& [card, key] : modes) {
        card->Setup(GameMode::Online(key), *this);
        cards.push_back(card);
        // The card pointer is copied into the callback because the array it comes from ends with
        // this method. The mode is read at the time of the click.
        subscriptions += card->button->OnClick.Subscribe([this, card = card] {
            Select(card->Mode());
            FeedbackManager::PlayCardSelection(card->Mode().key);
        });
        subscriptions += card->eventLiveTag->OnClick.Subscribe([this, key = std::string(key)] {
            PresentViewController(factory.CreateStratoCupEventDetailsPopupViewController(key));
        });
    }
    subscriptions += view->backButton->OnClick.Subscribe([this] { Back(); });
    subscriptions += view->confirmButton->OnClick.Subscribe([this] { Confirm(); });
    // Practice isn't possible with a party.
    view->practiceButton->Owner().SetActive(!caches.party->HasParty());
    subscriptions += view->practiceButton->OnClick.Subscribe([this] { Practice(); });
    // Kept so that Confirm hands the same map back along with the new mode.
    environmentKey = caches.matchParams->EnvironmentKey();
    // Has to follow the loop, as Select searches the cards collected there. If none has the stored
    // mode, nothing is selected and confirming stays disabled until the player taps a card.
    Select(caches.matchParams->GameMode());
    if (current.IsValid()) FeedbackManager::PlayCardSelection(current.key);
    AudioManager::SendAudioEvent(ModesOpenedSound);
}

// Focuses the card with this mode and takes the focus from the others. The argument must not refer
// to `current`, which is cleared before the comparison.
void GameModeSelectionViewController::Select(const GameMode& mode) {
    current = {};
    for (GameModeCard* card : cards) {
        card->SetFocused(card->Mode() == mode);
        if (card->Mode() == mode) current = mode;
    }
    view->confirmButton->SetInteractable(current.IsValid());
}

void GameModeSelectionViewController::SelectForOnboarding(GameModeCard& card) {
    // The card alone decides the match: any card other than the skirmish and the defend card means
    // attacking in payload.
    const GameMode mode = &card == view->onboardingSkirmishCard.Get() ? GameMode::Practice("skirmish")
                          : &card == view->onboardingDefendCard.Get() ? GameMode::Practice("payload", Team::Defender)
                                                                      : GameMode::Practice("payload", Team::Attacker);
    card.Setup(mode, *this);
    // Setup may have locked or hidden the card because of the player's rank or the server's offer.
    // Onboarding overrides both.
    card.Unlock();
    card.SetFocused(true);
    view->practiceButton->Owner().SetActive(false);
    view->confirmButton->SetInteractable(true);
    // Set directly, because Select searches only `cards`, which doesn't contain the onboarding
    // cards, and would clear the mode.
    current = mode;
    const EnvironmentData& maps = configs.EnvironmentData();
    environmentKey = configs.OnboardingConfigData().OnboardingMapKey();
    // Players can't continue without this match, even if the configuration no longer has its map.
    if (!maps.RemoteConfig().maps.contains(environmentKey)) environmentKey = maps.GetRandomEnvironmentKey();
    FeedbackManager::PlayCardSelection(mode.key);
}

// Relies on the confirm button being disabled while no mode is selected, so `current` isn't
// checked again.
void GameModeSelectionViewController::Confirm() {
    EnvPlayerPrefs::SetLastPlayedGameMode(current.key, current.team);
    caches.matchParams->Update(current, environmentKey);
    // The party is told only the mode, not the map.
    if (caches.party->HasParty()) requestors->party->SetGameMode(current.key);
    AudioManager::SendAudioEvent(ModeConfirmedSound);
    Close();
    // Comes last, so that listeners already find the chosen mode and map in the match parameters.
    OnConfirm();
}

void GameModeSelectionViewController::Practice() {
    auto practice = factory.CreateBattleViewController();
    // The mode has to be handed over before the screen is presented, since it decides the
    // preselected card. Nothing is saved here, and this screen isn't closed.
    practice->OfferPractice(current.key);
    wireframe.PresentViewController(std::move(practice));
}

void GameModeSelectionViewController::Back() {
    AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
    Close();
}

}  // namespace Stratolance
