/*
 * Lays cards out as a fan, deals them and passes calls for a single card on to that card.
 * SetupBeforeDraw hides and blocks the cards and stores a place in each, then
 * PlayDrawCardsAnimation shows them one by one; SetupBeforeDrawWithBomb shows them at once. Both
 * setups leave input blocked until UnblockAllCardsInput is called. A tap travels from the card to
 * OnCardClick with the card's index in the list. A picked card can hang under another parent, so
 * ResetCardsTransforms restores the hierarchy of the fan.
 */
#include "screens/conquest/StratoConquestCardSelectionView.h"

#include "data/economy/Reward.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoConquestCardSelectionView> registered;

void StratoConquestCardSelectionView::Describe(Engine::Fields& fields) {
    fields("cards", cards);
    fields("selectedCardOverlayImage", selectedCardOverlayImage)("selectedCardContainer", selectedCardContainer);
}

void StratoConquestCardSelectionView::OnCreate() {
    // The parent of the fan is taken from the first card, so the list must hold at least one card,
    // and that card must be in the fan at this time.
    cardsContainer = cards.front()->Owner().Parent();
    selectedCardOverlayImage->SetRaycastTarget(false);
    for (int i = 0; i < int(cards.size()); ++i) {
        StratoConquestCard& card = *cards[size_t(i)];
        card.SetIndex(i);
        card.SetupStage(selectedCardOverlayImage.Get(), selectedCardContainer.Get());
        card.OnClick.Add([this](int index) { OnCardClick(index); });
    }
}

std::vector<StratoConquestCard*> StratoConquestCardSelectionView::ActiveCards() const {
    std::vector<StratoConquestCard*> shown;
    for (auto& card : cards) {
        if (card->Owner().ActiveSelf()) shown.push_back(card.Get());
    }
    return shown;
}

// The index counts visible cards only. If card 2 of five is hidden, index 2 means card 3 here,
// while CardAt(2) still returns the hidden one.
StratoConquestCard* StratoConquestCardSelectionView::GetActiveCardFromIndex(int index) const {
    const auto shown = ActiveCards();
    if (index >= 0 && index < int(shown.size())) return shown[size_t(index)];
    Logger::LogError("[StratoConquestCardSelectionView] No active card with the index equal to {0}", index);
    return nullptr;
}

StratoConquestCard* StratoConquestCardSelectionView::CardAt(int index) const {
    if (index >= 0 && index < int(cards.size())) return cards[size_t(index)].Get();
    Logger::LogError("[StratoConquestCardSelectionView] NumberOfCards is larger than the cards available");
    return nullptr;
}

StratoConquestCard::Place StratoConquestCardSelectionView::PlaceOf(int index, int numberOfCards) const {
    // Distance from the middle of the fan, counted in cards: five cards give -2 to 2, four give
    // -1.5 to 1.5. For the first of five, y is -0.25 * 70 * 4 = -70 and the rotation is -5 * -2 =
    // 10 degrees, so the outer cards hang lower and tilt more.
    const float fromMiddle = float(index) - float(numberOfCards - 1) / 2;
    const float width = cards.empty() ? 0 : cards.front()->Width();
    return {.x = fromMiddle * (width + CardPadding),
            .y = -0.25f * CardMaxYPosition * fromMiddle * fromMiddle,
            .rotation = -CardMaxRotation * fromMiddle};
}

// Dealing

void StratoConquestCardSelectionView::Clear() {
    HideAllCards();
    BlockAllCardsInput();
    ResetCardsTransforms();
}

void StratoConquestCardSelectionView::SetupBeforeDraw(int numberOfCards, std::string_view territoryType) {
    Clear();
    for (int i = 0; i < numberOfCards; ++i) {
        StratoConquestCard* card = CardAt(i);
        if (!card) continue;
        card->SetupCardBack(territoryType);
        card->SetupAnimationValues(PlaceOf(i, numberOfCards));
    }
}

Engine::Routine StratoConquestCardSelectionView::PlayDrawCardsAnimation(int numberOfCards) {
    for (int i = 0; i < numberOfCards; ++i) {
        StratoConquestCard* card = CardAt(i);
        if (!card) continue;
        card->Owner().SetActive(true);
        card->PlayDrawCardAnimation();
        // The pause only staggers the starts. The routine ends 0.1 seconds after the last card set
        // off and does not wait for that card's movement.
        co_await Engine::Seconds(DrawCardAnimationDurationMultiplier);
    }
}

void StratoConquestCardSelectionView::SetupBeforeDrawWithBomb(int numberOfCards, std::string_view territoryType,
                                                              int mineIndex) {
    constexpr float Time = 0.5f;
    Clear();
    for (int i = 0; i < numberOfCards; ++i) {
        StratoConquestCard* card = CardAt(i);
        if (!card) continue;
        const StratoConquestCard::Place place = PlaceOf(i, numberOfCards);
        card->SetupAnimationValues(place);
        card->SetupCardBack(territoryType);
        card->Owner().SetActive(true);
        if (i == mineIndex) {
            // This card is picked right away, and that animation already moves it.
            card->Owner().SetLocalPosition({place.x, place.y, 0});
            card->SetupMine();
            continue;
        }
        card->SetupXPosition(place.x, Time);
        card->SetupYPosition(place.y, Time);
        card->SetupZRotation(place.rotation, Time);
    }
}

void StratoConquestCardSelectionView::SetupAndPlayRemoveBombCardAnimation(int numberOfCards, int mineIndex) {
    for (int i = 0; i < numberOfCards; ++i) {
        StratoConquestCard* card = CardAt(i);
        if (!card) continue;
        if (i == mineIndex) {
            card->PlayHideBombCardAnimation(HideCardAnimationDuration);
            continue;
        }
        // Cards after the mine move up one place to close the gap. With five cards and the mine at
        // 2, cards 3 and 4 take places 2 and 3 in a fan of four, and the four movements last 0.5,
        // 0.6, 0.7 and 0.8 seconds. The cards keep their own indices.
        const int place = i < mineIndex ? i : i - 1;
        card->SetupAnimationValues(PlaceOf(place, numberOfCards - 1));
        card->PlayRepositionAnimation(RepositionCardsAnimationDuration +
                                      float(place) * DrawCardAnimationDurationMultiplier);
    }
}

// Cards by index

void StratoConquestCardSelectionView::SetupMine(int index) {
    if (StratoConquestCard* card = CardAt(index)) card->SetupMine();
}
void StratoConquestCardSelectionView::SetupCardFront(int index, const Consumable* consumable, int amount) {
    if (StratoConquestCard* card = CardAt(index)) card->SetupCardFront(consumable, amount);
}
void StratoConquestCardSelectionView::SetupCardFront(int index, const RewardCurrency& currency) {
    if (StratoConquestCard* card = CardAt(index)) card->SetupCardFront(currency);
}

void StratoConquestCardSelectionView::BlockAllCardsInput() {
    for (auto& card : cards) card->BlockInput();
}
void StratoConquestCardSelectionView::UnblockAllCardsInput() {
    for (auto& card : cards) card->UnblockInput();
}
void StratoConquestCardSelectionView::HideAllCards() {
    for (auto& card : cards) card->Owner().SetActive(false);
}

void StratoConquestCardSelectionView::ResetCardsTransforms() {
    // Ascending order matters: each card is put behind those already sorted. Only the parent and
    // the order are set here, not the place in the fan.
    for (int i = 0; i < int(cards.size()); ++i) {
        Engine::Entity& card = cards[size_t(i)]->Owner();
        if (card.Parent() != cardsContainer.Get()) card.SetParent(cardsContainer.Get());
        card.SetSiblingIndex(i);
    }
}

Engine::Routine StratoConquestCardSelectionView::CenterSelectedCard(int index) {
    if (StratoConquestCard* card = CardAt(index)) co_await card->CenterSelectedCard();
}
Engine::Routine StratoConquestCardSelectionView::FlipCard(int index, const StratoConquestCard::Action& action,
                                                          bool withShine) {
    if (StratoConquestCard* card = CardAt(index)) co_await card->FlipCard(true, action, withShine);
}
Engine::Routine StratoConquestCardSelectionView::ReturnSelectedCard(int index) {
    if (StratoConquestCard* card = CardAt(index)) co_await card->ReturnCenteredCard();
    // Waits for the card to arrive before changing its parent, and runs even if the index is
    // wrong.
    ResetCardsTransforms();
}
Engine::Routine StratoConquestCardSelectionView::TurnCardIntoReward(int index) {
    if (StratoConquestCard* card = CardAt(index)) co_await card->TurnCardIntoReward();
}

Engine::Routine StratoConquestCardSelectionView::FlipTheRest() {
    Engine::RoutineHandle last;
    for (StratoConquestCard* card : ActiveCards()) {
        // Each card runs its own routine, so they turn at the same time. Cards that already show
        // their front, such as the picked one, are skipped, and only the routine started last is
        // waited for.
        if (!card->Flipped()) last = card->StartRoutine(card->FlipCard(false, {}, false));
    }
    co_await Engine::Until{[last] { return !last.Running(); }};
}

}  // namespace Stratolance
