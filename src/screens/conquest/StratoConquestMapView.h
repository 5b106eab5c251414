#pragma once

#include <vector>

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "engine/ui/text/Text.h"

namespace protos {
class StratoConquestTowerConfig;
}

namespace Stratolance {

/// Returns the texture of the islands on the map, tinted like a tactical display.
std::shared_ptr<Engine::Texture> ConquestLand();

/// Colours of the kinds of territories. The layout file of StratoConquestView can change them.
struct TerritoryColors {
    Engine::Color common = Engine::Color::Rgb(0x3CC4FF), jackpot = Engine::Color::Rgb(0xFFC23D),
                  superJackpot = Engine::Color::Rgb(0xE25BFF);

    Engine::Color Of(std::string_view territoryType) const;
};

/// A territory on the map. Only common territories show their number.
class StratoConquestTerritory final : public Engine::Component {
public:
    void Setup(const Engine::Sprite& sprite, int number, bool isCommon, Engine::Color color);
    float Width() const { return Engine::RectTransform::Of(Owner()).Width(); }
    void Describe(Engine::Fields& fields) override { fields("background", background)("numberText", numberText); }

private:
    Engine::Ref<Engine::Image> background;
    Engine::Ref<Engine::Text> numberText;
};

/// The line from one territory to the next.
class StratoConquestTerritoryTrail final : public Engine::Component {
public:
    static constexpr float TerritoryRadius = 70;

    void Setup(Engine::Vector2 first, Engine::Vector2 second);
    void Describe(Engine::Fields& fields) override { fields("trialImage", trialImage); }

private:
    Engine::Ref<Engine::Image> trialImage;
};

/// Rings that spread from the player's current territory.
class StratoConquestTerritoryPointer final : public Engine::Component {
public:
    void ChangeColor(Engine::Color color, float seconds);
    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void StartAnimation();
    void IdleAnimation();

    Engine::Ref<Engine::CanvasGroup> circlesContainer;
    std::vector<Engine::Ref<Engine::Image>> circles;
};

/// Shows a tower's territories from left to right.
class StratoConquestTerritoriesView final : public Engine::Component {
public:
    static constexpr int TerritorySpacing = 300, TerritoryContainerPadding = 150;
    static constexpr float MoveAnimationDuration = 0.5f;

    void Setup(const protos::StratoConquestTowerConfig& tower, const TerritoryColors& newColors);
    /// Moves the pointer to the territory and scrolls it into view. Returns the position to which the view scrolls.
    Engine::Vector2 MovePointer(int territoryIndex, std::string_view territoryType);
    /// Returns a world position.
    Engine::Vector3 GetTerritoryPosition(int territoryIndex) const;

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Vector2 GenerateTerritoryPosition(int index) const;

    Engine::Ref<StratoConquestTerritory> territoryTemplate;
    Engine::Ref<StratoConquestTerritoryTrail> trailTemplate;
    Engine::Ref<StratoConquestTerritoryPointer> territoryPointer;
    Engine::Ref<Engine::RectTransform> territoriesContainer, trailsContainer;
    Engine::Sprite territoryCommon{"none"}, territoryJackpot{"symbol-1"}, territorySuperJackpot{"symbol-5"};
    TerritoryColors colors;
    std::vector<Engine::Ref<StratoConquestTerritory>> instantiatedTerritories;
    std::vector<Engine::Ref<StratoConquestTerritoryTrail>> instantiatedTrails;
    /// Number of territories in the current tower.
    int territories = 0;
};

/// The map of a run: territories above a background of islands, which scrolls more slowly.
class StratoConquestMapView final : public Engine::Component {
public:
    static constexpr float HiddenAlpha = 1, MapParallaxIntensity = 0.15f;

    void Setup(const protos::StratoConquestTowerConfig& tower, const TerritoryColors& colors);
    void Hide(float seconds) { Engine::Fade(*group, HiddenAlpha, seconds); }
    void Display(float seconds) { Engine::Fade(*group, 1, seconds); }
    void MoveToTerritory(int territoryIndex, std::string_view territoryType);
    /// Returns a world position.
    Engine::Vector3 GetTerritoryPosition(int index) const { return territoriesView->GetTerritoryPosition(index); }

    void Describe(Engine::Fields& fields) override;

private:
    void SetupMapImage();
    void MoveMap(Engine::Vector2 position);

    Engine::Ref<Engine::RawImage> mapImage, mapHighlightImage;
    Engine::Ref<StratoConquestTerritoriesView> territoriesView;
    Engine::Ref<Engine::CanvasGroup> group;
    Engine::Rect mapUvRect{0, 0, 1, 1};
    /// Converts a scroll distance, in canvas units, to a shift of the background's texture coordinates.
    float mapTranslationMultiplier = 0;
};

}  // namespace Stratolance
