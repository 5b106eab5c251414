/*
 * Runs a popup of four pages in which cards act out the conquest's rules. The controller keeps the
 * page index, and a click on the next or previous button goes through Turn to ChangePage, which
 * updates the indicators and buttons and then calls the view's method for that page. Each of those
 * methods first puts the cards back through SetupCards, and the pages after the first then turn
 * one card over through Demonstrate. OnEnable has to record the cards' positions and rotations
 * before a page is set up, because the reset and the demonstration look them up by card index.
 */
#include "screens/conquest/StratoConquestMoreInfoPopupViewController.h"

#include "core/audio/AudioManager.h"
#include "data/GameCollections.h"
#include "data/economy/Reward.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "screens/hangar/OffersWidget.h"

namespace Stratolance {

using Tower = StratoConquestTowerCache;

const Engine::RegisterComponents<StratoConquestMoreInfoPopupView> registered;

namespace ConquestInfo {
constexpr float CardScale = 0.5f, MoveTime = 0.3f;
/// Distance by which the other cards move aside.
constexpr float Step = 20;
constexpr int ShownAmount = 10;
}  // namespace ConquestInfo

// StratoConquestMoreInfoPopupView

void StratoConquestMoreInfoPopupView::Describe(Engine::Fields& fields) {
    fields("backdrop", backdrop)("title", title)("subtitle", subtitle)("message", message)("cards", cards);
    fields("indicators", indicators)("nextButton", nextButton)("previousButton", previousButton)("backButton",
                                                                                                 backButton);
}

void StratoConquestMoreInfoPopupView::OnEnable() {
    RegularView::OnEnable();
    // Both lists run parallel to cards. They are emptied first, since a second OnEnable would
    // otherwise append to them and the old entries would still be the ones in use.
    cardInitialPositions.clear();
    cardInitialRotations.clear();
    for (auto& card : cards) {
        // The cards only demonstrate here, so the player can't turn them.
        card->BlockInput();
        cardInitialPositions.push_back(card->Owner().LocalPosition().x);
        cardInitialRotations.push_back(card->Owner().LocalRotation());
    }
}

void StratoConquestMoreInfoPopupView::ChangeActiveIndicator(int pageIndex) {
    // A page without an indicator of its own leaves the indicators as they were.
    if (pageIndex >= int(indicators.size())) return;
    for (int i = 0; i < int(indicators.size()); ++i) indicators[size_t(i)]->SetIndicatorActive(i == pageIndex);
}

void StratoConquestMoreInfoPopupView::SetButtonsInteractivity(int pageIndex, int numberOfPages) {
    // With four pages, page 0 turns off the previous button and page 3 the next button, as 3 < 3
    // is false.
    previousButton->SetInteractable(pageIndex > 0);
    nextButton->SetInteractable(pageIndex < numberOfPages - 1);
}

void StratoConquestMoreInfoPopupView::ResetCardsTransform(bool instant) {
    using namespace ConquestInfo;
    for (size_t i = 0; i < cards.size(); ++i) {
        Engine::Entity& card = cards[i]->Owner();
        // A tween left over from the last page would go on moving the card after it has been put
        // back, so it has to end before the new values are set.
        Engine::KillTweens(card);
        card.SetLocalRotation(cardInitialRotations[i]);
        if (instant) {
            // Only x was recorded. The card keeps its current y, and z returns to 0.
            card.SetLocalPosition({cardInitialPositions[i], card.LocalPosition().y, 0});
            card.SetLocalScale({CardScale, CardScale, CardScale});
        } else {
            cards[i]->SetupXPosition(cardInitialPositions[i], MoveTime);
            Engine::Scale(card, CardScale, MoveTime);
        }
    }
}

void StratoConquestMoreInfoPopupView::SetupCards(const char* key, std::string_view territoryType, bool instant) {
    // The old flip must stop before the backs are set and the rotations restored, or it could go
    // on turning a card that the new page expects face down. On the first page shown there is no
    // flipped card yet.
    if (flippedCard) flippedCard->StopRoutine(flipAnimation);
    for (auto& card : cards) {
        card->KillActiveSequence();
        card->SetupCardBack(territoryType);
    }
    ResetCardsTransform(instant);
    using Dravo::LocalizationManager;
    // The key completes three localization keys. For example, supply_points gives
    // stratoConquest_info_title_supply_points, and the subtitle and message follow the same
    // pattern.
    title->SetText(LocalizationManager::GetLocalizedStringWithPreprocessing(
        std::string("stratoConquest_info_title_") + key, Dravo::LocalizationPreprocess::CamelCase));
    subtitle->SetText(LocalizationManager::GetLocalizedString(std::string("stratoConquest_info_subtitle_") + key));
    message->SetText(LocalizationManager::GetLocalizedString(std::string("stratoConquest_info_message_") + key));
}

void StratoConquestMoreInfoPopupView::Demonstrate(int cardIndex) {
    using namespace ConquestInfo;
    // The card and its routine are kept so that the next SetupCards can stop the flip. An index
    // outside the cards makes at() throw.
    flippedCard = cards.at(size_t(cardIndex));
    flipAnimation = flippedCard->StartRoutine(flippedCard->FlipCard(false, {}, false));
    for (int i = 0; i < int(cards.size()); ++i) {
        // With three cards and cardIndex 1 the offsets are -20, 0 and 20. With cardIndex 2 they
        // are -20, -20 and 0. They are added to the recorded positions, so they don't build up
        // from page to page.
        const float aside = i < cardIndex ? -Step : i > cardIndex ? Step : 0;
        cards[size_t(i)]->SetupXPosition(cardInitialPositions[size_t(i)] + aside, MoveTime);
    }
}

void StratoConquestMoreInfoPopupView::ShowPrize(const Consumable* consumable, int amount, int cardIndex) {
    StratoConquestCard& card = *cards.at(size_t(cardIndex));
    // Shows diamonds if the server's configuration lacks the item.
    if (consumable) {
        card.SetupCardFront(consumable, amount);
    } else {
        card.SetupCardFront(RewardCurrency{.hard = amount, .soft = 0, .newCurrencies = {}});
    }
    Demonstrate(cardIndex);
}

void StratoConquestMoreInfoPopupView::SetupTerritoryConquestPage() {
    // No card is turned over on this page, so the cards can glide back from where the last page
    // left them.
    SetupCards(TerritoryConquestKey, Tower::TerritoryTypeCommon, false);
}
void StratoConquestMoreInfoPopupView::SetupMercenaryAttackPage(int animatedCardIndex) {
    // The reset is instant here because Demonstrate starts new movements right away, and these
    // should begin from the original layout.
    SetupCards(MercenaryAttackKey, Tower::TerritoryTypeCommon, true);
    cards.at(size_t(animatedCardIndex))->SetupMine();
    Demonstrate(animatedCardIndex);
}
void StratoConquestMoreInfoPopupView::SetupSupplyPointsPage(const Consumable* consumable, int amount,
                                                            int animatedCardIndex) {
    SetupCards(SupplyPointsKey, Tower::TerritoryTypeJackpot, true);
    ShowPrize(consumable, amount, animatedCardIndex);
}
void StratoConquestMoreInfoPopupView::SetupMissionObjectivePage(const Consumable* consumable, int amount,
                                                                int animatedCardIndex) {
    SetupCards(MissionObjectiveKey, Tower::TerritoryTypeSuperJackpot, true);
    ShowPrize(consumable, amount, animatedCardIndex);
}

// StratoConquestMoreInfoPopupViewController

void StratoConquestMoreInfoPopupViewController::Present() {
    constexpr uint32_t Next = AudioEvents::SfxGeneralButton, Previous = AudioEvents::ScreenClose;
    subscriptions += view->nextButton->OnClick.Subscribe([this] { Turn(1, Next); });
    subscriptions += view->previousButton->OnClick.Subscribe([this] { Turn(-1, Previous); });
    CloseOnClick({view->backButton, view->backdrop});
    // Both items are looked up before the first ChangePage, since pages 2 and 3 pass these
    // pointers on. A null pointer is allowed and makes ShowPrize fall back to diamonds.
    consumableSupplyPoints = collections.consumables.GetByIdAndTryWithTier("missile_cluster", 1);
    consumableMissionObjective = collections.consumables.GetByIdAndTryWithTier("turtle", 1);
    ChangePage(currentPageIndex);
}

void StratoConquestMoreInfoPopupViewController::Turn(int pages, uint32_t sound) {
    const int page = currentPageIndex + pages;
    // From page 0 a step of -1 gives -1, and from page 3 a step of 1 gives 4. Both are rejected
    // before the index changes, so no sound plays either.
    if (page < 0 || page >= NumberOfPages) return;
    currentPageIndex = page;
    ChangePage(page);
    AudioManager::SendAudioEvent(sound);
}

void StratoConquestMoreInfoPopupViewController::ChangePage(int page) {
    view->ChangeActiveIndicator(page);
    view->SetButtonsInteractivity(page, NumberOfPages);
    // Pages count from 0. A new page needs a branch here and a higher NumberOfPages, which also
    // sets the limit in Turn and for the next button.
    if (page == 0) view->SetupTerritoryConquestPage();
    if (page == 1) view->SetupMercenaryAttackPage(1);
    if (page == 2) view->SetupSupplyPointsPage(consumableSupplyPoints, ConquestInfo::ShownAmount, 2);
    if (page == 3) view->SetupMissionObjectivePage(consumableMissionObjective, ConquestInfo::ShownAmount, 2);
}

}  // namespace Stratolance
