/*
 * Accompanies one search for a match until the match scene loads, the search fails or the player
 * leaves. Pushes from the server drive it: the Setup overloads, which have to be called from
 * outside, show the estimate or schedule a local match, while a found push starts a remote match
 * at once. The flags found, failed and givenUp record how far the search has come, and they decide
 * whether leaving still has to cancel it.
 */
#include "screens/lobby/MatchmakingViewController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "analytics/AnalyticsManager.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/TipsCollection.h"
#include "data/match/MatchmakingData.h"
#include "engine/base/Humanizer.h"
#include "engine/base/Uuid.h"
#include "libs/localization/CapitalText.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/account_match/match_found.pb.h"
#include "screens/match/GameplayInitializer.h"

namespace Stratolance {

const Engine::RegisterComponents<MatchmakingView> registered;

static constexpr uint32_t MatchFoundSound = AudioEvents::MatchFound;
// In seconds. Lower bound of the random wait before a local match.
static constexpr int ShortestLocalWait = 3;

/// Converts a duration in a message from the server.
static Engine::TimeSpan FromNanoseconds(int64_t nanoseconds) {
    // The result counts units of 100 ns: 1,500,000,000 ns become 15,000,000 units, or 1.5 s.
    return Engine::TimeSpan(nanoseconds / 100);
}

void MatchmakingView::Describe(Engine::Fields& fields) {
    fields("waitingView", waitingView)("errorView", errorView)("tipsView", tipsView);
    fields("estimatedTimeText", estimatedTimeText)("timerText", timerText);
    fields("cancelButton", cancelButton)("backButton", backButton);
}

void MatchmakingView::OnFrame() {
    timer += Engine::World::Current().Time().Delta();
    timerText->SetText(
        Engine::Humanize(Engine::TimeSpan::FromSeconds(std::nearbyint(timer)), FormatUtils::LocalCultureInfo()));
}

void MatchmakingView::SetError(bool error) {
    waitingView->SetActive(!error);
    errorView->SetActive(error);
}

void MatchmakingView::SetEstimatedTime(Engine::TimeSpan time) {
    estimatedTimeText->SetText(
        CapitalText("estimatedTime", FormatUtils::FormatInteger(int64_t(std::nearbyint(time.TotalSeconds())))));
}

// Fixes what holds for the whole search: the id that links its analytics events, the start time
// for Elapsed, and whether it consumes fuel. Only a player with too little fuel searches without
// consuming any, and only if the config permits that.
MatchmakingViewController::MatchmakingViewController(const ScreenServices& services, TipsCollection& tips,
                                                     GameplayInitializer& gameplayInitializer, std::string gameMode,
                                                     std::string region)
    : ScreenServices(services),
      tips(tips),
      gameplayInitializer(gameplayInitializer),
      gameMode(std::move(gameMode)),
      region(std::move(region)),
      consumeEnergy(!configs.Matchmaking().PermitStartMatchWithoutEnergy() || caches.energy->HasEnoughEnergyForPvP()),
      analyticsInteractionId(Engine::NewUuid()),
      startedAt(Engine::World::Current().Time().Now()) {
    UseAutomaticSounds = false;
    view->SetError(false);
}

void MatchmakingViewController::Present() {
    view->tipsView->SetTips(tips);
    subscriptions += view->cancelButton->OnClick.Subscribe([this] { Back(); });
    subscriptions += view->backButton->OnClick.Subscribe([this] { Close(); });
    MetagameMatchmakingRequestor& matchmaking = *requestors->matchmaking;
    subscriptions += matchmaking.OnMatchFound.Subscribe([this](const auto& push) { HandleMatchFound(push); });
    subscriptions += matchmaking.OnMatchError.Subscribe([this](const protos::MatchErrorPush& push) {
        AnalyticsManager::MatchmakingError(analyticsInteractionId, std::string(push.reason()), Elapsed());
        Fail();
    });
    // The error shown after a lost connection isn't final: HandleMatchFound doesn't check failed,
    // so a found push that still arrives can start the match.
    subscriptions += requestors->OnDisconnect.Subscribe([this] { Abandon(); });
    subscriptions += caches.party->AddCacheObserverCallback([this](const MetagamePartyCache& cache) {
        // A party member is no longer ready, so the search has ended.
        if (found || !cache.HasParty()) return;
        const auto& members = cache.Party()->members;
        const auto ready = std::ranges::count_if(members, &Party::Member::Ready);
        // With 2 of 3 members ready the screen closes. With none or all 3 ready it stays open.
        if (ready == 0 || size_t(ready) == members.size()) return;
        // Set before closing so that GiveUp, if Dismiss calls it, returns early and this player's
        // own ready state isn't withdrawn.
        givenUp = true;
        Close();
    });
}

/// The player may also leave by opening another screen, for example from the chat. That cancels the search.
void MatchmakingViewController::Dismiss() {
    if (!found && !failed) GiveUp();
}

Engine::TimeSpan MatchmakingViewController::Elapsed() const {
    return Engine::TimeSpan::FromSeconds(Engine::World::Current().Time().Now() - startedAt);
}

void MatchmakingViewController::Report(bool online, const protos::MatchAwaitPush* push, Engine::TimeSpan timeEstimate) {
    AnalyticsManager::MatchRequest request{
        .interactionId = analyticsInteractionId,
        .gameMode = gameMode,
        .region = region,
        .online = online,
        .consumeEnergy = consumeEnergy,
        .energyEnabled = caches.energy->Enabled(),
        .permitStartWithoutEnergy = configs.Matchmaking().PermitStartMatchWithoutEnergy(),
        .unlimitedEnergy = caches.energy->HasUnlimitedEnergy(),
        .rewardMultiplier = caches.player->HasRewardMultiplier(),
        .timeEstimate = timeEstimate};
    // For a local match push is null, and these fields keep their defaults.
    if (push) {
        request.mmr = push->mmr();
        request.minMmr = push->min_mmr();
        request.maxMmr = push->max_mmr();
        request.timeout = FromNanoseconds(push->timeout());
    }
    AnalyticsManager::RequestedMatch(request);
}

void MatchmakingViewController::Setup(const protos::MatchAwaitPush& push) {
    const Engine::TimeSpan estimate = FromNanoseconds(push.time_estimate());
    Report(true, &push, estimate);
    view->SetEstimatedTime(estimate);
}

void MatchmakingViewController::Setup(const protos::MatchLocalPush& push) {
    const Engine::TimeSpan estimate = FromNanoseconds(push.time_estimate());
    // Analytics get the estimate alone. After 20 s of searching, an estimate of 10 s is reported
    // as 10 s but shown as 30 s.
    Report(false, nullptr, estimate);
    // The player may have searched for opponents before. The screen shows the estimate beside the whole time.
    view->SetEstimatedTime(Elapsed() + estimate);
    // Keeps the upper bound above the lower one: an estimate of 2 s gives the bounds 3 and 4, one
    // of 12 s gives 3 and 12.
    const int longest = std::max(ShortestLocalWait + 1, int(estimate.TotalSeconds()));
    const int wait = Engine::World::Current().Randoms().Range(ShortestLocalWait, longest);
    // Another push replaces a pending wait, so two routines can't both start a match.
    waiting.Stop();
    waiting = view->StartRoutine(BeginLater(push, float(wait)));
}

// Takes the push by value because the routine resumes after the caller's reference may be gone.
Engine::Routine MatchmakingViewController::BeginLater(protos::MatchLocalPush push, float seconds) {
    co_await Engine::Seconds{seconds};
    if (failed || !gameplayInitializer.SetupForOnlineLocalMatch(push, analyticsInteractionId)) {
        Abandon();
        co_return;
    }
    // Set only once the setup has succeeded. From here on Back and Fail do nothing, and Dismiss no
    // longer cancels.
    found = true;
    gameplayInitializer.LoadMatchScene();
}

void MatchmakingViewController::HandleMatchFound(const protos::MatchFoundPush& push) {
    if (found) return;
    AnalyticsManager::MatchFound(analyticsInteractionId, gameMode, push, Elapsed());
    // found must still be false here, or Abandon would neither cancel the search nor show the
    // error.
    if (!gameplayInitializer.SetupForOnlineRemoteMatch(push, analyticsInteractionId)) return Abandon();
    found = true;
    // A local match may be waiting to begin. Without this it would start on top of the remote one.
    waiting.Stop();
    view->SetError(false);  // an error may be visible if the connection broke in the meantime
    AudioManager::SendAudioEvent(MatchFoundSound);
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Success);
    gameplayInitializer.LoadMatchScene();
}

// Shows the error without telling the server, which suits an error that the server itself
// reported. Once a match is found, errors are ignored.
void MatchmakingViewController::Fail() {
    if (found) return;
    failed = true;
    waiting.Stop();
    view->SetError(true);
}

// Cancels and then shows the error. The order matters: Fail sets failed, after which the search
// would no longer be cancelled.
void MatchmakingViewController::Abandon() {
    if (!found && !failed) GiveUp();
    Fail();
}

void MatchmakingViewController::Back() {
    if (found) return;
    AnalyticsManager::MatchmakingCancelled(analyticsInteractionId, Elapsed());
    AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Selection);
    // After a failure there is no search to cancel.
    if (!failed) GiveUp();
    Close();
}

// Withdraws from the search at most once, however many of Back, Abandon and Dismiss ask for it. In
// a party, the player becomes unready instead of cancelling the match directly: in a party of 3
// this leaves 2 ready, at which the cache observer in Present closes the other members' screens.
void MatchmakingViewController::GiveUp() {
    if (std::exchange(givenUp, true)) return;
    if (caches.party->HasParty()) {
        requestors->party->SetReady(false);
        AnalyticsManager::PartyMemberUnready();
    } else {
        requestors->matchmaking->CancelMatch();
    }
}

}  // namespace Stratolance
