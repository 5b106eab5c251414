#pragma once

#include "screens/arena/ArenaPlayerRows.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class AircraftBoothView;

/// What a hit took, or that it missed: it rises and fades.
class FloatingDamage final : public Engine::Component {
public:
    void SetText(const std::string& value, Engine::Color color);
    /// The widget is gone after it.
    void AnimateText();
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> text;
    float moveDistance = 90, duration = 0.8f, scaleAmount = 1.2f;
};

/// An aircraft's name and strength, what it can still take, and when it shoots next.
class ArenaAircraftStatusView final : public Engine::Component {
public:
    void Setup(const std::string& name, const std::string& power);
    void UpdateDisplayedHealth(float fill) { healthFill->SetFillAmount(Engine::Clamp01(fill)); }
    void UpdateAttackTime(float fill) { attackFill->SetFillAmount(Engine::Clamp01(fill)); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> nameText, powerText;
    Engine::Ref<Engine::Image> healthFill, attackFill;
};

/// A place of a squad in the fight: its booth's picture and its status. Without an aircraft it is empty.
class ArenaSquadSlotView final : public Engine::Component {
public:
    Engine::Ref<ArenaAircraftStatusView> ArenaAircraftStatus;

    void Setup(const std::string& aircraftId, int64_t power, const AircraftBoothView& booth);
    void Enable(bool on);
    bool IsEnabled() const { return frame->Owner().ActiveSelf(); }
    /// While it attacks or is attacked; a clear colour ends it.
    void Highlight(Engine::Color color) { frame->SetColor(color); }
    const std::string& SlotId() const { return slotId; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::RawImage> picture;
    Engine::Ref<Engine::Image> frame;
    std::string slotId;
    /// Looks to the left.
    bool mirrored = false;
};

class ArenaMatchView final : public RegularView {
public:
    Engine::Event<> OnPresentationFinished;

    Engine::Ref<Engine::Button> skipButton;
    Engine::Ref<Engine::Text> timerText;
    std::vector<Engine::Ref<ArenaSquadSlotView>> slotsA, slotsB;

    void SetupArenaPlayerProfiles(const ArenaPlayerEntry& entryA, const ArenaPlayerEntry& entryB);
    /// A small squad takes the room of a full one.
    void FillWithSlots();
    /// Both players against each other, then the fight.
    void ShowPresentation();
    FloatingDamage& AddFloatingDamage(ArenaSquadSlotView& slot);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<ArenaPlayerProfile> battleProfileA, battleProfileB, presentationProfileA, presentationProfileB;
    Engine::Ref<Engine::Entity> decorationA, decorationB;
    Engine::Ref<Engine::CanvasGroup> presentationGroup, battleGroup;
    Engine::Ref<FloatingDamage> floatingDamageTemplate;
    /// rotationSpeed is that of the decoration, in seconds for a turn.
    float transitionDuration = 0.5f, showDuration = 3, rotationSpeed = 14;
};

}  // namespace Stratolance
