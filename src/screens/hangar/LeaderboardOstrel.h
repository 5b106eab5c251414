#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

class MetagameLeaderboardsCache;

/// Shows one position of a leaderboard: a player or a clan.
class LeaderboardOstrelItem final : public Engine::Component {
public:
    // Null hides the item, if nobody has this position
    void Setup(const PlayerEntry* player, const ClanBadgeCollection& badges);
    void Setup(const ClanEntry* clan, const ClanBadgeCollection& badges);

    void Describe(Engine::Fields& fields) override;

private:
    void ShowPosition(int64_t position);

    Engine::Ref<Engine::Text> positionText;
    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<ClanBadgeView> clanBadgeView;
};

/// Shows the top three of one leaderboard.
class LeaderboardOstrelPanel final : public Engine::Component {
public:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;

    template <class Entry>
    void SetupOstrel(const std::vector<Entry>& leaders, const ClanBadgeCollection& badges) {
        titleText->SetText(Dravo::LocalizationManager::GetLocalizedString(title));
        const Engine::Ref<LeaderboardOstrelItem> places[] = {firstPlayer, secondPlayer, thirdPlayer};
        for (size_t i = 0; i < std::size(places); ++i) {
            places[i]->Setup(i < leaders.size() ? &leaders[i] : nullptr, badges);
        }
    }

    void Describe(Engine::Fields& fields) override;

private:
    /// Localization key of the leaderboard's name.
    std::string title;
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<LeaderboardOstrelItem> firstPlayer, secondPlayer, thirdPlayer;
};

/// Shows the top three of several leaderboards in turn.
class LeaderboardOstrel final : public Engine::Component {
public:
    /// Shows the cached leaderboards. A leaderboard is added once it has entries, and then stays. The cup's is only
    /// added while isCupOn is true.
    void Setup(const MetagameLeaderboardsCache& leaderboards, const ClanBadgeCollection& badges, bool isCupOn);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnFixedStep() override;

private:
    void Show(LeaderboardOstrelPanel& panel);

    float intervalInSeconds = 30, cooldown = 0;
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<LeaderboardOstrelPanel> topPlayersGlobal, topPlayersRegional, topPlayersLeague, topClans,
        topPlayersStratoCup;
    std::vector<Engine::Ref<LeaderboardOstrelPanel>> readyOstrels;
    size_t ostrelIndex = 0;
};

}  // namespace Stratolance
