#pragma once

#include <string>
#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

/// Describes how a reward of a battle pass is shown.
struct BattlePassOfferContent {
    /// Names of pictures. Without a raritySprite, the card has no rarity badge.
    std::string picture, raritySprite;
    Engine::Color background;
    int64_t amount = 1;
    int tier = 0;
    /// Text of the bubble that is visible while the card is pressed. Without a title, there is no bubble.
    std::string title, message;
};

/// Card for one reward of a battle pass. Raises OnClick in every state; the screen decides whether the reward can be
/// claimed.
class BattlePassOfferItem final : public Engine::Component {
public:
    static constexpr Engine::Vector2 Size{230, 340};

    Engine::Event<> OnClick;

    void Setup(const BattlePassOfferContent& content);
    void SetupClaimedOverlay(bool claimed);
    void SetupLockState(bool locked);
    /// Shows whether the claim succeeded. The player can repeat a failed claim.
    void ShowClaimResultOverlay(bool success);
    /// Makes the reward claimable again, after the player has cancelled the claim.
    void RestoreClaim();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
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
    /// Icons that pulse when their overlay appears.
    Engine::Ref<Engine::Image> claimedMark, failedMark;

    bool isLocked = false, isClaimed = false, hasBubble = false;
};

}  // namespace Stratolance
