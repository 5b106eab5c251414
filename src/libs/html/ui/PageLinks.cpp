/*
 * Covers a page's links with controls, using the rectangles from the last layout, so they must be
 * made anew after each layout. PageView does this and moves their common parent along when the
 * page scrolls.
 */
#include "libs/html/ui/PageLinks.h"

#include <algorithm>

#include "engine/ui/Image.h"

namespace Html {

static const Engine::RegisterComponents<PageLink> registeredLink;

void PageLink::MakeParts() {
    Control::MakeParts();
    background->SetColor(Engine::Color::Clear);
}

Engine::Entity& PageLink::CreateAll(PageView& view) {
    constexpr size_t Most = 200;
    Engine::Entity& all = Engine::Entity::Create("Links", &view.Owner());
    Engine::RectTransform::Of(all).Dock(Engine::Side::TopLeft, {});
    std::vector<LinkElementData> links = view.Container().GetLinks();
    // The limit is applied before links without address or area are skipped, so those count
    // towards the 200 as well.
    links.resize(std::min(links.size(), Most));
    for (const LinkElementData& link : links) {
        if (link.href.empty() || link.rectangle.IsEmpty()) continue;
        Engine::Entity& entity = Engine::Entity::Create("Link", &all);
        const Engine::Vector2 corner{float(link.rectangle.x), float(link.rectangle.y)};
        const Engine::Vector2 size{float(link.rectangle.width), float(link.rectangle.height)};
        Engine::RectTransform::Of(entity).Dock(Engine::Side::TopLeft, size * PageView::Unit, corner * PageView::Unit);
        entity.Add<PageLink>();
    }
    return all;
}

}  // namespace Html
