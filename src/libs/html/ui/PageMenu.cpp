/*
 * Collects items and dividers and builds them as a column of buttons on a menu layer of their own.
 * Show reads the lists once, so they must be filled before it. A click on a row, leaving the layer
 * and destroying the menu all end in Close.
 */
#include "libs/html/ui/PageMenu.h"

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MenuLayer.h"
#include "engine/ui/Style.h"
#include "libs/html/ui/PageView.h"

namespace Html {
namespace {

constexpr float MenuWidth = 460, DividerHeight = 10, Edge = 8;

}  // namespace

void PageMenu::AddItem(const std::string& text, bool enabled, std::function<void()> onClick) {
    items.push_back({text, enabled, std::move(onClick)});
}

void PageMenu::RemoveLastDivider() {
    if (!dividers.empty()) dividers.pop_back();
}

void PageMenu::Show(RControl& parent, RPoint location) {
    PageView& view = static_cast<PageView&>(parent);
    const Engine::Canvas* canvas = view.GetRect().GetCanvas();
    if (!canvas) return;
    Engine::MenuLayer& menu = Engine::MenuLayer::Create("PageMenu", *canvas);
    clicks += menu.OnLeave.Subscribe([this] { Close(); });
    layer = &menu.Owner();

    const float rowHeight = Engine::Style::Current().Control("option").size.y;
    const float height = float(items.size()) * rowHeight + float(dividers.size()) * DividerHeight + 2 * Edge;
    const Engine::RectTransform& whole = Engine::RectTransform::Of(*layer);
    const Engine::Rect area = whole.LocalRect();
    const Engine::Vector2 corner = whole.FromScreen(view.ToScreen(location));
    Engine::Entity& panel = Engine::Entity::Create("Panel", layer.Get());
    panel.Add<Engine::Image>().SetPicture("list");
    // The panel hangs below the click, hence the subtracted height, and is pushed back inside the
    // layer. In a layer 1000 wide, a click at 800 puts it at 1000 - 460 = 540. The inner max keeps
    // the upper limit from falling below zero when the menu is larger than the layer.
    Engine::RectTransform::Of(panel).Dock(
        Engine::Side::BottomLeft, {MenuWidth, height},
        {std::clamp(corner.x - area.x, 0.0f, std::max(area.width - MenuWidth, 0.0f)),
         std::clamp(corner.y - height - area.y, 0.0f, std::max(area.height - height, 0.0f))});

    float top = Edge;
    for (size_t i = 0; i < items.size(); ++i) {
        // A divider stored as 2 has two items before it, so it moves the row with index 2 and
        // those after it down by 10.
        top += float(std::ranges::count(dividers, i)) * DividerHeight;
        Engine::Button& row = Engine::Entity::Create(items[i].text, &panel).Add<Engine::Button>();
        row.SetStyle("option");
        row.SetCaption(items[i].text);
        if (row.Label()) row.Label()->SetAlign(Engine::Side::Left);
        row.SetInteractable(items[i].enabled);
        row.GetRect().Dock(Engine::Side::Top, {MenuWidth - 2 * Edge, rowHeight}, {0, top});
        top += rowHeight;
        clicks += row.OnClick.Subscribe([this, i] {
            const auto action = items[i].onClick;  // a copy, because the action may destroy this menu
            Close();
            action();
        });
    }
}

void PageMenu::Close() {
    // The layer is null before Show and after the first Close, so repeated calls do nothing.
    if (!layer) return;
    layer->SetActive(false);
    layer->Destroy();
    layer = nullptr;
    clicks.Clear();
}

}  // namespace Html
