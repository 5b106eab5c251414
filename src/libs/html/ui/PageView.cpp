/*
 * Connects an HTML container to the UI: input goes in as positions in the page's pixels, and
 * painting comes out through PageGraphics. Requests for layout only set a flag; OnLateFrame does
 * the work and also passes the scroll area's position on to the container and the link controls,
 * whatever moved it. Views must come from Create, because SetPage and scrolling use the scroll
 * area without a check.
 */
#include "libs/html/ui/PageView.h"

#include <limits>

#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Screen.h"
#include "libs/html/ui/PageGraphics.h"
#include "libs/html/ui/PageLinks.h"

namespace Html {
namespace {

const Engine::RegisterComponents<PageView> registered;

RSize ScreenInPixels() {
    const Engine::Vector2 size = Engine::Screen::Current().Size();
    return {size.x / PageView::Unit, size.y / PageView::Unit};
}

}  // namespace

/// Returns the colour that fills the view behind the page: the page's own background, or white if its text is dark.
/// Null if nothing should be drawn.
static std::optional<RColor> PaperOf(CssBox& root) {
    constexpr int Opaque = 255;
    CssBox* text = &root;
    // Goes from the root to html and then to body. If one is missing, the box found so far is
    // examined again. A clear html around an opaque blue body gives blue.
    for (const char* name : {"html", "body"}) {
        const auto inner = std::ranges::find(text->Boxes(), name, [](auto& box) { return box->TagName(); });
        if (inner != text->Boxes().end()) text = inner->get();
        const RColor behind = text->ActualBackgroundColor();
        if (behind.A() == Opaque) return behind;
        // A translucent colour or an image also counts as a background of the page's own, so no
        // colour is put beneath it.
        if (behind.A() > 0 || text->BackgroundImage() != "none") return std::nullopt;
    }
    // Bright text would be unreadable on white, so it gets no paper.
    if (text->ActualColor().IsBright()) return std::nullopt;
    return RColor::White;
}

PageView::PageView() : adapter(ScreenInPixels()), container(adapter) {
    container.Refresh.Add([this](bool layout) {
        // Combined with the old value, so that a refresh without layout doesn't cancel an earlier
        // request for one.
        layoutWanted |= layout;
        Redraw();
    });
    container.ScrollChange.Add([this](RPoint place) { ScrollTo(place); });
    container.RenderError.Add([](HtmlRenderErrorType, const std::string& message) {
        Engine::Log(Engine::LogLevel::Warning, "[WebPage] " + Engine::ValidUtf8(message));
    });
    keys = Engine::InterfaceInput::Current().OnUnusedKey.Subscribe([this](auto& key) { HandleKey(key.key); });
}
PageView::~PageView() = default;

PageView& PageView::Create(Engine::Entity& host) {
    Engine::Entity& entity = Engine::Entity::Create("Page", &host);
    Engine::RectTransform::Of(entity).Fill();
    Engine::ScrollArea& area = entity.Add<Engine::ScrollArea>();
    Engine::Entity& window = Engine::Entity::Create("View", &area.Viewport().Owner());
    Engine::RectTransform::Of(window).Fill();
    PageView& view = window.Add<PageView>();
    view.area = &area;
    return view;
}

void PageView::SetPage(std::unique_ptr<CssBox> root, std::shared_ptr<const CssData> styles) {
    container.SetPage(std::move(root), std::move(styles));
    paper = PaperOf(*container.Root());
    layoutWanted = true;
    ScrollTo({});
}

void PageView::ScrollTo(RPoint place) {
    area->StopMovement();
    // Moving the content up shows what is further down: place.y = 300 gives a position of 600,
    // which OnLateFrame turns into a scroll offset of -300.
    area->Content()->SetAnchoredPosition({0, float(place.y) * Unit});
}

// Frames

void PageView::LayOut() {
    // Cleared before the work starts, so that a layout requested while this one runs is done in a
    // later frame.
    layoutWanted = false;
    laidOutFor = GetRect().Size();
    const RSize room = VisibleSize();
    container.SetMaxSize(room);
    container.SetPageSize({room.width, std::numeric_limits<double>::infinity()});  // a screen has no page breaks
    container.PerformLayout();
    const RSize size = container.ActualSize();
    // Up to one pixel of excess width is tolerated. In a view of 400 pixels, a page of 400.8
    // doesn't scroll sideways, but one of 402 does.
    area->horizontal = size.width > room.width + 1;
    area->Content()->SetSize({float(std::max(size.width, room.width)) * Unit, float(size.height) * Unit});
    if (links) links->Destroy();
    links = &PageLink::CreateAll(*this);
    // OnLateFrame moves the links only when the position changes, so new ones must start at the
    // last known position.
    Engine::RectTransform::Of(*links).SetAnchoredPosition(scrolled);
    Redraw();
}

void PageView::OnLateFrame() {
    constexpr std::chrono::microseconds MeasuringTime{3000};
    // Measuring gets 3 milliseconds per frame. Until it reports that it is done, layout and
    // scrolling wait for a later frame.
    if (!area || !container.Root() || !container.MeasureAhead(MeasuringTime)) return;
    if (layoutWanted || GetRect().Size() != laidOutFor) LayOut();
    const Engine::Vector2 position = area->Content()->AnchoredPosition();
    if (position == scrolled) return;
    scrolled = position;
    container.SetScrollOffset({position.x / Unit, -position.y / Unit});
    // The page has moved under a mouse that may be still. OnFrame reports only changed positions,
    // so the container is told here what is under the mouse now.
    if (hovered && !pressed) container.HandleMouseMove(*this, mouse);
    if (links) Engine::RectTransform::Of(*links).SetAnchoredPosition(position);
    Redraw();
}

void PageView::OnDraw(Engine::Brush& brush) {
    PageGraphics graphics(brush, Unit);
    // The paper is drawn first, so it lies beneath the page. It has the size of the view at the
    // last layout and doesn't scroll.
    if (paper && container.Root())
        graphics.DrawRectangle(RBrush(*paper), {0, 0, container.MaxSize().width, container.MaxSize().height});
    container.PerformPaint(graphics);
}

void PageView::OnDisable() {
    Graphic::OnDisable();
    if (hovered) container.HandleMouseLeave(*this);
    // If pressed stayed set, OnFrame would ignore the mouse after the view is enabled again.
    hovered = pressed = selecting = false;
}

// Mouse and keyboard

double PageView::Now() const {
    return GetWorld().Time().UnscaledNow();
}

RPoint PageView::FromScreen(Engine::Vector2 point) const {
    const Engine::Rect rect = GetRect().LocalRect();
    const Engine::Vector2 place = GetRect().FromScreen(point);
    // The UI's y axis points up and the page's points down, so y is measured from the top edge.
    // With a left edge of -400 and a top of 300, the place (-300, 200) becomes (50, 50).
    return {(place.x - rect.x) / Unit, (rect.Top() - place.y) / Unit};
}

Engine::Vector2 PageView::ToScreen(RPoint point) const {
    const auto corners = GetRect().WorldCorners();
    const Engine::Vector2 size = GetRect().Size();
    // Corners 0, 1 and 3 are the lower left, upper left and lower right. Going along the edges by
    // fractions includes the view's scale and rotation: in a view 800 units wide, x = 100 is 200 /
    // 800, a quarter of the way across.
    const Engine::Vector3 across = corners[3] - corners[0], up = corners[1] - corners[0];
    const Engine::Vector3 place =
        corners[1] + across * (float(point.x) * Unit / size.x) - up * (float(point.y) * Unit / size.y);
    return {place.x, place.y};
}

void PageView::OnPointerEnter(const Engine::PointerData&) {
    hovered = true;
}

void PageView::OnPointerExit(const Engine::PointerData&) {
    hovered = false;
    container.HandleMouseLeave(*this);
}

void PageView::OnFrame() {
    const Engine::Input& input = Engine::Input::Current();
    if (!hovered || pressed) return;
    const RPoint now = FromScreen(input.Mouse().position);
    if (now != mouse) container.HandleMouseMove(*this, mouse = now);
    if (input.Pressed(Engine::MouseButton::Right)) {
        // Set just for the duration of the call, in which the container can ask RightMouseButton
        // which button it was.
        rightPressed = true;
        container.HandleMouseDown(*this, mouse);
        rightPressed = false;
    }
}

void PageView::HandleKey(Engine::KeyEvent::Key key) {
    if (!IsActiveAndEnabled()) return;
    if (key == Engine::KeyEvent::Key::Copy) container.CopySelection();
    // Each enabled view hears the key, so the mouse decides which page is selected.
    if (key == Engine::KeyEvent::Key::SelectAll && hovered) container.SelectAll(*this);
}

void PageView::OnPointerDown(const Engine::PointerData& pointer) {
    constexpr double DoubleClickSeconds = 0.4;
    pressed = true;
    mouse = FromScreen(pointer.position);
    container.HandleMouseDown(*this, mouse);
    if (Now() - lastPress < DoubleClickSeconds && lastPress >= 0) container.HandleMouseDoubleClick(*this, mouse);
    lastPress = Now();
}

bool PageView::WantsDrag(const Engine::PointerData&) {
    // Touch scrolls instead of selecting text.
    selecting = container.IsSelectionEnabled() && Engine::Input::Current().Held(Engine::MouseButton::Left);
    return selecting;
}

void PageView::OnBeginDrag(const Engine::PointerData& pointer) {
    // The pointer has already moved when a drag begins. Reporting the place of the press first
    // lets the selection start there.
    container.HandleMouseMove(*this, FromScreen(pointer.pressPosition));
}

void PageView::OnDrag(const Engine::PointerData& pointer) {
    container.HandleMouseMove(*this, mouse = FromScreen(pointer.position));
}

void PageView::OnPointerUp(const Engine::PointerData& pointer) {
    // A drag that didn't select text has scrolled the page, and the container is told so with the
    // release. This must be worked out before the next line clears selecting.
    const bool scrolledPage = pointer.dragging && !selecting;
    pressed = selecting = false;
    container.HandleMouseUp(*this, FromScreen(pointer.position), !scrolledPage);
}

void PageView::SetCursorDefault() {
    Engine::Device::Of(GetWorld()).SetCursor(Engine::Device::Cursor::Arrow);
}
void PageView::SetCursorHand() {
    Engine::Device::Of(GetWorld()).SetCursor(Engine::Device::Cursor::Hand);
}
void PageView::SetCursorIBeam() {
    Engine::Device::Of(GetWorld()).SetCursor(Engine::Device::Cursor::Text);
}

}  // namespace Html
