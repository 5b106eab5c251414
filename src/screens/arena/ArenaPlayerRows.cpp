/*
 * Turns an ArenaPlayerEntry into the texts and images of a player row. List rows build on the
 * leaderboard row: the entry is translated into a PlayerEntry for the base class, then power and
 * trophies are laid on top. Rows with a challenge button keep a copy of the entry and pass it to
 * listeners on a click. The top-three view shares only the formatting of power and trophies.
 */
#include "screens/arena/ArenaPlayerRows.h"

#include "core/utilities/TextUtils.h"
#include "data/social/FlagCollection.h"
#include "screens/arena/ArenaLocalizer.h"

namespace Stratolance {

const Engine::RegisterComponents<ArenaPlayerProfile, ArenaPresentationProfile, ArenaLineupEntry, ArenaOstrelEntryView>
    registered;

// Empty without trophies to show. A player with hasTrophies set and a count of 0 still gets the
// icon and "0".
static std::string TrophiesWithIcon(const ArenaPlayerEntry& entry) {
    return entry.hasTrophies ? TextUtils::GetIconMesh("icon-trophy") + " " + std::to_string(entry.trophies) : "";
}

// ArenaPlayerProfile

void ArenaPlayerProfile::Describe(Engine::Fields& fields) {
    LeaderboardEntryView::Describe(fields);
    fields("squadPowerText", squadPowerText)("trophiesText", trophiesText);
}

void ArenaPlayerProfile::Setup(const ArenaPlayerEntry& entry, int index) {
    // Has to run first: it blanks the power text and hides the trophies, which the lines below
    // fill in again.
    SetupWithNoSquadPower(entry);
    entryIndex = index;
    squadPowerText->SetText(entry.HasPower() ? ArenaLocalizer::PowerWithIcon(entry.squadPower) : "");
    trophiesText->SetText(TrophiesWithIcon(entry));
    trophiesText->Owner().SetActive(entry.hasTrophies);
}

void ArenaPlayerProfile::SetupWithNoSquadPower(const ArenaPlayerEntry& entry) {
    PlayerEntry row;
    row.id = entry.id;
    row.name = entry.name;
    row.flag = entry.flag;
    row.position = entry.position;
    row.rank = entry.rank;
    row.clanTag = entry.clanTag;
    LeaderboardEntryView::Setup(row, false);
    squadPowerText->SetText("");
    trophiesText->Owner().SetActive(false);
}

// ArenaLineupEntry

void ArenaLineupEntry::Describe(Engine::Fields& fields) {
    ArenaPlayerProfile::Describe(fields);
    fields("challengeButton", challengeButton)("rankUpImage", rankUpImage)("canBeChallenged", canBeChallenged);
}

void ArenaLineupEntry::Setup(const ArenaPlayerEntry& newEntry, int index, bool showRankUpImage) {
    entry = newEntry;
    rankUpImage->Owner().SetActive(showRankUpImage);
    challengeButton->Owner().SetActive(canBeChallenged);
    // The row and its challenge button are never both clickable: with canBeChallenged set, clicks
    // belong to the button alone.
    rowButton->SetInteractable(!canBeChallenged);
    ArenaPlayerProfile::Setup(entry, index);
}

void ArenaLineupEntry::OnCreate() {
    ArenaPlayerProfile::OnCreate();
    // Added here and not in Setup, which would stack up another handler per call. Challenge reads
    // the entry at click time, so a reused row reports its current player.
    challengeButton->OnClick.Add([this] { Challenge(); });
}

// ArenaOstrelEntryView

void ArenaOstrelEntryView::Describe(Engine::Fields& fields) {
    fields("playerNameText", playerNameText)("flagImage", flagImage)("rankImage", rankImage);
    fields("squadPowerText", squadPowerText)("trophiesText", trophiesText);
    fields("crownImage", crownImage)("crownColor", crownColor);
}

void ArenaOstrelEntryView::Setup(const ArenaPlayerEntry& entry) {
    crownImage->SetColor(crownColor);
    playerNameText->SetText(entry.name);
    // A player without a flag gets an empty sprite, which also replaces the flag of a previous
    // player.
    flagImage->SetPicture(entry.flag ? Engine::Sprite(entry.flag->Sprite()) : Engine::Sprite());
    rankImage->SetPicture(Engine::Sprite(entry.rank.Sprite()));
    squadPowerText->SetText(entry.HasPower() ? ArenaLocalizer::PowerWithIcon(entry.squadPower) : "");
    trophiesText->SetText(TrophiesWithIcon(entry));
}

}  // namespace Stratolance
