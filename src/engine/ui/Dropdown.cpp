/*
 * Shows the chosen option on a control and lets the player pick another from a list that exists
 * only while it is open. A click opens the list on a menu layer of its own, with a button for each
 * option. Pressing a row closes the list and passes its index to SetValue, which notifies
 * listeners only if the value really changes. Open stores the layer and its subscriptions in two
 * members, and Close empties both.
 */
#include <cmath>

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MenuLayer.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/Style.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Dropdown> registered;

constexpr float ListGap = 8, ListEdge = 8;

/// Returns the height of the list. If not all rows fit, the list ends in the middle of a row to show that it can be
/// scrolled.
float ListHeight(size_t rows, float rowHeight, float room) {
    const float whole = float(rows) * rowHeight + 2 * ListEdge;
    if (whole <= room) return whole;
    // Rounds down to a whole number of rows plus a half. With 10 rows of 60 and room for 400, 384
    // / 60 = 6.4 rows would fit, so 5.5 are shown and the height is 346. At least 1.5 rows are
    // shown, even if that exceeds the room.
    const float shown = std::floor((room - 2 * ListEdge) / rowHeight - 0.5f) + 0.5f;
    return std::max(shown, 1.5f) * rowHeight + 2 * ListEdge;
}
}  // namespace

void Dropdown::SetOptions(std::vector<Option> value) {
    options = std::move(value);
    // The rows of an open list hold indices into the old options, so the list can't stay open.
    Close();
    // Keeps the index rather than the chosen text: value 4 becomes 2 if only three options are
    // left, and listeners hear of it. Without options the value is 0.
    int last = std::max(int(options.size()) - 1, 0);
    SetValue(std::min(this->value, last));
    Show();
}
void Dropdown::SetOptions(const std::vector<std::string>& texts) {
    std::vector<Option> all;
    for (const std::string& text : texts) all.push_back({text, {}});
    SetOptions(std::move(all));
}

void Dropdown::SetValue(int chosen) {
    int before = value;
    SetValueWithoutNotice(chosen);
    // Compares after clamping, so an index out of range that ends up at the current value causes
    // no notice.
    if (value != before) OnValueChanged(value);
}
void Dropdown::SetValueWithoutNotice(int chosen) {
    value = Clamp(chosen, 0, std::max(int(options.size()) - 1, 0));
    Show();
}

void Dropdown::Show() {
    if (label) label->SetText(options.empty() ? std::string() : options[size_t(value)].text);
}

void Dropdown::MakeParts() {
    Control::MakeParts();
    if (!label) {
        const ControlStyle& look = Look();
        // The arrow is a square as high as the control without its padding, and the label ends
        // ListGap before it.
        float mark = look.size.y - look.padding.Vertical();
        label = &LabelPart("Label", Side::Left);
        label->GetRect().Fill(look.padding.left, 0, look.padding.right + mark + ListGap, 0);
        RectTransform& arrow = Part(Owner(), "Arrow", look.mark).GetRect();
        arrow.Dock(Side::Right, {mark, mark}, {look.padding.right, 0});
        if (ReadsFromRight(GetWorld())) {
            label->GetRect().Mirror();
            arrow.Mirror();
        }
    }
    Show();
}

void Dropdown::OnPointerClick(const PointerData&) {
    if (CanInteract()) IsOpen() ? Close() : Open();
}

void Dropdown::Open() {
    const Canvas* canvas = GetRect().GetCanvas();
    if (IsOpen() || options.empty() || !canvas) return;
    MenuLayer& menu = MenuLayer::Create("Options", *canvas);
    openList += menu.OnLeave.Subscribe([this] { Close(); });
    Entity& layer = menu.Owner();
    list = &layer;

    float rowHeight = Style::Of(GetWorld()).Control("option").size.y;
    Rect area = RectTransform::Of(layer).LocalRect();
    auto corners = GetRect().WorldCorners();
    // Converts two opposite corners of the control to the layer's coordinates, in which `area` is
    // measured.
    Vector3 low = layer.InverseTransformPoint(corners[0]), high = layer.InverseTransformPoint(corners[2]);
    float roomBelow = low.y - area.y - 2 * ListGap, roomAbove = area.Top() - high.y - 2 * ListGap;
    float height = ListHeight(options.size(), rowHeight, std::max(roomBelow, roomAbove));
    // The height is based on the larger room, but the list opens below whenever it fits there.
    bool below = height <= roomBelow;
    float bottom = below ? low.y - ListGap - height : high.y + ListGap;

    Entity& panel = Entity::Create("Panel", &layer);
    panel.Add<Image>().SetPicture("list");
    RectTransform::Of(panel).Dock(Side::BottomLeft, {high.x - low.x, height}, {low.x - area.x, bottom - area.y});
    auto& scroll = Entity::Create("List", &panel).Add<ScrollArea>();
    RectTransform::Of(scroll.Owner()).Fill(ListEdge);
    auto& column = scroll.Content()->Owner().Add<VerticalLayout>();
    column.expandWidth = column.fitHeight = true;
    for (int i = 0; i < int(options.size()); ++i) {
        Button& row = Entity::Create(options[size_t(i)].text, &column.Owner()).Add<Button>();
        row.SetStyle(i == value ? "option-selected" : "option");
        row.SetIcon(options[size_t(i)].picture);
        row.SetCaption(options[size_t(i)].text);
        if (row.Label()) row.Label()->SetAlign(ReadsFromRight(GetWorld()) ? Side::Right : Side::Left);
        openList += row.OnClick.Subscribe([this, i] {
            Close();
            SetValue(i);
        });
    }
    // The first option gives 1 and the last 0; the third of five gives 0.5. A single option would
    // divide by zero.
    scroll.SetVerticalPosition(1 - (options.size() > 1 ? float(value) / float(options.size() - 1) : 0));
}

void Dropdown::Close() {
    if (Entity* open = list.Get()) open->Destroy();
    // Hides the list at once in case the entity still exists after Destroy.
    if (list) list->SetActive(false);
    list = nullptr;
    openList.Clear();
}

void Dropdown::OnDisable() {
    Control::OnDisable();
    Close();
}

void Dropdown::Describe(Fields& fields) {
    Control::Describe(fields);
    fields("options", options)("value", value)("label", label);
}

}  // namespace Engine
