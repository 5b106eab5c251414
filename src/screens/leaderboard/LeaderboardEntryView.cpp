/*
 * Fills the rows of player and clan leaderboards and the separators that mark promotion and
 * demotion zones. Both kinds of row share a base that handles the id, the highlight of the
 * player's own entry, the position and the click; their Setup methods call SetRow and SetPosition
 * first and then add their own details. A click passes the row's id to the listener.
 */
#include "screens/leaderboard/LeaderboardEntryView.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/social/FlagCollection.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

const Engine::RegisterComponents<LeaderboardEntryView, LeaderboardClanEntryView, LeaderboardLeagueZoneSeparator>
    registered;

void LeaderboardRow::Describe(Engine::Fields& fields) {
    fields("rowButton", rowButton)("ownBackground", ownBackground)("positionText", positionText);
    fields("nameView", nameView)("scoreText", scoreText);
}

void LeaderboardRow::OnCreate() {
    // Added once, and reads the listener and the id only when clicked, so a row can be given
    // another entry later. Without a listener or an id the click is ignored and makes no sound.
    rowButton->OnClick.Add([this] {
        if (!listener || rowId.empty()) return;
        FeedbackManager::PlayGeneralToggleSwitch();
        // Pass a copy of the id: the listener may destroy this row.
        (*listener)(std::string(rowId));
    });
}

void LeaderboardRow::SetRow(const std::string& id, bool isOwn) {
    rowId = id;
    ownBackground->Owner().SetActive(isOwn);
}

void LeaderboardRow::SetPosition(int64_t position) {
    constexpr Engine::Color Medals[] = {Engine::Color::Rgb(0xFFC531), Engine::Color::Rgb(0xD5DEE8),
                                        Engine::Color::Rgb(0xE39A5C)};
    positionText->SetText(FormatUtils::GetAbbreviatedOrdinal(int(position)));
    // Positions 1 to 3 use Medals[0] to Medals[2]. Others, including 0, get the default colour,
    // which also clears a medal colour left from an earlier entry and keeps the index in range.
    positionText->SetColor(position >= 1 && position <= 3 ? Medals[position - 1] : Engine::Color());
}

void LeaderboardEntryView::Describe(Engine::Fields& fields) {
    LeaderboardRow::Describe(fields);
    fields("rankText", rankText);
}

void LeaderboardEntryView::Setup(const PlayerEntry& entry, bool isPlayer) {
    SetRow(entry.id, isPlayer);
    SetPosition(entry.position);
    rankText->SetText(TextUtils::GetIconMesh(entry.rank.Sprite()) + " " + entry.rank.AbbreviationDisplay());
    // The flag is optional: an entry without one passes an empty sprite.
    nameView->Setup(entry.name, entry.hasDivAduzPass, ClanUtils::FormatTag(entry.clanTag),
                    entry.flag ? Engine::Sprite(entry.flag->Sprite()) : Engine::Sprite(), {});
    scoreText->SetText(FormatUtils::FormatInteger(entry.score));
}

void LeaderboardClanEntryView::Describe(Engine::Fields& fields) {
    LeaderboardRow::Describe(fields);
    fields("badgeView", badgeView)("statLeagueText", statLeagueText);
}

void LeaderboardClanEntryView::Setup(const ClanEntry& entry, bool isPlayerClan,
                                     const ClanBadgeCollection& badgeCollection) {
    SetRow(entry.id, isPlayerClan);
    SetPosition(entry.position);
    // A clan without points shows a dash instead of a rank. This has to follow SetPosition, which
    // would overwrite the text.
    if (entry.score == 0) positionText->SetText("-");
    nameView->Setup(entry.name, false, ClanUtils::FormatTag(entry.tag), {}, {});
    badgeView->Setup(entry.id, entry.badge, badgeCollection);
    // The text key is the league's name plus "League", so each league name that an entry can carry
    // needs a matching localized string.
    statLeagueText->SetText(Dravo::LocalizationManager::GetLocalizedString(entry.league + "League"));
    scoreText->SetText(FormatUtils::HonorScoreWithIcon(entry.score));
}

void LeaderboardLeagueZoneSeparator::Describe(Engine::Fields& fields) {
    fields("zoneText", zoneText)("leftImage", leftImage)("rightImage", rightImage);
    fields("promotionColor", promotionColor)("demotionColor", demotionColor);
}

void LeaderboardLeagueZoneSeparator::Setup(bool promotion) {
    // Both colours are described fields rather than constants, and the chosen one tints the text
    // and both arrows alike.
    const Engine::Color color = promotion ? promotionColor : demotionColor;
    zoneText->SetText(CapitalText(promotion ? "promotionZone" : "demotionZone"));
    zoneText->SetColor(color);
    for (Engine::Image* arrow : {leftImage.Get(), rightImage.Get()}) {
        arrow->SetColor(color);
        arrow->SetPicture(Engine::Sprite(promotion ? "icon-arrow-up" : "icon-arrow-down"));
    }
}

}  // namespace Stratolance
