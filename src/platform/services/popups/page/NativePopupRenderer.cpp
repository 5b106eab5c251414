/*
 * Builds a popup from its configuration as a tree of interface entities instead of showing it in a
 * web view. RenderPopup creates the canvas and a centred sheet, then Render walks the objects
 * recursively: it works out size and position from the parent, adds the object's components and
 * descends into its children. Clicks become links in the same form that WebViewMessage reads, and
 * go to one handler. A Page carries what a single rendering shares: its size, the handler and the
 * textures made so far.
 */
#include "platform/services/popups/page/NativePopupRenderer.h"

#include "engine/base/Expression.h"
#include "engine/render/PictureFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/MovingImage.h"
#include "engine/ui/TakesPayment.h"
#include "engine/ui/VideoPlayer.h"
#include "engine/world/World.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/page/HtmlColor.h"
#include "platform/services/popups/page/Timer.h"

namespace Harrowen::Platform::Popups {
namespace {

using Engine::Entity;
using Engine::RectTransform;
using Engine::Vector2;

/// Receives touches without drawing anything.
class Touchable final : public Engine::Graphic {
    void OnDraw(Engine::Brush&) override {}
};

/// A button that looks like whatever the page draws in its place.
class PageLink final : public Engine::Button {
public:
    // Held by the button itself, so that the subscription lasts as long as the button.
    Engine::Subscription click;
    void MakeParts() override {}
};

const Engine::RegisterComponents<Touchable, PageLink> registered;

/// Rounds towards zero.
float TruncateLength(float length) {
    return std::trunc(length);
}

/// Returns the length in units of the interface. 0 if the page gives no usable one.
float LengthIn(float parent, const SizeLength& own) {
    if (own.Length <= 0) return 0;
    // A percentage is stored as a fraction: 0.5 of a parent 301 wide gives 150.
    return TruncateLength(own.Type == LengthType::Percentage ? parent * own.Length : own.Length);
}

/// Reduces the size to its maxima and keeps its proportions. If both maxima are exceeded, only the width's is applied.
Vector2 LimitSize(Vector2 size, const SizeData& most, Vector2 parent) {
    Vector2 limited = size;
    const float height = LengthIn(parent.y, most.y), width = LengthIn(parent.x, most.x);
    // Both checks compare with the original size, so the width's result replaces the height's. For
    // 400 x 200 with maxima 300 x 100, the first gives 200 x 100 and the second 300 x 150. A
    // maximum of 0 means no limit.
    if (height > 0 && height < size.y) limited = {TruncateLength(size.x / size.y * height), height};
    if (width > 0 && width < size.x) limited = {width, TruncateLength(size.y / size.x * width)};
    return limited;
}

/// Returns the object's height. If it has a picture, that may determine the height by its proportions.
float HeightOf(const ObjectConfig& object, Vector2 size) {
    for (const auto& component : object.Components) {
        const auto* image = dynamic_cast<const ImageConfig*>(component.get());
        if (!image || !image->KeepRatio || !image->Data) continue;
        const Engine::Picture& picture = image->Data->frames.front().picture;
        // A picture of 200 x 100 in an object 300 wide gives a height of 150. If several pictures
        // keep their ratio, the last one decides.
        size.y = TruncateLength(float(picture.height) / float(picture.width) * size.x);
    }
    return size.y;
}

/// Returns the position relative to the top left corner of the parent.
Vector2 PositionOf(const ObjectConfig& object, Vector2 size, Vector2 parent) {
    const PositionConfig::Place place = object.Position.GetPosition();
    Vector2 position{std::max(TruncateLength(place.x * parent.x), 0.0f),
                     std::max(TruncateLength(place.y * parent.y), 0.0f)};
    // Alignment replaces the given position and isn't clamped: an object 140 high in a parent 100
    // high starts at -20 and sticks out equally on both sides.
    if (object.VerticalAlign == "middle") position.y = (parent.y - size.y) / 2;
    if (object.HorizontalAlign == "center") position.x = (parent.x - size.x) / 2;
    return position;
}

Entity& FilledChild(const char* name, Entity& parent) {
    Entity& child = Entity::Create(name, &parent);
    RectTransform::Of(child).Fill();
    return child;
}

/// Returns the link that a click on the button opens. Empty if the button does nothing.
std::optional<std::string> LinkOf(const ButtonConfig& button) {
    if (button.Disabled) return std::nullopt;
    // Only a button without a name uses its own event. A named one must contain an offer index, or
    // it does nothing.
    if (button.Name.empty()) return button.Event;
    static const Engine::Expression offerIndex(R"(\btrigger-offer-(\d+)\b)");
    // The pattern may be part of a longer name: "big trigger-offer-2" leads to "?offerIndex=2".
    const auto offer = offerIndex.Find(button.Name);
    if (!offer) return std::nullopt;
    return std::string(WebViewMessage::PopupScheme) + "://" + WebViewMessage::BuyOfferMessage +
           "?offerIndex=" + std::string(offer->Group(1));
}

}  // namespace

struct NativePopupRenderer::Page {
    Vector2 size;
    // Refers to the caller's handler and is valid only during rendering, so anything that outlives
    // it needs a copy.
    const ClickHandler& onClick;
    /// Frames of each picture as textures, shared by all places that show the picture.
    std::map<const Engine::MovingPicture*, std::vector<std::shared_ptr<Engine::Texture>>> textures;
};

// Returns an inactive root, which the caller has to activate to show the page.
Entity& NativePopupRenderer::RenderPopup(const PopupConfig& popup, Vector2 size, const ClickHandler& onClick) const {
    Entity& root = Entity::Create("Popup canvas");
    root.SetActive(false);
    Engine::World::Current().GetScenes().Keep(root);
    auto& canvas = root.Add<Engine::Canvas>();
    canvas.SetSortingOrder(SortingOrder);
    // With the page's size as reference, lengths from the configuration can be used as interface
    // units without conversion.
    canvas.SetReferenceSize(size);
    root.Add<Touchable>();  // blocks touches on everything behind the page
    Entity& sheet = Entity::Create("page", &root);
    RectTransform::Of(sheet).Dock(Engine::Side::Center, size);
    Page page{size, onClick, {}};
    try {
        for (const ObjectConfig& object : popup.Objects) Render(object, sheet, size, page);
    } catch (...) {
        // Nobody else knows the root yet, so a half-built page has to be removed here before the
        // exception goes on.
        root.DestroyNow();
        throw;
    }
    return root;
}

void NativePopupRenderer::Render(const ObjectConfig& object, Entity& parent, Vector2 parentSize, Page& page) const {
    // The configuration chooses its size by the whole page, but percentages in it are then taken
    // from the direct parent.
    const SizeData own = object.Size.GetSize(page.size.x, page.size.y);
    Vector2 size = LimitSize({LengthIn(parentSize.x, own.x), LengthIn(parentSize.y, own.y)},
                             object.Size.GetMaxSize(page.size.x, page.size.y), parentSize);
    // Must follow the limit, because the picture's proportions apply to the final width. The
    // resulting height isn't limited again.
    size.y = HeightOf(object, size);

    Entity& entity = Entity::Create(object.TagName.empty() ? "object" : object.TagName, &parent);
    RectTransform& rect = RectTransform::Of(entity);
    rect.Dock(Engine::Side::TopLeft, size, PositionOf(object, size, parentSize));
    // Placement uses the top left corner; moving the pivot to the centre afterwards makes the
    // rotation turn the object about its middle.
    rect.SetPivotInPlace({0.5f, 0.5f});
    entity.SetLocalRotation(Engine::Quaternion::Euler(0, 0, object.Rotation));
    for (const auto& component : object.Components) AddComponent(*component, entity, page);
    for (const ObjectConfig& child : object.Objects) Render(child, entity, size, page);
}

void NativePopupRenderer::AddComponent(const ComponentConfig& component, Entity& entity, Page& page) const {
    // A timer is also a label, so it must be tested first; otherwise it would become plain text
    // that never counts.
    if (auto* timer = dynamic_cast<const TimerConfig*>(&component)) return AddTimer(*timer, entity);
    if (auto* label = dynamic_cast<const LabelConfig*>(&component)) {
        AddText(*label, FilledChild("label", entity));
    } else if (auto* image = dynamic_cast<const ImageConfig*>(&component)) {
        AddPicture(*image, entity, page);
    } else if (auto* button = dynamic_cast<const ButtonConfig*>(&component)) {
        AddButton(*button, entity, page);
    } else if (auto* video = dynamic_cast<const VideoConfig*>(&component)) {
        AddVideo(*video, entity);
    } else if (auto* custom = dynamic_cast<const CustomConfig*>(&component)) {
        AddCustom(*custom, entity);
    }
}

void NativePopupRenderer::AddTimer(const TimerConfig& timer, Entity& parent) const {
    Entity& child = FilledChild("timer", parent);
    const auto deadline = Engine::DateTime::Parse(timer.endDateTime);
    // Without a countdown or a usable deadline there is nothing to count, so the child stays
    // empty. An unreadable date is treated like the minimum date.
    if (timer.countdownTime == 0 && deadline.value_or(Engine::DateTime::MinValue()) == Engine::DateTime::MinValue()) {
        return;
    }
    AddText(timer, child);
    child.Add<Timer>().Initialize(deadline, timer.countdownTime, timer.endTimeBehavior, timer.timerFormat);
}

Engine::Text& NativePopupRenderer::AddText(const LabelConfig& label, Entity& entity) const {
    const float fontSize = TruncateLength(label.Font.Size);
    RectTransform::Of(entity).Fill(0, -fontSize / 2, 0, -fontSize / 2);
    auto& text = entity.Add<Engine::Text>();
    text.SetTags(false);
    text.SetText(label.Text);
    text.SetFont(FontOf(label.Font.Family));
    text.SetFontSize(fontSize);
    text.SetSmallestSize(0);
    text.SetOverflow(Engine::TextOverflow::Overflow);
    if (label.Font.Bold) text.SetFontStyle(Engine::FontStyle::Bold);
    // An unreadable colour leaves the text's own colour in place, whereas an unreadable shadow
    // colour below becomes black.
    if (const auto color = ParseHtmlColor(label.Font.Color)) text.SetColor(*color);
    text.SetAlign(AnchorOf(label));
    if (!label.TextShadow) return text;
    constexpr float Strength = 2;
    const Engine::Color shadow = ParseHtmlColor(label.TextShadow->Color).value_or(Engine::Color::Black);
    if (label.TextShadow->Outline) {
        text.SetOutline(shadow, Strength);
    } else {
        // The page's y axis points down and the interface's points up, hence the sign: an offset
        // of 1, 3 becomes 2, -6.
        text.SetShadow(shadow, Vector2{label.TextShadow->X, -label.TextShadow->Y} * Strength);
    }
    return text;
}

std::shared_ptr<Engine::Font> NativePopupRenderer::FontOf(const std::string& family) const {
    auto found = fonts.find(family);
    if (found == fonts.end()) found = fonts.find("default");
    if (found == fonts.end()) return nullptr;
    // Fonts are found by file name without folder and extension: "fonts/Title.ttf" is looked up as
    // "Title".
    return Engine::Fonts::Current().Find(std::filesystem::path(found->second).stem().string());
}

Engine::Side NativePopupRenderer::AnchorOf(const LabelConfig& label) const {
    using enum Engine::Side;
    constexpr std::string_view Rows[] = {"top", "middle", "bottom"}, Columns[] = {"left", "center", "right"};
    constexpr Engine::Side Anchors[3][3] = {
        {TopLeft, Top, TopRight}, {Left, Center, Right}, {BottomLeft, Bottom, BottomRight}};
    // A value that isn't found gives index 3, one past the end. The comparison is exact: "middle"
    // and "right" give row 1, column 2, but "Right" falls through to the warning.
    const auto row = std::ranges::find(Rows, label.VerticalAlignment) - Rows;
    const auto column = std::ranges::find(Columns, label.HorizontalAlignment) - Columns;
    if (row < 3 && column < 3) return Anchors[row][column];
    logger.LogWarning(
        "Unsupported combination of horizontal (" + label.HorizontalAlignment + ") and vertical (" +
        label.VerticalAlignment +
        ") alignment values. It defaults to the upper left. Supported are left, center and right, and top, "
        "middle and bottom.");
    return TopLeft;
}

void NativePopupRenderer::AddPicture(const ImageConfig& image, Entity& entity, Page& page) const {
    if (!image.Data) {
        return logger.LogError(dynamic_cast<const GifConfig*>(&image) ? "error while creating gif: null config data"
                                                                      : "error while creating image: null config data");
    }
    // Creates an empty list when the picture is first used; later uses find the textures already
    // made.
    auto& textures = page.textures[image.Data.get()];
    std::vector<float> seconds;
    for (const Engine::MovingPicture::Frame& frame : image.Data->frames) {
        // The size of seconds is the index of this frame. It equals the number of textures only if
        // this frame has none yet, so a second use of a picture with three frames adds nothing.
        if (seconds.size() == textures.size()) textures.push_back(Engine::MakeTexture(frame.picture));
        seconds.push_back(frame.seconds);
    }
    entity.Add<Engine::MovingImage>().SetFrames(textures, seconds);
}

void NativePopupRenderer::AddButton(const ButtonConfig& button, Entity& entity, const Page& page) const {
    // A button needs a graphic to be hit. This sees only components added so far, so the order in
    // the configuration matters.
    if (!entity.Get<Engine::RawImage>()) entity.Add<Touchable>();
    auto& link = entity.Add<PageLink>();
    const std::optional<std::string> target = LinkOf(button);
    // A button without a link stays in place but can't be pressed.
    link.SetInteractable(target.has_value());
    if (!target) return;
    // Handler and link are copied, since the click comes long after the Page is gone.
    link.click = link.OnClick.Subscribe([onClick = page.onClick, target] { onClick(*target); });
    // Parsing the link covers both kinds of purchase button: those named by offer index and those
    // whose event is a purchase link.
    Engine::TakesPayment::Set(link, WebViewMessage::Of(*target).Path == WebViewMessage::BuyOfferMessage);
}

void NativePopupRenderer::AddVideo(const VideoConfig& video, Entity& parent) const {
    auto& player = FilledChild("Panel", parent).Add<Engine::VideoPlayer>();
    player.loops = player.muted = true;
    player.SetUrl(video.url);
    player.Play();
}

void NativePopupRenderer::AddCustom(const CustomConfig& custom, Entity& entity) const {
    const std::string* key = custom.CustomRendererKey();
    const auto found = customRenderers.find(key ? *key : "");
    // The renderer works on the object's own entity, not on a new child. If it throws, RenderPopup
    // discards the whole page; an unregistered key is only logged and the rest is still built.
    if (found != customRenderers.end()) return found->second->Create(custom, entity);
    logger.LogError("Custom render provider is either null or does not have a renderer registered with the '" +
                    (key ? *key : "") + "' key.");
}

}  // namespace Harrowen::Platform::Popups
