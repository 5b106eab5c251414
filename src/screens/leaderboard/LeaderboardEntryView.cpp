#include "screens/leaderboard/LeaderboardEntryView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/social/FlagCollection.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

static const Engine::RegisterComponents<LeaderboardEntryView, LeaderboardLeagueZoneSeparator> leaderboardRowsRegistered;

void LeaderboardEntryView::Describe(Engine::Fields& fields) {
    fields("ownBackground", ownBackground)("positionText", positionText)("nameView", nameView);
    fields("rankText", rankText)("scoreText", scoreText);
}

void LeaderboardEntryView::Setup(const PlayerEntry& entry, bool isPlayer) {
    ownBackground->Owner().SetActive(isPlayer);
    positionText->SetText(FormatUtils::GetAbbreviatedOrdinal(int(entry.position)));
    rankText->SetText(TextUtils::GetIconMesh(entry.rank.Sprite()) + " " + entry.rank.AbbreviationDisplay());
    nameView->Setup(entry.name, entry.hasDivAduzPass, ClanUtils::FormatTag(entry.clanTag),
                    entry.flag ? Engine::Sprite(entry.flag->Sprite()) : Engine::Sprite(), {});
    scoreText->SetText(FormatUtils::FormatInteger(entry.score));
}

void LeaderboardEntryView::Setup(const ClanEntry& entry, bool isPlayerClan) {
    ownBackground->Owner().SetActive(isPlayerClan);
    positionText->SetText(entry.score != 0 ? FormatUtils::GetAbbreviatedOrdinal(int(entry.position)) : "-");
    rankText->SetText("");
    nameView->Setup(entry.name, false, ClanUtils::FormatTag(entry.tag), {}, {});
    scoreText->SetText(FormatUtils::FormatInteger(entry.score));
}

void LeaderboardLeagueZoneSeparator::Describe(Engine::Fields& fields) {
    fields("zoneText", zoneText)("promotionColor", promotionColor)("demotionColor", demotionColor);
}

void LeaderboardLeagueZoneSeparator::Setup(bool promotion) {
    zoneText->SetText(Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(
        promotion ? "promotionZone" : "demotionZone", Dravo::LocalizationPreprocess::AllUpperCase));
    zoneText->SetColor(promotion ? promotionColor : demotionColor);
}

}  // namespace Stratolance
