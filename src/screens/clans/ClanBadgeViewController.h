/*
 * Declares a popup for composing a badge, together with the item types of its two grids. The items
 * only show a picture or colour and a selection mark. The controller subscribes to their buttons
 * and holds all state, including the badge being edited.
 */
#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/OptionsWidget.h"

namespace Stratolance {

/// A shape or symbol that the player can choose.
class ClanBadgeSpriteItem final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    void Setup(const std::string& iconSprite) { icon->SetPicture(Engine::Sprite(iconSprite)); }
    void SetSelected(bool isSelected) { selected->SetActive(isSelected); }
    void Describe(Engine::Fields& fields) override { fields("button", button)("icon", icon)("selected", selected); }

private:
    Engine::Ref<Engine::Image> icon;
    Engine::Ref<Engine::Entity> selected;
};

/// A colour that the player can choose.
class ClanBadgeColorItem final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    void Setup(Engine::Color color) { colorImage->SetColor(color); }
    void SetSelected(bool isSelected) { selected->SetActive(isSelected); }
    void Describe(Engine::Fields& fields) override {
        fields("button", button)("colorImage", colorImage)("selected", selected);
    }

private:
    Engine::Ref<Engine::Image> colorImage;
    Engine::Ref<Engine::Entity> selected;
};

// Widgets of the badge popup. It holds no logic; the controller fills the grids and handles the
// buttons.
class ClanBadgeCreationView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, confirmButton;
    Engine::Ref<ClanBadgeView> badgeView;
    /// Switches the list between shapes and symbols.
    Engine::Ref<OptionsWidget> spriteTypeWidget;
    // Templates for the items: the controller adds one copy to the matching grid for each sprite
    // or colour.
    Engine::Ref<ClanBadgeSpriteItem> spriteItemPrefab;
    Engine::Ref<ClanBadgeColorItem> colorItemPrefab;
    Engine::Ref<Engine::Entity> spriteGridTransform, colorsGridTransform;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Lets the player compose a clan's badge. Doesn't change the initial badge; OnClanBadgeConfirmed is raised with the
/// new one.
class ClanBadgeViewController final : public ViewControllerImplementation<ClanBadgeCreationView> {
public:
    ClanBadgeViewController(const ClanBadgeCollection& clanBadgeCollection, const protos::ClanBadge& initialBadge);

    Engine::Event<const protos::ClanBadge&> OnClanBadgeConfirmed;

private:
    // The values are also option indices of spriteTypeWidget, so a change of order must be made in
    // both places.
    enum Part { Shapes, Symbols };

    void Present() override;
    void SetupSprites();
    void SetupColors();
    // Redraws the preview from clanBadgeData. Call it after each change of that data, which
    // doesn't update the view by itself.
    void SetupBadge() { view->badgeView->Setup("", clanBadgeData, clanBadgeCollection); }
    void HandleSpriteSelected(size_t index);
    void HandleColorSelected(size_t index);
    const std::vector<std::string>& Sprites() const;

    // Held by reference, so the collection must outlive this screen.
    const ClanBadgeCollection& clanBadgeCollection;
    // Working copy of the initial badge. Closing without confirming simply drops it.
    protos::ClanBadge clanBadgeData;
    Part currentParameter = Shapes;
    // Items of the part shown now, in the order of Sprites(). The pointers don't own the items, so
    // the list is cleared when they are destroyed.
    std::vector<ClanBadgeSpriteItem*> badgeSpriteItems;
    // Items in the order of the collection's Colors(), which is what HandleColorSelected indexes.
    std::vector<ClanBadgeColorItem*> badgeColorItems;
    // Kept apart from the screen's other subscriptions, so that it can be emptied whenever the
    // sprite grid is rebuilt.
    Engine::Subscriptions spriteClicks;
};

}  // namespace Stratolance
