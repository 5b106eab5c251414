/*
 * Lists the muted players and lets the local player search them, unmute them or mute them again.
 * Present and the search field call Search, which filters the stored names and hands the result to
 * ShowPlayers, which replaces the rows. A click on a row changes the stored mutes but leaves the
 * list as it is, so an unmuted player stays visible until the next search.
 */
#include "screens/settings/MutedPlayerListViewController.h"

#include "core/audio/FeedbackManager.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "metagame/chat/ChatClient.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<MutedPlayerListItemView, MutedPlayerListView> registered;

// A row

void MutedPlayerListItemView::Describe(Engine::Fields& fields) {
    fields("playerNameText", playerNameText)("unmuteButton", unmuteButton)("muteButton", muteButton);
}

// Meant for one call per row. A second call would add another pair of click handlers, and a click
// would then raise its event twice. The name is kept with its tags for muting again; they are
// removed just for display.
void MutedPlayerListItemView::SetPlayer(const std::string& id, const std::string& name) {
    playerId = id;
    playerName = name;
    playerNameText->SetText(Engine::WithoutTags(name));
    clicks += unmuteButton->OnClick.Subscribe([this] {
        ShowAsMuted(false);
        OnUnmuteClicked(playerId);
    });
    clicks += muteButton->OnClick.Subscribe([this] {
        ShowAsMuted(true);
        OnMuteClicked(playerId, playerName);
    });
    // A new row stands for a player who is muted, so it starts with the unmute button.
    ShowAsMuted(true);
}

void MutedPlayerListItemView::ShowAsMuted(bool muted) {
    unmuteButton->Owner().SetActive(muted);
    muteButton->Owner().SetActive(!muted);
}

// The list

void MutedPlayerListView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("unmuteAllButton", unmuteAllButton);
    fields("searchInput", searchInput)("submitSearchButton", submitSearchButton)("listSection", listSection);
    fields("emptyText", emptyText)("listItemPrefab", listItemPrefab);
}

void MutedPlayerListViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->searchInput->OnSubmit.Subscribe([this](const std::string& name) { Search(name); });
    subscriptions += view->submitSearchButton->OnClick.Subscribe([this] { Search(view->searchInput->GetText()); });
    subscriptions += view->unmuteAllButton->OnClick.Subscribe([this] { AskToUnmuteAll(); });
    Search("");
}

void MutedPlayerListViewController::Search(const std::string& name) {
    const std::string wanted = Engine::ToLower(name);
    EnvPlayerPrefs::Names found;
    for (auto& [id, player] : EnvPlayerPrefs::GetMutedPlayers()) {
        // Both sides are in lower case, and the text may stand anywhere in the name: "ANN" finds
        // "Joanna".
        if (Engine::ToLower(player).find(wanted) != std::string::npos) found[id] = player;
    }
    ShowPlayers(found);
}

void MutedPlayerListViewController::ShowPlayers(const EnvPlayerPrefs::Names& players) {
    // The member is emptied before the old rows are destroyed, so it doesn't refer to rows that
    // are gone.
    for (auto& row : std::exchange(rows, {})) row->Owner().DestroyNow();
    for (auto& [id, name] : players) {
        MutedPlayerListItemView& row = AddRow(*view->listItemPrefab, *view->listSection);
        row.SetPlayer(id, name);
        subscriptions += row.OnUnmuteClicked.Subscribe([](const std::string& one) {
            FeedbackManager::PlayGeneralButton();
            ChatUtils::UnmutePlayer(one);
        });
        subscriptions += row.OnMuteClicked.Subscribe([this](const std::string& one, const std::string& called) {
            FeedbackManager::PlayGeneralButton();
            // Muting goes through the chat client if there is one, and otherwise straight to
            // ChatUtils.
            if (chat) return chat->MutePlayer(one, called);
            ChatUtils::MutePlayer(one, called);
        });
        rows.emplace_back(&row);
    }
    // Asks the stored list, not the players passed in, which may be a search result. An empty
    // result with three muted players shows "noMutedPlayerFound" and keeps the button for unmuting
    // all usable.
    const bool isAnybodyMuted = !EnvPlayerPrefs::GetMutedPlayers().empty();
    view->emptyText->Owner().SetActive(players.empty());
    view->emptyText->SetKey(isAnybodyMuted ? "noMutedPlayerFound" : "nobodyMuted");
    view->unmuteAllButton->SetInteractable(isAnybodyMuted);
}

void MutedPlayerListViewController::AskToUnmuteAll() {
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupTwoButtons({CapitalText("unmuteAllConfirmationPopupTitle"),
                            LocalizationManager::GetLocalizedString("unmuteAllConfirmationPopupText",
                                                                    int(EnvPlayerPrefs::GetMutedPlayers().size()))},
                           {GenericPopupButtonColor::White, CapitalText("no"), {}},
                           {GenericPopupButtonColor::Red, CapitalText("yes"), WhileAlive([this] {
                                // Must come before ShowPlayers, which reads the stored list to
                                // choose the text and the state of the button.
                                ChatUtils::UnmuteAll();
                                ShowPlayers({});
                            })},
                           [] {});
    PresentViewController(std::move(popup));
}

}  // namespace Stratolance
