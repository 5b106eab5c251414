#pragma once

#include "screens/conquest/StratoConquestMapView.h"

namespace Stratolance {

/// The number of a territory. Special ones have a picture and a colour.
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
    /// Text styles.
    std::string normal = "hud", bold = "hud-number";
    Engine::Color idleColor, territoryColor;
};

/// All territories of a tower in a row, with a mark at the present one.
class StratoConquestTerritoryIndicatorRulerView final : public Engine::Component {
public:
    static constexpr float TerritoryIndicatorContainerPadding = 20;

    void Setup(const protos::StratoConquestTowerConfig& tower, const TerritoryColors& colors);
    /// A short tower gets a short frame. Once the entries are laid out.
    void UpdateRulerSize();
    void MoveTerritoryIndicatorPointer(int territoryIndex);
    /// Does the same without a motion, for a ruler that has just appeared.
    void PlaceTerritoryIndicatorPointer(int territoryIndex);

    void Describe(Engine::Fields& fields) override;

private:
    void ChangeIndicatorItemsUI(int currentIndex);

    Engine::Ref<Engine::RectTransform> frame, territoryIndicatorContainer, territoryIndicatorPointer;
    Engine::Ref<StratoConquestTerritoryIndicatorItem> itemTemplate;
    std::vector<Engine::Ref<StratoConquestTerritoryIndicatorItem>> territoryIndicatorItems;
};

}  // namespace Stratolance
