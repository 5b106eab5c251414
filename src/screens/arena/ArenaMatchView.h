#pragma once

#include "screens/arena/ArenaPlayerRows.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class AircraftBoothView;

/// Text that rises from an aircraft and fades: the damage of a hit, or that the attack missed.
class FloatingDamage final : public Engine::Component {
public:
    void SetText(const std::string& value, Engine::Color color);
    /// Plays the animation, then destroys the widget.
    void AnimateText();
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> text;
    float moveDistance = 90, duration = 0.8f, scaleAmount = 1.2f;
};

/// Shows an aircraft's name, power and health, and how soon it attacks next.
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

/// Shows one slot of a squad during a fight: the aircraft, which an AircraftBoothView renders to a texture, and its
/// status.
class ArenaSquadSlotView final : public Engine::Component {
public:
    Engine::Ref<ArenaAircraftStatusView> ArenaAircraftStatus;

    void Setup(const std::string& aircraftId, int64_t power, const AircraftBoothView& booth);
    void Enable(bool on);
    bool IsEnabled() const { return frame->Owner().ActiveSelf(); }
    /// Frames the aircraft while it attacks or is attacked. Color::Clear removes the frame.
    void Highlight(Engine::Color color) { frame->SetColor(color); }
    const std::string& SlotId() const { return slotId; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::RawImage> picture;
    Engine::Ref<Engine::Image> frame;
    std::string slotId;
    /// True if the picture is flipped, so that the aircraft faces left.
    bool mirrored = false;
};

class ArenaMatchView final : public RegularView {
public:
    Engine::Event<> OnPresentationFinished;

    Engine::Ref<Engine::Button> skipButton;
    Engine::Ref<Engine::Text> timerText;
    std::vector<Engine::Ref<ArenaSquadSlotView>> slotsA, slotsB;

    void SetupArenaPlayerProfiles(const ArenaPlayerEntry& entryA, const ArenaPlayerEntry& entryB);
    /// Scales and centres the squads' used slots, so that a small squad fills the space of a full one. Call it after
    /// all slots are set up.
    void FillWithSlots();
    /// Introduces both players, then fades to the fight and raises OnPresentationFinished.
    void ShowPresentation();
    FloatingDamage& AddFloatingDamage(ArenaSquadSlotView& slot);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<ArenaPlayerProfile> battleProfileA, battleProfileB;
    Engine::Ref<ArenaPresentationProfile> presentationProfileA, presentationProfileB;
    Engine::Ref<Engine::Entity> decorationA, decorationB;
    Engine::Ref<Engine::CanvasGroup> presentationGroup, battleGroup;
    Engine::Ref<FloatingDamage> floatingDamageTemplate;
    /// Durations in seconds. rotationSpeed is the time in which the decoration turns once.
    float transitionDuration = 0.5f, showDuration = 3, rotationSpeed = 14;
};

}  // namespace Stratolance
