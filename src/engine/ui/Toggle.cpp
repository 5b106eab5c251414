/*
 * Runs an on/off switch with an optional box, mark and label, and lets the toggles of a group
 * switch each other off. Clicks and SetIsOn change the state through SetIsOnWithoutNotice, which
 * updates the parts and then clears the rest of the group. The toggle refers to its group and the
 * group lists its toggles; SetGroup keeps both sides in step.
 */
#include "engine/ui/Control.h"
#include "engine/ui/Style.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Toggle, ToggleGroup> registered;
constexpr float BoxSize = 48, BoxGap = 16;
}  // namespace

void Toggle::SetIsOn(bool value) {
    if (isOn == value) return;
    SetIsOnWithoutNotice(value);
    OnValueChanged(isOn);
}

void Toggle::SetIsOnWithoutNotice(bool value) {
    if (isOn == value) return;
    isOn = value;
    ShowState();
    if (!isOn || !group) return;
    // Loops over a copy, because the OnValueChanged handlers of the other toggles may change the
    // group's list.
    for (const Ref<Toggle>& other : std::vector(group->Toggles())) {
        if (other && other != this) other->SetIsOn(false);
    }
}

void Toggle::SetGroup(ToggleGroup* value) {
    // Also removes toggles that no longer exist.
    auto leaves = [this](const Ref<Toggle>& one) { return !one || one == this; };
    if (group) std::erase_if(group->toggles, leaves);
    group = value;
    if (!group) return;
    // The new group may already list this toggle, for example when OnCreate passes the current
    // group, so this prevents a second entry.
    std::erase_if(group->toggles, leaves);
    group->toggles.push_back(this);
}

void Toggle::OnPointerClick(const PointerData&) {
    if (!CanInteract()) return;
    // In a group without allowSwitchOff, clicking the toggle that is on does nothing, so a click
    // can't leave the group without a choice.
    if (isOn && group && !group->allowSwitchOff) return;
    SetIsOn(!isOn);
}

const std::string& Toggle::Caption() const {
    return label ? label->GetText() : caption;
}

void Toggle::SetCaption(std::string value) {
    caption = std::move(value);
    // MakeParts creates a label only for a caption that isn't empty, so the caption must be stored
    // first.
    if (!label) MakeParts();
    if (label) label->SetText(caption);
}

void Toggle::MakeParts() {
    Control::MakeParts();
    const ControlStyle& look = Look();
    bool boxed = !look.mark.empty();
    const bool mirrored = ReadsFromRight(GetWorld());
    if (boxed && !mark) {
        // The whole widget reacts to touches, but only the box is visible.
        background->SetColor(Color::Clear);
        box = &Part(Owner(), "Box", look.normal);
        box->GetRect().Dock(mirrored ? Side::Right : Side::Left, {BoxSize, BoxSize});
        mark = &Part(box->Owner(), "Mark", look.mark);
        mark->GetRect().Fill(6);
    } else if (!boxed && box) {
        box->Owner().Destroy();
        box->Owner().SetActive(false);
        box = nullptr;
        mark = nullptr;
        background->SetColor(Color::White);
    }
    if (!label && !caption.empty()) {
        label = &LabelPart("Label", Side::Center);
        label->SetText(caption);
    }
    if (label) {
        const Edges& edges = look.padding;
        label->SetAlign(!box ? Side::Center : mirrored ? Side::Right : Side::Left);
        // Beside a box, the text starts at 48 + 16 = 64 instead of at the style's padding.
        label->GetRect().Fill(box ? BoxSize + BoxGap : edges.left, edges.top, edges.right, edges.bottom);
        if (mirrored) label->GetRect().Mirror();
    }
    Resized();
    ShowState();
}

float Toggle::PreferredWidth() {
    const ControlStyle& look = Look();
    float text = label ? label->PreferredWidth() : 0;
    // A text of width 100 gives 48 + 16 + 100 = 164. Without text the gap is dropped too, which
    // leaves 48.
    if (box) return BoxSize + (text > 0 ? BoxGap + text : 0);
    return std::max(look.size.x, text + look.padding.Horizontal());
}

void Toggle::ShowState() {
    if (!IsActiveAndEnabled()) return;
    if (box)
        ShowShape(*box);
    else
        Control::ShowState();
    if (mark) mark->SetEnabled(isOn);
    if (label) Shade(*label, ContentShade());
}

void Toggle::Describe(Fields& fields) {
    Control::Describe(fields);
    fields("isOn", isOn)("caption", caption)("group", group)("label", label)("mark", mark)("box", box);
}

void Toggle::OnCreate() {
    Control::OnCreate();
    SetGroup(group.Get());
}

Toggle* ToggleGroup::Active() const {
    for (const Ref<Toggle>& toggle : toggles) {
        if (toggle && toggle->IsOn()) return toggle.Get();
    }
    return nullptr;
}

}  // namespace Engine
