#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/conquest/StratoConquestCard.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class OfferButtonIndicator;

/// Explains the conquest's rules, one per page, with cards that turn over.
class StratoConquestMoreInfoPopupView final : public RegularView {
public:
    static constexpr const char* TerritoryConquestKey = "territory_conquest";
    static constexpr const char* MercenaryAttackKey = "mercenary_attack";
    static constexpr const char* SupplyPointsKey = "supply_points";
    static constexpr const char* MissionObjectiveKey = "mission_objective";

    Engine::Ref<Engine::Button> nextButton, previousButton, backButton, backdrop;

    void SetupTerritoryConquestPage();
    void SetupMercenaryAttackPage(int animatedCardIndex);
    void SetupSupplyPointsPage(const Consumable* consumable, int amount, int animatedCardIndex);
    void SetupMissionObjectivePage(const Consumable* consumable, int amount, int animatedCardIndex);
    void ChangeActiveIndicator(int pageIndex);
    void SetButtonsInteractivity(int pageIndex, int numberOfPages);

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

private:
    /// Turns the cards face down and moves them back to their original places. instant skips the movement.
    void SetupCards(const char* key, std::string_view territoryType, bool instant);
    void ResetCardsTransform(bool instant);
    void ShowPrize(const Consumable* consumable, int amount, int cardIndex);
    /// Turns one card over. The others move aside for it.
    void Demonstrate(int cardIndex);

    Engine::Ref<Engine::Text> title, subtitle, message;
    std::vector<Engine::Ref<StratoConquestCard>> cards;
    std::vector<Engine::Ref<OfferButtonIndicator>> indicators;
    std::vector<float> cardInitialPositions;
    std::vector<Engine::Quaternion> cardInitialRotations;
    Engine::Ref<StratoConquestCard> flippedCard;
    Engine::RoutineHandle flipAnimation;
};

class StratoConquestMoreInfoPopupViewController final
    : public ViewControllerImplementation<StratoConquestMoreInfoPopupView>,
      private ScreenServices {
public:
    static constexpr int NumberOfPages = 4;

    explicit StratoConquestMoreInfoPopupViewController(const ScreenServices& services) : ScreenServices(services) {}

private:
    void Present() override;
    void ChangePage(int page);
    /// Goes forward by this number of pages, or back if it is negative. Does nothing if there is no such page.
    void Turn(int pages, uint32_t sound);

    int currentPageIndex = 0;
    const Consumable* consumableSupplyPoints = nullptr;
    const Consumable* consumableMissionObjective = nullptr;
};

}  // namespace Stratolance
