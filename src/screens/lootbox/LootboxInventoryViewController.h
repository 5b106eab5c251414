#pragma once

#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/Bubbles.h"

namespace Stratolance {

class Lootbox;
struct MetagamePendingDelivery;

/// Label of a lootbox slot. The box itself is a 3D model in the hangar, behind the label.
class LootboxSlotView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    /// delivery is null if the player hasn't begun to unlock the box.
    void SetupLootbox(const Lootbox& lootbox, const MetagamePendingDelivery* delivery, Engine::TimeSpan unlockTime);
    void SetupEmpty();
    /// Shows a slot that only members of the ace club (players with the DivAduz pass) can use.
    void SetupLocked();

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    void Show(const std::string& picture, const std::string& name, const std::string& status);

    Engine::Ref<Engine::Image> boxImage, readyFrame;
    Engine::Ref<Engine::Text> nameText, statusText;
    /// When the box can be opened. Empty if no countdown is running.
    std::optional<Engine::DateTime> readyAt;
};

class LootboxInventoryView final : public TopBarView {
public:
    Engine::Ref<Engine::RectTransform> slots;
    Engine::Ref<LootboxSlotView> slotPrefab;
    /// Hint for players who have never opened a lootbox.
    Engine::Ref<OnboardingBubble> LootboxOnboardingBubble;
    Engine::Ref<Engine::Button> contractsButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    std::vector<std::string> OnboardingSteps() const override {
        return {"ClickTutorialLootboxStep", "ExitLootboxStep"};
    }
    void Describe(Engine::Fields& fields) override;
};

/// Screen with the player's lootboxes and the free slots for more.
class LootboxInventoryViewController final : public TopBarViewControllerImplementation<LootboxInventoryView> {
public:
    explicit LootboxInventoryViewController(const ScreenServices& services);

private:
    void Present() override;
    void Dismiss() override;
    void HandleBackClick() override;
    bool HasContracts() const;
    void OpenContracts();
    void Refresh();
    static Engine::Routine ShowPlates(LootboxInventoryView& shown);
    void HandleSlotClicked(size_t index);
    /// Number of additional slots that members of the ace club have.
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

/// Warns the player before a match that they have no free slot for a lootbox that they might win.
class LootboxSlotsFullPopupViewController final : public ViewControllerImplementation<LootboxSlotsFullPopupView> {
public:
    LootboxSlotsFullPopupViewController() { FadeOutSeconds = UsualFadeOut; }

    /// onPlay runs if the player starts the match anyway. Its argument is true if they don't want this warning for a
    /// while.
    void Setup(std::function<void(bool)> onPlay) { OnPlayAction = std::move(onPlay); }

private:
    void Present() override;
    void HandlePlayButton();

    std::function<void(bool)> OnPlayAction;
};

}  // namespace Stratolance
