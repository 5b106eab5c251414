#pragma once

#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

class Lootbox;
struct MetagamePendingDelivery;

/// One place for a box.
class LootboxSlotView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    /// delivery may be null: nobody has begun to unlock it.
    void SetupLootbox(const Lootbox& lootbox, const MetagamePendingDelivery* delivery, Engine::TimeSpan unlockTime);
    void SetupEmpty();
    /// For members of the club.
    void SetupLocked();

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void Show(const std::string& picture, const std::string& name, const std::string& status);

    Engine::Ref<Engine::Image> boxImage, readyFrame;
    Engine::Ref<Engine::Text> nameText, statusText;
    /// Of the delivery that counts down.
    std::optional<Engine::DateTime> readyAt;
};

class LootboxInventoryView final : public TopBarView {
public:
    Engine::Ref<Engine::RectTransform> slots;
    Engine::Ref<LootboxSlotView> slotPrefab;
    /// For who has never opened one.
    Engine::Ref<OnboardingBubble> LootboxOnboardingBubble;
    /// To what else fills up while the player is away.
    Engine::Ref<Engine::Button> contractsButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override {
        return {"ClickTutorialLootboxStep", "ExitLootboxStep"};
    }
    void Describe(Engine::Fields& fields) override;
};

/// The boxes that the player holds, and how many more he has room for.
class LootboxInventoryViewController final : public TopBarViewControllerImplementation<LootboxInventoryView> {
public:
    explicit LootboxInventoryViewController(const ScreenServices& services);

private:
    void Present() override;
    void Dismiss() override;
    bool HasContracts() const;
    void OpenContracts();
    void Refresh();
    static Engine::Routine ShowPlates(LootboxInventoryView& shown);
    void HandleSlotClicked(size_t index);
    /// That only members of the club have.
    size_t ClubSlots() const;

    std::vector<LootboxSlotView*> shownSlots;
};

class LootboxSlotsFullPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, cancelButton, playButton;
    Engine::Ref<Engine::Toggle> avoidShowAgainOption;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Tells before a match that there is no room for the box that it could bring.
class LootboxSlotsFullPopupViewController final : public ViewControllerImplementation<LootboxSlotsFullPopupView> {
public:
    /// With whether he doesn't want to hear it again for now. It runs when he flies anyway.
    void Setup(std::function<void(bool)> onPlay) { OnPlayAction = std::move(onPlay); }

private:
    void Present() override;
    void HandlePlayButton();

    std::function<void(bool)> OnPlayAction;
};

}  // namespace Stratolance
