/*
 * Decides which game modes a player may choose and draws a card for each. CanFly and the cards
 * share the same two tests, whether the mode is offered and whether the rank suffices, so they
 * can't disagree about them. Setup derives the whole state of a card from its mode; SetFocused and
 * Unlock then adjust it. Unlock has to follow Setup, which would lock the card again.
 */
#include "screens/lobby/GameModeCard.h"

#include "data/RemoteConfigCollection.h"
#include "data/events/SeasonalEventsData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/RankData.h"
#include "engine/render/Material.h"
#include "engine/ui/Tween.h"
#include "libs/localization/CapitalText.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<GameModeCard> registered;

const char* GetObjectiveKey(const GameMode& mode) {
    if (mode.key == GamemodesUtils::PayloadKey) {
        if (mode.IsOnlineMode()) return "objectivePayloadShort";  // the server chooses the team
        return mode.team == Team::TeamId2 ? "objectiveDefendShort" : "objectiveAttackShort";
    }
    // Any key that isn't known here gets the deathmatch text.
    return mode.key == GamemodesUtils::SkirmishKey     ? "objectiveSkirmishShort"
           : mode.key == GamemodesUtils::FreeForAllKey ? "objectiveFreeForAllShort"
                                                       : "objectiveDeathmatchShort";
}

std::string GetModeName(const GameMode& mode) {
    if (!mode.IsValid()) return "-";
    return CapitalText(GamemodesUtils::GetCutsceneNameKey(mode.key, mode.matchType == GameMode::Type::Offline));
}

Engine::Sprite GetModePicture(const GameMode& mode, const ScreenServices& services) {
    // Has to come before the usual skirmish picture at the end, which would otherwise win during
    // the event.
    if (mode.key == GamemodesUtils::SkirmishKey && services.configs.SeasonalEventsData().IsUfoAvailable()) {
        return "background-ufo";
    }
    if (mode.key == GamemodesUtils::DeathmatchKey) return "background-desert";
    if (mode.key == GamemodesUtils::FreeForAllKey) return "background-archipelago-night";
    // Payload and any unknown mode share the last picture.
    return mode.key == GamemodesUtils::SkirmishKey ? "background-archipelago" : "background-volcano";
}

static bool IsOffered(const Gamemode* rules, const ScreenServices& services) {
    if (!rules || !rules->enabled) return false;
    // In the new economy, a mode with combat trials switched on is offered only if it really has
    // one. In the old economy, being enabled is enough.
    return !services.configs.IsNewEconomyOn() || !rules->isCombatTrialEnabled || rules->HasCombatTrial();
}

/// Practice needs no rank, except in payload.
static bool HasRankFor(const GameMode& mode, const Gamemode& rules, const ScreenServices& services) {
    const bool needsNone = mode.matchType == GameMode::Type::Offline && mode.key != GamemodesUtils::PayloadKey;
    return needsNone || services.caches.player->HasEnoughRank(rules.minimumPlayerRank);
}

bool CanFly(const GameMode& mode, const ScreenServices& services) {
    const Gamemode* rules = services.configs.GamemodesData().TryGetGamemode(mode.key);
    // IsOffered has to be asked first: it rejects a missing mode, and only then may `rules` be
    // dereferenced.
    return IsOffered(rules, services) && HasRankFor(mode, *rules, services);
}

void GameModeCard::Describe(Engine::Fields& fields) {
    fields("button", button)("nameText", nameText)("objectiveText", objectiveText)("unlockText", unlockText);
    fields("unlockImage", unlockImage);
    fields("unlockAtOverlay", unlockAtOverlay)("exitPartyToUnlockOverlay", exitPartyToUnlockOverlay);
    fields("selectedFrame", selectedFrame)("render", render)("eventLiveTag", eventLiveTag);
}

void GameModeCard::OnCreate() {
    button->OnClick.Add([this] {
        // A quick second tap stops the running animation and starts over from the shrinking step.
        // SetTarget ties the sequence to this card so that KillTweens can find it. The whole press
        // takes 0.2 seconds.
        Engine::KillTweens(*this);
        Engine::Sequence pressed;
        pressed.Append(Engine::Scale(Owner(), 0.95f, 0.1f)).Append(Engine::Scale(Owner(), 1, 0.1f)).SetTarget(*this);
    });
}

void GameModeCard::Setup(const GameMode& newMode, const ScreenServices& services) {
    mode = newMode;
    const Gamemode* rules = services.configs.GamemodesData().TryGetGamemode(mode.key);
    // Hides the card even if the mode is unknown, before the return below. The mode is stored
    // already, so Mode() answers for hidden cards, too.
    Owner().SetActive(IsOffered(rules, services));
    if (!rules) return;
    const MetagameStratoCupCache& cup = *services.caches.stratoCup;
    // Practice doesn't look up a cup, so its cards don't get the live tag.
    const std::optional<Cup> activeCup = mode.IsOnlineMode() ? cup.GetActiveCup() : std::nullopt;
    eventLiveTag->Owner().SetActive(activeCup && cup.State() == StratoCupState::Ongoing && cup.IsStratoCupAvailable() &&
                                    activeCup->GameModeHasScores(mode.key));
    render->SetPicture(GetModePicture(mode, services));
    nameText->SetText(GetModeName(mode));
    objectiveText->SetText(Dravo::LocalizationManager::GetLocalizedString(GetObjectiveKey(mode)));
    const bool hasEnoughRank = HasRankFor(mode, *rules, services);
    // True if a party keeps the player from this mode: it is played online and without teams.
    // Practice isn't affected.
    const bool alone =
        mode.IsOnlineMode() && services.caches.party->HasParty() && !GamemodesUtils::IsGameModeTeamBased(mode.key);
    button->SetInteractable(hasEnoughRank && !alone);
    unlockAtOverlay->SetActive(!hasEnoughRank);
    // A missing rank takes precedence, so the two overlays are never shown together. A player with
    // a party and too low a rank sees only the rank, since leaving the party wouldn't help yet.
    exitPartyToUnlockOverlay->SetActive(hasEnoughRank && alone);
    if (const Rank* rank = services.configs.Ranks().GetByIndex(rules->minimumPlayerRank)) {
        unlockText->SetText(rank->FullName());
        unlockImage->SetPicture(Engine::Sprite(rank->Sprite()));
    }
}

// Also shows a card that Setup has hidden because its mode isn't offered. The mode and the texts
// stay as Setup left them.
void GameModeCard::Unlock() {
    Owner().SetActive(true);
    button->SetInteractable(true);
    unlockAtOverlay->SetActive(false);
    exitPartyToUnlockOverlay->SetActive(false);
}

void GameModeCard::SetFocused(bool focused) {
    selectedFrame->SetActive(focused);
    // The cards that aren't selected are grey.
    render->SetMaterial(focused ? nullptr : Engine::Material::Create("UI/Grayscale"));
    render->SetAlpha(focused ? 1 : 0.7f);
}

}  // namespace Stratolance
