/*
 * Fills the three player cards of the lobby from the metagame caches and turns clicks on them into
 * events or party requests. Present subscribes UpdateParty to six caches, so a change in one of
 * them redraws the local card and both side slots as a whole. The other members take the left slot
 * and then the right, in the order of the party's list. shownIds records who is in which slot, and
 * the click handlers read it when a click comes. The cards and slots themselves know nothing of
 * the party; they show what the controller passes to them.
 */
#include "screens/lobby/LobbyPartyPreview.h"

#include <algorithm>

#include "analytics/AnalyticsManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/RankData.h"
#include "engine/render/Material.h"
#include "engine/world/World.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/customization/CustomizationUtils.h"

namespace Stratolance {

const Engine::RegisterComponents<LobbyPlayer, LobbyPartySlot, LobbyPartyPreview> registered;

void LobbyPlayer::Describe(Engine::Fields& fields) {
    fields("playerNameView", playerNameView)("rankText", rankText)("aircraftThumbnail", aircraftThumbnail);
    fields("aircraftNameText", aircraftNameText)("noEquipmentText", noEquipmentText)("leaderMark", leaderMark);
    fields("readyLabel", readyLabel)("equipmentArea", equipmentArea)("missileSlots", missileSlots);
    fields("profileButton", profileButton)("kickButton", kickButton)("cardButton", cardButton)("dropdown", dropdown);
    fields("missileArea", missileArea)("customizationArea", customizationArea)("paintJobSlot", paintJobSlot);
    fields("decalSlots", decalSlots);
}

void LobbyPlayer::OnEnable() {
    ShowDropdown(false);
    // The material is created once per card. Later calls find it on the thumbnail and keep its
    // random light offset. If it can't be created, the thumbnail stays as it is and the next
    // OnEnable tries again.
    if (!aircraftThumbnail->GetMaterial()) {
        if (const auto material = Engine::Material::Create("UI/AircraftThumbnail")) {
            material->Set("_LightOffset", GetWorld().Randoms().Value());
            aircraftThumbnail->SetMaterial(material);
        }
    }
    // The handler also closes the dropdown if nothing is selected. Selecting an entity inside the
    // card leaves it open.
    selection = Engine::InterfaceInput::Current().OnSelected.Subscribe([this](const Engine::Entity* selected) {
        if (!selected || !selected->IsChildOf(Owner())) ShowDropdown(false);
    });
}

void LobbyPlayer::OnDisable() {
    // Assigning an empty subscription drops the handler, which captures this. OnEnable subscribes
    // again.
    selection = {};
}

// The number of slots drives the loop, not the number of ids. With four slots and two known ids,
// slots 0 and 1 are set up and 2 and 3 become inactive; ids beyond the last slot aren't shown.
void LobbyPlayer::SetMissiles(const std::vector<std::string>& ids, const ConsumableCollection& consumables) {
    for (size_t i = 0; i < missileSlots.size(); ++i) {
        // A null result from the lookup is handled like a missing id: the slot becomes inactive
        // and isn't set up.
        const ConsumableDisplayInfo* info = i < ids.size() ? consumables.GetConsumableDisplayInfoById(ids[i]) : nullptr;
        missileSlots[i]->SetActiveStatus(info != nullptr);
        if (info) missileSlots[i]->Setup(info->Icon(), info->Background());
    }
    // This depends on the list of ids and not on the lookups above, so the area is hidden only for
    // an empty list.
    missileArea->SetActive(!ids.empty());
}

void LobbyPlayer::SetCustomizations(const std::string& prefabIdentifier, const std::string& paintJobId,
                                    const std::vector<std::string>& decalIds, const GameCollections& collections) {
    // The result may be null. The thumbnail gets its picture either way, while the paint job's
    // slot is active only if there is one.
    const PaintJob* paintJob = collections.paintJobs.GetPaintJobById(paintJobId);
    aircraftThumbnail->SetPicture(PaintedThumbnail(prefabIdentifier, paintJob));
    paintJobSlot->SetActiveStatus(paintJob != nullptr);
    if (paintJob) paintJobSlot->Setup(paintJob->ThumbnailReference(), {});
    bool wearsDecals = false;
    for (size_t i = 0; i < decalSlots.size(); ++i) {
        const Decal* decal = i < decalIds.size() ? collections.decals.GetById(decalIds[i]) : nullptr;
        decalSlots[i]->SetActiveStatus(decal != nullptr);
        if (decal) decalSlots[i]->Setup(decal->Icon(), {});
        // Accumulated with |= so that an empty slot after a filled one doesn't reset it. One decal
        // found is enough to keep the customization area visible, even without a paint job.
        wearsDecals |= decal != nullptr;
    }
    customizationArea->SetActive(paintJob || wearsDecals);
}

// The two are switched in opposite directions, so the equipment and the text are never both active
// after this call.
void LobbyPlayer::SetEquipmentReady(bool ready) {
    equipmentArea->SetActive(ready);
    noEquipmentText->Owner().SetActive(!ready);
}

// Switches off all three parts. To bring the slot back, call both SetOccupied and SetBlocked, as
// UpdateParty does, because SetOccupied alone doesn't touch blockedText.
void LobbyPartySlot::Hide() {
    inviteCard->Owner().SetActive(false);
    playerPreview->Owner().SetActive(false);
    blockedText->Owner().SetActive(false);
}

void LobbyPartySlot::SetOccupied(bool occupied) {
    inviteCard->Owner().SetActive(!occupied);
    playerPreview->Owner().SetActive(occupied);
}

// Changes how the invitation looks and reacts, not whether it is visible; that is up to
// SetOccupied. Passing false undoes everything, including the alpha, which returns to 1.
void LobbyPartySlot::SetBlocked(bool blocked) {
    inviteCard->SetInteractable(!blocked);
    inviteCard->Owner().GetOrAdd<Engine::CanvasGroup>().SetAlpha(blocked ? BlockedInviteButtonAlpha : 1);
    blockedText->Owner().SetActive(blocked);
}

void LobbyPartyPreviewController::Present() {
    ViewElementController::Present();
    // The observers ignore the cache they are given, because UpdateParty combines several caches.
    const auto update = [this](const auto&) { UpdateParty(); };
    subscriptions += caches.matchParams->AddCacheObserverCallback(update, true);
    subscriptions += caches.party->AddCacheObserverCallback(update, true);
    subscriptions += caches.aircrafts->AddCacheObserverCallback(update, true);
    subscriptions += caches.clan->AddCacheObserverCallback(update, true);
    subscriptions += caches.consumables->AddCacheObserverCallback(update, true);
    subscriptions += caches.player->AddCacheObserverCallback(update, true);
    LobbyPartySlot* slots[] = {element->leftSlot.Get(), element->rightSlot.Get()};
    for (size_t i = 0; i < 2; ++i) {
        // The handlers capture the card and the index, not the player. Whoever is in the slot at
        // the time of the click is the one affected.
        subscriptions += slots[i]->inviteCard->OnClick.Subscribe([this] { HandleInvite(); });
        LobbyPlayer& card = *slots[i]->playerPreview;
        // While dropdowns are disabled, a click passes false and so keeps the dropdown closed.
        subscriptions += card.cardButton->OnClick.Subscribe([this, &card] { card.ShowDropdown(dropdownsEnabled); });
        subscriptions += card.profileButton->OnClick.Subscribe([this, &card, i] {
            card.ShowDropdown(false);
            // The event takes a reference. The copy keeps the id unchanged if a subscriber causes
            // an update that puts someone else in this slot.
            OnProfileButtonClicked(std::string(shownIds[i]));
        });
        subscriptions += card.kickButton->OnClick.Subscribe([this, &card, i] {
            card.ShowDropdown(false);
            requestors->party->KickPartyMember(shownIds[i]);
            AnalyticsManager::PartyKick(shownIds[i]);
        });
    }
    // The player's own card has no dropdown handling; the click goes straight to the profile.
    subscriptions += element->localPlayerPreview->cardButton->OnClick.Subscribe(
        [this] { OnProfileButtonClicked(caches.player->PlayerId()); });
    // Fills the cards now, without waiting for a cache to change.
    UpdateParty();
}

// Disabling also closes dropdowns that are already open; otherwise their profile and kick buttons
// would remain usable. The lobby disables them while the player is ready.
void LobbyPartyPreviewController::EnableDropdowns(bool value) {
    dropdownsEnabled = value;
    if (value) return;
    element->leftSlot->playerPreview->ShowDropdown(false);
    element->rightSlot->playerPreview->ShowDropdown(false);
}

void LobbyPartyPreviewController::SetRightSlotTaken(bool value) {
    // exchange returns the old value, so repeated calls with the same value don't redraw the
    // cards. The flag matters only without a party, where the right slot would hold the
    // invitation.
    if (std::exchange(rightSlotTaken, value) != value) UpdateParty();
}

bool LobbyPartyPreviewController::HasFlownFirstBattles() const {
    return caches.player->HasCompletedOnboardingStep("FirstBattleStep") &&
           caches.player->HasCompletedOnboardingStep("SecondBattleStep");
}

// Whether there is a party is checked at the click. The lobby answers OnInvite by sharing the
// party and OnMultiplayerRequested by opening the party setup.
void LobbyPartyPreviewController::HandleInvite() {
    if (caches.party->HasParty()) {
        OnInvite();
    } else {
        OnMultiplayerRequested();
    }
}

// The cases are tested in order: before the first two battles both slots are hidden, without a
// party only the right one can offer an invitation, and with a party both show a member or an
// invitation.
void LobbyPartyPreviewController::UpdateParty() {
    UpdateLocalPlayer();
    LobbyPartySlot &left = *element->leftSlot, &right = *element->rightSlot;
    const GameMode& mode = caches.matchParams->GameMode();
    if (!HasFlownFirstBattles()) {
        left.Hide();
        return right.Hide();
    }
    if (!caches.party->HasParty()) {
        left.Hide();
        // Practice has no invitation, and neither has a lobby in which the combat trials use this
        // place.
        if (!mode.IsOnlineMode() || rightSlotTaken) return right.Hide();
        right.SetOccupied(false);
        // A mode without teams keeps the invitation visible but dimmed, with the text that
        // explains it.
        right.SetBlocked(!GamemodesUtils::IsGameModeTeamBased(mode.key));
        return;
    }
    // Holds positions in the party's list, without the local player. If the members are A, the
    // player and B, it becomes {0, 2}: A goes left and B goes right. Others after the second have
    // no slot.
    std::vector<size_t> others;
    const auto& members = caches.party->Party()->members;
    for (size_t i = 0; i < members.size(); ++i) {
        if (members[i].playerId != caches.player->PlayerId()) others.push_back(i);
    }
    LobbyPartySlot* slots[] = {&left, &right};
    for (size_t i = 0; i < 2; ++i) {
        // Removes the dimming that may be left from the time without a party. A free slot then
        // offers a working invitation.
        slots[i]->SetBlocked(false);
        slots[i]->SetOccupied(i < others.size());
        const std::string id = i < others.size() ? members[others[i]].playerId : "";
        // An open dropdown belongs to the player who was in this slot before.
        if (std::exchange(shownIds[i], id) != id) slots[i]->playerPreview->ShowDropdown(false);
        if (i < others.size()) ShowMember(*slots[i], others[i]);
    }
}

// Reads the player's own caches instead of their entry in the party, so the card is filled without
// a party too.
void LobbyPartyPreviewController::UpdateLocalPlayer() {
    LobbyPlayer& card = *element->localPlayerPreview;
    const MetagamePlayerCache& player = *caches.player;
    card.playerNameView->SetupPlayerName(player.Name(), player.HasDivAduzPass(), caches.clan->Tag());
    card.playerNameView->SetupFlag(Engine::Sprite(collections.flags.GetByCountryCode(player.CountryCode()).Sprite()));
    card.playerNameView->SetRankObjectVisibility(false);  // The text contains the same picture.
    card.playerNameView->SetupRankWithBadge(player.Rank());
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId());
    card.aircraftNameText->SetText(aircraft ? aircraft->GetNameLocalized() : "");
    // The 3D aircraft is visible behind the player's own card, and their loadouts beside it.
    card.aircraftThumbnail->Owner().SetActive(false);
    card.equipmentArea->SetActive(false);
    card.noEquipmentText->Owner().SetActive(false);

    // The party may be absent. Both marks below test it first and are then switched off.
    const auto& party = caches.party->Party();
    card.leaderMark->SetActive(party && party->leaderId == player.PlayerId());
    card.readyLabel->SetActive(party && std::ranges::any_of(party->members, [&](const Party::Member& member) {
                                   return member.playerId == player.PlayerId() && member.Ready();
                               }));
}

// Needs a party and a valid index into its members. UpdateParty ensures both, because it takes the
// index from the same list just before the call.
void LobbyPartyPreviewController::ShowMember(LobbyPartySlot& slot, size_t index) {
    const Party& party = *caches.party->Party();
    const Party::Member& member = party.members[index];
    LobbyPlayer& card = *slot.playerPreview;
    const Profile& profile = member.profile;
    card.playerNameView->SetupPlayerName(profile.name, profile.hasDivAduzPass, ClanUtils::FormatTag(profile.clanTag));
    card.playerNameView->SetupFlag(Engine::Sprite(collections.flags.GetByCountryCode(profile.flag).Sprite()));
    card.playerNameView->SetRankObjectVisibility(false);
    card.playerNameView->SetupRankWithBadge(configs.Ranks().GetByXp(profile.xp));
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(profile.aircraftId);
    card.aircraftNameText->SetText(aircraft ? aircraft->GetNameLocalized() : "");
    // The aircraft is shown in any case, but the paint job and decals are passed on only for a
    // ready member. The decltype expression creates an empty list of the same type as decalIds,
    // which the conditional operator needs.
    card.SetCustomizations(CustomizationUtils::GetAircraftModel(configs, profile.aircraftId),
                           member.Ready() ? profile.paintJobId : "",
                           member.Ready() ? profile.decalIds : decltype(profile.decalIds)(), collections);
    card.SetEquipmentReady(member.Ready());
    card.noEquipmentText->SetText(Dravo::LocalizationManager::GetLocalizedString("playerNotReady"));
    // readyData is read only after Ready() has confirmed it.
    if (member.Ready()) card.SetMissiles(member.readyData->missiles, collections.consumables);
    card.leaderMark->SetActive(member.playerId == party.leaderId);
    card.readyLabel->SetActive(member.Ready());
    // Only the leader of the party sees the button that removes a member.
    card.kickButton->Owner().SetActive(party.leaderId == caches.player->PlayerId());
}

}  // namespace Stratolance
