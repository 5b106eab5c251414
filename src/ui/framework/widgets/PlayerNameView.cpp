/*
 * Fills a player's name widget from values the caller passes in. Setup runs the setters for the
 * name, flag and rank picture, and each of them can also be called alone to refresh one part; the
 * rank's name or badge has to be set separately. A layout may leave out the flag and rank
 * references, so their setters check them first, but playerNameText is used unchecked and must be
 * linked.
 */
#include "ui/framework/widgets/PlayerNameView.h"

#include "core/utilities/TextUtils.h"
#include "data/game/GameUtils.h"
#include "data/progress/RankData.h"
#include "engine/ui/Tween.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<PlayerNameView, DivAduzTag> registered;
constexpr float NameFadeInSeconds = 1;
constexpr const char* HalfClear = "FFFFFF7F";
}  // namespace

void PlayerNameView::Setup(const std::string& playerName, bool hasDivAduzPass, const std::string& clanTag,
                           const Engine::Sprite& flag, const Engine::Sprite& rank) {
    SetupPlayerName(playerName, hasDivAduzPass, clanTag);
    SetupFlag(flag);
    SetupRank(rank);
}

void PlayerNameView::SetupPlayerName(const std::string& playerName, bool hasDivAduzPass, const std::string& clanTag) {
    playerNameText->SetWraps(false);
    bool ace = hasDivAduzPass && !hideDivAduz;
    // The pass shows only if the layout allows it, in both forms of the name. When the clan tag is
    // hidden, clanTag and clanTagColor play no part.
    playerNameText->SetText(hideClanTag ? GameUtils::FormatNameWithDivAduz(playerName, ace)
                                        : ClanUtils::GetNameTag(playerName, clanTag, ace, clanTagColor));
}

void PlayerNameView::SetupFlag(const Engine::Sprite& flag) {
    if (!flagObject || !flagImage) return;
    flagObject->SetActive(bool(flag));
    flagImage->SetPicture(flag);
}

void PlayerNameView::SetupRank(const Engine::Sprite& rank) {
    if (!rankImage) return;
    rankImage->Owner().SetActive(bool(rank));
    rankImage->SetPicture(rank);
}

void PlayerNameView::SetupRankName(const std::string& rankName) {
    if (!rankNameText) return;
    rankNameText->Owner().SetActive(!rankName.empty());
    rankNameText->SetText(rankName);
}

void PlayerNameView::SetupRankWithBadge(const Rank* rank) {
    // A null rank becomes an empty text, which makes SetupRankName hide the label.
    SetupRankName(rank ? TextUtils::GetIconMesh(rank->abbreviation) + " " +
                             TextUtils::SetColor(rank->AbbreviationDisplay(), HalfClear)
                       : "");
}

void PlayerNameView::SetRankObjectVisibility(bool visible) {
    if (rankObject) rankObject->SetActive(visible);
}

void PlayerNameView::KeepSize(const std::string& textStyle) {
    playerNameText->SetStyle(textStyle);
    playerNameText->SetSmallestSize(0);
    // only the end of a long name is cut off; wrapping could hide the whole name after the tag
    playerNameText->SetWraps(false);
}

void PlayerNameView::Show() {
    Owner().SetActive(true);
    if (!canvasGroup) return;
    // Starting from 0 lets the fade play again on each call. Without a canvasGroup, the name
    // simply appears at once.
    canvasGroup->SetAlpha(0);
    Engine::Fade(*canvasGroup, 1, NameFadeInSeconds);
}

void PlayerNameView::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("playerNameText", playerNameText)("flagObject", flagObject);
    fields("flagImage", flagImage)("rankObject", rankObject)("rankImage", rankImage)("rankNameText", rankNameText);
    fields("clanTagColor", clanTagColor)("hideClanTag", hideClanTag)("hideDivAduz", hideDivAduz);
}

void DivAduzTag::Describe(Engine::Fields& fields) {
    fields("tagIcon", tagIcon);
}

}  // namespace Stratolance
