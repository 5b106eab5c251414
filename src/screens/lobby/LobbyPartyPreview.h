#pragma once

#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ConsumableSlotView.h"

namespace Stratolance {

class ConsumableCollection;
class GameCollections;
class MetagamePartyCache;

/// The card of somebody who will fly: who he is, his jet and, once he is ready, what he takes along.
class LobbyPlayer final : public Engine::Component {
public:
    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<Engine::Image> aircraftThumbnail;
    Engine::Ref<Engine::Text> aircraftNameText, noEquipmentText;
    Engine::Ref<Engine::Entity> leaderMark, readyLabel, equipmentArea, missileArea, customizationArea;
    std::vector<Engine::Ref<ConsumableSlotView>> missileSlots, decalSlots;
    Engine::Ref<ConsumableSlotView> paintJobSlot;
    /// The whole card. It opens the dropdown with what can be done about the player.
    Engine::Ref<Engine::Button> cardButton;
    Engine::Ref<Engine::Entity> dropdown;
    Engine::Ref<Engine::Button> profileButton, kickButton;

    void SetMissiles(const std::vector<std::string>& ids, const ConsumableCollection& consumables);
    /// The picture that the aircraft has in its paint, and what it wears.
    void SetCustomizations(const std::string& aircraftId, const std::string& paintJobId,
                           const std::vector<std::string>& decalIds, const GameCollections& collections);
    /// Players who aren't ready haven't decided yet what they take along.
    void SetEquipmentReady(bool ready);
    void ShowDropdown(bool show) { dropdown->SetActive(show); }

    void Describe(Engine::Fields& fields) override;
    /// The dropdown closes when the player turns to something else.
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Subscription selection;
};

/// Beside the player: another member of his party, or the invitation to bring one.
class LobbyPartySlot final : public Engine::Component {
public:
    static constexpr float BlockedInviteButtonAlpha = 0.3f;

    Engine::Ref<LobbyPlayer> playerPreview;
    Engine::Ref<Engine::Button> inviteCard;

    void Hide();
    void SetOccupied(bool occupied);
    /// This mode is flown alone.
    void SetBlocked(bool blocked);

    void Describe(Engine::Fields& fields) override { fields("playerPreview", playerPreview)("inviteCard", inviteCard); }
};

/// The player between the others of his party.
class LobbyPartyPreview final : public Engine::Component {
public:
    Engine::Ref<LobbyPlayer> localPlayerPreview;
    Engine::Ref<LobbyPartySlot> leftSlot, rightSlot;

    void Describe(Engine::Fields& fields) override {
        fields("leftSlot", leftSlot)("localPlayerPreview", localPlayerPreview)("rightSlot", rightSlot);
    }
};

/// Keeps the cards up to date.
class LobbyPartyPreviewController final : public ViewElementController<LobbyPartyPreview>, ScreenServices {
public:
    LobbyPartyPreviewController(LobbyPartyPreview& preview, const ScreenServices& services)
        : ViewElementController(preview), ScreenServices(services) {}

    /// He is alone and wants company.
    Engine::Event<> OnMultiplayerRequested;
    /// There is room in his party.
    Engine::Event<> OnInvite;
    /// With the id of the player whose profile is wanted.
    Engine::Event<const std::string&> OnProfileButtonClicked;

    void Present() override;
    /// Whether the others' cards tell more when they are clicked.
    void EnableDropdowns(bool value);
    /// Something else stands in the place of the invitation.
    void SetRightSlotTaken(bool value);

private:
    void UpdateParty();
    void UpdateLocalPlayer();
    void ShowMember(LobbyPartySlot& slot, size_t index);
    /// Before their first two battles players fly alone.
    bool HasFlownFirstBattles() const;
    void HandleInvite();

    bool dropdownsEnabled = true, rightSlotTaken = false;
    /// Whose cards stand left and right.
    std::string shownIds[2];
};

}  // namespace Stratolance
