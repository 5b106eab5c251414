#pragma once

#include "libs/pools/UIObjectPool.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

/// On the page of the player's clan: how long a war goes on, or until the next one begins.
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

/// A war of earlier days.
class WarHistoryItem final : public Engine::Component {
public:
    void Setup(const MetagameClanWarsHistoryEntry& war, const ClanBadgeCollection& badges);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<ClanBadgeView> opponentClanBadgeView;
    Engine::Ref<Engine::Text> intervalDateText, victoryText, defeatText, opponentClanName, opponentClanMembersAndHonor;
    Engine::Ref<Engine::Text> playerClanScore, opponentClanScore;
    Engine::Ref<Engine::Slider> scoreProgressBar;
};

/// The war that the player's clan fights, and those that it has fought.
class ClanWarsTab final : public Engine::Component {
public:
    void Setup(const ScreenServices& newServices);
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override;

private:
    void Show();
    void ShowOpponent(const MetagameClanWar* war);
    const MetagameClanWar* War() const;

    Engine::Ref<Engine::Entity> currentEventArea;
    Engine::Ref<ClanBadgeView> clanBadge1, clanBadge2;
    Engine::Ref<Engine::Text> clanName1, clanName2, clanScore1, clanScore2, eligibleTimerText, ineligibleText;
    Engine::Ref<Engine::Slider> progressActive;
    Engine::Ref<Engine::Text> noWarsText;
    Engine::Ref<WarHistoryItem> warHistoryItemPrefab;
    Engine::Ref<Engine::RectTransform> historyContainer;

    std::optional<ScreenServices> services;
    std::optional<Utils::UIObjectPool<WarHistoryItem>> rows;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
