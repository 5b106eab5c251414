/*
 * Declares the popup for choosing a flag, its view and the row for a country. The view handles
 * moving between regions and countries by itself and reports just the final choice through an
 * event, so the controller needs no knowledge of the lists.
 */
#pragma once

#include "data/social/FlagCollection.h"
#include "engine/ui/ScrollArea.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Row of a country in the list.
class FlagButton final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Image> flagImage;
    Engine::Ref<Engine::Text> name;

    void Setup(const FlagData& flag);
    void Describe(Engine::Fields& fields) override { fields("button", button)("flagImage", flagImage)("name", name); }
};

class ChangeFlagView final : public RegularView {
public:
    // The reference points into the collection given to Show.
    Engine::Event<const FlagData&> FlagSelected;

    Engine::Ref<Engine::Text> popupTitle, continentName;
    Engine::Ref<Engine::Button> closeButton, backdrop, backButton;
    Engine::Ref<Engine::Button> europe, africaMiddleEastIndia, latinAmericaCaribbean, asiaPacific,
        unitedStatesCanadaPuertoRico, other;
    Engine::Ref<Engine::Entity> continentsList, flagsList;
    Engine::Ref<Engine::ScrollArea> scrollRect;
    Engine::Ref<FlagButton> flagButtonTemplate;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

    void Show(const FlagCollection& flags);
    void HandleContinentClick(Continent continent);
    void BackToContinents();

private:
    // Not owned. It is null until Show, so a region can't be handled before that.
    const FlagCollection* flagCollection = nullptr;
    std::vector<Engine::Ref<Engine::Entity>> shownFlags;
    // These are separate because flagClicks is cleared at each choice of a region, while the
    // region and back buttons must keep working.
    Engine::Subscriptions clicks, flagClicks;
};

/// Popup in which the player chooses the flag beside their name: first a region, then one of its countries.
class ChangeFlagViewController final : public ViewControllerImplementation<ChangeFlagView>, ScreenServices {
public:
    explicit ChangeFlagViewController(const ScreenServices& services);

private:
    void Present() override;
};

}  // namespace Stratolance
