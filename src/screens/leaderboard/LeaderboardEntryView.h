#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/RecyclingList.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// What the rows of all leaderboards have in common.
class LeaderboardRow : public Engine::RecyclingListCell {
public:
    static constexpr float Height = 68;

    /// Where clicks are reported, with the id of the player or clan. Must outlive the row.
    void SetClickListener(const Engine::Event<const std::string&>* value) { listener = value; }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

protected:
    void SetRow(const std::string& id, bool isOwn);
    /// The best three in the colours of their medals.
    void SetPosition(int64_t position);

    Engine::Ref<Engine::Text> positionText, scoreText;
    Engine::Ref<PlayerNameView> nameView;

private:
    Engine::Ref<Engine::Button> rowButton;
    Engine::Ref<Engine::Image> ownBackground;
    const Engine::Event<const std::string&>* listener = nullptr;
    std::string rowId;
    Engine::Subscriptions clicks;
};

class LeaderboardEntryView final : public LeaderboardRow {
public:
    void Setup(const PlayerEntry& entry, bool isPlayer);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> rankText;
};

class LeaderboardClanEntryView final : public LeaderboardRow {
public:
    void Setup(const ClanEntry& entry, bool isPlayerClan, const ClanBadgeCollection& badgeCollection);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<ClanBadgeView> badgeView;
    Engine::Ref<Engine::Text> statLeagueText;
};

/// Between the rows of a league's board: above it players move up, or below it down.
class LeaderboardLeagueZoneSeparator final : public Engine::RecyclingListCell {
public:
    static constexpr float Height = 40;

    void Setup(bool promotion);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> zoneText;
    Engine::Ref<Engine::Image> leftImage, rightImage;
    Engine::Color promotionColor{0.33f, 1, 0.33f, 1}, demotionColor{1, 0.349f, 0.467f, 1};
};

}  // namespace Stratolance
