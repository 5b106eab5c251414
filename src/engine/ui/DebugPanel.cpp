/*
 * Offers debug widgets that are requested anew in each frame, but keeps real interface widgets
 * behind them. DebugPanel::OnFrame runs OnPanel between BeginFrame and EndFrame of its Board. Each
 * call takes the widget at the next index, moves it into place and returns what the player did to
 * it since the last call. Begin and End keep a stack of offsets and scales that applies to the
 * calls between them, so they must be paired.
 */
#include "engine/ui/DebugPanel.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

namespace Engine {

void DebugWidgets::BeginFitted(Vector2 canvas) {
    Vector2 screen = ScreenSize();
    // Fits the whole area and centres it. An area of 1200 by 600 on a screen of 2400 by 1080 gets
    // min(2, 1.8) = 1.8, fills 2160 by 1080 pixels and starts at 120, 0.
    float scale = std::min(screen.x / canvas.x, screen.y / canvas.y);
    Begin((screen - canvas * scale) / 2, scale);
}

/// Keeps a real widget for each call and reuses it as long as every frame makes the same calls in the same order.
class DebugPanel::Board final : public DebugWidgets {
public:
    explicit Board(Entity& owner) : root(&Entity::Create("Debug panel", &owner)) {
        canvas = &root->Add<Canvas>();
        canvas->SetSortingOrder(32000);
    }
    ~Board() override {
        if (root) root->Destroy();
    }

    void BeginFrame() {
        canvas->SetReferenceSize(ScreenSize());  // makes one unit one pixel
        next = 0;
        // Drops scopes that the last frame left open, for example because OnPanel threw before
        // calling End.
        scopes.clear();
    }
    void EndFrame() {
        // Widgets that no call took in this frame are removed, so the list ends up as long as the
        // number of calls.
        for (size_t i = next; i < widgets.size(); ++i) widgets[i]->entity->DestroyNow();
        widgets.resize(next);
    }

    Vector2 ScreenSize() const override { return Screen::Of(root->GetWorld()).Size(); }
    void Begin(Vector2 offset, float scale) override {
        Scope outer = Current();
        // Scopes nest: an offset of 10, 0 and a scale of 1.5 inside a scope at 100, 50 with scale
        // 2 give 120, 50 and 3.
        scopes.push_back({outer.offset + offset * outer.scale, outer.scale * scale});
    }
    void End() override {
        if (!scopes.empty()) scopes.pop_back();
    }

    void Label(Rect area, std::string_view text, const DebugLook& look) override {
        auto& label = Take<Text>(area);
        if (label.GetText() != text) label.SetText(std::string(text));
        Write(label, look);
        label.SetRaycastTarget(false);
    }

    void Box(Rect area, Color color) override { Take<Image>(area).SetColor(color); }

    bool Button(Rect area, std::string_view text, const DebugLook& look) override {
        auto& button = Take<Engine::Button>(area);
        Listen(button.OnClick);
        if (button.Caption() != text) button.SetCaption(std::string(text));
        if (button.Label()) Write(*button.Label(), look);
        return Touched();
    }

    bool TextField(Rect area, std::string& text) override {
        auto& field = Take<InputField>(area);
        Listen(field.OnValueChanged);
        return Exchange(text, field.GetText(), [&] { field.SetTextWithoutNotice(text); });
    }

    bool Toggle(Rect area, bool& value, std::string_view text) override {
        auto& toggle = Take<Engine::Toggle>(area);
        Listen(toggle.OnValueChanged);
        if (toggle.Caption() != text) toggle.SetCaption(std::string(text));
        return Exchange(value, toggle.IsOn(), [&] { toggle.SetIsOnWithoutNotice(value); });
    }

    bool Slider(Rect area, float& value, float min, float max) override {
        auto& slider = Take<Engine::Slider>(area);
        Listen(slider.OnValueChanged);
        // The range goes first, so that the value is set against the new limits, not the old ones.
        if (slider.MinValue() != min || slider.MaxValue() != max) slider.SetRange(min, max);
        return Exchange(value, slider.Value(), [&] { slider.SetValueWithoutNotice(value); });
    }

private:
    struct Scope {
        Vector2 offset;
        float scale = 1;
    };
    struct Widget {
        Ref<Entity> entity;
        Component* component;
        Subscription listening;
        bool touched = false;
    };

    Scope Current() const { return scopes.empty() ? Scope() : scopes.back(); }

    /// Returns the widget that this call had in the last frame, or a new one.
    template <class T>
    T& Take(Rect area) {
        if (next == widgets.size()) widgets.push_back(nullptr);
        auto& widget = widgets[next];
        // Widgets are matched by index and type alone. If a label before a button is left out, the
        // button's call finds the text at that index and replaces it, and what the old button held
        // is lost.
        if (!widget || widget->component->Type().cppType != typeid(T)) {
            if (widget) widget->entity->DestroyNow();
            Entity& entity = Entity::Create("", root.Get());
            // Puts a replacement where the old widget was among its siblings, not at the end.
            entity.SetSiblingIndex(int(next));
            widget = std::make_unique<Widget>(Widget{&entity, &entity.Add<T>(), {}});
        }
        ++next;
        Scope scope = Current();
        Vector2 place = scope.offset + Vector2{area.x, area.y} * scope.scale;
        RectTransform::Of(*widget->entity).Dock(Side::TopLeft, area.Size() * scope.scale, place);
        return static_cast<T&>(*widget->component);
    }

    // Valid only after Take in the same call, because it refers to the widget before the next
    // index.
    Widget& Taken() { return *widgets[next - 1]; }
    bool Touched() { return std::exchange(Taken().touched, false); }

    template <class... Args>
    void Listen(Event<Args...>& event) {
        Widget& widget = Taken();
        // Subscribes once per widget, since a reused one keeps its subscription. The captured
        // reference stays valid while the list grows, because the list holds pointers and the
        // widgets themselves don't move.
        if (!widget.listening) widget.listening = event.Subscribe([&widget](Args...) { widget.touched = true; });
    }

    /// Copies a change by the player to the variable, and a change by the code to the widget.
    template <class T, class Show>
    bool Exchange(T& variable, const T& shown, Show show) {
        // A change by the player wins over one made by the code in the meantime. The other
        // direction uses setters without notice, so that the code's own change isn't reported as
        // the player's.
        if (Touched()) {
            variable = shown;
            return true;
        }
        if (variable != shown) show();
        return false;
    }

    void Write(Text& text, const DebugLook& look) {
        // Begin scales only positions and sizes, not the entities, so the font size has to be
        // multiplied separately.
        text.SetFontSize(look.fontSize * Current().scale);
        text.SetFontStyle(look.bold ? FontStyle::Bold : FontStyle::Normal);
        text.SetAlign(look.align);
        text.SetWraps(look.wraps);
        text.SetColor(look.color);
    }

    Ref<Entity> root;
    Ref<Canvas> canvas;
    std::vector<std::unique_ptr<Widget>> widgets;
    size_t next = 0;
    std::vector<Scope> scopes;
};

// Defined here because the unique_ptr needs the complete Board to delete it.
DebugPanel::DebugPanel() = default;
DebugPanel::~DebugPanel() = default;

void DebugPanel::OnFrame() {
    if (!board) board = std::make_unique<Board>(Owner());
    board->BeginFrame();
    // After an exception EndFrame must still run: it removes the widgets that OnPanel didn't
    // reach, while those already taken stay.
    try {
        OnPanel(*board);
    } catch (...) {
        LogCurrentException("in OnPanel of " + Type().name);
    }
    board->EndFrame();
}

void DebugPanel::OnDisable() {
    // Destroys the widgets along with the board. The next OnFrame builds a new one.
    board.reset();
}

}  // namespace Engine
