/*
 * Fills one row of the final score table from a player's match result. FillValues is the entry
 * point: it sets the place, looks up aircraft, equipment, flag and rank by the ids and values
 * stored in the result, and hands the common columns to the setters of ScorePlayerInfo. Lookups
 * that may find nothing lead to empty texts or icons, so a row can still be filled. Place and
 * colours follow different rules in game modes with teams and without. Rows may be filled
 * repeatedly, so most steps set both the shown and the hidden state.
 */
#include "match/hud/results/EndMatchScorePlayerInfo.h"

#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/RankData.h"
#include "engine/base/Format.h"
#include "libs/localization/LocalizationManager.h"
#include "match/hud/results/Columns.h"

namespace Stratolance::Match {

using Engine::Color;

// Nothing reads this object; it exists for what its constructor does at program start. Being const
// at namespace scope, it is local to this source file and doesn't clash with objects of the same
// name elsewhere.
const Engine::RegisterComponents<EndMatchScorePlayerInfo> registered;

void EndMatchScorePlayerInfo::Describe(Engine::Fields& fields) {
    // Adds the inherited fields, which would otherwise be missing from this component's
    // description.
    ScorePlayerInfo::Describe(fields);
    fields("mvpBg", mvpBg)("medal", medal)("rankName", rankName)("aircraftName", aircraftName);
    fields("customizationsArea", customizationsArea)("paintJobSlot", paintJobSlot)("decal1Slot", decal1Slot);
    fields("decal2Slot", decal2Slot)("missilesArea", missilesArea)("missilesSlots", missilesSlots);
    fields("medalSprites", medalSprites);
}

void EndMatchScorePlayerInfo::FillValues(const ResultSources& sources, const MatchResult& matchResult,
                                         const PlayerEndMatchResult& player, std::string_view localPlayerId,
                                         const Engine::Sprite& backgroundSprite) {
    if (backgroundSprite) background->SetPicture(backgroundSprite);
    SetupPlace(matchResult, player);
    const Aircraft* aircraft = sources.configs.Aircrafts().GetAircraftById(player.loadOut.aircraft);
    // The row has room for a short name only in the form of its first word. An unknown aircraft
    // clears the text, so a reused row doesn't keep the name of the previous player.
    aircraftName->SetText(aircraft ? TextUtils::GetFirstWord(aircraft->GetNameLocalized()) : "");
    SetupCustomizations(sources.collections, player.loadOut);
    SetupMissilesSlots(sources.collections, player.loadOut);

    const bool isLocalPlayer = player.playerId == localPlayerId;
    const PlayerDisplayInfo& shown = player.displayInfo;
    const Rank* rank = sources.configs.Ranks().GetByXp(shown.xp);
    SetPlayerInfo(isLocalPlayer, shown.name, shown.GetFormattedClanBadge(), shown.hasDivAduzPass,
                  sources.collections.flags.GetByCountryCode(shown.flagId).Sprite(),
                  rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite());
    rankName->SetText(rank ? rank->AbbreviationDisplay() : "");

    const std::string& mode = matchResult.gameMode;
    const Team team = matchResult.GetPlayerTeam(player.playerId);
    SetKills(player.kills);
    SetAssists(player.assists);
    SetDeaths(player.deaths);
    // One column serves both numbers: targets in payload mode, objectives in the other modes.
    SetTargets(mode == GamemodesUtils::PayloadKey ? player.targets : player.objectives);
    // Depends on the team of the row's player, not of the local player, so in payload mode the
    // rows of attackers and defenders can differ.
    SetObjectivesColumnVisibility(ShowsObjectives(mode, team));
    SetAssistsColumnVisibility(ShowsColumn(mode, "assists"));
    SetupColors(matchResult, team, matchResult.GetPlayerTeam(localPlayerId), isLocalPlayer);
    const std::string firstKiller = matchResult.GetFirstKillPlayer().playerId;
    ShowFirstKill(!firstKiller.empty() && firstKiller == player.playerId);
}

// With teams, the place is counted within the player's team and only winners can get a medal.
// Without teams, the place counts among all players and the first three get one.
void EndMatchScorePlayerInfo::SetupPlace(const MatchResult& matchResult, const PlayerEndMatchResult& player) {
    constexpr int Medals = 3;
    if (GamemodesUtils::IsGameModeTeamBased(matchResult.gameMode)) {
        SetPosition(matchResult.GetPlayerPositionInTeam(player.playerId), matchResult.IsPlayerWinner(player.playerId));
    } else {
        const int place = matchResult.GetPlayerPosition(player.playerId);
        SetPosition(place, place >= 1 && place <= Medals);
        // Must come after SetPosition, which sets mvpBg from the place alone. Without teams,
        // winning decides instead.
        mvpBg->SetActive(matchResult.IsPlayerWinner(player.playerId));
    }
}

// Shows either the medal or the number, never both. Without medal sprites, or with a position
// below 1, the number is shown even if a medal was asked for.
void EndMatchScorePlayerInfo::SetPosition(int position, bool mustShowMedal) {
    const bool hasMedal = mustShowMedal && position >= 1 && !medalSprites.empty();
    positionText->SetText(Engine::Format("{0}", position));
    positionText->Owner().SetActive(!hasMedal);
    medal->Owner().SetActive(hasMedal);
    // Positions start at 1 and sprites at 0, so position 2 takes the sprite at index 1. The
    // remainder keeps the index within the list.
    if (hasMedal) medal->SetPicture(medalSprites[size_t(position - 1) % medalSprites.size()]);
    mvpBg->SetActive(hasMedal && position == 1);
}

void EndMatchScorePlayerInfo::SetupCustomizations(const GameCollections& collections, const PlayerLoadOut& loadOut) {
    auto iconOf = [](const ConsumableDisplayInfo* item) {
        return item ? Engine::Sprite(item->Icon()) : Engine::Sprite();
    };
    // Gives an empty sprite if the player has fewer decals or the id is unknown, so the loadout
    // may hold none at all.
    auto decal = [&](size_t number) {
        return number < loadOut.decals.size() ? iconOf(collections.decals.GetById(loadOut.decals[number]))
                                              : Engine::Sprite();
    };
    const PaintJob* const worn = collections.paintJobs.GetPaintJobById(loadOut.paintJob);
    const Engine::Sprite paintJob = worn ? Engine::Sprite(worn->ThumbnailReference()) : Engine::Sprite();
    // One icon is enough to show the area. The slots without an icon stay active in it, so the
    // paint job and the two decals keep their places.
    customizationsArea->SetActive(paintJob || decal(0) || decal(1));
    auto show = [](ConsumableSlotView& slot, const Engine::Sprite& icon) {
        slot.SetActiveStatus(true);
        slot.Setup(icon, {});
    };
    show(*paintJobSlot, paintJob);
    show(*decal1Slot, decal(0));
    show(*decal2Slot, decal(1));
}

void EndMatchScorePlayerInfo::SetupMissilesSlots(const GameCollections& collections, const PlayerLoadOut& loadOut) {
    size_t used = 0;
    for (const std::string& id : loadOut.missiles) {
        const ConsumableDisplayInfo* item = collections.consumables.GetConsumableDisplayInfoById(id);
        // Unknown ids are skipped without using up a slot, so the icons stay together. With ids A,
        // unknown, B, the first two slots show A and B. Missiles beyond the last slot are left
        // out.
        if (!item || used >= missilesSlots.size()) continue;
        missilesSlots[used]->SetActiveStatus(true);
        missilesSlots[used++]->Setup(item->Icon(), item->Background());
    }
    missilesArea->SetActive(used > 0);
    // Carries on from the first unused slot, to hide what an earlier player may have left there.
    for (; used < missilesSlots.size(); ++used) missilesSlots[used]->SetActiveStatus(false);
}

void EndMatchScorePlayerInfo::SetupColors(const MatchResult& matchResult, Team team, Team localTeam,
                                          bool isLocalPlayer) {
    if (GamemodesUtils::IsGameModeTeamBased(matchResult.gameMode)) {
        // White, because the enemy colour can't be read on the red row.
        const Color color = team == localTeam ? allyColor : Color::White;
        SetNameColor(Color::White);
        positionText->SetColor(color);
        // Leaves before the background colour is touched: with teams, the row's background comes
        // from the sprite given to FillValues.
        return SetTextsColor(color);
    }
    const Color color = isLocalPlayer ? currentPlayerTag : opponentColor;
    const auto winners = matchResult.GetWinnerTeams();
    // Without teams, a row counts as won if its player's team is among the winners. Winners get a
    // fully transparent background, the others a faint tint, while the text colour only tells the
    // local player from everyone else.
    const bool won = std::find(winners.begin(), winners.end(), team) != winners.end();
    SetBackgroundColor(won ? allyColor.WithAlpha(0) : opponentColor.WithAlpha(OpponentBackgroundAlpha));
    SetTextsColor(color);
    SetNameColor(color);
}

}  // namespace Stratolance::Match
