/*
 * Turns a recorded arena battle into two sides, winner and loser, and shows them with one row per
 * aircraft. CreateArenaMatchSummary copies what the screen needs out of the battle, so the
 * controller owns its data and no longer depends on the record. Present then compares the winner's
 * id with the player's to choose the headline, and the view fills both columns from the same row
 * template.
 */
#include "screens/arena/ArenaSummaryViewController.h"

#include "data/cosmetics/PaintedThumbnail.h"
#include "libs/localization/CapitalText.h"
#include "screens/arena/ArenaViewController.h"
#include "screens/customization/CustomizationUtils.h"

namespace Stratolance {

const Engine::RegisterComponents<ArenaSummaryEntryView, ArenaSummaryView> registered;

static constexpr Engine::Color VictoryColor{0.22f, 0.78f, 0.44f, 1}, DefeatColor{0.94f, 0.34f, 0.25f, 1};

std::pair<SummaryInfo, SummaryInfo> SummaryInfo::CreateArenaMatchSummary(const ArenaBattleHistory& battle,
                                                                         const FlagCollection& flags,
                                                                         const RankData& ranks) {
    const BattleStatistics& statistics = battle.statistics;
    // The player is taken by value because SetupRankAndFlag changes the entry, while the battle is
    // const.
    const auto side = [&](ArenaPlayerEntry player) {
        player.SetupRankAndFlag(flags, ranks);
        SummaryInfo info;
        const auto found = statistics.aircraftStatistics.find(player.id);
        // A player without statistics still gets a side, with an empty list of aircraft.
        if (found != statistics.aircraftStatistics.end()) {
            for (const AircraftStatistics& one : found->second) {
                info.SummaryEntries.push_back(
                    {one.aircraftId, Dravo::LocalizationManager::GetLocalizedString("aircraftName_" + one.aircraftId),
                     one.damageInflicted, one.damageTaken, one.damageEvaded});
            }
        }
        // The move comes last, because the lookup above still needs player.id.
        info.PlayerEntry = std::move(player);
        return info;
    };
    return {side(statistics.winner), side(statistics.loser)};
}

void ArenaSummaryEntryView::Describe(Engine::Fields& fields) {
    fields("background", background)("aircraftImage", aircraftImage)("aircraftNameText", aircraftNameText);
    fields("damageInflictedText", damageInflictedText)("damageTakenText", damageTakenText)("damageEvadedText",
                                                                                           damageEvadedText);
}

// The caller supplies the text colour, background sprite and alpha, so one template serves both
// the winner's and the loser's rows.
void ArenaSummaryEntryView::Setup(const SummaryEntry& entry, const RemoteConfigCollection& configs,
                                  Engine::Color textColor, const std::string& picture, float alpha) {
    background->SetPicture(Engine::Sprite(picture));
    background->SetAlpha(alpha);
    aircraftImage->SetPicture(PaintedThumbnail(CustomizationUtils::GetAircraftModel(configs, entry.AircraftId)));
    aircraftNameText->SetText(entry.AircraftName);
    damageInflictedText->SetText(std::to_string(entry.DamageInflicted));
    damageTakenText->SetText(std::to_string(entry.DamageTaken));
    damageEvadedText->SetText(std::to_string(entry.DamageEvaded));
    for (Engine::Text* text :
         {aircraftNameText.Get(), damageInflictedText.Get(), damageTakenText.Get(), damageEvadedText.Get()}) {
        text->SetColor(textColor);
    }
}

void ArenaSummaryView::Describe(Engine::Fields& fields) {
    fields("backToArenaButton", backToArenaButton)("resultText", resultText);
    fields("winnerProfile", winnerProfile)("loserProfile", loserProfile)("entryTemplate", entryTemplate);
    fields("winnerContainer", winnerContainer)("loserContainer", loserContainer);
    fields("winnerColor", winnerColor)("loserColor", loserColor);
    fields("winnerBgSprite", winnerBgSprite)("loserBgSprite", loserBgSprite);
}

// Rows are added and never cleared here, so a second call on the same view would show each
// aircraft twice.
void ArenaSummaryView::Setup(const SummaryInfo& winner, const SummaryInfo& loser,
                             const RemoteConfigCollection& configs) {
    winnerProfile->Setup(winner.PlayerEntry, 0);
    loserProfile->Setup(loser.PlayerEntry, 0);
    for (const SummaryEntry& entry : winner.SummaryEntries) {
        AddRow(*entryTemplate, *winnerContainer).Setup(entry, configs, winnerColor, winnerBgSprite, 1);
    }
    for (const SummaryEntry& entry : loser.SummaryEntries) {
        // The loser's row background is drawn at an alpha of 0.125, an eighth of the winner's. The
        // alpha is applied to the background image alone, not to the texts.
        AddRow(*entryTemplate, *loserContainer).Setup(entry, configs, loserColor, loserBgSprite, 0.125f);
    }
}

void ArenaSummaryViewController::Present() {
    // The sides are ordered by result, not by who is playing, so the local player may be either
    // one. If the ids differ, the headline reads as a defeat.
    const bool won = winnerSummaryInfo.PlayerEntry.id == caches.player->PlayerId();
    view->resultText->SetText(CapitalText(won ? "victory" : "defeat"));
    view->resultText->SetColor(won ? VictoryColor : DefeatColor);
    view->Setup(winnerSummaryInfo, loserSummaryInfo, configs);
    subscriptions += view->backToArenaButton->OnClick.Subscribe([this] { HandleBackToArenaButtonClicked(); });
}

// Opens a new arena screen instead of returning to whichever screen led here, so a summary opened
// from the battle history also ends at the arena. Back takes the same path.
void ArenaSummaryViewController::HandleBackToArenaButtonClicked() {
    PresentViewController(factory.CreateArenaViewController());
}

}  // namespace Stratolance
