/*
 * Turns a button name such as "Xbox-South" into a drawing on a 100 by 100 canvas whose y axis
 * points up. DrawGamepadButton splits the name into family and button. The button picks the shape:
 * face button, direction cross, shoulder or plain disc; the family then picks colours and
 * lettering. Letters are strokes from a small table, which Write scales and centres, so no font is
 * involved. Paint and placement stay set on the painter until changed, and shapes are laid down
 * from back to front.
 */
#include "art/GamepadButtons.h"

namespace Art {
namespace {
constexpr Color Lit{1, 1, 1, 1}, Faint{1, 1, 1, 0.3f}, Plastic = Color::Rgb(0x1B2436), Rim = Color::Rgb(0x52617F);

/// The strokes of a letter, relative to its height. A Gap begins a new stroke.
struct Letter {
    char letter;
    float width;
    // The list does not own its points. Their array lives as long as the table Letters at
    // namespace scope, whereas a Letter built in a function and kept longer would refer to dead
    // points.
    std::initializer_list<Vector2> points;
};
constexpr Vector2 Gap{-1, -1};
const Letter Letters[] = {
    {'A', 0.8f, {{0, 0}, {0.4f, 1}, {0.8f, 0}, Gap, {0.16f, 0.34f}, {0.64f, 0.34f}}},
    {'B',
     0.66f,
     {{0, 0},
      {0, 1},
      {0.4f, 1},
      {0.56f, 0.9f},
      {0.56f, 0.65f},
      {0.4f, 0.54f},
      {0, 0.54f},
      Gap,
      {0.4f, 0.54f},
      {0.66f, 0.4f},
      {0.66f, 0.14f},
      {0.46f, 0},
      {0, 0}}},
    {'L', 0.55f, {{0, 1}, {0, 0}, {0.55f, 0}}},
    {'R',
     0.64f,
     {{0, 0},
      {0, 1},
      {0.42f, 1},
      {0.6f, 0.87f},
      {0.6f, 0.62f},
      {0.42f, 0.48f},
      {0, 0.48f},
      Gap,
      {0.34f, 0.48f},
      {0.64f, 0}}},
    {'S',
     0.6f,
     {{0.58f, 0.86f},
      {0.42f, 1},
      {0.16f, 1},
      {0, 0.86f},
      {0, 0.66f},
      {0.14f, 0.54f},
      {0.46f, 0.46f},
      {0.6f, 0.34f},
      {0.6f, 0.14f},
      {0.44f, 0},
      {0.16f, 0},
      {0, 0.14f}}},
    {'T', 0.7f, {{0, 1}, {0.7f, 1}, Gap, {0.35f, 1}, {0.35f, 0}}},
    {'X', 0.7f, {{0, 0}, {0.7f, 1}, Gap, {0, 1}, {0.7f, 0}}},
    {'Y', 0.74f, {{0, 1}, {0.37f, 0.5f}, {0.74f, 1}, Gap, {0.37f, 0.5f}, {0.37f, 0}}},
    {'Z', 0.66f, {{0, 1}, {0.66f, 1}, {0, 0}, {0.66f, 0}}},
    {'1', 0.3f, {{0, 0.78f}, {0.3f, 1}, {0.3f, 0}}},
    {'2', 0.6f, {{0, 0.8f}, {0.14f, 0.97f}, {0.4f, 1}, {0.58f, 0.86f}, {0.58f, 0.66f}, {0, 0}, {0.6f, 0}}},
    {'3',
     0.6f,
     {{0.02f, 0.88f},
      {0.2f, 1},
      {0.42f, 1},
      {0.58f, 0.86f},
      {0.58f, 0.66f},
      {0.42f, 0.54f},
      {0.2f, 0.54f},
      Gap,
      {0.42f, 0.54f},
      {0.6f, 0.4f},
      {0.6f, 0.14f},
      {0.42f, 0},
      {0.16f, 0},
      {0, 0.12f}}},
};

// Centres the text on {50, 50}. The width starts at minus one space because n letters have n - 1
// spaces: "LT" at height 30 is (0.55 + 0.3 + 0.7) * 30 = 46.5 wide, so it begins at x 26.75 and
// the T at 52.25.
void Write(Painter& c, std::string_view text, float height, float stroke) {
    constexpr float Space = 0.3f;
    float width = -Space;
    auto find = [](char letter) {
        for (const Letter& one : Letters) {
            if (one.letter == letter) return &one;
        }
        // A letter without an entry is drawn as the first one, A, so the result is never null. New
        // labels need their letters added to the table.
        return &Letters[0];
    };
    for (char letter : text) width += find(letter)->width + Space;
    Vector2 corner{50 - width * height / 2, 50 - height / 2};
    for (char letter : text) {
        const Letter& known = *find(letter);
        const Vector2* last = nullptr;
        for (const Vector2& point : known.points) {
            // Both ends are checked because last also moves onto the Gap: in A the segments into
            // and out of it are skipped, which keeps the crossbar apart from the end of the legs.
            if (last && point != Gap && *last != Gap) c.Line(corner + *last * height, corner + point * height, stroke);
            last = &point;
        }
        corner.x += (known.width + Space) * height;
    }
}

void Disc(Painter& c) {
    c.Paint(Rim).Circle({50, 50}, 47);
    c.Paint(Plastic).Circle({50, 50}, 41);
}

/// Draws one of the buttons under the right thumb: 0 is the lowest one, followed by right, left and top.
void DrawFace(Painter& c, std::string_view family, int button) {
    // The index must be 0 to 3, since it reads the colour tables and label strings directly. Their
    // order matches Face in DrawGamepadButton, so South on Switch is B and East is A.
    Disc(c);
    if (family == "Xbox") {
        constexpr uint32_t Colors[] = {0x6BD13C, 0xF25545, 0x3F9CF5, 0xFFC72E};
        c.Paint(Color::Rgb(Colors[button]));
        Write(c, std::string_view("ABXY").substr(size_t(button), 1), 44, 11);
    } else if (family == "Switch") {
        c.Paint(Lit);
        Write(c, std::string_view("BAYX").substr(size_t(button), 1), 44, 11);
    } else if (family == "Playstation") {
        constexpr uint32_t Colors[] = {0x8FB4FF, 0xFF6E70, 0xF29AD2, 0x55D8B4};
        c.Paint(Color::Rgb(Colors[button]));
        if (button == 0) Write(c, "X", 40, 8);
        if (button == 1) c.Ring({50, 50}, 23, 8);
        if (button == 2) {
            c.Box({50, 50}, {46, 46}, 2);
            c.Paint(Plastic).Box({50, 50}, {31, 31});
        }
        if (button == 3) {
            constexpr Vector2 Corners[] = {{50, 74}, {75, 33}, {25, 33}};
            for (int i = 0; i < 3; ++i) c.Line(Corners[i], Corners[(i + 1) % 3], 8);
        }
    } else {
        constexpr Vector2 Places[] = {{50, 29}, {71, 50}, {29, 50}, {50, 71}};
        for (int i = 0; i < 4; ++i) c.Paint(i == button ? Lit : Faint).Circle(Places[i], i == button ? 11.0f : 8.0f);
    }
}

void DrawCross(Painter& c, float degrees) {
    // Both bars of the rim come before the inner ones. Bar by bar, the second rim would cut across
    // the first inner bar. The inner bars are 10 smaller, which leaves a rim of 5.
    c.Paint(Rim).Box({50, 50}, {36, 96}, 8);
    c.Box({50, 50}, {96, 36}, 8);
    c.Paint(Plastic).Box({50, 50}, {26, 86}, 4);
    c.Box({50, 50}, {86, 26}, 4);
    c.Paint(Lit).Place({50, 50}, 1, degrees).Polygon({{50, 88}, {62, 68}, {38, 68}}, 1.5f);
    c.Place();
}

void DrawShoulder(Painter& c, std::string_view family, bool right, bool trigger) {
    c.Paint(Rim).Box({50, 50}, {96, 62}, 18);
    c.Paint(Plastic).Box({50, 50}, {85, 51}, 13);
    std::string text(1, right ? 'R' : 'L');
    if (family == "Xbox") text += trigger ? 'T' : 'B';
    if (family == "Switch" && trigger) text.insert(text.begin(), 'Z');
    if (family != "Xbox" && family != "Switch") text += trigger ? '2' : '1';
    c.Paint(Lit);
    Write(c, text, 30, 7.5f);
}
}  // namespace

void DrawGamepadButton(Painter& painter, std::string_view name) {
    size_t bar = name.find('-');
    // Without a hyphen the whole name is the family and the button is empty. The test is needed
    // because npos + 1 wraps to 0, which would make the whole name the button too.
    std::string_view family = name.substr(0, bar), button = bar == name.npos ? "" : name.substr(bar + 1);
    constexpr std::string_view Face[] = {"South", "East", "West", "North"}, Cross[] = {"Up", "Right", "Down", "Left"};
    for (int i = 0; i < 4; ++i) {
        if (button == Face[i]) return DrawFace(painter, family, i);
        if (button == Cross[i]) return DrawCross(painter, 90 * float(i));
    }
    bool right = button.starts_with("Right");
    if (button.ends_with("Shoulder") || button.ends_with("Trigger")) {
        return DrawShoulder(painter, family, right, button.ends_with("Trigger"));
    }
    Disc(painter);
    painter.Paint(Lit);
    if (button.ends_with("StickPress")) {
        Write(painter, std::string(1, right ? 'R' : 'L') + (family == "Xbox" ? 'S' : '3'), 32, 8);
    } else if (button == "Start") {
        for (float y : {36.0f, 50.0f, 64.0f}) painter.Line({33, y}, {67, y}, 6);
    } else if (button == "Select") {
        painter.Box({43, 56}, {32, 26}, 2);
        painter.Paint(Plastic).Box({58, 43}, {38, 32}, 2);
        painter.Paint(Lit).Box({58, 43}, {30, 24}, 2);
    }
}

}  // namespace Art
