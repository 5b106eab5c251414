/*
 * Edits a private copy of a badge and hands it out when the player confirms. Present fills the
 * grids of sprites and colours and draws the preview. Each choice then moves the selection mark,
 * writes the value into clanBadgeData and redraws the preview. Items are tied to their values by
 * index, so the item lists and the collection's arrays must stay in the same order. Switching
 * between shapes and symbols rebuilds the sprite grid, while the colour grid is built once.
 */
#include "screens/clans/ClanBadgeViewController.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/ColorUtils.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

const Engine::RegisterComponents<ClanBadgeSpriteItem, ClanBadgeColorItem, ClanBadgeCreationView> registered;

static constexpr uint32_t BadgePartChosenSound = AudioEvents::SfxGeneralSwitch;

void ClanBadgeCreationView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("backdrop", backdrop)("confirmButton", confirmButton)("badgeView", badgeView);
    fields("spriteTypeWidget", spriteTypeWidget)("spriteItemPrefab", spriteItemPrefab);
    fields("colorItemPrefab", colorItemPrefab)("spriteGridTransform", spriteGridTransform);
    fields("colorsGridTransform", colorsGridTransform);
}

ClanBadgeViewController::ClanBadgeViewController(const ClanBadgeCollection& clanBadgeCollection,
                                                 const protos::ClanBadge& initialBadge)
    : clanBadgeCollection(clanBadgeCollection), clanBadgeData(initialBadge) {
    SoundsAtClick = true;
    FadeOutSeconds = UsualFadeOut;
}

void ClanBadgeViewController::Present() {
    using Dravo::LocalizationManager;
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->confirmButton->OnClick.Subscribe([this] {
        // Further presses while the screen is closing are ignored, so the event isn't raised
        // twice.
        if (IsClosing()) return;
        OnClanBadgeConfirmed(clanBadgeData);
        Back();
    });
    // The titles must follow the order of Part, because the chosen index is cast to it: 0 gives
    // Shapes, 1 gives Symbols.
    view->spriteTypeWidget->SetupWithData({.optionTitles = {LocalizationManager::GetLocalizedString("badgeShapes"),
                                                            LocalizationManager::GetLocalizedString("badgeSymbols")},
                                           .isCyclic = true,
                                           .onChooseOption =
                                               [this](int index) {
                                                   currentParameter = Part(index);
                                                   // Rebuilding at once keeps badgeSpriteItems in step
                                                   // with Sprites(), which now returns the other array.
                                                   SetupSprites();
                                               }},
                                          Shapes);
    SetupSprites();
    SetupColors();
    SetupBadge();
}

const std::vector<std::string>& ClanBadgeViewController::Sprites() const {
    return currentParameter == Shapes ? clanBadgeCollection.ShapesArray() : clanBadgeCollection.SymbolsArray();
}

void ClanBadgeViewController::SetupSprites() {
    // The handlers belong to buttons of the old items, so they go before the items are destroyed.
    spriteClicks.Clear();
    for (ClanBadgeSpriteItem* item : badgeSpriteItems) item->Owner().DestroyNow();
    badgeSpriteItems.clear();
    // Takes the part from the edited badge, so a choice made earlier is still marked after
    // switching back and forth.
    const std::string& chosen = currentParameter == Shapes ? clanBadgeData.shape() : clanBadgeData.symbol();
    for (const std::string& sprite : Sprites()) {
        auto& item = AddRow(*view->spriteItemPrefab, *view->spriteGridTransform);
        item.Setup(sprite);
        item.SetSelected(sprite == chosen);
        // The index is captured before the item is added, so it equals the item's position: the
        // third item captures 2.
        spriteClicks +=
            item.button->OnClick.Subscribe([this, index = badgeSpriteItems.size()] { HandleSpriteSelected(index); });
        badgeSpriteItems.push_back(&item);
    }
}

void ClanBadgeViewController::SetupColors() {
    for (const std::string& color : clanBadgeCollection.Colors()) {
        auto& item = AddRow(*view->colorItemPrefab, *view->colorsGridTransform);
        item.Setup(ColorUtils::ToColor(color));
        item.SetSelected(color == clanBadgeData.shape_color());
        subscriptions +=
            item.button->OnClick.Subscribe([this, index = badgeColorItems.size()] { HandleColorSelected(index); });
        badgeColorItems.push_back(&item);
    }
}

void ClanBadgeViewController::HandleSpriteSelected(size_t index) {
    AudioManager::SendAudioEvent(BadgePartChosenSound);
    // Sets the mark on every item, which also clears the previous one without having to remember
    // it.
    for (size_t i = 0; i < badgeSpriteItems.size(); ++i) badgeSpriteItems[i]->SetSelected(i == index);
    if (currentParameter == Shapes) {
        // The index is valid here because the grid was built from this same array.
        clanBadgeData.set_shape(Sprites()[index]);
    } else {
        clanBadgeData.set_symbol(Sprites()[index]);
    }
    SetupBadge();
}

void ClanBadgeViewController::HandleColorSelected(size_t index) {
    AudioManager::SendAudioEvent(BadgePartChosenSound);
    for (size_t i = 0; i < badgeColorItems.size(); ++i) badgeColorItems[i]->SetSelected(i == index);
    clanBadgeData.set_shape_color(clanBadgeCollection.Colors()[index]);
    SetupBadge();
}

}  // namespace Stratolance
