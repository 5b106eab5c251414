#pragma once

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Row of a muted player. It stays in the list after the player was unmuted, so that this can be undone.
class MutedPlayerListItemView final : public Engine::Component {
public:
    Engine::Event<const std::string& /*id*/> OnUnmuteClicked;
    Engine::Event<const std::string& /*id*/, const std::string& /*name*/> OnMuteClicked;

    void SetPlayer(const std::string& id, const std::string& name);

    void Describe(Engine::Fields& fields) override;

private:
    void ShowAsMuted(bool muted);

    Engine::Ref<Engine::Text> playerNameText;
    Engine::Ref<Engine::Button> unmuteButton, muteButton;
    std::string playerId, playerName;
    Engine::Subscriptions clicks;
};

class MutedPlayerListView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, unmuteAllButton, submitSearchButton;
    Engine::Ref<Engine::InputField> searchInput;
    Engine::Ref<Engine::Entity> listSection;
    Engine::Ref<Engine::Text> emptyText;
    Engine::Ref<MutedPlayerListItemView> listItemPrefab;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Popup with the players whom the local player has muted in the chat. They can be unmuted here.
class MutedPlayerListViewController final : public ViewControllerImplementation<MutedPlayerListView>, ScreenServices {
public:
    explicit MutedPlayerListViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;
    /// Lists the muted players whose name contains the text.
    void Search(const std::string& name);
    void ShowPlayers(const EnvPlayerPrefs::Names& players);
    void AskToUnmuteAll();

    std::vector<Engine::Ref<MutedPlayerListItemView>> rows;
};

}  // namespace Stratolance
