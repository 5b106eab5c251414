/*
 * Turns a leaderboard into entries and shows them as rows. ArmsRaceLeaderboardEntriesOf builds the
 * entries, and the view's Setup stores them and adds a row for each. Click handlers keep an index
 * and read the stored entry when pressed. The local player's entry is also written to two fixed
 * rows, and a notifier that watches the real row decides which of them is visible.
 */
#include "screens/armsrace/ArmsRaceLeaderboardView.h"

#include "core/utilities/ClanUtils.h"
#include "core/utilities/FormatUtils.h"
#include "data/social/FlagCollection.h"
#include "screens/armsrace/ArmsRaceUtils.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

const Engine::RegisterComponents<LeaderboardSpecialPositionView, ArmsRaceLeaderboardEntryView, ArmsRaceLeaderboardView>
    registered;

void LeaderboardSpecialPositionView::Setup(int64_t position) {
    // Positions count from 1 and pictures from 0. With three pictures, position 3 activates
    // specialPositions[2], position 4 shows its number, and 0 or less shows a dash.
    const bool isSpecial = position >= 1 && position <= int64_t(specialPositions.size());
    for (size_t i = 0; i < specialPositions.size(); ++i) {
        specialPositions[i]->Owner().SetActive(int64_t(i) + 1 == position);
    }
    otherPositionText->Owner().SetActive(!isSpecial);
    otherPositionText->SetText(position >= 1 ? FormatUtils::FormatInteger(position) : "-");
}

std::vector<ArmsRaceLeaderboardEntry> ArmsRaceLeaderboardEntriesOf(const PlayerLeaderboard& board,
                                                                   const OuterEvent& race) {
    std::vector<ArmsRaceLeaderboardEntry> entries;
    bool isListed = false;
    const auto add = [&](const PlayerEntry& player, bool isLocal) {
        entries.push_back({player, board.GetLeaderScore(), isLocal, race.GetRewardsForPosition(player.position)});
        isListed = isListed || isLocal;
    };
    // After one leader has matched, isListed keeps a repeated id from being marked again, so at
    // most one row is local.
    for (const PlayerEntry& leader : board.leaders) add(leader, !isListed && leader.id == board.player.id);
    // An empty board stays empty instead of showing the local player alone.
    if (!entries.empty() && !isListed) add(board.player, true);
    return entries;
}

// ArmsRaceLeaderboardEntryView

void ArmsRaceLeaderboardEntryView::Describe(Engine::Fields& fields) {
    fields("leaderboardPosition", leaderboardPosition)("playerInfo", playerInfo)("scoreSlider", scoreSlider);
    fields("scoreLabelText", scoreLabelText)("rewardsButton", rewardsButton)("rewardsImage", rewardsImage);
    fields("highlightBorder", highlightBorder)("rewardsImageByPosition", rewardsImageByPosition);
    fields("rewardItems", rewardItems);
}

void ArmsRaceLeaderboardEntryView::Setup(const ArmsRaceLeaderboardEntry& entry, const ScreenServices* services) {
    const PlayerEntry& player = entry.player;
    leaderboardPosition->Setup(player.position);
    playerInfo->Setup(player.name, player.hasDivAduzPass, ClanUtils::FormatTag(player.clanTag),
                      player.flag ? Engine::Sprite(player.flag->Sprite()) : Engine::Sprite(),
                      Engine::Sprite(player.rank.Sprite()));
    // The check prevents a division by zero while the leader has no points. Dividing as double
    // keeps the fraction: 250 of 1000 fills 0.25, where integers would give 0.
    scoreSlider->SetFillAmount(
        entry.firstPositionScore > 0 ? float(double(player.score) / double(entry.firstPositionScore)) : 0);
    scoreLabelText->SetText(FormatUtils::FormatInteger(player.score));
    highlightBorder->Owner().SetActive(entry.isLocalPlayer);

    rewardsButton->Owner().SetActive(!entry.rewards.empty());
    const int64_t last = int64_t(rewardsImageByPosition.size()) - 1;
    rewardsImage->Owner().SetActive(!services);
    rewardItems->Owner().SetActive(services != nullptr);
    if (services) rewardItems->SetupRewards(*services, ArmsRaceUtils::ToSimpleRewards(entry.rewards), true);
    // Positions outside the list use the nearest picture: with five pictures, position 9 gets the
    // fifth and position 0 the first. The list needs at least one picture.
    rewardsImage->SetPicture(rewardsImageByPosition[size_t(std::clamp<int64_t>(player.position - 1, 0, last))]);
}

// ArmsRaceLeaderboardView

void ArmsRaceLeaderboardView::Describe(Engine::Fields& fields) {
    fields("scroll", scroll)("entriesParent", entriesParent)("rowTemplate", rowTemplate);
    fields("fixedTopEntryView", fixedTopEntryView)("fixedBottomEntryView", fixedBottomEntryView);
}

void ArmsRaceLeaderboardView::Setup(std::vector<ArmsRaceLeaderboardEntry> newEntries,
                                    const ScreenServices* newServices) {
    services = newServices;
    // Old handlers and the old notifier go first, because they refer to entries and a row that are
    // replaced below.
    clicks.Clear();
    ownRowNotifier.reset();
    while (entriesParent->ChildCount() > 0) entriesParent->Child(0).DestroyNow();
    // Both copies stay hidden until the notifier reports a position, and for good if no entry is
    // local.
    ToggleFixedEntries(false, false);
    // Must precede the loop, since Fill reads from entries.
    entries = std::move(newEntries);
    for (size_t i = 0; i < entries.size(); ++i) {
        ArmsRaceLeaderboardEntryView& row = AddRow(*rowTemplate, *entriesParent);
        Fill(row, i);
        if (!entries[i].isLocalPlayer) continue;
        // Both copies are filled in advance, so scrolling just switches their visibility.
        Fill(*fixedTopEntryView, i);
        Fill(*fixedBottomEntryView, i);
        using Position = ScrollElementPositionNotifier::ViewPortRelativePosition;
        ownRowNotifier.emplace(*scroll, Engine::RectTransform::Of(row.Owner()), [this](Position position) {
            // A row that is neither above nor below the visible part makes both comparisons false,
            // which hides both copies.
            ToggleFixedEntries(position == Position::ABOVE, position == Position::BELOW);
        });
    }
}

void ArmsRaceLeaderboardView::Fill(ArmsRaceLeaderboardEntryView& row, size_t index) {
    row.Setup(entries[index], services);
    // For the local player this runs for the row and both copies, so any of their buttons reports
    // the same entry.
    clicks += row.rewardsButton->OnClick.Subscribe([this, index] { OnRewardsClicked(entries[index]); });
}

void ArmsRaceLeaderboardView::ToggleFixedEntries(bool top, bool bottom) {
    fixedTopEntryView->Owner().SetActive(top);
    fixedBottomEntryView->Owner().SetActive(bottom);
}

}  // namespace Stratolance
