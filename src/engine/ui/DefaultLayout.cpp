#include "engine/ui/DefaultLayout.h"

#include <algorithm>
#include <numeric>

#include "engine/base/Text.h"
#include "engine/ui/MakeView.h"

namespace Engine {
namespace {
using Kind = LayoutField::Kind;

/// Width of the captions beside sliders and input fields.
constexpr float CaptionWidth = 240;
/// Number of rows that fit on a page.
constexpr float PageLength = 8;

/// The layout of a widget, and its approximate height in rows.
struct Part {
    Json box;
    float length;
};

/// Builds the layout of a view. The Take functions remove widgets from the list, so that each one is placed only once.
class Arranger {
public:
    Arranger(std::string_view view, std::vector<LayoutField> fields) : view(view), fields(std::move(fields)) {}
    Json Card();
    Json Popup();
    Json Page();

private:
    template <class Fits>
    std::vector<Part> Take(Fits fits);
    Part Take(size_t index);
    bool HoldsButtons(const LayoutField& field) const;
    std::vector<Part> TakeTitle();
    Json Header();
    static Json Boxes(const std::vector<Part>& parts);
    static Json InColumns(const std::vector<Part>& parts);

    std::string_view view;
    std::vector<LayoutField> fields;
};

std::string_view StemOfHolder(std::string_view name) {
    return Stem(name, {"Container", "Object", "Panel", "Root", "Group", "Holder", "Parent", "Content"});
}

/// Returns true if the names suggest that the holder contains the field: "rewardContainer" contains "rewardText" and
/// "rewardImage".
bool BelongsInto(const LayoutField& field, const LayoutField& holder) {
    std::string_view stem = StemOfHolder(holder.name);
    return &field != &holder && stem != holder.name && std::string_view(field.name).starts_with(stem);
}

bool IsCalled(const LayoutField& button, std::string_view caption) {
    return button.kind == Kind::Button && EqualIgnoringCase(CaptionOf(button.name), caption);
}

/// Chooses a button's style by what its name says it does. Null for the default style.
const char* ButtonStyleOf(std::string_view name) {
    if (HasWord(name, {"confirm", "accept", "claim", "buy", "purchase", "collect"})) return "button-green";
    if (HasWord(name, {"cancel", "decline", "later"})) return "button-white";
    if (HasWord(name, {"delete", "leave", "remove", "kick"})) return "button-red";
    return nullptr;
}

bool Arranger::HoldsButtons(const LayoutField& holder) const {
    return std::any_of(fields.begin(), fields.end(), [&](const LayoutField& field) {
        return field.kind == Kind::Button && BelongsInto(field, holder);
    });
}

template <class Fits>
std::vector<Part> Arranger::Take(Fits fits) {
    std::vector<Part> parts;
    for (size_t i = 0; i < fields.size(); ++i) {
        if (!fields[i].name.empty() && fits(fields[i])) parts.push_back(Take(i));
    }
    return parts;
}

Part Arranger::Take(size_t index) {
    LayoutField field = std::move(fields[index]);
    fields[index] = {"", Kind::Silent};
    Json box{{"field", field.name}};
    switch (field.kind) {
        case Kind::Value:
            box["grow"] = 1;
            return {{{"row", {{{"text", CaptionOf(field.name)}, {"size", {CaptionWidth, 0}}}, box}}}, 1.2f};
        case Kind::Holder: {
            std::vector<Part> held = Take([&](const LayoutField& other) { return BelongsInto(other, field); });
            box["column"] = Boxes(held);
            float length = 0;
            for (const Part& part : held) length += part.length;
            return {box, length};
        }
        case Kind::Button:
            if (const char* style = ButtonStyleOf(field.name)) box["style"] = style;
            return {box, 1};
        case Kind::Picture:
            return {box, 2};
        case Kind::Nested:
            return {box, 2.5f};
        case Kind::Scroll: {
            // A holder with the same stem is the content: "cardsScroll" shows "cardsContainer".
            std::string stem(
                Stem(field.name, {"ScrollRect", "ScrollView", "ScrollArea", "Scroll", "Scroller", "List"}));
            std::vector<Part> held = Take([&](const LayoutField& other) {
                return other.kind == Kind::Holder && stem != field.name && other.name.starts_with(stem);
            });
            if (!held.empty()) box["column"] = Boxes(held);
            return {box, 5};
        }
        case Kind::Silent:
            return {box, 0};
        default:
            return {box, 1};
    }
}

Json Arranger::Boxes(const std::vector<Part>& parts) {
    Json boxes = Json::array();
    for (const Part& part : parts) boxes.push_back(part.box);
    return boxes;
}

/// Takes the first text that is named like a title. Empty if there is none.
std::vector<Part> Arranger::TakeTitle() {
    bool found = false;
    return Take([&](const LayoutField& field) {
        return !found && field.kind == Kind::Text && (found = HasWord(field.name, {"title", "header"}));
    });
}

/// Returns a row with the back button, the title and the close button.
Json Arranger::Header() {
    std::vector<Part> titles = TakeTitle();
    Json row = Boxes(Take([](const LayoutField& field) { return IsCalled(field, "back"); }));
    if (!titles.empty()) {
        titles[0].box["grow"] = 1;
        row.push_back(titles[0].box);
    }
    for (const Part& close : Take([](const LayoutField& field) { return IsCalled(field, "close"); })) {
        if (titles.empty()) row.push_back({{"stack", Json::array()}, {"grow", 1}});
        row.push_back(close.box);
    }
    return row;
}

Json Arranger::InColumns(const std::vector<Part>& parts) {
    float length = 0;
    for (const Part& part : parts) length += part.length;
    int columns = Clamp(int(std::ceil(length / PageLength)), 1, 3);
    std::vector<Json> lists(size_t(columns), Json::array());
    float passed = 0;
    for (const Part& part : parts) {
        int column = length > 0 ? int((passed + part.length / 2) / length * float(columns)) : 0;
        lists[size_t(std::min(column, columns - 1))].push_back(part.box);
        passed += part.length;
    }
    Json row = Json::array();
    for (Json& list : lists) {
        if (!list.empty()) row.push_back({{"look", "panel"}, {"column", std::move(list)}, {"grow", 1}});
    }
    return {{"row", row}, {"align", "TopLeft"}, {"scroll", true}, {"grow", 1}};
}

/// Returns a card with pictures on the left, and texts and buttons below each other on the right.
Json Arranger::Card() {
    std::vector<Part> pictures = Take([](const LayoutField& field) { return field.kind == Kind::Picture; });
    std::vector<Part> buttons = Take([](const LayoutField& field) { return field.kind == Kind::Button; });
    Json row = Boxes(pictures), column = Boxes(Take([](const LayoutField&) { return true; }));
    if (buttons.size() > 1) {
        column.push_back({{"grid", Boxes(buttons)}, {"cell", {220, 72}}});
    } else if (!buttons.empty()) {
        column.push_back(buttons[0].box);
    }
    if (!column.empty()) row.push_back({{"column", column}, {"grow", 1}});
    return {{"look", "card"}, {"row", row}};
}

/// Returns a popup with a title bar, the widgets below each other (in columns if there are many), and a row of buttons.
/// The close button sits on the upper right corner.
Json Arranger::Popup() {
    Json behind = Boxes(Take([](const LayoutField& field) { return IsBackdrop(field.name); }));
    Json popup = Json::array(), content = Json::array();
    for (Part& title : TakeTitle()) {
        title.box.update({{"style", "popup-title"}, {"align", "Center"}});
        popup.push_back({{"look", "popup-header"}, {"padding", {96, 24, 96, 24}}, {"column", {title.box}}});
    }
    std::vector<Part> closing = Take([](const LayoutField& field) { return IsCalled(field, "close"); });
    std::vector<Part> body =
        Take([&](const LayoutField& field) { return field.kind != Kind::Button && !HoldsButtons(field); });
    Json actions = Boxes(Take([](const LayoutField&) { return true; }));

    float length = 0;
    for (const Part& part : body) length += part.length;
    bool large = length > PageLength;
    content = large ? Json{InColumns(body)} : Boxes(body);
    if (actions.size() > 4) {
        content.push_back({{"grid", actions}, {"cell", {280, 80}}, {"align", "Top"}});
    } else if (!actions.empty()) {
        content.push_back({{"row", actions}, {"align", "Center"}});
    }
    popup.push_back({{"column", content},
                     {"padding", {48, 36, 48, 40}},
                     {"spacing", 28},
                     {"align", "Top"},
                     {"grow", large ? 1 : 0}});
    for (Part& close : closing) {
        close.box.update({{"style", "close"}, {"dock", "TopRight"}, {"inset", {-24, -24}}});
        popup.push_back(close.box);
    }
    return {{"behind", behind}, {"look", "popup"}, {"size", {large ? 1640 : 1000, large ? 940 : 0}},
            {"column", popup},  {"padding", 8},    {"spacing", 0}};
}

Json Arranger::Page() {
    Json behind = Boxes(Take([](const LayoutField& field) { return IsBackdrop(field.name); }));
    Json header = Header(), page = Json::array();
    if (!header.empty()) page.push_back({{"row", header}});
    page.push_back(
        InColumns(Take([&](const LayoutField& field) { return field.kind != Kind::Button && !HoldsButtons(field); })));
    Json actions = Boxes(Take([](const LayoutField&) { return true; }));
    if (actions.size() > 5) {
        page.push_back({{"grid", actions}, {"cell", {280, 80}}});
    } else if (!actions.empty()) {
        page.push_back({{"row", actions}, {"align", "Right"}});
    }
    // These views lie over something that must stay visible, or belong to another page, so they have no background.
    bool within = HasWord(view, {"attachable", "tabView"});
    bool clear = within || HasWord(view, {"overlay", "hud", "toast", "gameplay"});
    return {{"behind", behind}, {"look", clear ? "" : "page"}, {"column", page}, {"padding", within ? 0 : 48}};
}
}  // namespace

Json DefaultLayout(std::string_view view, std::vector<LayoutField> fields, bool nested) {
    Arranger arranger(view, std::move(fields));
    if (nested) return arranger.Card();
    return HasWord(view, {"popup", "dialog", "confirmation"}) ? arranger.Popup() : arranger.Page();
}

bool IsBackdrop(std::string_view name) {
    return HasWord(name, {"backdrop", "blocker", "backgroundButton"});
}

bool HasWord(std::string_view name, std::initializer_list<std::string_view> words) {
    return std::any_of(words.begin(), words.end(),
                       [&](std::string_view word) { return FindIgnoringCase(name, word) != std::string_view::npos; });
}

std::string_view Stem(std::string_view name, std::initializer_list<std::string_view> endings) {
    for (std::string_view ending : endings) {
        if (name.size() > ending.size() && name.ends_with(ending)) return name.substr(0, name.size() - ending.size());
    }
    return name;
}

}  // namespace Engine
