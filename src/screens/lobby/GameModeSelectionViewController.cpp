#include "screens/lobby/GameModeSelectionViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesData.h"
#include "data/progress/RankData.h"
#include "match/control/records/GamemodesUtils.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"

namespace Stratolance {

static const Engine::RegisterComponents<GameModeCard, GameModeSelectionView> gameModeSelectionRegistered;

static constexpr uint32_t ModesOpenedSound = 2068497490, ModeConfirmedSound = 2733442664;

const char* GetObjectiveKey(std::string_view gameMode) {
    return gameMode == "payload"      ? "objectiveAttackShort"
           : gameMode == "skirmish"   ? "objectiveSkirmishShort"
           : gameMode == "freeForAll" ? "objectiveFreeForAllShort"
                                      : "objectiveDeathmatchShort";
}

void GameModeCard::Describe(Engine::Fields& fields) {
    fields("button", button)("nameText", nameText)("objectiveText", objectiveText)("unlockText", unlockText);
    fields("unlockAtOverlay", unlockAtOverlay)("exitPartyToUnlockOverlay", exitPartyToUnlockOverlay);
    fields("selectedFrame", selectedFrame)("render", render);
}

void GameModeCard::SetUnlocked(bool hasEnoughRank, const Rank* rank, bool showExitPartyOverlay) {
    button->SetInteractable(hasEnoughRank && !showExitPartyOverlay);
    unlockAtOverlay->SetActive(!hasEnoughRank);
    if (rank) unlockText->SetText(rank->DisplayName());
    exitPartyToUnlockOverlay->SetActive(hasEnoughRank && showExitPartyOverlay);
}

void GameModeCard::SetFocused(bool focused) {
    selectedFrame->SetActive(focused);
    render->SetAlpha(focused ? 1 : 0.7f);
}

void GameModeSelectionView::Describe(Engine::Fields& fields) {
    fields("backButton", backButton)("confirmButton", confirmButton)("payloadModeCard", payloadModeCard);
    fields("skirmishModeCard", skirmishModeCard)("deathmatchModeCard", deathmatchModeCard);
    fields("freeForAllModeCard", freeForAllModeCard);
}

GameModeSelectionViewController::GameModeSelectionViewController(const ScreenServices& services)
    : ScreenServices(services) {
    UseAutomaticSounds = false;
}

void GameModeSelectionViewController::Present() {
    SetupCard(*view->payloadModeCard, "payload", "background-volcano");
    SetupCard(*view->skirmishModeCard, "skirmish", "background-archipelago");
    SetupCard(*view->deathmatchModeCard, "deathmatch", "background-desert");
    SetupCard(*view->freeForAllModeCard, "freeForAll", "background-archipelago");
    subscriptions += view->backButton->OnClick.Subscribe([this] { Back(); });
    subscriptions += view->confirmButton->OnClick.Subscribe([this] { Confirm(); });
    Select(caches.matchParams->GameMode().key);
    AudioManager::SendAudioEvent(ModesOpenedSound);
}

void GameModeSelectionViewController::SetupCard(GameModeCard& card, const std::string& key, const char* picture) {
    const Gamemode* mode = configs.GamemodesData().TryGetGamemode(key);
    card.Owner().SetActive(mode && mode->enabled);
    if (!mode) return;
    cards.emplace_back(key, &card);
    using Dravo::LocalizationManager;
    card.render->SetPicture(picture);
    card.nameText->SetText(LocalizationManager::GetLocalizedString(Match::GamemodesUtils::GetCutsceneNameKey(key, false)));
    card.objectiveText->SetText(LocalizationManager::GetLocalizedString(GetObjectiveKey(key)));
    card.SetUnlocked(caches.player->HasEnoughRank(mode->minimumPlayerRank),
                     configs.Ranks().GetByIndex(mode->minimumPlayerRank),
                     caches.party->HasParty() && !Match::GamemodesUtils::IsGameModeTeamBased(key));
    subscriptions += card.button->OnClick.Subscribe([this, key] {
        Select(key);
        FeedbackManager::PlayCardSelection(key);
    });
}

void GameModeSelectionViewController::Select(const std::string& key) {
    current = {};
    for (auto& [mode, card] : cards) {
        card->SetFocused(mode == key);
        if (mode == key) current = GameMode::Online(key);
    }
    view->confirmButton->SetInteractable(current.IsValid());
}

void GameModeSelectionViewController::Confirm() {
    EnvPlayerPrefs::SetLastPlayedGameMode(current.key, current.team);
    caches.matchParams->Update(current, caches.matchParams->EnvironmentKey());
    if (caches.party->HasParty()) requestors->party->SetGameMode(current.key);
    AudioManager::SendAudioEvent(ModeConfirmedSound);
    SelfDismiss();
    OnConfirm();
}

void GameModeSelectionViewController::Back() {
    AudioManager::SendAudioEvent(SoundEvents::ScreenClosed);
    SelfDismiss();
}

}  // namespace Stratolance
