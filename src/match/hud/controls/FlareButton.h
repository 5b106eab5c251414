#pragma once

#include <string>

#include "data/items/ConsumableCollection.h"
#include "engine/ui/Control.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/TargetableComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance {
struct Countermeasure;
}

namespace Stratolance::Match {

/// Button that uses the jet's countermeasure. Flares can only be used while a missile follows the jet.
class FlareButton final : public PlayerHudSubView {
public:
    Engine::Event<> OnFlareUsed;

    void Setup(const ConsumableCollection& consumables, InputComponent& input, CountermeasureComponent& component,
               TargetableComponent& jet);
    void SetAmount(int amount);
    void SetIcon(const Engine::Sprite& sprite);
    /// Presses the button if it is enabled.
    void Fire();

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void LazySetup();
    void UpdateFlare();
    void UpdateChaff();
    void HandleButtonClick();
    void ShowSeconds(int ticks, Engine::Color color);
    void ShowBackground(const Engine::Sprite& sprite);

    Engine::Ref<Engine::Image> buttonBg, icon;
    Engine::Ref<Engine::Text> amountText, cooldownText;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Entity> highlight;
    Engine::Sprite baseBg, normalBg, highlightBg;
    Engine::Color disabledColor{1, 1, 1, 0.5f};

    const ConsumableCollection* consumableCollection = nullptr;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<CountermeasureComponent> countermeasureComponent;
    Engine::Ref<TargetableComponent> targetableComponent;
    /// Type and range in metres of the countermeasure. Empty and 0 until LazySetup finds it in the catalogue.
    std::string archetype;
    float maxDistance = 0;
    int shownSeconds = 0, knownAmount = -1;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
