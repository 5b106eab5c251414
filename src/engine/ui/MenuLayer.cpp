/*
 * Builds a transparent layer with its own canvas above the rest of the interface. Clicks that
 * reach the layer and the back key both raise OnLeave; closing is left to its subscribers.
 */
#include "engine/ui/MenuLayer.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<MenuLayer> registered;

/// Above all screens and popups.
constexpr int MenuOrder = 30000;
}  // namespace

MenuLayer& MenuLayer::Create(const char* name, const Canvas& canvas) {
    Entity& entity = Entity::Create(name, &canvas.Outermost().Owner());
    RectTransform::Of(entity).Fill();
    Canvas& own = entity.Add<Canvas>();
    own.SetOverridesSorting(true);
    own.SetSortingOrder(MenuOrder);
    entity.Add<Image>().SetColor(Color::Clear);
    MenuLayer& layer = entity.Add<MenuLayer>();
    layer.click = entity.Add<PointerTrigger>().OnClick.Subscribe([&layer](const PointerData&) { layer.OnLeave(); });
    InterfaceInput::Of(entity.GetWorld()).Select(&entity);
    return layer;
}

void MenuLayer::OnFrame() {
    // Takes the selection back each frame, since InterfaceInput passes keys to the selected entity
    // and OnKey would otherwise miss the back key.
    InterfaceInput::Of(GetWorld()).Select(&Owner());
}

bool MenuLayer::OnKey(const KeyEvent& key) {
    if (key.key != KeyEvent::Key::Back) return false;
    OnLeave();
    return true;
}

}  // namespace Engine
