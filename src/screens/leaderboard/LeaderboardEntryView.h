#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/RecyclingList.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// A row of a leaderboard: a player, or a clan.
class LeaderboardEntryView final : public Engine::RecyclingListCell {
public:
    static constexpr float Height = 68;

    void Setup(const PlayerEntry& entry, bool isPlayer);
    void Setup(const ClanEntry& entry, bool isPlayerClan);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> ownBackground;
    Engine::Ref<Engine::Text> positionText, rankText, scoreText;
    Engine::Ref<PlayerNameView> nameView;
};

/// Between the rows of a league's board: above it players move up, or below it down.
class LeaderboardLeagueZoneSeparator final : public Engine::RecyclingListCell {
public:
    static constexpr float Height = 40;

    void Setup(bool promotion);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> zoneText;
    Engine::Color promotionColor{0.33f, 1, 0.33f, 1}, demotionColor{1, 0.349f, 0.467f, 1};
};

}  // namespace Stratolance
