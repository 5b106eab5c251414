/*
 * Fills the main tab of a profile, for the player's own profile as well as for those of others.
 * Setup finds the rank from the player's XP, passes the profile on to ShowStanding, ShowAircraft
 * and ShowClan, and uses isMe to choose between buttons to edit or add things and the one to
 * report. Between calls the tab keeps only divAduzUntil, from which OnFixedStep renews the
 * remaining time. The leaderboard position isn't taken from the profile but arrives separately
 * through SetupLeaderboardRank.
 */
#include "screens/profile/PlayerProfileMainTab.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/game/DivAduzData.h"
#include "data/social/ClanData.h"
#include "engine/base/Humanizer.h"
#include "libs/clock/AppDateTime.h"
#include "screens/profile/ProfileAircraft.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<PlayerProfileMainTab> registered;

/// Hides the image if picture is empty.
static void ShowPictureOf(Engine::Image& image, const std::string& picture) {
    image.Owner().SetActive(!picture.empty());
    // A hidden image keeps its old picture, which is replaced before it is shown again.
    if (!picture.empty()) image.SetPicture(Engine::Sprite(picture));
}

void PlayerProfileMainTab::Describe(Engine::Fields& fields) {
    fields("editNameButton", editNameButton)("playerRankButton", playerRankButton);
    fields("playerLeagueButton", playerLeagueButton)("joinClanButton", joinClanButton);
    fields("clanProfileButton", clanProfileButton)("reportButton", reportButton);
    fields("selectedAircraftPaintJobButton", selectedAircraftPaintJobButton);
    fields("selectedAircraftDecal1Button", selectedAircraftDecal1Button);
    fields("selectedAircraftDecal2Button", selectedAircraftDecal2Button);
    fields("playerNameView", playerNameView)("playerRankText", playerRankText)("playerWinsText", playerWinsText);
    fields("playerBattlesText", playerBattlesText)("playerStartedText", playerStartedText);
    fields("playerGlobalRankHolder", playerGlobalRankHolder)("playerGlobalRankText", playerGlobalRankText);
    fields("playerLeagueView", playerLeagueView)("selectedAircraftGroup", selectedAircraftGroup);
    fields("selectedAircraftCosmetics", selectedAircraftCosmetics);
    fields("selectedAircraftImage", selectedAircraftImage)("selectedAircraftName", selectedAircraftName);
    fields("selectedAircraftTier", selectedAircraftTier);
    fields("selectedAircraftPaintJobImage", selectedAircraftPaintJobImage);
    fields("selectedAircraftDecal1Image", selectedAircraftDecal1Image);
    fields("selectedAircraftDecal2Image", selectedAircraftDecal2Image);
    fields("joinClanGroup", joinClanGroup)("joinClanLockedButton", joinClanLockedButton);
    fields("joinLockedMinRankText", joinLockedMinRankText)("notInClanGroup", notInClanGroup);
    fields("clanInfoGroup", clanInfoGroup)("clanNameText", clanNameText)("clanBadgeView", clanBadgeView);
    fields("differentServerGroup", differentServerGroup)("reportGroup", reportGroup);
    fields("divAduzPanel", divAduzPanel)("divAduzTimeText", divAduzTimeText);
}

void PlayerProfileMainTab::Setup(const ScreenServices& services, const MetagameProfile& profile, bool isMe) {
    const RankData& ranks = services.configs.Ranks();
    const Rank* rank = ranks.GetByXp(profile.playerXp);
    // XP that matches no rank counts as the first rank. The result can still be null if there are
    // no ranks, which is why the code below keeps testing it.
    if (!rank) rank = ranks.GetFirst();
    ShowStanding(services, profile, rank);
    ShowAircraft(services, profile, isMe);
    // Passes the XP at which the player's rank begins, not the XP they have, so ShowClan compares
    // one rank's threshold with another's. A player with 1,250 XP in a rank that starts at 1,000
    // passes 1,000.
    ShowClan(services, profile, isMe, rank ? rank->xpNeeded : 0);
    editNameButton->Owner().SetActive(isMe);
    reportGroup->SetActive(!isMe);

    divAduzPanel->SetActive(isMe && services.configs.DivAduz().Enabled(profile.hasDivAduzPass, profile.playerTier));
    // DateTime() means that there is no end to count down to. OnFixedStep then returns early and
    // leaves the text set on the next line alone.
    divAduzUntil = profile.hasDivAduzPass ? profile.divAduzUntil : Engine::DateTime();
    if (!profile.hasDivAduzPass) divAduzTimeText->SetText(LocalizationManager::GetLocalizedString("notAMember"));
    // Shows the remaining time at once instead of at the next step. It must follow the lines
    // above, as it tests both divAduzUntil and whether the panel is active.
    OnFixedStep();
}

void PlayerProfileMainTab::OnFixedStep() {
    if (divAduzUntil == Engine::DateTime() || !divAduzPanel->ActiveSelf()) return;
    divAduzTimeText->SetText(LocalizationManager::GetLocalizedString(
        "endsInTime", FormatUtils::TimeSpanShort(divAduzUntil - AppDateTime::UtcNow())));
}

// Setup neither shows nor hides the holder, so this can be called before or after it. The position
// is cast to int and must fit in one.
void PlayerProfileMainTab::SetupLeaderboardRank(int64_t position) {
    playerGlobalRankHolder->SetActive(true);
    playerGlobalRankText->SetText(FormatUtils::GetAbbreviatedOrdinal(int(position)));
}

void PlayerProfileMainTab::ShowStanding(const ScreenServices& services, const MetagameProfile& profile,
                                        const Rank* rank) {
    playerNameView->Setup(profile.playerName, profile.hasDivAduzPass, "",
                          Engine::Sprite(services.collections.flags.GetByCountryCode(profile.playerFlagId).Sprite()),
                          rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite());
    playerRankText->SetText(rank ? rank->AbbreviationDisplay() : "");

    const LeaguesData& leagues = services.configs.Leagues();
    const League league = profile.GetLeague(leagues);
    const LeagueData* looks = services.collections.leagues.GetById(league.tierId);
    // A league without an entry in the collection has no name or sprite to show, so its button is
    // hidden and the view is left as it was.
    playerLeagueButton->Owner().SetActive(looks != nullptr);
    if (looks) {
        // The division is written in Roman numerals: a league called "Gold" in division 2 reads
        // "Gold II".
        playerLeagueView->Setup(looks->NameLocalized() + " " + FormatUtils::DecimalToRoman(league.division),
                                Engine::Sprite(looks->Sprite()),
                                Engine::Sprite(services.collections.leagues.GetDivisionSprite(league.division)),
                                leagues.GetLeagueEndDateTime());
    }

    playerWinsText->SetText(FormatUtils::FormatInteger(profile.wins));
    playerBattlesText->SetText(FormatUtils::FormatInteger(profile.wins + profile.losses));
    playerStartedText->SetText(Engine::HumanizeSince(Engine::DateTime::FromUnixSeconds(profile.createdAtUnix),
                                                     AppDateTime::UtcNow(), FormatUtils::LocalCultureInfo()));
}

void PlayerProfileMainTab::ShowAircraft(const ScreenServices& services, const MetagameProfile& profile, bool isMe) {
    const MetagameAircraft* shown = ProfileAircraft::MainAircraft(profile, services.configs.Aircrafts());
    // model is null both if there is no main aircraft and if the catalogue lacks it. Either way
    // the group is hidden and its contents are left alone.
    const Aircraft* model = shown ? services.configs.Aircrafts().GetAircraftById(shown->aircraftId) : nullptr;
    const std::string aircraftId = shown ? shown->aircraftId : "";
    const PaintJob* paintJob = ProfileAircraft::WornPaintJob(profile, aircraftId, services.collections.paintJobs);
    selectedAircraftGroup->SetActive(model != nullptr);
    if (model) {
        selectedAircraftImage->SetPicture(PaintedThumbnail(model->prefabIdentifier, paintJob));
        selectedAircraftName->SetText(model->GetNameLocalized());
        selectedAircraftTier->SetText(LocalizationManager::GetLocalizedString("tierX", model->tier));
    }

    ShowPictureOf(*selectedAircraftPaintJobImage, paintJob ? paintJob->ThumbnailReference() : "");
    // On the player's own profile this button takes the place of the missing picture. On other
    // profiles the place stays empty.
    selectedAircraftPaintJobButton->Owner().SetActive(isMe && !paintJob);

    const std::vector<const Decal*> decals =
        ProfileAircraft::WornDecals(profile, aircraftId, services.collections.decals);
    // The player's own profile keeps this group even when nothing is worn, because it holds the
    // buttons to add cosmetics. For others it would be empty, so it is hidden.
    selectedAircraftCosmetics->SetActive(isMe || paintJob || !decals.empty());
    // Decals fill the two places in order, and the size is tested before each access. With one
    // decal, the first place shows it and the second shows the add button if isMe is true. With
    // none, both show the button.
    ShowPictureOf(*selectedAircraftDecal1Image, !decals.empty() ? decals[0]->Icon() : "");
    ShowPictureOf(*selectedAircraftDecal2Image, decals.size() > 1 ? decals[1]->Icon() : "");
    selectedAircraftDecal1Button->Owner().SetActive(isMe && decals.empty());
    selectedAircraftDecal2Button->Owner().SetActive(isMe && decals.size() < 2);
}

void PlayerProfileMainTab::ShowClan(const ScreenServices& services, const MetagameProfile& profile, bool isMe,
                                    int64_t xp) {
    // The player's own profile never counts as being on a different server.
    const bool elsewhere = !isMe && profile.serverId != services.caches.player->GetServerID();
    differentServerGroup->SetActive(elsewhere);
    // Exactly one of these four groups is active. A different server overrides the rest, then
    // having a clan decides, and without one isMe picks between the offer to join and the plain
    // notice. A change to one condition must keep them exclusive.
    joinClanGroup->SetActive(!elsewhere && isMe && !profile.HasClan());
    notInClanGroup->SetActive(!elsewhere && !isMe && !profile.HasClan());
    clanInfoGroup->SetActive(!elsewhere && profile.HasClan());
    // Guards the access to profile.clan, which is only read if the profile has a clan. The texts
    // are filled even if the group is hidden because of the server.
    if (profile.HasClan()) {
        clanNameText->SetText(profile.clan->NameAndTag());
        clanBadgeView->Setup(profile.clan->id, profile.clan->badge, services.collections.clanBadges);
    }

    const Rank* needed = services.configs.Ranks().GetByIndex(services.configs.Clans().JoinClanConfig().minRankIndex);
    // If the configured rank doesn't exist, there is no requirement. Otherwise reaching its
    // threshold is enough: if it needs 500, a player whose rank starts at 500 may join and one
    // whose rank starts at 400 sees the locked button.
    const bool mayJoin = !needed || xp >= needed->xpNeeded;
    joinClanButton->Owner().SetActive(mayJoin);
    joinClanLockedButton->SetActive(!mayJoin);
    // Without a needed rank the text isn't updated, but then the locked button is hidden too.
    if (needed) {
        joinLockedMinRankText->SetText(LocalizationManager::GetLocalizedString(
            "unlocksAtRank", TextUtils::GetIconMesh(needed->Sprite()), needed->AbbreviationDisplayNoGrade()));
    }
}

}  // namespace Stratolance
