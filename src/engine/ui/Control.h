#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Text.h"

namespace Engine {

struct ControlStyle;

/// Base of the widgets that react to touches. It shows its state (normal, pressed, switched off…) by the shapes of a
/// control style and makes what it lacks of its look when it is created: a control added to an empty entity is
/// complete.
class Control : public Component, public IPointerHover, public IPointerPress {
public:
    RectTransform& GetRect() const;

    bool Interactable() const { return interactable; }
    void SetInteractable(bool value);
    /// Interactable itself, and so are all groups above.
    bool CanInteract() const;
    bool Pressed() const { return pressed; }

    /// Writes the caption or the value; null when it has none.
    Text* Label() const { return label.Get(); }

    /// A control style's name: "button", "button-green", "tab"…
    const std::string& StyleName() const { return style; }
    void SetStyle(std::string name);

    /// Makes the parts that a complete control of this kind has and this one lacks.
    virtual void MakeParts();

    /// The size that it would like, for layout groups.
    virtual float PreferredWidth();
    virtual float PreferredHeight(float width);

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnPointerEnter(const PointerData& pointer) override;
    void OnPointerExit(const PointerData& pointer) override;
    void OnPointerDown(const PointerData& pointer) override;
    void OnPointerUp(const PointerData& pointer) override;

protected:
    /// It would like another size.
    void Resized();
    /// Its look has to change.
    virtual void ShowState();
    /// Kept in the selected look, such as a toggle that is on.
    virtual bool ShowsSelected() const { return false; }
    const ControlStyle& Look() const;
    /// A child of this name, made with that picture if it isn't there.
    static Image& Part(Entity& parent, const char* name, const Sprite& picture);
    /// One that writes in the style's way, inside its padding.
    Text& LabelPart(const char* name, Side align);
    /// Multiplies what a graphic draws, whatever its own colour is.
    static void Shade(Graphic& graphic, Color shade);
    /// Lets a picture tell the state.
    void ShowShape(Image& image);
    /// Whether the text has the look that the style gives it, and not one of its own.
    static bool IsTextOf(const ControlStyle& look, const Text& text);
    /// White while it can be used.
    Color ContentShade() const;

    std::string style = "button";
    Ref<Image> background;
    Ref<Text> label;
    bool interactable = true;
    bool pressed = false, hovered = false;

private:
    friend class CanvasGroup;
    static bool IsShapeOf(const ControlStyle& look, const Sprite& picture);
};

/// Something to press.
class Button : public Control, public IPointerClick {
public:
    Event<> OnClick;
    /// As if it was pressed, if it can be.
    void Click();

    /// What its label says; empty when it has none.
    const std::string& Caption() const;
    /// Creates the label when the button has none yet.
    void SetCaption(std::string value);
    /// Shown before the caption, or instead of it.
    void SetIcon(Sprite value);

    void MakeParts() override;
    float PreferredWidth() override;
    void Describe(Fields& fields) override;
    void OnPointerClick(const PointerData& pointer) override;

protected:
    void ShowState() override;

private:
    void PlaceParts();

    /// For the label when it is made.
    std::string caption;
    Sprite icon;
    Ref<Image> iconImage;
};

class ToggleGroup;

/// On or off.
class Toggle : public Control, public IPointerClick {
public:
    Toggle() { style = "toggle"; }

    Event<bool> OnValueChanged;
    bool IsOn() const { return isOn; }
    /// Raises OnValueChanged if it changes.
    void SetIsOn(bool value);
    void SetIsOnWithoutNotice(bool value);
    /// At most one toggle of a group is on.
    void SetGroup(ToggleGroup* value);
    ToggleGroup* Group() const { return group.Get(); }

    const std::string& Caption() const;
    void SetCaption(std::string value);

    void MakeParts() override;
    float PreferredWidth() override;
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnPointerClick(const PointerData& pointer) override;

protected:
    void ShowState() override;
    bool ShowsSelected() const override { return isOn; }

private:
    friend class ToggleGroup;

    bool isOn = false;
    std::string caption;
    Ref<ToggleGroup> group;
    /// Seen while it is on.
    Ref<Graphic> mark;
    /// In which the mark stands, if there is one.
    Ref<Image> box;
};

/// Toggles of which one is on at a time.
class ToggleGroup final : public Component {
public:
    /// Whether the one that is on can be switched off by touching it.
    bool allowSwitchOff = false;

    const std::vector<Ref<Toggle>>& Toggles() const { return toggles; }
    /// Null when none is on.
    Toggle* Active() const;

    void Describe(Fields& fields) override;

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

/// A value between two others, set by dragging; or a bar that only shows one.
class Slider : public Control, public IPointerDrag {
public:
    Slider() { style = "slider"; }

    Event<float> OnValueChanged;
    float Value() const { return value; }
    /// Clamped; raises OnValueChanged if it changes.
    void SetValue(float value);
    void SetValueWithoutNotice(float value);
    /// From 0 to 1 between the smallest and the greatest value.
    float NormalizedValue() const;
    void SetNormalizedValue(float value);
    float MinValue() const { return minValue; }
    float MaxValue() const { return maxValue; }
    void SetRange(float min, float max);
    void SetWholeNumbers(bool value);
    bool Vertical() const { return vertical; }
    /// The smallest value stands on the right.
    void SetFromRight(bool value);

    void MakeParts() override;
    void Describe(Fields& fields) override;
    void OnPointerDown(const PointerData& pointer) override;
    void OnDrag(const PointerData& pointer) override;

protected:
    void ShowState() override;

private:
    float Fitted(float value) const;
    void Follow(const PointerData& pointer);
    void Show();
    void PlaceParts();

    float value = 0, minValue = 0, maxValue = 1;
    bool wholeNumbers = false, vertical = false, fromRight = false;
    Ref<RectTransform> fill, handle;
    /// Made by the slider itself: where the fill and the handle move.
    Ref<RectTransform> track, range;
};

/// One of several texts, chosen from a list that opens below it.
class Dropdown : public Control, public IPointerClick {
public:
    Dropdown() { style = "dropdown"; }

    struct Option {
        std::string text;
        Sprite picture;
        void Describe(Fields& fields);
    };

    Event<int> OnValueChanged;
    const std::vector<Option>& Options() const { return options; }
    void SetOptions(std::vector<Option> value);
    void SetOptions(const std::vector<std::string>& texts);
    /// Index of the chosen one.
    int Value() const { return value; }
    void SetValue(int value);
    void SetValueWithoutNotice(int value);

    bool IsOpen() const { return bool(list); }
    void Open();
    void Close();

    void MakeParts() override;
    void Describe(Fields& fields) override;
    void OnDisable() override;
    void OnPointerClick(const PointerData& pointer) override;

private:
    void Show();

    std::vector<Option> options;
    int value = 0;
    Ref<Entity> list;
    Subscriptions openList;
};

/// A line, or several, for the player to write in.
class InputField : public Control, public IPointerClick, public IKeyFocus {
public:
    InputField() { style = "input"; }

    enum class Content : uint8_t { Standard, WholeNumber, DecimalNumber, Alphanumeric, Name, Email, Password };

    Event<const std::string&> OnValueChanged;
    /// Enter was pressed, or the focus went elsewhere.
    Event<const std::string&> OnEndEdit;
    /// Enter was pressed.
    Event<const std::string&> OnSubmit;

    const std::string& GetText() const { return text; }
    /// Cut to the limit; raises OnValueChanged if it changes.
    void SetText(std::string value);
    void SetTextWithoutNotice(std::string value);
    /// In characters; 0 means none.
    void SetCharacterLimit(int value);
    void SetContent(Content value);
    void SetMultiline(bool value);
    void SetReadOnly(bool value) { readOnly = value; }
    /// Shown while it is empty.
    void SetPlaceholder(std::string value);

    bool IsFocused() const { return focused; }
    void Focus();

    void MakeParts() override;
    void Describe(Fields& fields) override;
    void OnPointerClick(const PointerData& pointer) override;
    void OnFocus() override;
    void OnFocusLost() override;
    bool OnKey(const KeyEvent& key) override;
    void OnFrame() override;

protected:
    void ShowState() override;
    bool ShowsSelected() const override { return focused; }

private:
    bool Accepts(char32_t letter, size_t place) const;
    void Insert(std::string_view typed);
    void Replace(size_t from, size_t to, std::string_view with);
    void Copy() const;
    void Paste();
    void FocusNext(int step);
    void Show();

    std::string text, placeholder;
    int characterLimit = 0;
    Content content = Content::Standard;
    bool multiline = false, readOnly = false, focused = false, allSelected = false;
    size_t caret = 0;
    float blink = 0;
    Ref<Text> shown, hint;
    Ref<Image> caretImage;
};

}  // namespace Engine
