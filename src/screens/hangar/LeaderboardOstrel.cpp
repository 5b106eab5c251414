/*
 * Rotates the top three of several leaderboards in one spot by fading between panels. Setup fills
 * each panel that has entries and hands it to Show, which appends it to readyOstrels the first
 * time; OnFixedStep then walks through that list. When Setup runs again, panels already in the
 * list are refilled in place and the rotation goes on. The list only grows, so ostrelIndex stays
 * valid, and panels take turns in the order in which they were added.
 */
#include "screens/hangar/LeaderboardOstrel.h"

#include "core/utilities/FormatUtils.h"
#include "data/social/FlagCollection.h"
#include "engine/ui/Tween.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<LeaderboardOstrelItem, LeaderboardOstrelPanel, LeaderboardOstrel> registered;
constexpr float OstrelFadeSeconds = 0.5f, OstrelPauseSeconds = 0.25f;
}  // namespace

void LeaderboardOstrelItem::Setup(const PlayerEntry* player, const ClanBadgeCollection&) {
    Owner().SetActive(player != nullptr);
    // Players have no badge here. The clan overload switches it on again, so one item can serve
    // both kinds.
    clanBadgeView->Owner().SetActive(false);
    if (!player) return;
    ShowPosition(player->position);
    playerNameView->Setup(player->name, player->hasDivAduzPass, ClanUtils::FormatTag(player->clanTag),
                          player->flag ? Engine::Sprite(player->flag->Sprite()) : Engine::Sprite(), {});
}

void LeaderboardOstrelItem::Setup(const ClanEntry* clan, const ClanBadgeCollection& badges) {
    Owner().SetActive(clan != nullptr);
    if (!clan) return;
    ShowPosition(clan->position);
    playerNameView->Setup(clan->name, false, ClanUtils::FormatTag(clan->tag), {}, {});
    clanBadgeView->Owner().SetActive(true);
    clanBadgeView->Setup(clan->id, clan->badge, badges);
}

void LeaderboardOstrelItem::ShowPosition(int64_t position) {
    std::string place = FormatUtils::GetAbbreviatedOrdinal(int(position));
    // Text that already ends in a dot, such as "1.", stays as it is, while "1st" becomes "1st:".
    if (!place.ends_with('.')) place += ':';
    playerNameView->KeepSize("hud-strong");
    positionText->SetText("<color=#87E7FF>" + place + "</color>");
}

void LeaderboardOstrelItem::Describe(Engine::Fields& fields) {
    fields("positionText", positionText)("playerNameView", playerNameView)("clanBadgeView", clanBadgeView);
}

void LeaderboardOstrelPanel::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("title", title)("titleText", titleText);
    fields("firstPlayer", firstPlayer)("secondPlayer", secondPlayer)("thirdPlayer", thirdPlayer);
}

void LeaderboardOstrel::Setup(const MetagameLeaderboardsCache& leaderboards, const ClanBadgeCollection& badges,
                              bool isCupOn) {
    const std::pair<LeaderboardType, LeaderboardOstrelPanel*> panels[] = {
        {LeaderboardType::Global, topPlayersGlobal.Get()},
        {LeaderboardType::Regional, topPlayersRegional.Get()},
        {LeaderboardType::League, topPlayersLeague.Get()},
        {LeaderboardType::StratoCup, topPlayersStratoCup.Get()}};
    for (auto [type, panel] : panels) {
        const PlayerLeaderboard* board = leaderboards.GetLeaderboard(type);
        // A skipped panel that is already in the rotation keeps its turn and its last content.
        if (!board || board->leaders.empty() || (type == LeaderboardType::StratoCup && !isCupOn)) continue;
        panel->SetupOstrel(board->leaders, badges);
        Show(*panel);
    }
    if (const ClanLeaderboard* clans = leaderboards.GetClanLeaderboard(); clans && !clans->leaders.empty()) {
        topClans->SetupOstrel(clans->leaders, badges);
        Show(*topClans);
    }
}

void LeaderboardOstrel::Show(LeaderboardOstrelPanel& panel) {
    if (std::find(readyOstrels.begin(), readyOstrels.end(), &panel) == readyOstrels.end()) {
        // The first panel is opaque at once, because the fade of the whole widget below brings it
        // in. Later ones stay transparent until OnFixedStep reaches them.
        panel.canvasGroup->SetAlpha(readyOstrels.empty() ? 1 : 0);
        readyOstrels.emplace_back(&panel);
    }
    if (canvasGroup->Alpha() <= 0) Engine::Fade(*canvasGroup, 1, OstrelFadeSeconds);
}

void LeaderboardOstrel::OnEnable() {
    // Enabling the widget again must not blank a rotation that has already begun.
    if (!readyOstrels.empty()) return;
    canvasGroup->SetAlpha(0);
    for (auto& panel : {topPlayersGlobal, topPlayersRegional, topPlayersLeague, topClans, topPlayersStratoCup}) {
        panel->canvasGroup->SetAlpha(0);
    }
}

void LeaderboardOstrel::OnFixedStep() {
    // A single panel just stays visible. The cooldown doesn't run until there is a second one, so
    // the first change comes a full interval after that.
    if (readyOstrels.size() < 2) return;
    cooldown += Engine::World::Current().Time().FixedDelta();
    if (cooldown < intervalInSeconds) return;
    cooldown = 0;
    Engine::CanvasGroup& previous = *readyOstrels[ostrelIndex]->canvasGroup;
    ostrelIndex = (ostrelIndex + 1) % readyOstrels.size();
    Engine::Fade(previous, 0, OstrelFadeSeconds);
    // The delay is 0.5 + 0.25 = 0.75 seconds, so the next panel starts after the previous one has
    // faded out and is fully visible after 1.25 seconds.
    Engine::Fade(*readyOstrels[ostrelIndex]->canvasGroup, 1, OstrelFadeSeconds)
        .SetDelay(OstrelFadeSeconds + OstrelPauseSeconds);
}

void LeaderboardOstrel::Describe(Engine::Fields& fields) {
    fields("intervalInSeconds", intervalInSeconds)("canvasGroup", canvasGroup);
    fields("topPlayersGlobal", topPlayersGlobal)("topPlayersRegional", topPlayersRegional);
    fields("topPlayersLeague", topPlayersLeague)("topClans", topClans)("topPlayersStratoCup", topPlayersStratoCup);
}

}  // namespace Stratolance
