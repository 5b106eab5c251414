#pragma once

#include <vector>

#include "screens/conquest/StratoConquestCard.h"

namespace Stratolance {

/// The fan of cards from which the player draws one.
class StratoConquestCardSelectionView final : public Engine::Component {
public:
    static constexpr float HideCardAnimationDuration = 0.5f, RepositionCardsAnimationDuration = 0.5f;
    /// Each card comes so much later than the one before it.
    static constexpr float DrawCardAnimationDurationMultiplier = 0.1f;
    static constexpr float CardMaxRotation = 5, CardMaxYPosition = 70, CardPadding = 20;

    /// With the card's index among all.
    Engine::Event<int> OnCardClick;

    const std::vector<Engine::Ref<StratoConquestCard>>& Cards() const { return cards; }
    /// Those that are shown.
    std::vector<StratoConquestCard*> ActiveCards() const;
    int ActiveCardsCount() const { return int(ActiveCards().size()); }
    /// Of the shown ones; null is an error.
    StratoConquestCard* GetActiveCardFromIndex(int index) const;
    float GetCardYPosition(int index, int numberOfCards) const { return PlaceOf(index, numberOfCards).y; }

    /// Face down and out of sight, until they are dealt.
    void SetupBeforeDraw(int numberOfCards, std::string_view territoryType);
    void PlayDrawCardsAnimation(int numberOfCards) { StartRoutine(Deal(numberOfCards)); }
    /// On the table at once, one of them a mine.
    void SetupBeforeDrawWithBomb(int numberOfCards, std::string_view territoryType, int mineIndex);
    /// The others close ranks.
    void SetupAndPlayRemoveBombCardAnimation(int numberOfCards, int mineIndex);

    void SetupMine(int index);
    void SetupCardFront(int index, const Consumable* consumable, int amount);
    void SetupCardFront(int index, const RewardCurrency& currency);

    void BlockAllCardsInput();
    void UnblockAllCardsInput();
    void HideAllCards();
    /// Also the one in the middle goes back to the others.
    void ResetCardsTransforms();

    // These run until the motion ends.

    Engine::Routine CenterSelectedCard(int index);
    Engine::Routine FlipCard(int index, const StratoConquestCard::Action& action, bool withShine);
    Engine::Routine FlipTheRest();
    Engine::Routine ReturnSelectedCard(int index);
    Engine::Routine TurnCardIntoReward(int index);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.clear(); }

private:
    /// In a fan of so many.
    StratoConquestCard::Place PlaceOf(int index, int numberOfCards) const;
    /// Null, with an error in the log, for more than there are.
    StratoConquestCard* CardAt(int index) const;
    void Clear();
    Engine::Routine Deal(int numberOfCards);

    /// Cards lie in the first, the picked one in the second.
    Engine::Ref<Engine::Entity> cardsContainer, selectedCardContainer;
    Engine::Ref<Engine::Image> selectedCardOverlayImage;
    std::vector<Engine::Ref<StratoConquestCard>> cards;
    std::vector<Engine::Subscription> clicks;
};

}  // namespace Stratolance
