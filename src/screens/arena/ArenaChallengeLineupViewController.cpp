/*
 * Fills the popup with a row for each opponent in the cached challenge lineup and starts a match
 * against the one the player picks. A click on a row leads to HandleChallenge, which checks the
 * season, reports the choice and asks the server to simulate the match. The match screen opens
 * after the answer, or an error popup offers to try again.
 */
#include "screens/arena/ArenaChallengeLineupViewController.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "metagame/arena/ArenaReports.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/arena/ArenaMatchViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

const Engine::RegisterComponents<ArenaChallengeLineupView> registered;

void ArenaChallengeLineupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    ArenaReports::ArenaOpponentListDisplayed(*caches.arena, SquadPower());
    CreateArenaLineUps();
}

int64_t ArenaChallengeLineupViewController::SquadPower() const {
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    // Power is 0 while the arena's data isn't cached, so the reports can still be sent.
    return arena ? arena->squad.CalculateSquadPower(configs, caches) : 0;
}

void ArenaChallengeLineupViewController::CreateArenaLineUps() {
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    if (!arena) return;
    int index = 0;
    // Each entry is copied, because SetupRankAndFlag changes it and the cached lineup should stay
    // as it is.
    for (ArenaPlayerEntry opponent : arena->challengeLineup) {
        opponent.SetupRankAndFlag(collections.flags, configs.Ranks());
        ArenaLineupEntry& row = AddRow(*view->rowTemplate, *view->rowsContainer);
        // The last argument is true for opponents placed ahead of the player, such as position 3
        // against the player's 5.
        row.Setup(opponent, index++, opponent.position < caches.arena->LocalPosition());
        subscriptions += row.OnChallengeButtonPressed.Subscribe(
            [this](const ArenaPlayerEntry& entry, int) { HandleChallenge(entry); });
    }
}

void ArenaChallengeLineupViewController::HandleChallenge(const ArenaPlayerEntry& opponent) {
    if (IsClosing()) return;
    // The season can end while the popup is open, so this is checked at each click and at each
    // retry.
    if (!caches.arena->ArenaInfo() || caches.arena->ArenaInfo()->IsCurrentSeasonOver()) {
        return PresentViewController(factory.CreateArenaSeasonEndErrorPopup());
    }
    ArenaReports::ArenaOpponentSelected(*caches.arena, SquadPower(), opponent);
    const auto showMatch = [this] { PresentViewController(factory.CreateArenaMatchViewController()); };
    // Captures the opponent by value, since the retry button may be pressed long after this call.
    // A retry runs HandleChallenge from the start, so it reports the selection again.
    const auto showError = [this, opponent](const auto&) {
        PresentWhenFree(factory.CreateServerErrorPopup([this, opponent] { HandleChallenge(opponent); }));
    };
    // Results are shown once no other view is open, because the player may have opened one before the server answers.
    requestors->arena->SimulateMatch(
        opponent.id, WhileAlive([this, showMatch, hold = ScreenHold(*this)] {
            // The routine holds its own copy of hold, which keeps it alive until the match screen
            // is presented and not just until this callback returns.
            view->StartRoutine(WaitUntilNoViewIsPresented([showMatch, hold] { showMatch(); }));
        }),
        WhileAlive(showError));
}

}  // namespace Stratolance
