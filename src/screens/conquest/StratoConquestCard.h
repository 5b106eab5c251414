#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Consumable;
struct RewardCurrency;

/// A playing card of the conquest: its back tells the kind of territory, its front a reward or a mine. It knows how it
/// moves; when it does and what it holds is decided by others.
class StratoConquestCard final : public Engine::Component {
public:
    /// Cards come from below the screen.
    static constexpr float OffScreenCardYValue = -1200;
    /// Of one bob.
    static constexpr float IdleDuration = 1.2f;
    static constexpr float OverlayOnValue = 0.7f, OverlayMaxValue = 1;

    using Action = std::function<void(int index)>;

    /// Where it lies among the others.
    struct Place {
        float x = 0, y = 0, rotation = 0, scale = 1;
    };

    /// With its index.
    Engine::Event<int> OnClick;

    int Index() const { return index; }
    void SetIndex(int value) { index = value; }
    float Width() const;
    /// Its front is seen.
    bool Flipped() const;

    /// Turns it face down. An unknown kind of territory leaves the back as it is.
    void SetupCardBack(std::string_view territoryType);
    /// Null is an error, and changes nothing.
    void SetupCardFront(const Consumable* consumable, int amount);
    void SetupCardFront(const RewardCurrency& currency);
    void SetupMine() { isMine = true; }
    void SetupAnimationValues(Place value) { drawn = value; }
    /// What darkens the screen behind it while it is picked, and what it moves into.
    void SetupStage(Engine::Image* overlay, Engine::Entity* container);

    void BlockInput() { button->SetInteractable(false); }
    void UnblockInput() { button->SetInteractable(true); }

    void PlayDrawCardAnimation();
    /// Up and down in its place, without end.
    void CardsIdle();
    /// Drops out of the screen and is gone.
    void PlayHideBombCardAnimation(float seconds);
    void PlayRepositionAnimation(float seconds) { StartRoutine(RepositionCard(seconds)); }
    void KillActiveSequence() { activeSequence.Kill(); }
    void SetupXPosition(float x, float seconds) { Engine::MoveLocalX(Owner(), x, seconds); }
    void SetupYPosition(float y, float seconds) { Engine::MoveLocalY(Owner(), y, seconds); }
    void SetupZRotation(float degrees, float seconds) { RotateZ(degrees, seconds); }

    // These run until the motion ends.

    /// Shows its front. The action is for mines, which call it while they turn.
    Engine::Routine FlipCard(bool picked, const Action& action, bool withShine);
    Engine::Routine CenterSelectedCard();
    /// Back among the others.
    Engine::Routine ReturnCenteredCard();
    Engine::Routine TurnCardIntoReward();
    Engine::Routine RepositionCard(float seconds);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { click = {}; }

private:
    Engine::Tween RotateZ(float degrees, float seconds);
    /// Turns it over; the front appears half-way.
    Engine::Tween TurnOver(bool picked, float slant, float seconds);
    /// From where it is to its place among the others.
    Engine::Sequence FlyToPlace();
    void AddShine(Engine::Sequence& reveal, float time);
    void ShowFront(bool picked);
    /// In place of what it does now.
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
    Engine::Subscription click;
    Engine::Tween activeSequence;
    Place drawn;
    int index = 0;
    bool isMine = false;
    /// Heard when it turns out to be won.
    uint32_t sfxKey = 0;
};

}  // namespace Stratolance
