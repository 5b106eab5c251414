#pragma once

#include "libs/pools/UIObjectPool.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "screens/clans/ScoreProgressBar.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

/// Banner on the page of the player's clan. Shows how long the current war lasts, or when the next one begins.
class ClanWarBanner final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> bannerInfoButton;

    void Setup(const ScreenServices& newServices) { services.emplace(newServices); }
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    void ShowOngoing(const MetagameClanWar& war);
    void ShowNext(Engine::DateTime start);
    void Show(const char* label, Engine::TimeSpan left, const std::string& message, const char* character);

    Engine::Ref<Engine::Text> bannerWarTimeText, bannerDescriptionText;
    Engine::Ref<Engine::Image> bannerCharacter;
    std::optional<ScreenServices> services;
};

/// A row that shows a past war.
class WarHistoryItem final : public Engine::Component {
public:
    /// The whole row.
    Engine::Ref<Engine::Button> viewDetailsButton;
    std::string warId;

    void Setup(const MetagameClanWarsHistoryEntry& war, const ClanBadgeCollection& badges);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<ClanBadgeView> opponentClanBadgeView;
    Engine::Ref<Engine::Text> intervalDateText, victoryText, defeatText, opponentClanName, opponentClanMembersAndHonor;
    Engine::Ref<Engine::Text> playerClanScore, opponentClanScore;
    Engine::Ref<ScoreProgressBar> scoreProgressBar;
};

/// Shows the current war of the player's clan and its past wars.
class ClanWarsTab final : public Engine::Component {
public:
    /// newScreen contains this tab. It presents the wars that the player opens.
    void Setup(ViewController& newScreen, const ScreenServices& newServices);
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;
    void OnDestroy() override { subscriptions.End(); }

private:
    void OpenWar(const std::string& warId);
    void Show();
    void ShowOpponent(const MetagameClanWar* war);
    const MetagameClanWar* War() const;

    Engine::Ref<Engine::Entity> currentEventArea;
    Engine::Ref<ClanBadgeView> clanBadge1, clanBadge2;
    Engine::Ref<Engine::Text> clanName1, clanName2, clanScore1, clanScore2, eligibleTimerText, ineligibleText;
    Engine::Ref<ScoreProgressBar> progressActive;
    Engine::Ref<Engine::Button> detailsButton;
    Engine::Ref<Engine::Text> noWarsText;
    Engine::Ref<WarHistoryItem> warHistoryItemPrefab;
    Engine::Ref<Engine::RectTransform> historyContainer;

    ViewController* screen = nullptr;
    std::optional<ScreenServices> services;
    std::optional<Utils::UIObjectPool<WarHistoryItem>> rows;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
