/*
 * Presents the two sides before a match and counts down to its start. SetMatchInfo comes first,
 * because it stores the game mode and team by which AddPlayer picks a slot and colours for each
 * participant. ShowMatchInfo then reveals the filled tags, and CountDown runs once per frame until
 * the start time is reached. The sound loop belongs to the countdown but is also stopped when the
 * view is disabled.
 */
#include "match/hud/intro/TimerView.h"

#include "core/audio/AudioManager.h"
#include "data/events/SeasonalEventsData.h"
#include "data/match/GamemodesUtils.h"
#include "engine/base/Format.h"
#include "libs/localization/CapitalText.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<TimerEnvSceneView, TimerView> registered;

constexpr uint32_t ViewStarted = AudioEvents::MatchIntro, CountdownStarted = AudioEvents::PlayMenuPulse,
                   CountdownStopped = AudioEvents::EndCountdown, MenuPulseStopped = AudioEvents::StopMenuPulse;
}  // namespace

// TimerEnvSceneView

void TimerEnvSceneView::Describe(Engine::Fields& fields) {
    fields("root", root)("payload", payload)("skirmish", skirmish)("airshipIcons", airshipIcons)("boatIcons",
                                                                                                 boatIcons);
}

void TimerEnvSceneView::SetActiveSceneMap(const std::string& gamemodeKey) {
    root->SetActive(true);
    // In a game mode other than these two, only root is shown.
    payload->SetActive(gamemodeKey == GamemodesUtils::PayloadKey);
    skirmish->SetActive(gamemodeKey == GamemodesUtils::SkirmishKey);
}

void TimerEnvSceneView::SetSkirmishAirshipIcon(const Engine::Sprite& sprite) {
    for (auto& icon : airshipIcons) icon->SetPicture(sprite);
}

// TimerView

void TimerView::Describe(Engine::Fields& fields) {
    fields("archipelagoScene", archipelagoScene)("desertScene", desertScene)("volcanoScene", volcanoScene);
    fields("textCountdown", textCountdown)("textPlayerTeam", textPlayerTeam)("textEnemyTeam", textEnemyTeam);
    fields("objectiveTitle", objectiveTitle)("objectiveSubTitle", objectiveSubTitle)("allyTags", allyTags);
    fields("enemyTags", enemyTags)("onlineArea", onlineArea)("practiceArea", practiceArea)("teams", teams);
    fields("DialogTransformCenter", DialogTransformCenter)("DialogTransformLeft", DialogTransformLeft);
    fields("DialogTransformRight", DialogTransformRight)("DialogTransformTopLeft", DialogTransformTopLeft);
    fields("OnboardingSkirmishAirships", OnboardingSkirmishAirships);
    fields("OnboardingSkirmishBattleships", OnboardingSkirmishBattleships)("ufoIcon", ufoIcon);
    fields("waitingSign", waitingSign);
}

std::vector<std::string> TimerView::OnboardingSteps() const {
    return {"FirstDefendPayloadInstructionsStep", "FirstAttackPayloadInstructionsStep",
            "FirstSkirmishInstructionsStep"};
}

void TimerView::OnStart() {
    AudioManager::SendAudioEvent(ViewStarted);
}

void TimerView::OnDisable() {
    // Without this, the loop would play on if the view is disabled in the middle of a countdown.
    StopAudioLoop();
    RegularView::OnDisable();
}

void TimerView::SetMatchInfo(const std::string& gamemodeKey, const std::string& environmentKey, Team team,
                             bool isOnline, const std::vector<std::string>& liveEvents) {
    gameModeKey = gamemodeKey;
    playerTeam = team;
    for (auto& scene : {archipelagoScene, desertScene, volcanoScene}) scene->Owner().SetActive(false);
    // Any other key, including an unknown one, gets the archipelago.
    TimerEnvSceneView* scene = environmentKey == "desert"    ? desertScene.Get()
                               : environmentKey == "volcano" ? volcanoScene.Get()
                                                             : archipelagoScene.Get();
    scene->Owner().SetActive(true);
    scene->SetActiveSceneMap(gamemodeKey);
    const bool ufo =
        std::find(liveEvents.begin(), liveEvents.end(), SeasonalEventsData::UfoEventKey) != liveEvents.end();
    if (ufo && gamemodeKey == GamemodesUtils::SkirmishKey) scene->SetSkirmishAirshipIcon(ufoIcon);

    // The last argument is the player's team in both calls, while the second is the side to be
    // named.
    textPlayerTeam->SetText(CapitalText(GamemodesUtils::GetTeamNameKey(gamemodeKey, team, team)));
    textEnemyTeam->SetText(
        CapitalText(GamemodesUtils::GetTeamNameKey(gamemodeKey, TeamExtension::OpponentTeam(team), team)));
    // In game modes without teams, the sides have no names.
    for (auto& name : {textPlayerTeam, textEnemyTeam}) {
        name->GetRect().ParentRect()->Owner().SetActive(!name->GetText().empty());
    }
    objectiveTitle->SetText(CapitalText(GamemodesUtils::GetNameKey(gamemodeKey)));
    const std::string_view objective = GamemodesUtils::GetObjectiveLongDescriptionKey(gamemodeKey, team);
    objectiveSubTitle->SetText(objective.empty() ? "" : LocalizationManager::GetLocalizedString(objective));
    onlineArea->SetActive(isOnline);
    practiceArea->SetActive(!isOnline);
    for (auto tags : {&allyTags, &enemyTags}) {
        for (auto& tag : *tags) tag->Owner().SetActive(false);
    }
    // Keeps the teams invisible while AddPlayer fills their tags. ShowMatchInfo fades them in.
    teams->SetAlpha(0);
    textCountdown->Owner().SetActive(false);
    waitingSign->SetActive(true);
}

PlayerTag* TimerView::TakeSlot(Team team) {
    const bool inTeams = GamemodesUtils::IsGameModeTeamBased(gameModeKey);
    // Without teams, the first players stand on one side and the others opposite.
    const int number = int(team) - 1, perSide = int(allyTags.size());
    const bool allySide = inTeams ? team == playerTeam : number < perSide;
    auto& filled = allySide ? allyFilled : enemyFilled;
    auto& tags = allySide ? allyTags : enemyTags;
    // In team modes players take the next free slot in order of arrival. Otherwise the team number
    // fixes the place: with three ally tags, team 2 gets ally slot 1, and team 5 has number 4 and
    // gets enemy slot 1.
    const size_t slot = inTeams ? filled.size() : size_t(allySide ? number : number - perSide);
    // Also catches a team value of 0 in modes without teams: its number is -1, which becomes a
    // huge size_t.
    if (slot >= tags.size()) return nullptr;
    filled.push_back(tags[slot].Get());
    return tags[slot].Get();
}

void TimerView::AddPlayer(const ITimerView::PlayerInfo& player) {
    PlayerTag* tag = TakeSlot(player.team);
    // A player for whom there is no slot is left out.
    if (!tag) return;
    if (player.isPlayer) localPlayerTag = tag;
    tag->Owner().SetActive(true);
    tag->SetupPlayerName(player.name, player.clanTag, player.hasDivAduz);
    tag->SetFlag(player.flag);
    tag->SetRank(player.rankIcon);
    tag->SetRankTitle(player.rankTitle);
    tag->SetJet(player.jet);
    tag->SetJetName(player.jetName);
    tag->PaintJob().Setup(player.paintJob, {});
    tag->Decal1().Setup(player.decal1, {});
    tag->Decal2().Setup(player.decal2, {});
    tag->SetupMissileSlots(player.missileSlots);
    // Compares teams, not sides. In modes without teams, a player of another team gets enemy
    // colours even in an ally slot.
    tag->SetAllyOrEnemy(player.isPlayer, player.team == playerTeam);
    OnPlayerTagCreated();
}

void TimerView::ShowMatchInfo() {
    constexpr float Seconds = 0.5f, Way = 60;
    waitingSign->SetActive(false);
    Engine::Fade(*teams, 1, Seconds);
    Engine::Entity& moved = teams->Owner();
    // Read before the shift, since it is where the move has to end.
    const Engine::Vector3 place = moved.LocalPosition();
    moved.SetLocalPosition(place - Engine::Vector3{0, Way, 0});
    Engine::MoveLocal(moved, place, Seconds).SetEase(Engine::Ease::OutCubic);
}

// The countdown

int64_t TimerView::RemainingTime() const {
    // In milliseconds. Without a start time the result is far below zero, which counts as over.
    return startTime.value_or(0) - NetTime::UnixTime();
}

int TimerView::RemainingTimeSeconds() const {
    // Rounds up, so 2001 ms count as 3 seconds and the last millisecond still counts as 1.
    return int(std::ceil(double(RemainingTime()) / 1000));
}

Engine::Task<int64_t> TimerView::CountDown(int64_t start) {
    const int64_t called = NetTime::UnixTime();
    if (BeforeCountDownHandler) {
        co_await BeforeCountDownHandler();
    }
    // Moves the start by the time the handler took, so the countdown keeps its length. If start is
    // 10000, the call comes at 4000 and the handler takes 1500, the new start is 11500 and 6000 ms
    // remain.
    startTime = start + NetTime::UnixTime() - called;
    // Copied now, because ShowCountdown resets startTime at the end.
    const int64_t result = *startTime;
    // While time remains there is at least 1 second left, so 0 never matches and the first pass
    // writes the text.
    lastRemainingInt = 0;
    textCountdown->Owner().SetActive(true);
    AudioManager::SendAudioEvent(CountdownStarted);
    playingAudioLoop = true;
    while (startTime) {
        ShowCountdown();
        // ShowCountdown may just have finished, and waiting another frame would delay the result.
        if (!startTime) break;
        co_await Engine::Yield();
    }
    textCountdown->Owner().SetActive(false);
    co_return result;
}

void TimerView::ShowCountdown() {
    constexpr int64_t SoundEndsBefore = 500;
    // Comes before the check for the end, so the loop is stopped before OnDone even if a slow
    // frame skips the last half second.
    if (RemainingTime() <= SoundEndsBefore) StopAudioLoop();
    if (RemainingTime() < 1) {
        startTime.reset();
        return OnDone();
    }
    const int seconds = RemainingTimeSeconds();
    // Runs every frame, but style and text change only when the second does.
    if (std::exchange(lastRemainingInt, seconds) == seconds) return;
    textCountdown->SetStyle(seconds > 1 ? "countdown" : "countdown-start");
    // Shows one less than the seconds left, because the last second belongs to the start message:
    // 3200 ms round up to 4 and show 3, and from 1000 ms on the message appears.
    textCountdown->SetText(seconds > 1 ? Engine::Format("{0}", seconds - 1) : CapitalText("startBattle"));
}

void TimerView::StopAudioLoop() {
    // Called on every frame near the end and again in OnDisable, but the flag lets the stop events
    // out once per countdown.
    if (!std::exchange(playingAudioLoop, false)) return;
    AudioManager::SendAudioEvent(CountdownStopped);
    AudioManager::SendAudioEvent(MenuPulseStopped);
}

// TimerViewController

TimerViewController::TimerViewController(const Match::MatchData& matchData) : matchData(matchData) {
    const auto [teamCount, teammates] =
        GamemodesUtils::GetGameModeNumberOfTeamsAndTeammates(matchData.matchInfo.gamemode_key());
    // Teammates are counted per team, so two teams of four make 8.
    totalPlayers = teamCount * teammates;
}

}  // namespace Stratolance::Match
