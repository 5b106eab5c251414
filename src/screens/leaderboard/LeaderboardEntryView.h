#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/RecyclingList.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// Base of the rows of all leaderboards.
class LeaderboardRow : public Engine::RecyclingListCell {
public:
    static constexpr float Height = 68;

    /// Sets the event to raise when the row is clicked, with the id of its player or clan. Must outlive the row.
    void SetClickListener(const Engine::Event<const std::string&>* value) { listener = value; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

protected:
    void SetRow(const std::string& id, bool isOwn);
    /// Shows a position, starting at 1. The first three have the colours of medals.
    void SetPosition(int64_t position);

    Engine::Ref<Engine::Text> positionText, scoreText;
    Engine::Ref<PlayerNameView> nameView;
    Engine::Ref<Engine::Button> rowButton;

private:
    Engine::Ref<Engine::Image> ownBackground;
    const Engine::Event<const std::string&>* listener = nullptr;
    std::string rowId;
};

class LeaderboardEntryView : public LeaderboardRow {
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

/// Line in a league's board that bounds a zone: players above it are promoted, or players below it are demoted.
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
