/*
 * Wires the buttons and the code field of the party popup to two server requests. Present
 * subscribes the handlers, and a click or a submitted code leads to HandleCreate or HandleJoin.
 * Both share the locked flag, so the first request shuts out the other kind as well as a repeat.
 * Success and failure both end in closing the popup, so the flag isn't set back.
 */
#include "screens/lobby/PartySetupViewController.h"

#include "analytics/AnalyticsManager.h"
#include "core/environment/EnvironmentChooser.h"
#include "core/utilities/ShareSheetUtils.h"
#include "engine/base/Text.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/create_party.pb.h"

namespace Stratolance {

const Engine::RegisterComponents<PartySetupView> registered;

PartySetupViewController::PartySetupViewController(const ScreenServices& services, std::string gameMode)
    : ScreenServices(services), gameMode(std::move(gameMode)) {
    SoundsAtClick = true;
    FadeOutSeconds = 0.2f;
}

void PartySetupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    if (EnvironmentChooser::CurrentEnvironment().IsBuiltIn()) {
        view->hint->SetKey("partyHintOwnServer");
        view->codeHint->Owner().SetActive(false);
    }
    // Codes are in capitals. If the player pastes a whole invitation, keep only the code.
    subscriptions += view->idInputField->OnValueChanged.Subscribe([this](const std::string& typed) {
        const std::string code = Engine::ToUpper(ShareSheetUtils::FindPartyId(typed));
        // Writes back only if the text differs, and without notice, so that the correction doesn't
        // run this handler again.
        if (code != typed) view->idInputField->SetTextWithoutNotice(code);
    });
    subscriptions += view->createButton->OnClick.Subscribe([this] { HandleCreate(); });
    subscriptions += view->joinButton->OnClick.Subscribe([this] { HandleJoin(); });
    subscriptions += view->idInputField->OnSubmit.Subscribe([this](const std::string& typed) {
        // Submitting an empty field must not reach HandleJoin, which would set locked and send a
        // request.
        if (!typed.empty()) HandleJoin();
    });
}

void PartySetupViewController::HandleCreate() {
    // The exchange returns the old value: the first click reads false and goes on, a second one
    // reads true and stops here.
    if (std::exchange(locked, true)) return;
    // The answer may come after the popup is gone, so the callbacks reach it only through
    // WhileAlive.
    const std::function<void()> close = WhileAlive([this] { Close(); });
    requestors->party->CreateParty(
        gameMode, requestors->matchmakingRegion->GetCurrentRegionName(),
        [close](const protos::CreatePartyResponse& reply) {
            AnalyticsManager::PartyCreate(std::string(reply.party_id()));
            close();
        },
        [&wireframe = wireframe, close](const MetagameError&) {
            wireframe.DisplayToast(CapitalText("partyCreateError"));
            close();
        });
}

void PartySetupViewController::HandleJoin() {
    if (std::exchange(locked, true)) return;
    const std::function<void()> close = WhileAlive([this] { Close(); });
    const std::string& code = view->idInputField->GetText();
    // Both callbacks capture code by value. Each keeps its own string, although code itself is
    // only a reference here.
    const auto joined = [code, close] {
        AnalyticsManager::PartyJoin(code, "code");
        close();
    };
    // The popup may be gone when the answer arrives.
    const auto failed = [code, close, &wireframe = wireframe](const MetagameError&) {
        wireframe.DisplayToast(CapitalText("partyJoinError"), 6);
        AnalyticsManager::PartyJoinError(code, "code");
        close();
    };
    requestors->party->JoinParty(code, joined, failed);
}

}  // namespace Stratolance
