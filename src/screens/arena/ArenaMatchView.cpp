/*
 * Draws the arena fight: the introduction of both players, the squads' slots with their health and
 * attack bars, and the texts that float up after a hit or a miss. The controller sets up the used
 * slots first, then calls FillWithSlots to fit them into their space, then ShowPresentation, whose
 * end raises OnPresentationFinished. During the fight it updates the slots' status directly and
 * adds a floating text for each attack. The views make no decisions about the fight.
 */
#include "screens/arena/ArenaMatchView.h"

#include <algorithm>

#include "engine/ui/RectTransform.h"
#include "engine/ui/Tween.h"
#include "libs/localization/LocalizationManager.h"
#include "screens/arena/ArenaLocalizer.h"
#include "screens/hangar/scene/AircraftBooths.h"

namespace Stratolance {

const Engine::RegisterComponents<FloatingDamage, ArenaAircraftStatusView, ArenaSquadSlotView, ArenaMatchView>
    registered;

// FloatingDamage

void FloatingDamage::Describe(Engine::Fields& fields) {
    fields("text", text)("moveDistance", moveDistance)("duration", duration)("scaleAmount", scaleAmount);
}

void FloatingDamage::SetText(const std::string& value, Engine::Color color) {
    text->SetText(value);
    text->SetColor(color);
}

void FloatingDamage::AnimateText() {
    Owner().SetActive(true);
    Owner().SetLocalScale(Engine::Vector3::One * scaleAmount);
    // Shrinks from scaleAmount to normal size in the first half of the time, while the rise and
    // the fade last for all of it.
    Engine::Scale(Owner(), 1, duration * 0.5f).SetEase(Engine::Ease::OutBack);
    auto& place = Engine::RectTransform::Of(Owner());
    Engine::MoveAnchoredY(place, place.AnchoredPosition().y + moveDistance, duration).SetEase(Engine::Ease::OutQuad);
    // Destroys the entity after the fade, so references to this widget must not be kept beyond the
    // animation.
    Engine::Fade(*text, 0, duration).OnComplete([this] { Owner().Destroy(); });
}

// ArenaAircraftStatusView

void ArenaAircraftStatusView::Describe(Engine::Fields& fields) {
    fields("nameText", nameText)("powerText", powerText)("healthFill", healthFill)("attackFill", attackFill);
}

void ArenaAircraftStatusView::Setup(const std::string& name, const std::string& power) {
    Owner().SetActive(true);
    nameText->SetText(name);
    powerText->SetText(power);
    // A fighter starts with full health and an empty attack bar.
    UpdateDisplayedHealth(1);
    UpdateAttackTime(0);
}

// ArenaSquadSlotView

void ArenaSquadSlotView::Describe(Engine::Fields& fields) {
    fields("ArenaAircraftStatus", ArenaAircraftStatus)("picture", picture)("frame", frame);
    fields("slotId", slotId)("mirrored", mirrored);
}

void ArenaSquadSlotView::Setup(const std::string& aircraftId, int64_t power, const AircraftBoothView& booth) {
    Highlight(Engine::Color::Clear);
    picture->SetTexture(booth.BoothRenderTexture());
    // Starts at the right edge with a negative width, so the texture is read from right to left.
    if (mirrored) picture->SetUvRect({1, 0, -1, 1});
    ArenaAircraftStatus->Setup(Dravo::LocalizationManager::GetLocalizedString("aircraftName_" + aircraftId),
                               ArenaLocalizer::FormatPower(power));
    Enable(true);
}

void ArenaSquadSlotView::Enable(bool on) {
    // Switches the children and not the slot's own entity. A floating damage text, which is also a
    // child of the slot, therefore stays visible after the aircraft is gone. IsEnabled reads the
    // state of the frame, so the three must change together.
    frame->Owner().SetActive(on);
    picture->Owner().SetActive(on);
    ArenaAircraftStatus->Owner().SetActive(on);
}

// ArenaMatchView

void ArenaMatchView::Describe(Engine::Fields& fields) {
    fields("skipButton", skipButton)("timerText", timerText)("slotsA", slotsA)("slotsB", slotsB);
    fields("battleProfileA", battleProfileA)("battleProfileB", battleProfileB);
    fields("presentationProfileA", presentationProfileA)("presentationProfileB", presentationProfileB);
    fields("decorationA", decorationA)("decorationB", decorationB);
    fields("presentationGroup", presentationGroup)("battleGroup", battleGroup);
    fields("floatingDamageTemplate", floatingDamageTemplate)("transitionDuration", transitionDuration);
    fields("showDuration", showDuration)("rotationSpeed", rotationSpeed);
}

void ArenaMatchView::SetupArenaPlayerProfiles(const ArenaPlayerEntry& entryA, const ArenaPlayerEntry& entryB) {
    battleProfileA->SetupWithNoSquadPower(entryA);
    battleProfileB->SetupWithNoSquadPower(entryB);
    presentationProfileA->Setup(entryA, 0);
    presentationProfileB->Setup(entryB, 0);
}

void ArenaMatchView::FillWithSlots() {
    constexpr float Largest = 2.1f;
    for (const auto* slots : {&slotsA, &slotsB}) {
        // Scales the parent of the first slot, so all slots of a side are expected to share that
        // parent.
        Engine::RectTransform* group =
            slots->empty() ? nullptr : Engine::RectTransform::Of(slots->front()->Owner()).ParentRect();
        if (!group) continue;
        // Starts inside out, so that the first used slot sets all four edges.
        Engine::Vector2 from{1e9f, 1e9f}, to{-1e9f, -1e9f};
        for (const auto& slot : *slots) {
            if (!slot->IsEnabled()) continue;
            const auto& place = Engine::RectTransform::Of(slot->Owner());
            const Engine::Vector3 at = slot->Owner().LocalPosition();
            const Engine::Rect area = place.LocalRect();
            from = {std::min(from.x, at.x + area.x), std::min(from.y, at.y + area.y)};
            to = {std::max(to.x, at.x + area.Right()), std::max(to.y, at.y + area.Top())};
        }
        // Without used slots the box is still inside out and the group is left alone. This also
        // keeps the divisions below from dividing by zero.
        if (to.x <= from.x || to.y <= from.y) continue;
        const Engine::Rect all = group->LocalRect();
        // Takes the tighter of both directions, up to Largest. Slots covering 400 by 400 in an
        // area of 800 by 600 allow 2 and 1.5, so the scale is 1.5.
        const float scale = std::min({all.width / (to.x - from.x), all.height / (to.y - from.y), Largest});
        group->Owner().SetLocalScale(Engine::Vector3::One * scale);
        // Scaling moves the centre of the slots too: a centre at x = 100 lies at 150 after a scale
        // of 1.5, so the group moves by -150 if its own centre is 0. The move is added to the
        // current position, so a second call with the same slots would move the group again.
        group->SetAnchoredPosition(group->AnchoredPosition() + all.Center() - (from + to) * 0.5f * scale);
    }
}

void ArenaMatchView::ShowPresentation() {
    using Engine::Ease;
    presentationGroup->SetAlpha(0);
    battleGroup->SetAlpha(0);
    const float turn = 360;
    for (auto& [decoration, angle] : {std::pair(decorationA.Get(), turn), std::pair(decorationB.Get(), -turn)}) {
        // The two decorations turn in opposite directions, and -1 repeats the turn without end.
        Engine::Turn(*decoration, {0, 0, angle}, rotationSpeed).SetEase(Ease::Linear).SetLoops(-1);
    }
    Engine::Fade(*presentationGroup, 1, transitionDuration).SetEase(Ease::InOutQuad);
    // Runs beside the fade-in above, so the wait includes it. With the default durations the wait
    // is 0.125 + 3 = 3.125 seconds, then both groups cross-fade for 0.5 seconds and the event
    // follows.
    Engine::Sequence()
        .Wait(transitionDuration * 0.25f + showDuration)
        .Append(Engine::Fade(*battleGroup, 1, transitionDuration).SetEase(Ease::InOutQuad))
        .Join(Engine::Fade(*presentationGroup, 0, transitionDuration).SetEase(Ease::InQuad))
        .Call([this] { OnPresentationFinished(); })
        .SetTarget(*this);
}

FloatingDamage& ArenaMatchView::AddFloatingDamage(ArenaSquadSlotView& slot) {
    Engine::Entity& copy = floatingDamageTemplate->Owner().Clone(&slot.Owner());
    // Stays hidden until AnimateText activates it, so the caller can set the text first.
    copy.SetActive(false);
    return *copy.Get<FloatingDamage>();
}

}  // namespace Stratolance
