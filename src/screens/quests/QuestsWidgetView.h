#pragma once

#include "engine/ui/Control.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "ui/framework/widgets/BadgeView.h"

namespace Stratolance {

class QuestData;

/// Strip in the hangar that opens the quests screen. Unfolded, it shows the quests one after the other. It is
/// highlighted while their chest can be opened.
class QuestsWidgetView final : public Engine::Component {
public:
    Engine::Event<> OnWidgetClicked;

    /// Only the first call uses setOpen. After that, the player folds and unfolds the strip.
    void Setup(bool setOpen, bool chestAvailable, Engine::DateTime refreshTime);
    /// data must outlive the widget.
    void SetQuests(const std::vector<MetagameQuest>& questList, const QuestData& data);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    void Toggle();
    void ShowExpanded();

    float sizeOpen = 760, sizeClosed = 290, rollInterval = 5;
    Engine::Ref<Engine::RectTransform> widgetContainer;
    Engine::Ref<Engine::Button> mainButton, toggleButton;
    Engine::Ref<Engine::Text> textTitle, textMission;
    Engine::Ref<Engine::Entity> textPanel, closedPanel, highlight;
    Engine::Ref<BadgeView> questsBadge;

    bool isSetup = false, expanded = false, transitioning = false, questChestAvailable = false;
    /// When the next quests arrive. DateTime() until Setup is called.
    Engine::DateTime refreshAt;
    std::optional<double> lastRollTime;
    size_t index = 0;
    std::vector<MetagameQuest> quests;
    const QuestData* questData = nullptr;
};

}  // namespace Stratolance
