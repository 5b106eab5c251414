/*
 * Draws a ruler with one numbered item per territory of a tower and a pointer on the current one.
 * Setup creates or reuses the items and gives each its number, colours and sprites, and it has to
 * run before the pointer can be moved. MoveTerritoryIndicatorPointer then animates the pointer,
 * scrolls the container and highlights the item, while PlaceTerritoryIndicatorPointer does the
 * same but jumps to the end of the animation.
 */
#include "screens/conquest/StratoConquestTerritoryIndicatorRulerView.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/MathUtils.h"
#include "engine/ui/text/ContentText.h"
#include "libs/logging/Logger.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "protocol/social/strato_conquest.pb.h"

namespace Stratolance {

const Engine::RegisterComponents<StratoConquestTerritoryIndicatorItem, StratoConquestTerritoryIndicatorRulerView>
    registered;

// StratoConquestTerritoryIndicatorItem

void StratoConquestTerritoryIndicatorItem::Describe(Engine::Fields& fields) {
    fields("backgroundImage", backgroundImage)("iconImage", iconImage)("territoryIndex", territoryIndex);
    fields("commonBackgroundSprite", commonBackgroundSprite)("specialBackgroundSprite", specialBackgroundSprite);
    fields("resupplyIconSprite", resupplyIconSprite)("safeIconSprite", safeIconSprite)("normal", normal)("bold", bold);
}

void StratoConquestTerritoryIndicatorItem::Setup(int index, std::string_view territoryType, Engine::Color color) {
    const bool isCommon = territoryType == StratoConquestTowerCache::TerritoryTypeCommon;
    // The text's own colour serves as the idle colour. A common territory keeps it even while
    // current, so only the bold style marks it then.
    idleColor = territoryIndex->GetColor();
    territoryColor = isCommon ? idleColor : color;
    // Indices start at 0 but the player counts from 1, so index 0 reads "1".
    territoryIndex->SetText(std::to_string(index + 1));
    iconImage->Owner().SetActive(!isCommon);
    // Every type other than the super jackpot gets the resupply icon. For a common territory the
    // choice has no effect, because its icon is hidden.
    iconImage->SetPicture(territoryType == StratoConquestTowerCache::TerritoryTypeSuperJackpot ? safeIconSprite
                                                                                               : resupplyIconSprite);
    iconImage->SetColor(color);
    backgroundImage->SetPicture(isCommon ? commonBackgroundSprite : specialBackgroundSprite);
}

void StratoConquestTerritoryIndicatorItem::SetIsCurrentTerritory(bool isCurrent) {
    territoryIndex->SetStyle(isCurrent ? bold : normal);
    territoryIndex->SetColor(isCurrent ? territoryColor : idleColor);
}

// StratoConquestTerritoryIndicatorRulerView

void StratoConquestTerritoryIndicatorRulerView::Describe(Engine::Fields& fields) {
    fields("frame", frame)("territoryIndicatorContainer", territoryIndicatorContainer);
    fields("territoryIndicatorPointer", territoryIndicatorPointer)("itemTemplate", itemTemplate);
}

void StratoConquestTerritoryIndicatorRulerView::Setup(const protos::StratoConquestTowerConfig& tower,
                                                      const TerritoryColors& colors) {
    Engine::MirrorForReading(Owner());
    for (int i = 0; i < tower.territories_size(); ++i) {
        // Items are reused between calls and cloned only when the list runs out. After a tower
        // with 3 territories, one with 5 reuses items 0 to 2 and clones items 3 and 4.
        if (size_t(i) == territoryIndicatorItems.size()) {
            Engine::Entity& item = itemTemplate->Owner().Clone(&territoryIndicatorContainer->Owner());
            territoryIndicatorItems.emplace_back(item.Get<StratoConquestTerritoryIndicatorItem>());
        }
        const std::string type = tower.territories(i).type();
        StratoConquestTerritoryIndicatorItem& item = *territoryIndicatorItems[size_t(i)];
        item.Setup(i, type, colors.Of(type));
        item.Owner().SetActive(true);
        Engine::MirrorForReading(item.Owner());
    }
}

void StratoConquestTerritoryIndicatorRulerView::UpdateRulerSize() {
    // The current width is the upper limit, so this can only shrink the frame. If the padding were
    // 20, a container of 500 in a frame of 800 would give 540, while a container of 900 would
    // leave the frame at 800.
    frame->SetWidth(
        std::min(frame->Width(), territoryIndicatorContainer->Width() + 2 * TerritoryIndicatorContainerPadding));
}

void StratoConquestTerritoryIndicatorRulerView::PlaceTerritoryIndicatorPointer(int territoryIndex) {
    // The tweens have to be started before they can be completed. Pointer and container are
    // separate entities, so each needs its own call. The cursor sound plays here too.
    MoveTerritoryIndicatorPointer(territoryIndex);
    Engine::CompleteTweens(territoryIndicatorPointer->Owner());
    Engine::CompleteTweens(*territoryIndicatorContainer);
}

void StratoConquestTerritoryIndicatorRulerView::MoveTerritoryIndicatorPointer(int territoryIndex) {
    // The cast turns a negative index into a huge number, so this one test rejects both ends of
    // the range. Nothing moves and no sound plays in that case.
    if (size_t(territoryIndex) >= territoryIndicatorItems.size()) {
        return Logger::LogError("[{0}] Target territory ({1}) greater than tower's territory count ({2})",
                                "StratoConquestTerritoryIndicatorRulerView", territoryIndex,
                                int(territoryIndicatorItems.size()));
    }
    // Item and pointer are both anchored to the left edge of the frame, so their positions can be compared.
    const auto& item = Engine::RectTransform::Of(territoryIndicatorItems[size_t(territoryIndex)]->Owner());
    const float x = item.Owner().LocalPosition().x;
    Engine::MoveLocalX(territoryIndicatorPointer->Owner(), x, 0.5f);
    // The item's position is its centre, so half the width is subtracted to get its left edge. At
    // x 300 with a width of 80, that edge is 260.
    const float scroll = AnimationUtils::GetContainerScrollPosition(
        x - item.Width() / 2, TerritoryIndicatorContainerPadding, territoryIndicatorContainer->Width(), frame->Width());
    Engine::MoveAnchoredX(*territoryIndicatorContainer, scroll, 0.7f);
    constexpr uint32_t Cursor = AudioEvents::SfxStratoConquestCursor;
    AudioManager::SendAudioEvent(Cursor);
    ChangeIndicatorItemsUI(territoryIndex);
}

// Resets only the item just before the current one, which is enough when territories are reached
// one after another. For index 3, item 3 is highlighted and item 2 goes back to idle, while index
// 0 has no item before it. The index isn't checked here, as the caller has already done so.
void StratoConquestTerritoryIndicatorRulerView::ChangeIndicatorItemsUI(int currentIndex) {
    territoryIndicatorItems[size_t(currentIndex)]->SetIsCurrentTerritory(true);
    if (currentIndex > 0) territoryIndicatorItems[size_t(currentIndex - 1)]->SetIsCurrentTerritory(false);
}

}  // namespace Stratolance
