#pragma once

#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ConsumableSlotView.h"

namespace Stratolance {

class ConsumableCollection;
class GameCollections;
class MetagamePartyCache;

/// Card of a player in the lobby. Shows their name and aircraft and, once they are ready, their equipment.
class LobbyPlayer final : public Engine::Component {
public:
    Engine::Ref<PlayerNameView> playerNameView;
    /// Filled by playerNameView. It has a line of its own, because the card has no room for it beside the name.
    Engine::Ref<Engine::Text> rankText;
    Engine::Ref<Engine::Image> aircraftThumbnail;
    Engine::Ref<Engine::Text> aircraftNameText, noEquipmentText;
    Engine::Ref<Engine::Entity> leaderMark, readyLabel, equipmentArea, missileArea, customizationArea;
    std::vector<Engine::Ref<ConsumableSlotView>> missileSlots, decalSlots;
    Engine::Ref<ConsumableSlotView> paintJobSlot;
    /// Covers the whole card. A click on another player's card opens its dropdown; a click on the player's own card
    /// opens their profile.
    Engine::Ref<Engine::Button> cardButton;
    Engine::Ref<Engine::Entity> dropdown;
    Engine::Ref<Engine::Button> profileButton, kickButton;

    void SetMissiles(const std::vector<std::string>& ids, const ConsumableCollection& consumables);
    /// Shows a picture of the aircraft in its paint job, and the paint job and decals in their slots.
    void SetCustomizations(const std::string& prefabIdentifier, const std::string& paintJobId,
                           const std::vector<std::string>& decalIds, const GameCollections& collections);
    /// Shows the equipment if the player is ready. Until then they can still change it, so a text replaces it.
    void SetEquipmentReady(bool ready);
    void ShowDropdown(bool show) { dropdown->SetActive(show); }

    void Describe(Engine::Fields& fields) override;
    /// Closes the dropdown, now and whenever something outside the card is selected.
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Subscription selection;
};

/// Place beside the player for a party member, or for the button that invites one.
class LobbyPartySlot final : public Engine::Component {
public:
    static constexpr float BlockedInviteButtonAlpha = 0.3f;

    Engine::Ref<LobbyPlayer> playerPreview;
    Engine::Ref<Engine::Button> inviteCard;
    /// Says why the invitation is disabled.
    Engine::Ref<Engine::Text> blockedText;

    void Hide();
    void SetOccupied(bool occupied);
    /// Disables the invitation, because the chosen mode can't be played with a party.
    void SetBlocked(bool blocked);

    void Describe(Engine::Fields& fields) override {
        fields("playerPreview", playerPreview)("inviteCard", inviteCard)("blockedText", blockedText);
    }
};

/// The player's own card, with the cards of their party members on both sides.
class LobbyPartyPreview final : public Engine::Component {
public:
    Engine::Ref<LobbyPlayer> localPlayerPreview;
    Engine::Ref<LobbyPartySlot> leftSlot, rightSlot;

    void Describe(Engine::Fields& fields) override {
        fields("leftSlot", leftSlot)("localPlayerPreview", localPlayerPreview)("rightSlot", rightSlot);
    }
};

/// Keeps the cards of the party up to date and handles clicks on them.
class LobbyPartyPreviewController final : public ViewElementController<LobbyPartyPreview>, ScreenServices {
public:
    LobbyPartyPreviewController(LobbyPartyPreview& preview, const ScreenServices& services)
        : ViewElementController(preview), ScreenServices(services) {}

    /// Raised if a player without a party clicks the invitation.
    Engine::Event<> OnMultiplayerRequested;
    /// Raised if a player with a party clicks the invitation.
    Engine::Event<> OnInvite;
    /// Raised with the id of the player whose profile should be opened.
    Engine::Event<const std::string&> OnProfileButtonClicked;

    void Present() override;
    /// Sets whether a click on another player's card opens its dropdown.
    void EnableDropdowns(bool value);
    /// Hides the invitation in the right slot while another widget uses that place.
    void SetRightSlotTaken(bool value);

private:
    void UpdateParty();
    void UpdateLocalPlayer();
    void ShowMember(LobbyPartySlot& slot, size_t index);
    /// Players can't have a party until they have played their first two battles.
    bool HasFlownFirstBattles() const;
    void HandleInvite();

    bool dropdownsEnabled = true, rightSlotTaken = false;
    /// Ids of the players in the left and the right slot.
    std::string shownIds[2];
};

}  // namespace Stratolance
