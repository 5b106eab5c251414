#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// What a cell of the shop says. Pictures are names, empty for none.
struct StoreCellContent {
    std::string picture, title, detail, price;
    /// Before its title, such as a discount, and above the price, such as what the player owns.
    std::string tag, note;
    /// Whether it can be bought now; the price tells why not.
    bool available = true;
    /// Behind the picture: a frame that tells how rare it is, or rays.
    std::string background;
    /// A plain sign, which stands inside its frame. What is painted as it is reaches out of it.
    bool flat = false;
    Engine::Color glow = Engine::Color::Clear;
    int tier = 0;
    /// What it does, where there is room for it.
    std::string description;
    bool isFree = false;

    friend bool operator==(const StoreCellContent&, const StoreCellContent&) = default;
};

/// Something for sale: a card with its picture and its price on a button.
class StoreCell : public Engine::Component {
public:
    static constexpr Engine::Vector2 Size{316, 398};

    Engine::Event<> OnPurchaseClick, OnInfoClicked;

    void Setup(const StoreCellContent& newContent);
    /// What the player sees, and so what he agrees to.
    const StoreCellContent& Content() const { return content; }
    void SetInfoVisible(bool visible);
    /// A flash over the card, and a beat of its picture.
    void ShowPurchaseFeedback(bool success);
    /// The card comes into its place.
    virtual void StartAnimationWithDelay(float seconds);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

protected:
    Engine::Subscriptions clicks;

private:
    Engine::Ref<Engine::Image> background, glow, picture, tierBadge, tagPanel, successFeedback, errorFeedback;
    Engine::Ref<Engine::Text> titleText, detailText, descriptionText, tagText, noteText, tierText;
    Engine::Ref<Engine::Button> buyButton, infoButton;
    StoreCellContent content;
};

/// One as high as the shop, for supplies and boxes.
class SupplyStoreCell final : public StoreCell {
public:
    static constexpr Engine::Vector2 Size{372, 816};
};

/// The largest one, for memberships.
class LargeStoreCell final : public StoreCell {
public:
    static constexpr Engine::Vector2 Size{440, 816};
};

}  // namespace Stratolance
