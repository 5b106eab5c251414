#pragma once

#include <string>
#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

/// How a reward of a battle pass is shown.
struct BattlePassOfferContent {
    /// Names of pictures; without a rarity's there is no badge.
    std::string picture, raritySprite;
    Engine::Color background;
    int64_t amount = 1;
    int tier = 0;
    /// What the bubble says while the card is pressed; no bubble without a title.
    std::string title, message;
};

/// A card for one reward of a lane. A tap asks for it, whatever its state; the screen answers.
class BattlePassOfferItem final : public Engine::Component {
public:
    static constexpr Engine::Vector2 Size{230, 340};

    Engine::Event<> OnClick;

    void Setup(const BattlePassOfferContent& content);
    void SetupClaimedOverlay(bool claimed);
    void SetupLockState(bool locked);
    /// What came of the claim. A refused one can be tried again.
    void ShowClaimResultOverlay(bool success);
    /// The player thought better of it.
    void RestoreClaim();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void HandleClick();
    void ShowHighlight(bool visible);

    Engine::Ref<Engine::Button> clickableArea;
    Engine::Ref<Engine::Image> background, itemImage, raritySprite, lockIcon, claimableHighlight, tierBadge;
    Engine::Ref<Engine::Text> itemAmount, tierText;
    Engine::Ref<InfoBubbleView> infoBubbleView;
    Engine::Ref<Engine::CanvasGroup> claimedOverlayFeedback, failedToClaimOverlayFeedback;
    /// Beat when the overlay comes.
    Engine::Ref<Engine::Image> claimedMark, failedMark;

    bool isLocked = false, isClaimed = false, hasBubble = false;
    Engine::Subscription click;
};

}  // namespace Stratolance
