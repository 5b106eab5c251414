#pragma once

#include <vector>

#include "screens/conquest/StratoConquestCard.h"

namespace Stratolance {

/// The fan of cards from which the player draws one. Cards are identified by their index among all cards, hidden ones
/// included, unless a function says otherwise.
class StratoConquestCardSelectionView final : public Engine::Component {
public:
    static constexpr float HideCardAnimationDuration = 0.5f, RepositionCardsAnimationDuration = 0.5f;
    /// Seconds between dealing one card and the next.
    static constexpr float DrawCardAnimationDurationMultiplier = 0.1f;
    static constexpr float CardMaxRotation = 5, CardMaxYPosition = 70, CardPadding = 20;

    /// Raised with the card's index.
    Engine::Event<int> OnCardClick;

    const std::vector<Engine::Ref<StratoConquestCard>>& Cards() const { return cards; }
    /// Returns the visible cards.
    std::vector<StratoConquestCard*> ActiveCards() const;
    int ActiveCardsCount() const { return int(ActiveCards().size()); }
    /// Returns a card by its index among the visible ones. Logs an error and returns null if there is no such card.
    StratoConquestCard* GetActiveCardFromIndex(int index) const;
    float GetCardYPosition(int index, int numberOfCards) const { return PlaceOf(index, numberOfCards).y; }

    /// Prepares the cards face down and hidden. PlayDrawCardsAnimation then shows them.
    void SetupBeforeDraw(int numberOfCards, std::string_view territoryType);
    /// Deals the cards one after another. Let a component run it that stays active if another page covers the cards.
    Engine::Routine PlayDrawCardsAnimation(int numberOfCards);
    /// Shows the cards without dealing them, one of them a mine. Used to continue a run that was interrupted at a mine.
    void SetupBeforeDrawWithBomb(int numberOfCards, std::string_view territoryType, int mineIndex);
    /// Drops the mine out of the screen and moves the other cards together.
    void SetupAndPlayRemoveBombCardAnimation(int numberOfCards, int mineIndex);

    void SetupMine(int index);
    void SetupCardFront(int index, const Consumable* consumable, int amount);
    void SetupCardFront(int index, const RewardCurrency& currency);

    void BlockAllCardsInput();
    void UnblockAllCardsInput();
    void HideAllCards();
    /// Puts all cards back into the fan in their order, including the picked one.
    void ResetCardsTransforms();

    // Animations. Each routine runs until its animation ends.

    Engine::Routine CenterSelectedCard(int index);
    Engine::Routine FlipCard(int index, const StratoConquestCard::Action& action, bool withShine);
    Engine::Routine FlipTheRest();
    Engine::Routine ReturnSelectedCard(int index);
    Engine::Routine TurnCardIntoReward(int index);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    /// Returns the card's place in a fan of that many cards.
    StratoConquestCard::Place PlaceOf(int index, int numberOfCards) const;
    /// Logs an error and returns null if there is no card with this index.
    StratoConquestCard* CardAt(int index) const;
    void Clear();

    /// cardsContainer is the parent of the cards in the fan. selectedCardContainer is the parent of the picked card.
    Engine::Ref<Engine::Entity> cardsContainer, selectedCardContainer;
    Engine::Ref<Engine::Image> selectedCardOverlayImage;
    std::vector<Engine::Ref<StratoConquestCard>> cards;
};

}  // namespace Stratolance
