/*
 * Shows match progress in the HUD, with a view picked by the game mode's key. The controller hands
 * the ships, jets and referee to the view's Setup, which stores them, subscribes to events and
 * lets the subclass fill in its part. From then on, game events recount scores or mark lost ships,
 * while SetTimer moves the clock and, for a convoy, the bar. Setup must come before jets are
 * reported, since the default IconOf counts over the stored jets.
 */
#include "match/hud/progress/ShipProgressionView.h"

#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/match/JetHealthData.h"
#include "engine/base/Format.h"
#include "libs/localization/CapitalText.h"
#include "match/control/records/GamemodeOverride.h"
#include "match/control/records/MatchData.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

namespace {
const Engine::RegisterComponents<PayloadShipProgressionView, SkirmishShipProgressionView,
                                 FreeForAllScoreShipProgressionView>
    registered;

void WriteNumber(Engine::Text& text, int value) {
    text.SetText(Engine::Format("{0}", value));
}

// A key other than these two, even an unknown one, gets the Skirmish view.
ShipProgressionView& MakeProgressionView(std::string_view gamemodeKey) {
    if (gamemodeKey == GamemodesUtils::PayloadKey) return Engine::MakeView<PayloadShipProgressionView>();
    if (gamemodeKey == GamemodesUtils::FreeForAllKey) return Engine::MakeView<FreeForAllScoreShipProgressionView>();
    return Engine::MakeView<SkirmishShipProgressionView>();
}
}  // namespace

// ShipProgressionView

void ShipProgressionView::Describe(Engine::Fields& fields) {
    fields("counterText", counterText)("team1Container", team1Container)("team2Container", team2Container);
    fields("uiButton", uiButton)("BlueColor", blueColor)("RedColor", redColor);
}

void ShipProgressionView::Setup(Match value) {
    match = std::move(value);
    // Drops the subscriptions of an earlier Setup, so that a second call doesn't handle the same
    // event twice.
    subscriptions.Clear();
    // The first ship's team stands for the whole convoy. It must be known before SetupInternal,
    // where the payload view picks its colours by it.
    if (!match.ships.empty() && match.ships.front()) shipsTeam = match.ships.front()->teamComponent->team;
    subscriptions += uiButton->OnClick.Subscribe([this] { OnProgressionPressed(); });
    SetupInternal();
}

void ShipProgressionView::SetPlayersPerTeam(int count) {
    team1Container->SetNumberOfPlayers(count);
    team2Container->SetNumberOfPlayers(count);
}

void ShipProgressionView::AddPlayer(const Engine::Sprite& flag, bool isAlly) {
    (isAlly ? team1Container : team2Container)->SetPlayerFlag(flag);
}

PlayerJetIcon* ShipProgressionView::IconOf(int jetIndex, Team team) const {
    // The icon's index is the number of team-mates with a lower jet index. It can't be computed from the jet index
    // alone, because friends who play together get consecutive ones.
    const auto isBefore = [jetIndex, team](const JetSystemsController* jet) {
        return jet->idComponent->jetIndex < jetIndex && jet->teamComponent->team == team;
    };
    // If the team's jets have the indices 1, 4 and 5, two of them come before jet 5, so its icon
    // is number 2. The order of match.jets doesn't matter.
    const auto place = std::ranges::count_if(match.jets, isBefore);
    return (team == match.localPlayerTeam ? team1Container : team2Container)->Icon(int(place));
}

// A jet that will respawn keeps its icon, dimmed and with a countdown; otherwise the icon is
// hidden. Jets without an icon are ignored.
void ShipProgressionView::OnJetDisabled(int jetIndex, Team team, bool willRespawn) {
    PlayerJetIcon* icon = IconOf(jetIndex, team);
    if (!icon) return;
    icon->Owner().SetActive(willRespawn);
    if (willRespawn) icon->SetCountdown(MatchConfigs().PlayerHealth().TimeToRespawn());
}

// Restores the icon's full alpha, which the end of the countdown alone doesn't do.
void ShipProgressionView::OnJetRespawn(int jetIndex, Team team) {
    if (auto icon = IconOf(jetIndex, team)) icon->StopCountdown();
}

// PayloadShipProgressionView

void PayloadShipProgressionView::Describe(Engine::Fields& fields) {
    ShipProgressionView::Describe(fields);
    fields("timeLeftProgressionBarBg", timeLeftProgressionBarBg)("timeLeftProgressionBar", timeLeftProgressionBar);
    fields("shipIcon", shipIcon)("shipLives", shipLives)("destroyedShipsIndicator", destroyedShipsIndicator);
}

void PayloadShipProgressionView::SetupInternal() {
    const Engine::Color color = shipsTeam == match.localPlayerTeam ? blueColor : redColor;
    for (auto& life : shipLives) life->SetColor(color);
    for (auto& label : destroyedShipsIndicator) {
        label->SetColor(color);
        label->Owner().SetActive(false);
    }
    timeLeftProgressionBar->SetColor(color);
    timeLeftProgressionBarBg->SetColor(color.WithAlpha(0.35f));
    for (auto& ship : match.ships) {
        if (!ship) continue;
        subscriptions +=
            ship->OnDestroyed.Subscribe([this](const DamageSource*, const std::string&, const std::string& label,
                                               Team) { HandleShipDestroyed(label); });
    }
}

float PayloadShipProgressionView::BarEnd() const {
    // A bar 400 units wide that is filled to 0.25 ends at 100.
    return timeLeftProgressionBar->GetRect().Width() * timeLeftProgressionBar->FillAmount();
}

void PayloadShipProgressionView::SetNormalizedTimeLeft(float elapsed) {
    timeLeftProgressionBar->SetFillAmount(elapsed);
    // Comes after SetFillAmount because BarEnd reads the new fill.
    shipIcon->SetAnchoredPosition({BarEnd(), shipIcon->AnchoredPosition().y});
}

void PayloadShipProgressionView::HandleShipDestroyed(const std::string& shipLabel) {
    // Counts losses in the order they happen, whichever ship it was: the first takes label 0 and
    // life 0. The separate bounds checks let the two lists differ in length.
    const size_t number = size_t(lastDestroyedShip++);
    if (number < destroyedShipsIndicator.size()) {
        Engine::Text& label = *destroyedShipsIndicator[number];
        label.GetRect().SetAnchoredPosition({BarEnd(), label.GetRect().AnchoredPosition().y});
        label.SetText(shipLabel);
        label.Owner().SetActive(true);
    }
    if (number < shipLives.size()) shipLives[number]->Owner().SetActive(false);
}

// GenericScoreShipProgressionView

void GenericScoreShipProgressionView::Describe(Engine::Fields& fields) {
    ShipProgressionView::Describe(fields);
    fields("allyTeamScoreBar", allyTeamScoreBar)("opponentTeamScoreBar", opponentTeamScoreBar);
    fields("allyTeamScore", allyTeamScore)("opponentTeamScore", opponentTeamScore)("allyTeam", allyTeam);
    fields("opponentTeam", opponentTeam);
}

void GenericScoreShipProgressionView::SetupInternal() {
    // The ally name comes first: the free-for-all override of GetAllyTeamName sets selfJetIndex,
    // which GetOpponentTeamName and UpdateScore then read.
    allyTeam->SetText(GetAllyTeamName());
    opponentTeam->SetText(GetOpponentTeamName());
    const protos::MatchInfo& info = match.matchData->matchInfo;
    // The mode's score limit after this match's overrides. It has to be set before UpdateScore,
    // which scales the bars by it.
    maxScore = ProtoMatchInfoExtensions::ResolveGamemodeWithOverrides(
                   info, MatchConfigs().GamemodesData().GetGamemode(info.gamemode_key()))
                   .maxScore;
    RegisterTriggers();
    UpdateScore();
}

std::string GenericScoreShipProgressionView::GetAllyTeamName() {
    return CapitalText(GamemodesUtils::GetSkirmishTeamName(true));
}
std::string GenericScoreShipProgressionView::GetOpponentTeamName() {
    return CapitalText(GamemodesUtils::GetSkirmishTeamName(false));
}

void GenericScoreShipProgressionView::RegisterTriggers() {
    for (JetSystemsController* jet : match.jets) {
        subscriptions += jet->scoreComponent->OnIncrementedDeaths.Subscribe([this] { UpdateScore(); });
        subscriptions += jet->scoreComponent->OnIncrementedObjectives.Subscribe([this] { UpdateScore(); });
    }
}

// Recounts from the jets' totals instead of adding up events, so repeated calls can't drift. A
// death is a point for the other side: 2 objectives of our own and 3 opposing deaths make ally 5.
void GenericScoreShipProgressionView::UpdateScore() {
    int ally = 0, opponent = 0;
    for (const JetSystemsController* jet : match.jets) {
        const bool own = jet->teamComponent->team == match.localPlayerTeam;
        (own ? ally : opponent) += jet->scoreComponent->Objectives();
        (own ? opponent : ally) += jet->scoreComponent->Deaths();
    }
    UpdateUIWithScoreAndProgression(ally, opponent);
}

void GenericScoreShipProgressionView::UpdateUIWithScoreAndProgression(int allyValue, int opponentValue) {
    // The bars are clamped but the numbers aren't: 12 points of 10 fill the bar and still read 12.
    // Without a positive limit the bars stay empty, which also avoids dividing by zero.
    auto share = [this](int score) { return maxScore > 0 ? Engine::Clamp01(float(score) / float(maxScore)) : 0; };
    WriteNumber(*allyTeamScore, allyValue);
    WriteNumber(*opponentTeamScore, opponentValue);
    allyTeamScoreBar->SetFillAmount(share(allyValue));
    opponentTeamScoreBar->SetFillAmount(share(opponentValue));
}

// FreeForAllScoreShipProgressionView

std::string FreeForAllScoreShipProgressionView::GetAllyTeamName() {
    auto& players = match.matchData->matchInfo.players();
    // In this mode, every player is a team of their own.
    const int index = int(match.localPlayerTeam) - 1;
    if (index < 0 || index >= players.size()) return "Alfa";
    // Team values count from 1 here, so team 3 is player 2 in the list. The same number serves as
    // the local jet index.
    selfJetIndex = index;
    return players[index].name();
}

std::string FreeForAllScoreShipProgressionView::GetOpponentTeamName() {
    auto& players = match.matchData->matchInfo.players();
    if (players.empty()) return "";
    // If the leading index is the local player's, the next in the list is named, wrapping at the
    // end: with 4 players and both indices at 3, (3 + 1) % 4 gives player 0.
    const int index = mvpIndex == selfJetIndex ? (mvpIndex + 1) % players.size() : mvpIndex;
    return players[index].name();
}

void FreeForAllScoreShipProgressionView::RegisterTriggers() {
    for (JetSystemsController* jet : match.jets) {
        subscriptions += jet->scoreComponent->OnIncrementedDeaths.Subscribe([this] { UpdateScore(); });
        subscriptions += jet->scoreComponent->OnIncrementedKills.Subscribe([this](int, bool, bool) { UpdateScore(); });
    }
    subscriptions += match.matchReferee->ScoresOrderChanged.Subscribe([this] { HandleScoresOrderChanged(); });
}

// The rival is the first player in the referee's order who isn't the local one. mvpIndex has to be
// updated before GetOpponentTeamName, which looks the name up by it. A side without a jet shows 0
// kills.
void FreeForAllScoreShipProgressionView::UpdateScore() {
    const JetSystemsController *own = nullptr, *rival = nullptr;
    for (const JetSystemsController* jet : match.matchReferee->GetPlayersSorted()) {
        const bool isOwn = jet->idComponent->jetIndex == selfJetIndex;
        if (isOwn) own = jet;
        if (!isOwn && !rival) rival = jet;
    }
    if (rival) mvpIndex = rival->idComponent->jetIndex;
    opponentTeam->SetText(GetOpponentTeamName());
    UpdateUIWithScoreAndProgression(own ? own->scoreComponent->Kills() : 0, rival ? rival->scoreComponent->Kills() : 0);
}

// The players share the first container in this mode, and the jet index picks the icon directly.
PlayerJetIcon* FreeForAllScoreShipProgressionView::IconOf(int jetIndex, Team) const {
    return team1Container->Icon(jetIndex);
}

void FreeForAllScoreShipProgressionView::HandleScoresOrderChanged() {
    order.clear();
    for (const JetSystemsController* jet : match.matchReferee->GetPlayersSorted()) {
        order.push_back(jet->idComponent->jetIndex);
    }
    team1Container->SortPlayers(order);
}

// ShipProgressionViewController

ShipProgressionViewController::ShipProgressionViewController(std::string_view gamemodeKey)
    : ViewControllerImplementation(MakeProgressionView(gamemodeKey)) {}

void ShipProgressionViewController::Setup(Team localPlayerTeam, const GameplayShipsController& ships,
                                          const std::vector<JetSystemsController*>& jets, const MatchData& matchData,
                                          MatchReferee& matchReferee) {
    std::vector<Engine::Ref<Ship>> convoy;
    for (auto& ship : ships.PayloadShips()) convoy.push_back(ship.Get());
    view->Setup({localPlayerTeam, std::move(convoy), jets, &matchData, &matchReferee});
}

void ShipProgressionViewController::SetTimer(float eta, bool infinite) {
    // Rounds up, so 64.2 seconds read 1:05. Negative times stay at 0:00.
    const int seconds = std::max(int(std::ceil(eta)), 0);
    // Within the same whole second nothing is redrawn, so the text and the progress move in steps.
    if (std::exchange(lastTimerRounded, seconds) == seconds) return;
    std::string text = Engine::Format("{0}:{1:D2}", seconds / 60, seconds % 60);
    if (infinite) text += " (∞)";
    view->SetTimerText(text);
    // Uses the unrounded time: with a startingEta of 300 and an eta of 225, 0.25 has passed.
    // Without a positive startingEta, the progress isn't touched.
    if (startingEta > 0) view->SetNormalizedTimeLeft(Engine::Clamp01((startingEta - eta) / startingEta));
}

}  // namespace Stratolance::Match
