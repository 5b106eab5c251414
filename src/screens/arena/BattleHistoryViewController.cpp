/*
 * Lists the player's past arena battles and opens the summary of the one that is tapped. Present
 * goes through the cached battles, turns each into display values with ParseToBattleHistoryInfo
 * and hands them to a row. A row remembers just its index, so a tap reads the battle from the
 * cache again and builds the full summary of both sides from it.
 */
#include "screens/arena/BattleHistoryViewController.h"

#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "libs/localization/CapitalText.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "screens/arena/ArenaSummaryViewController.h"
#include "screens/customization/CustomizationUtils.h"

namespace Stratolance {

const Engine::RegisterComponents<BattleHistoryAircraftView, BattleHistoryEntryView, BattleHistoryView> registered;

// BattleHistoryAircraftView

void BattleHistoryAircraftView::Describe(Engine::Fields& fields) {
    fields("picture", picture)("nameText", nameText)("tierText", tierText);
}

// The texts arrive ready to show. The tier may be empty, if the aircraft isn't found in the
// configuration.
void BattleHistoryAircraftView::Setup(const BattleHistoryInfo::Aircraft& aircraft) {
    picture->SetPicture(PaintedThumbnail(aircraft.prefabIdentifier));
    nameText->SetText(aircraft.aircraftName);
    tierText->SetText(aircraft.aircraftTier);
}

// BattleHistoryEntryView

void BattleHistoryEntryView::Describe(Engine::Fields& fields) {
    fields("rowButton", rowButton)("background", background)("resultBar", resultBar)("resultText", resultText);
    fields("dateText", dateText)("durationText", durationText)("positionText", positionText)("aircraft", aircraft);
    fields("winPalette", winPalette)("losePalette", losePalette)("winBG", winBG)("loseBG", loseBG);
}

void BattleHistoryEntryView::Setup(const BattleHistoryInfo& info) {
    // The result bar and three of the texts share the colour of the result. The duration keeps its
    // own.
    const Engine::Color color = info.victory ? winPalette : losePalette;
    background->SetPicture(Engine::Sprite(info.victory ? winBG : loseBG));
    resultBar->SetColor(color);
    for (Engine::Text* text : {resultText.Get(), dateText.Get(), positionText.Get()}) text->SetColor(color);
    resultText->SetText(CapitalText(info.victory ? "victory" : "defeat"));
    dateText->SetText(info.date);
    durationText->SetText(info.battleDuration);
    positionText->SetText(info.playerPosition);
    // The row has a fixed set of aircraft views. If it has 3 and the battle lists 2 aircraft, the
    // third is hidden; aircraft beyond the number of views aren't shown.
    for (size_t i = 0; i < aircraft.size(); ++i) {
        aircraft[i]->Owner().SetActive(i < info.aircraftInfos.size());
        if (i < info.aircraftInfos.size()) aircraft[i]->Setup(info.aircraftInfos[i]);
    }
}

// BattleHistoryView

void BattleHistoryView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("rowsContainer", rowsContainer)("rowTemplate", rowTemplate)("emptyText", emptyText);
}

// BattleHistoryViewController

void BattleHistoryViewController::Present() {
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    // Missing arena info counts as an empty history, so the loop never touches the null pointer
    // and the empty text appears.
    const size_t count = arena ? arena->battleHistory.battles.size() : 0;
    for (size_t i = 0; i < count; ++i) {
        auto& row = AddRow(*view->rowTemplate, *view->rowsContainer);
        row.Setup(ParseToBattleHistoryInfo(arena->battleHistory.battles[i]));
        // The index is captured by value, because the loop variable is gone by the time of a tap.
        subscriptions += row.rowButton->OnClick.Subscribe([this, i] { OnBattleHistoryButtonClicked(i); });
    }
    view->emptyText->Owner().SetActive(count == 0);
    TopBarViewControllerImplementation::Present();
}

// Describes the battle from the local player's point of view: the position and the aircraft are
// the player's own, whichever side won. If the player's id isn't the winner's, the battle counts
// as a defeat and the loser's position is used.
BattleHistoryInfo BattleHistoryViewController::ParseToBattleHistoryInfo(const ArenaBattleHistory& battle) const {
    using Dravo::LocalizationManager;
    const BattleStatistics& statistics = battle.statistics;
    BattleHistoryInfo info;
    info.victory = statistics.winner.id == caches.player->PlayerId();
    info.playerPosition = std::to_string((info.victory ? statistics.winner : statistics.loser).position);
    info.date = FormatUtils::FormatDate(battle.matchDate);
    info.battleDuration = statistics.matchDurationFormatted;
    const auto own = statistics.aircraftStatistics.find(caches.player->PlayerId());
    // Without statistics for the player, the row still shows the result, date, duration and
    // position, but no aircraft.
    if (own == statistics.aircraftStatistics.end()) return info;
    for (const AircraftStatistics& one : own->second) {
        // An aircraft that is missing from the configuration stays in the list, with an empty
        // tier.
        const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(one.aircraftId);
        info.aircraftInfos.push_back(
            {CustomizationUtils::GetAircraftModel(configs, one.aircraftId),
             LocalizationManager::GetLocalizedString("aircraftName_" + one.aircraftId),
             aircraft ? LocalizationManager::GetLocalizedString("tierX", aircraft->tier) : ""});
    }
    return info;
}

void BattleHistoryViewController::OnBattleHistoryButtonClicked(size_t index) {
    const ArenaInfo* arena = caches.arena->ArenaInfo();
    // The cache may have changed since the rows were built, so the index is checked against the
    // current history. A tap that no longer fits is ignored.
    if (!arena || index >= arena->battleHistory.battles.size()) return;
    // The summary holds its own copies of both sides, which are then moved into the new screen.
    auto [winner, loser] =
        SummaryInfo::CreateArenaMatchSummary(arena->battleHistory.battles[index], collections.flags, configs.Ranks());
    PresentViewController(factory.CreateArenaSummaryViewController(std::move(winner), std::move(loser)));
}

}  // namespace Stratolance
