#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// What a cell of the shop shows. Pictures are given by name, and are empty if there is none.
struct StoreCellContent {
    std::string picture, title, detail, price;
    /// tag is shown with the title, for example a discount. note is shown above the price, for example how many the
    /// player owns.
    std::string tag, note;
    /// True if it can be bought now. Otherwise price says why not.
    bool available = true;
    /// Picture behind the item: a frame that shows its rarity, or rays.
    std::string background;
    /// True for plain icons, which are drawn inside the frame. Other pictures extend beyond it.
    bool flat = false;
    Engine::Color glow = Engine::Color::Clear;
    int tier = 0;
    /// What the item does. Only shown by cells that have room for it.
    std::string description;
    bool isFree = false;

    friend bool operator==(const StoreCellContent&, const StoreCellContent&) = default;
};

/// Card of something for sale, with a picture and a button that shows the price.
class StoreCell : public Engine::Component {
public:
    static constexpr Engine::Vector2 Size{316, 398};

    Engine::Event<> OnPurchaseClick, OnInfoClicked;

    void Setup(const StoreCellContent& newContent);
    /// What the player sees now, and so what they agree to when they buy.
    const StoreCellContent& Content() const { return content; }
    void SetInfoVisible(bool visible);
    Engine::Button& BuyButton() const { return *buyButton; }
    /// Plays a flash over the card and lets its picture pulse.
    void ShowPurchaseFeedback(bool success);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;

private:
    Engine::Ref<Engine::Image> background, glow, picture, tierBadge, tagPanel, successFeedback, errorFeedback;
    Engine::Ref<Engine::Text> titleText, detailText, descriptionText, tagText, noteText, tierText;
    Engine::Ref<Engine::Button> buyButton, infoButton;
    StoreCellContent content;
};

/// Card with the full height of the shop, for supplies and lootboxes.
class SupplyStoreCell final : public StoreCell {
public:
    static constexpr Engine::Vector2 Size{372, 816};
};

/// Largest card, for memberships.
class LargeStoreCell final : public StoreCell {
public:
    static constexpr Engine::Vector2 Size{440, 816};
};

}  // namespace Stratolance
