#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Consumable;
struct RewardCurrency;

/// A playing card of the Strato Conquest, in which the player draws one card in each territory. Its back shows the kind
/// of territory, its front a reward or a mine. The card plays its animations; StratoConquestCardSelectionView decides
/// when, and what is on the front.
class StratoConquestCard final : public Engine::Component {
public:
    /// Vertical position below the screen, where cards enter and leave.
    static constexpr float OffScreenCardYValue = -1200;
    /// Seconds that one movement down and up takes.
    static constexpr float IdleDuration = 1.2f;
    static constexpr float OverlayOnValue = 0.7f, OverlayMaxValue = 1;

    using Action = std::function<void(int index)>;

    /// Position, rotation in degrees and scale of a card in the fan of cards.
    struct Place {
        float x = 0, y = 0, rotation = 0, scale = 1;
    };

    /// Raised with the card's index.
    Engine::Event<int> OnClick;

    int Index() const { return index; }
    void SetIndex(int value) { index = value; }
    float Width() const;
    /// Returns true if the card's front is visible.
    bool Flipped() const;

    /// Turns the card face down and sets the picture on its back. An unknown kind of territory keeps the previous
    /// picture.
    void SetupCardBack(std::string_view territoryType);
    /// Logs an error and changes nothing if the consumable is null.
    void SetupCardFront(const Consumable* consumable, int amount);
    void SetupCardFront(const RewardCurrency& currency);
    void SetupMine() { isMine = true; }
    void SetupAnimationValues(Place value) { drawn = value; }
    /// Sets the image that darkens the screen while the card is picked, and the entity that is the card's parent during
    /// that time.
    void SetupStage(Engine::Image* overlay, Engine::Entity* container);

    void BlockInput() { button->SetInteractable(false); }
    void UnblockInput() { button->SetInteractable(true); }

    void PlayDrawCardAnimation();
    /// Moves the card up and down in its place until another animation starts.
    void CardsIdle();
    /// Drops the card out of the screen, then hides it.
    void PlayHideBombCardAnimation(float seconds);
    void PlayRepositionAnimation(float seconds) { StartRoutine(RepositionCard(seconds)); }
    void KillActiveSequence() { activeSequence.Kill(); }
    void SetupXPosition(float x, float seconds) { Engine::MoveLocalX(Owner(), x, seconds); }
    void SetupYPosition(float y, float seconds) { Engine::MoveLocalY(Owner(), y, seconds); }
    void SetupZRotation(float degrees, float seconds) { RotateZ(degrees, seconds); }

    // Animations. Each routine runs until its animation ends.

    /// Turns the card over to show its front. picked is true for the card that the player chose, which moves and sounds
    /// differently. The action is called only for mines, shortly after the card begins to turn.
    Engine::Routine FlipCard(bool picked, const Action& action, bool withShine);
    Engine::Routine CenterSelectedCard();
    /// Moves the card from the centre back to its place in the fan.
    Engine::Routine ReturnCenteredCard();
    Engine::Routine TurnCardIntoReward();
    Engine::Routine RepositionCard(float seconds);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Tween RotateZ(float degrees, float seconds);
    /// Turns the card over. The front appears half-way. slant is the card's tilt at the start, in degrees.
    Engine::Tween TurnOver(bool picked, float slant, float seconds);
    /// Moves the card from its current position to its place in the fan.
    Engine::Sequence FlyToPlace();
    void AddShine(Engine::Sequence& reveal, float time);
    void ShowFront(bool picked);
    /// Stops the current animation and plays this one instead.
    Engine::Tween Play(Engine::Sequence next);

    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Entity> cardBackContainer, cardFrontContainer, cardFront, mineCardFront;
    Engine::Ref<Engine::Image> cardBack, cardBackIcon, itemImage, glowImage, glowWhite, shine;
    Engine::Ref<Engine::Text> itemName, itemAmount;
    Engine::Sprite cardBackCommon{"conquest-card"}, cardBackJackpot{"conquest-card-jackpot"},
        cardBackSuperJackpot{"conquest-card-superjackpot"}, cardBackIconCommon{"symbol-2"},
        cardBackIconJackpot{"symbol-1"}, cardBackIconSuperJackpot{"symbol-5"}, imageSoftCurrency{"icon-soft"},
        imageHardCurrency{"icon-hard"};

    Engine::Ref<Engine::Image> selectedCardOverlayImage;
    Engine::Ref<Engine::Entity> selectedCardContainer;
    Engine::Tween activeSequence;
    Place drawn;
    int index = 0;
    bool isMine = false;
    /// Sound that plays when the card turns out to be a reward.
    uint32_t sfxKey = 0;
};

}  // namespace Stratolance
