#pragma once

#include "data/events/EventsData.h"
#include "screens/common/PlayerLeagueView.h"
#include "screens/common/TopBar.h"
#include "screens/events/EventButtons.h"
#include "screens/events/RushWidgets.h"
#include "screens/hangar/BattleButton.h"
#include "screens/hangar/ClanWarsWidget.h"
#include "screens/hangar/CommunityShortcutsWidget.h"
#include "screens/hangar/HangarPartyWidget.h"
#include "screens/hangar/LeaderboardOstrel.h"
#include "screens/hangar/LootboxInventoryButton.h"
#include "screens/hangar/OffersWidget.h"
#include "screens/hangar/ProgressWidget.h"
#include "screens/hangar/UpdateWidgetView.h"
#include "screens/quests/QuestsWidgetView.h"
#include "screens/store/ShopShortcuts.h"
#include "ui/framework/widgets/BadgeView.h"

namespace Stratolance {

/// The UI around the player's aircraft in the hangar.
class HangarView final : public TopBarView {
public:
    Engine::Ref<Engine::Text> aircraftNameText, aircraftInfoText;

    /// Button that shows the next rank and the experience that the player still needs for it.
    Engine::Ref<Engine::Button> nextRankButton, leagueButton;
    Engine::Ref<Engine::Image> nextRankImage;
    Engine::Ref<Engine::Text> nextRankText;
    Engine::Ref<PlayerLeagueView> leagueView;

    /// Buttons that lead to other parts of the game.
    Engine::Ref<Engine::Entity> leftBarPanel;
    Engine::Ref<Engine::Button> storeButton, workshopButton, inventoryButton, squadronButton;
    Engine::Ref<BadgeView> storeBadge, workshopBadge, squadronBadge;
    /// Visible while upgrades are cheaper.
    Engine::Ref<Engine::Entity> workshopButtonEventOverlay;
    Engine::Ref<Engine::Text> workshopButtonTagText;

    Engine::Ref<Engine::Button> leaderboardButton;
    Engine::Ref<LeaderboardOstrel> leaderboardOstrel;
    Engine::Ref<CommunityShortcutsWidget> communityShortcutsWidget;

    Engine::Ref<QuestsWidgetView> questsWidgetView;
    /// Widgets of running events.
    Engine::Ref<Engine::Entity> rightEventsWidgetGroup;
    Engine::Ref<UpdateWidgetView> updateWidget;
    Engine::Ref<EventsWidget> eventsWidget;
    Engine::Ref<StratoCupWidget> stratoCupWidget;
    Engine::Ref<StratoConquestWidget> stratoConquestWidget;
    Engine::Ref<ArenaWidgetView> arenaWidgetView;
    Engine::Ref<ArmsRaceWidgetView> armsRaceWidgetView;

    Engine::Ref<Engine::Entity> rightWidgetsContainer;
    Engine::Ref<OffersWidget> offersWidget;
    Engine::Ref<ProgressWidget> battlePassWidget;
    Engine::Ref<ShopShortcuts> shopShortcuts;
    Engine::Ref<ClanWarsWidget> clanWarsWidget;
    Engine::Ref<HangarPartyWidget> partyWidget;

    Engine::Ref<Engine::Button> screenshotButton;
    Engine::Ref<LootboxInventoryButton> lootboxButton;
    Engine::Ref<BattleButton> battleButton;
    /// Positions of the character who explains the hangar to new players.
    Engine::Ref<Engine::Entity> DialogTransformCenter, DialogTransformTopRight;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override;
    std::vector<std::string> Reminders() const override;
    void Describe(Engine::Fields& fields) override;

    /// Marks the workshop's button while a jet rush makes upgrades cheaper. jetRush is empty if there is no such event.
    void SetEventTags(const std::optional<JetRushConfig>& jetRush);

    // Used by the onboarding steps: false hides what new players don't need in that step, true shows it again. The
    // steps about lootboxes and the workshop leave the battle button if the player has a party, which waits for them.

    void SetViewsForIntroductionStep(bool visible);
    void SetViewsForOpenChestMenuStep(bool visible);
    void SetViewsForOnboardingHighlightBattleStep(bool visible);
    void SetViewsForOnboardingHighlightSecondBattleStep(bool visible);
    void SetViewsForOnboardingHighlightStoreStep(bool visible);
    void SetViewsForOnboardingHighlightWorkshopStep(bool visible);
    void SetViewsForOnboardingHighlightSquadronStep(bool visible);

private:
    /// Hides or shows the widgets that are hidden in all of these steps except the last.
    void SetSideWidgetsVisible(bool visible);
};

}  // namespace Stratolance
