/*
 * Turns pointer events, the control's own switch and the groups above it into a look and, for
 * buttons, into clicks. OnCreate registers the control with its RectTransform and calls the
 * virtual MakeParts, so a Button also gets its label and icon. Pointer events and setters then
 * call the virtual ShowState, which picks a shape and a tint from the control style. Two questions
 * are kept apart: LooksUsable decides the look, while CanInteract also respects holds and decides
 * whether a click counts.
 */
#include "engine/ui/Control.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Style.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Button> registered;

/// Tints for states that have no shape of their own in the control style.
constexpr Color PressedShade{0.8f, 0.8f, 0.8f, 1}, DisabledShade{0.75f, 0.75f, 0.75f, 0.5f};
constexpr float IconGap = 12;
}  // namespace

RectTransform& Control::GetRect() const {
    return RectTransform::Of(Owner());
}

bool Control::CanInteract() const {
    if (!LooksUsable()) return false;
    // Goes all the way up, without stopping at a group that ignores its parents as LooksUsable
    // does, so a hold further up still blocks the control.
    for (const Entity* at = &Owner(); at; at = at->Parent()) {
        const RectTransform* rect = RectTransform::Find(*at);
        if (rect && rect->group && rect->group->IsHeld()) return false;
    }
    return true;
}

bool Control::LooksUsable() const {
    if (!interactable || !IsActiveAndEnabled()) return false;
    for (const Entity* at = &Owner(); at; at = at->Parent()) {
        const RectTransform* rect = RectTransform::Find(*at);
        if (!rect || !rect->group) continue;
        // Tested before IgnoresParentGroups, so a group that ignores its parents can still disable
        // its own controls. Disabled groups don't count, because they clear the group pointer.
        if (!rect->group->Interactable()) return false;
        if (rect->group->IgnoresParentGroups()) break;
    }
    return true;
}

void Control::SetInteractable(bool value) {
    if (interactable == value) return;
    interactable = value;
    ShowState();
}

void Control::Resized() {
    GetRect().AskForRoom();
}

const ControlStyle& Control::Look() const {
    return Style::Of(GetWorld()).Control(style);
}

void Control::SetStyle(std::string name) {
    if (style == name) return;
    // Looked up before the name changes, because the old look tells which parts came from the
    // style. Customised pictures and texts don't match it and stay.
    const ControlStyle& before = Look();
    // An empty picture makes ShowShape fill in the new style's shape. Left in place, the old shape
    // could match no name in the new style and be taken for a custom picture.
    if (background && IsShapeOf(before, background->GetPicture())) background->SetPicture({});
    style = std::move(name);
    if (label && IsTextOf(before, *label)) label->SetStyle(Look().text);
    if (background) MakeParts();
    ShowState();
    Resized();
}

// Parts

void Control::MakeParts() {
    if (!background) background = &Owner().GetOrAdd<Image>();
}

Image& Control::Part(Entity& parent, const char* name, const Sprite& picture) {
    // A child that already has this name is reused with its own picture, so a layout can bring its
    // own parts.
    Entity* there = parent.Find(name);
    Image& image = (there ? *there : Entity::Create(name, &parent)).GetOrAdd<Image>();
    if (!image.GetPicture()) image.SetPicture(picture);
    image.SetRaycastTarget(false);
    return image;
}

Text& Control::LabelPart(const char* name, Side align) {
    const ControlStyle& look = Look();
    Text& text = Entity::Create(name, &Owner()).Add<Text>();
    text.SetRaycastTarget(false);
    text.SetStyle(look.text);
    text.SetAlign(ReadsFromRight(GetWorld()) ? Mirrored(align) : align);
    text.SetWraps(false);
    text.GetRect().Fill(look.padding.left, look.padding.top, look.padding.right, look.padding.bottom);
    return text;
}

// States

bool Control::IsTextOf(const ControlStyle& look, const Text& text) {
    // The disabled style counts too, because Button::ShowState switches between both. Without it,
    // a text switched to the disabled style would not be recognised and could not switch back.
    return text.StyleName() == look.text || text.StyleName() == look.disabledText;
}

bool Control::IsShapeOf(const ControlStyle& look, const Sprite& picture) {
    // A picture with a texture is custom, even if its name equals that of a shape.
    if (picture.GetTexture()) return false;
    const std::string& name = picture.Name();
    return name == look.normal || name == look.highlighted || name == look.pressed || name == look.disabled ||
           name == look.selected;
}

/// A custom picture stays, and only its tint shows the state.
void Control::ShowShape(Image& image) {
    const ControlStyle& look = Look();
    // A press counts only if the control can interact, so in a held group it keeps its usable look
    // but doesn't appear pressed.
    bool usable = LooksUsable(), down = pressed && CanInteract();
    const std::string* shape = &look.normal;
    if (ShowsSelected() && !look.selected.empty()) shape = &look.selected;
    Color shade = usable ? down ? PressedShade : Color::White : DisabledShade;
    if (!image.GetPicture() || IsShapeOf(look, image.GetPicture())) {
        const std::string& own = !usable ? look.disabled : down ? look.pressed : hovered ? look.highlighted : *shape;
        // A selected control keeps its look while the mouse hovers over it.
        if (!own.empty() && (!usable || down || shape == &look.normal)) {
            shape = &own;
            shade = Color::White;
        }
        image.SetPicture(*shape);
    }
    Shade(image, shade);
}

void Control::Shade(Graphic& graphic, Color shade) {
    if (graphic.shade == shade) return;
    graphic.shade = shade;
    InterfaceTree::Of(graphic.GetWorld()).LookChanged();
}

Color Control::ContentShade() const {
    return LooksUsable() ? Color::White : Color::White.WithAlpha(0.65f);
}

void Control::ShowState() {
    // An inactive control would be drawn as disabled, so it is left alone until OnEnable shows its
    // state again.
    if (background && IsActiveAndEnabled()) ShowShape(*background);
}

float Control::PreferredWidth() {
    return Look().size.x;
}
float Control::PreferredHeight(float) {
    return Look().size.y;
}

void Control::Describe(Fields& fields) {
    fields("style", style)("interactable", interactable)("background", background);
}

void Control::OnCreate() {
    GetRect().control = this;
    MakeParts();
}
void Control::OnDestroy() {
    GetRect().control = nullptr;
}
void Control::OnEnable() {
    Resized();
    ShowState();
}
void Control::OnDisable() {
    // Without this, a control disabled during a press could still look pressed when it is enabled
    // again.
    pressed = hovered = false;
}

void Control::OnPointerEnter(const PointerData&) {
    hovered = true;
    ShowState();
}
void Control::OnPointerExit(const PointerData&) {
    hovered = false;
    ShowState();
}
void Control::OnPointerDown(const PointerData&) {
    pressed = true;
    ShowState();
}
void Control::OnPointerUp(const PointerData&) {
    pressed = false;
    ShowState();
}

// Buttons

void Button::Click() {
    if (CanInteract()) OnClick();
}
void Button::OnPointerClick(const PointerData&) {
    Click();
}

const std::string& Button::Caption() const {
    return label ? label->GetText() : caption;
}

void Button::SetCaption(std::string value) {
    // The label gets its text before the value is moved away. Without a label, PlaceParts creates
    // one from the stored caption, unless that is empty.
    if (label) label->SetText(value);
    caption = std::move(value);
    PlaceParts();
}

void Button::SetIcon(Sprite value) {
    icon = std::move(value);
    PlaceParts();
}

void Button::MakeParts() {
    Control::MakeParts();
    if (!label) label = Owner().GetInChildren<Text>(true);
    PlaceParts();
}

/// Puts the icon in front of the caption or, without a caption, in the middle.
void Button::PlaceParts() {
    if (!label && !caption.empty()) {
        label = &LabelPart("Label", Side::Center);
        label->SetText(caption);
    }
    if (icon && !iconImage) {
        iconImage = &Part(Owner(), "Icon", icon);
        iconImage->SetFit(Image::Fit::Inside);
    }
    if (iconImage) {
        const ControlStyle& look = Look();
        const Edges& edges = look.padding;
        iconImage->SetPicture(icon);
        iconImage->Owner().SetActive(bool(icon));
        // With a height of 80 and a padding of 10 above and below, the icon is 60 wide. With 20 on
        // the left, the label then starts at 20 + 60 + 12 = 92. Without an icon the size is 0 and
        // the label goes back to the plain padding.
        float size = icon ? look.size.y - edges.Vertical() : 0;
        if (Caption().empty()) {
            iconImage->GetRect().Fill(edges.top);
        } else {
            iconImage->GetRect().Dock(Side::Left, {size, size}, {edges.left, 0});
            // The label exists here: a caption that isn't empty comes from the label itself or has
            // just created one above.
            label->GetRect().Fill(edges.left + (icon ? size + IconGap : 0), edges.top, edges.right, edges.bottom);
            if (ReadsFromRight(GetWorld())) {
                iconImage->GetRect().Mirror();
                label->GetRect().Mirror();
            }
        }
    }
    Resized();
    ShowState();
}

float Button::PreferredWidth() {
    const ControlStyle& look = Look();
    float iconSize = look.size.y - look.padding.Vertical();
    // A button with only an icon is square, as wide as the style is high.
    if (Caption().empty()) return icon ? look.size.y : look.size.x;
    // The style's width is a minimum. With a width of 200, 40 of horizontal padding, a label of
    // 150 and an icon of 60 plus its gap, the result is max(200, 262) = 262.
    return std::max(look.size.x, look.padding.Horizontal() + label->PreferredWidth() + (icon ? iconSize + IconGap : 0));
}

void Button::ShowState() {
    Control::ShowState();
    if (const ControlStyle& look = Look(); !look.disabledText.empty()) {
        // Includes texts beside the label, such as a price.
        for (Text* text : Owner().GetAllInChildren<Text>(true)) {
            if (IsTextOf(look, *text)) text->SetStyle(LooksUsable() ? look.text : look.disabledText);
        }
    }
    if (label) Shade(*label, ContentShade());
    if (iconImage) Shade(*iconImage, ContentShade());
}

void Button::Describe(Fields& fields) {
    Control::Describe(fields);
    fields("caption", caption)("icon", icon)("label", label)("iconImage", iconImage);
}

void ToggleGroup::Describe(Fields& fields) {
    fields("allowSwitchOff", allowSwitchOff);
}
void Dropdown::Option::Describe(Fields& fields) {
    fields("text", text)("picture", picture);
}

}  // namespace Engine
