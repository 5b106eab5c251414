#pragma once

#include "screens/conquest/StratoConquestMapView.h"

namespace Stratolance {

/// Shows the number of a territory. Special territories also have an icon and a colour.
class StratoConquestTerritoryIndicatorItem final : public Engine::Component {
public:
    void Setup(int territoryIndex, std::string_view territoryType, Engine::Color color);
    void SetIsCurrentTerritory(bool isCurrent);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> territoryIndex;
    Engine::Ref<Engine::Image> backgroundImage, iconImage;
    Engine::Sprite commonBackgroundSprite{"slot"}, specialBackgroundSprite{"conquest-special"},
        resupplyIconSprite{"symbol-1"}, safeIconSprite{"symbol-5"};
    /// Names of text styles.
    std::string normal = "hud", bold = "hud-number";
    Engine::Color idleColor, territoryColor;
};

/// Shows the numbers of all territories of a tower in a row, with a pointer at the current one.
class StratoConquestTerritoryIndicatorRulerView final : public Engine::Component {
public:
    static constexpr float TerritoryIndicatorContainerPadding = 20;

    void Setup(const protos::StratoConquestTowerConfig& tower, const TerritoryColors& colors);
    /// Shrinks the frame to fit a short tower. Call it after the entries have been laid out.
    void UpdateRulerSize();
    void MoveTerritoryIndicatorPointer(int territoryIndex);
    /// Places the pointer without an animation, for a ruler that has just appeared.
    void PlaceTerritoryIndicatorPointer(int territoryIndex);

    void Describe(Engine::Fields& fields) override;

private:
    void ChangeIndicatorItemsUI(int currentIndex);

    Engine::Ref<Engine::RectTransform> frame, territoryIndicatorContainer, territoryIndicatorPointer;
    Engine::Ref<StratoConquestTerritoryIndicatorItem> itemTemplate;
    std::vector<Engine::Ref<StratoConquestTerritoryIndicatorItem>> territoryIndicatorItems;
};

}  // namespace Stratolance
