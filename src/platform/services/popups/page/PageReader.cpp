/*
 * Parses a page's HTML and walks its boxes depth-first, turning them into a tree of ObjectConfig.
 * Read hands a box to ReadElement or ReadText and passes the result to the box's children as their
 * parent, so a null result puts them at the top level. For an element, ReadPlace settles the
 * rectangle and ReadComponents adds what appears in it. Config, RequiredFonts and hasBody grow
 * during the walk, so a second page parsed by the same reader would be added to the first.
 */
#include "platform/services/popups/page/PageReader.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "libs/html/boxes/CssBox.h"
#include "libs/html/css/CssDefaults.h"
#include "libs/html/parsing/DomParser.h"

namespace Harrowen::Platform::Popups {
namespace {

using Html::CssBox;

bool IsBlank(const std::string& text) {
    return Engine::Trim(text).empty();
}

bool IsPicture(const std::string& address) {
    return !IsBlank(address) && address != "none";
}

std::string Percent(float value) {
    return Engine::Format("{0}%", value);
}

// An element without a size of its own fills its parent.
std::string Length(const std::string& text) {
    return text == "auto" ? "100%" : text;
}

// SizeConfig::ParseSize turns the empty text into -1, which stands for no limit.
std::string Limit(const std::string& text) {
    return text == "none" ? "" : text;
}

// Empty text makes PositionConfig::GetPosition return -1 for a missing value. "0" is kept, because
// it is a real position.
std::string Distance(const std::string& text) {
    return IsBlank(text) || text == "auto" ? "" : text;
}

// Returns 10 for "10%", not 0.1. The sign is merely removed, so a bare "0" works as well.
float PercentOf(const std::string& text) {
    const auto number = Engine::ParseNumber(Engine::Replace(text, "%", ""));
    if (!number) throw std::invalid_argument("\"" + text + "\" isn't a percentage");
    return float(*number);
}

/// Returns degrees, counter-clockwise. Reads only the digits of the transform, because existing pages rely on that.
float RotationOf(const std::string& transform) {
    if (transform.find("rotate") == transform.npos || transform.find("deg") == transform.npos) return 0;
    std::string digits = transform;
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    // Negated because positive CSS angles turn clockwise: "rotate(90deg)" gives -90. Without any
    // digits the result is 0.
    return -float(Engine::ParseNumber(digits).value_or(0));
}

/// Returns the file extension with its dot.
std::string_view EndingOf(std::string_view path) {
    // Cuts off the folders first, so that a dot in a folder's name isn't taken for the extension:
    // "a.b/c" has none. Without a slash, npos + 1 is 0 and nothing is cut.
    path.remove_prefix(path.find_last_of("/\\") + 1);
    const size_t dot = path.rfind('.');
    return dot == path.npos ? std::string_view() : path.substr(dot);
}

// The returned reference stays valid when more components are added, because the vector moves only
// the pointers to them.
template <class Config>
Config& Add(ObjectConfig& object) {
    auto config = std::make_unique<Config>();
    Config& added = *config;
    object.Components.push_back(std::move(config));
    return added;
}

/// Returns the name of the element that contains a text.
std::string ElementOf(const CssBox& text) {
    const CssBox* box = &text;
    while (box->ParentBox() && !box->HtmlTag()) box = box->ParentBox();
    return std::string(box->TagName());
}

void ReadTextStyle(CssBox& box, LabelConfig& label) {
    // Call ActualFont() first: it sets the font family if the text has none.
    label.Font.Size = float(box.ActualFont().Size());
    label.Font.Family = box.FontFamily();
    label.Font.Color = box.Color();
    label.HorizontalAlignment = IsBlank(box.TextAlign()) ? "left" : box.TextAlign();
    const std::string& vertical = box.VerticalAlign();
    // Labels know only "top", "middle" and "bottom", so "baseline" needs a replacement.
    label.VerticalAlignment = IsBlank(vertical) || vertical == "baseline" ? "top" : vertical;
    const auto shadow = box.TextShadows();
    if (shadow) label.TextShadow = {shadow->outline, shadow->size.x, shadow->size.y, shadow->color};
}

// An element without a link still becomes a button, but with no event or action.
void ReadButton(const CssBox& box, ObjectConfig& object) {
    auto& button = Add<ButtonConfig>(object);
    button.Disabled = box.HtmlTag()->HasAttribute("disabled");
    button.Name = box.GetAttribute("id");
    const std::string& link = box.GetAttribute("href");
    if (IsBlank(link)) return;
    button.Event = link;
    button.Action = link.starts_with("http") ? "url" : "event";
}

// Compares whole attribute values, so a class of "big timer" isn't enough by itself.
bool IsTimer(const CssBox& box) {
    const Html::HtmlTag& tag = *box.HtmlTag();
    return (tag.name == "span" || tag.name == "timer") && tag.HasAttribute("class") &&
           std::ranges::any_of(tag.attributes, [](const auto& attribute) { return attribute.second == "timer"; });
}

// The duration comes from the popup's data, while the deadline, format and behaviour at the end
// come from the element's attributes.
void ReadTimer(CssBox& box, ObjectConfig& object, int closeBlockTime) {
    auto& timer = Add<TimerConfig>(object);
    ReadTextStyle(box, timer);
    timer.Text = " ";
    timer.endDateTime = box.GetAttribute("endDateTime");
    timer.timerFormat = box.GetAttribute("timerFormat");
    timer.endTimeBehavior = box.GetAttribute("endTimeBehavior");
    timer.countdownTime = closeBlockTime;
}

}  // namespace

void PageReader::ParseHtml(std::string page) {
    const Html::CssParser parser(nullptr, {size.x, size.y});
    auto styles =
        std::make_shared<const Html::CssData>(parser.ParseStyleSheet(Html::CssDefaults::DefaultStyleSheet, false));
    const std::unique_ptr<CssBox> root =
        Html::DomParser(parser).GenerateCssTree(std::move(page), styles, IsLandscape() ? "landscape" : "portrait");
    // Config then stays empty, which the caller has to treat as a failure, as NativeViewController
    // does.
    if (!root) return;
    for (const auto& child : root->Boxes()) Read(*child, nullptr);
}

// `object` stays valid while the children are read: objects are kept in a std::list, whose
// elements don't move when others are added.
void PageReader::Read(CssBox& box, ObjectConfig* parent) {
    ObjectConfig* object = box.HtmlTag() ? ReadElement(box, parent) : ReadText(box, parent);
    for (const auto& child : box.Boxes()) Read(*child, object);
}

ObjectConfig* PageReader::ReadElement(CssBox& box, ObjectConfig* parent) {
    constexpr std::string_view Objects[] = {"div", "a",  "p",      "span", "h1",    "h2",    "h3",
                                            "h4",  "h5", "button", "img",  "timer", "source"};
    // Must precede the lookup below, which returns null for the body. The body's children
    // therefore form the top level of the page.
    if (box.TagName() == "body") hasBody = true;
    if (std::ranges::find(Objects, box.TagName()) == std::end(Objects)) return nullptr;
    if (!hasBody) throw std::runtime_error("the page has elements outside of its body");
    ObjectConfig& object = (parent ? parent->Objects : Config.Objects).emplace_back();
    object.TagName = box.TagName();
    ReadPlace(box, object);
    ReadComponents(box, object);
    return &object;
}

ObjectConfig* PageReader::ReadText(CssBox& box, ObjectConfig* parent) {
    const std::string text = box.JoinedWords();
    if (IsBlank(text)) return nullptr;
    if (!parent) {
        // Text ahead of the body, such as the page's title, is dropped silently. Text in the body
        // that has no parent object is dropped too, but logged.
        if (hasBody) logger.LogWarning("Text in <" + ElementOf(box) + "> isn't shown: " + text);
        return nullptr;
    }
    // Text in a custom element goes to its renderer instead of becoming a label. If there are
    // several texts, the last one stays.
    for (const auto& component : parent->Components) {
        if (auto* custom = dynamic_cast<CustomConfig*>(component.get())) {
            custom->InternalText = text;
            return nullptr;
        }
    }
    ObjectConfig& object = parent->Objects.emplace_back();
    // The label covers its whole parent, so its alignment decides where the text appears.
    object.Position = {"0%", "0%"};
    object.Size = {"100%", "100%", "", ""};
    auto& label = Add<LabelConfig>(object);
    ReadTextStyle(box, label);
    label.Text = text;
    label.Font.Bold = box.ActualFont().Style() == Html::RFontStyle::Bold;
    if (std::ranges::find(RequiredFonts, label.Font.Family) == RequiredFonts.end()) {
        RequiredFonts.push_back(label.Font.Family);
    }
    return &object;
}

// Sets the plain lengths first, then lets the edges override them. KeepInParent comes after both,
// because it needs the final position.
void PageReader::ReadPlace(const CssBox& box, ObjectConfig& object) const {
    object.Size = {Length(box.Width()), Length(box.Height()), Limit(box.MaxWidth()), Limit(box.MaxHeight())};
    object.Position = {Distance(box.Left()), Distance(box.Top())};
    if (box.Position() == "absolute") {
        PlaceByEdges(box, object);
    } else {
        object.HorizontalAlign = box.TextAlign();
        object.VerticalAlign = box.VerticalAlign();
    }
    KeepInParent(object);
    object.Rotation = RotationOf(box.Transform());
}

void PageReader::PlaceByEdges(const CssBox& box, ObjectConfig& object) const {
    const std::string &left = box.Left(), &top = box.Top(), &right = box.Right(), &bottom = box.Bottom();
    // Only the exact text "0" counts as touching an edge. An element that touches all four fills
    // its parent, whatever size it gives.
    const bool isAcross = left == "0" && right == "0", isUpright = top == "0" && bottom == "0";
    if (isAcross && isUpright) {
        object.Position = {"0%", "0%"};
        object.Size.Width = object.Size.Height = "100%";
        return;
    }
    const SizeData own = object.Size.GetSize(size.x, size.y);
    // Converts a distance from the far edge: with right at 10% and a width of 30%, X becomes 100 -
    // (10 + 30) = 60%.
    if (!IsBlank(right) && left == "auto") object.Position.X = Percent(100 - (PercentOf(right) + 100 * own.x.Length));
    if (!IsBlank(bottom) && top == "auto") object.Position.Y = Percent(100 - (PercentOf(bottom) + 100 * own.y.Length));
    // An element tied to both sides keeps its width and is centred: a width of 40% gives (1 - 0.4)
    // * 0.5 * 100 = 30%.
    if (isAcross) object.Position.X = Percent((1 - own.x.Length) * 0.5f * 100);
    if (isUpright) object.Position.Y = Percent((1 - own.y.Length) * 0.5f * 100);
}

void PageReader::KeepInParent(ObjectConfig& object) const {
    const auto keep = [](std::string& length, const SizeLength& own, float position) {
        // Leaves fixed lengths alone, and also the -1 of a missing length.
        if (own.Type != LengthType::Percentage || own.Length <= 0) return;
        // At 60%, a width of 50% would end at 110%, so it is cut to 40%. A missing position counts
        // as -1 here, so a width of 100% passes unchanged.
        length = Percent((position + own.Length > 1 ? 1 - position : own.Length) * 100);
    };
    const SizeData own = object.Size.GetSize(size.x, size.y);
    const PositionConfig::Place place = object.Position.GetPosition();
    keep(object.Size.Width, own.x, place.x);
    keep(object.Size.Height, own.y, place.y);
}

void PageReader::ReadComponents(CssBox& box, ObjectConfig& object) const {
    const Html::HtmlTag& tag = *box.HtmlTag();
    const bool isLink = tag.name == "a" || tag.name == "button";
    // A custom renderer replaces the element's own content, so neither a picture nor a button is
    // added. For a link the error is only logged, and the renderer still gets the element.
    if (tag.HasAttribute("custom-renderer")) {
        if (isLink) logger.LogError("Custom renderers must NOT be used to render links and buttons.");
        auto& custom = Add<CustomConfig>(object);
        custom.TagName = tag.name;
        custom.Attributes = tag.attributes;
        return;
    }
    ReadImage(box, object);
    if (tag.name == "source" && box.GetAttribute("type").find("video") != std::string::npos) {
        Add<VideoConfig>(object).url = box.GetAttribute("src");
    }
    if (isLink) ReadButton(box, object);
    if (IsTimer(box)) ReadTimer(box, object, closeBlockTime);
}

void PageReader::ReadImage(const CssBox& box, ObjectConfig& object) const {
    const std::string& background = box.BackgroundImage();
    const std::string& turned = IsLandscape() ? box.BackgroundImageLandscape() : box.BackgroundImagePortrait();
    // An img element gets a picture component in any case; other elements need a background.
    if (box.TagName() != "img" && !IsPicture(background) && !IsPicture(turned)) return;
    const std::string& source = box.GetAttribute("src");
    const bool isGif = EndingOf(IsPicture(background) ? background : source) == ".gif";
    // Both branches yield a reference to the base class, so the lines below fill either type in
    // place.
    ImageConfig& image = isGif ? Add<GifConfig>(object) : Add<ImageConfig>(object);
    // Asks the box and not the object, where ReadPlace has already replaced "auto" with "100%".
    image.KeepRatio = box.Height() == "auto";
    // The general background wins over the one for the screen's orientation, and `src` comes last.
    image.Location = IsPicture(background) ? background : IsPicture(turned) ? turned : source;
}

}  // namespace Harrowen::Platform::Popups
