#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Text.h"

namespace Engine {

struct ControlStyle;

/// Base class of the widgets that react to touches. A control shows its state (normal, pressed, disabled…) with the
/// shapes of a control style. It creates missing parts, such as its background, so that a control added to an empty
/// entity is complete.
class Control : public Component, public IPointerHover, public IPointerPress {
public:
    RectTransform& GetRect() const;

    bool Interactable() const { return interactable; }
    void SetInteractable(bool value);
    /// Returns true if the control is enabled, and both it and all groups above it are interactable and not held.
    bool CanInteract() const;
    bool Pressed() const { return pressed; }

    /// Returns the text that shows the caption or the value. Null if the control has none.
    Text* Label() const { return label.Get(); }

    /// Name of a control style, such as "button", "button-green" or "tab".
    const std::string& StyleName() const { return style; }
    void SetStyle(std::string name);

    /// Creates the control's missing parts, such as its background.
    virtual void MakeParts();

    /// The size that the control requests from layout groups.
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
    /// Call this when the preferred size has changed, so that layout groups adapt.
    void Resized();
    /// Returns true if the control must not look disabled. Unlike CanInteract, ignores holds.
    bool LooksUsable() const;
    /// Updates the look to match the current state.
    virtual void ShowState();
    /// Returns true if the control has the "selected" look, such as a toggle that is on.
    virtual bool ShowsSelected() const { return false; }
    const ControlStyle& Look() const;
    /// Returns the child with this name and creates it if necessary. Sets the picture unless the child already has one.
    static Image& Part(Entity& parent, const char* name, const Sprite& picture);
    /// Creates a text in the control's style, inside its padding.
    Text& LabelPart(const char* name, Side align);
    /// Tints a graphic, in addition to its own colour.
    static void Shade(Graphic& graphic, Color shade);
    /// Shows the control's state with the shape or tint of an image.
    void ShowShape(Image& image);
    /// Returns true if the text uses one of the control style's text styles. Otherwise it was customised and must keep
    /// its look.
    static bool IsTextOf(const ControlStyle& look, const Text& text);
    /// Returns the tint of labels and icons: white if the control can be used, otherwise half transparent.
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

/// A button with a caption, an icon or both.
class Button : public Control, public IPointerClick {
public:
    Event<> OnClick;
    /// Calls OnClick as if the player had pressed the button. Does nothing if the button is disabled.
    void Click();

    /// Returns the label's text; empty without a label.
    const std::string& Caption() const;
    /// Creates the label if the button has none yet.
    void SetCaption(std::string value);
    /// The icon is shown in front of the caption or, without a caption, in the middle.
    void SetIcon(Sprite value);

    void MakeParts() override;
    float PreferredWidth() override;
    void Describe(Fields& fields) override;
    void OnPointerClick(const PointerData& pointer) override;

protected:
    void ShowState() override;

private:
    void PlaceParts();

    /// Text for the label when it is created.
    std::string caption;
    Sprite icon;
    Ref<Image> iconImage;
};

class ToggleGroup;

/// A switch that is either on or off.
class Toggle : public Control, public IPointerClick {
public:
    Toggle() { style = "toggle"; }

    Event<bool> OnValueChanged;
    bool IsOn() const { return isOn; }
    /// Calls OnValueChanged if the value changes.
    void SetIsOn(bool value);
    void SetIsOnWithoutNotice(bool value);
    /// Puts the toggle into a group, in which at most one toggle is on. Null removes it from its group.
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
    /// Visible while the toggle is on.
    Ref<Graphic> mark;
    /// Frame around the mark. Null if the toggle has none.
    Ref<Image> box;
};

/// A set of toggles of which at most one is on.
class ToggleGroup final : public Component {
public:
    /// Lets the player switch off the active toggle by touching it again.
    bool allowSwitchOff = false;

    const std::vector<Ref<Toggle>>& Toggles() const { return toggles; }
    /// Returns the toggle that is on, or null if all are off.
    Toggle* Active() const;

    void Describe(Fields& fields) override;

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

/// Lets the player choose a value from a range by dragging. Also used as a progress bar.
class Slider : public Control, public IPointerDrag {
public:
    Slider() { style = "slider"; }

    Event<float> OnValueChanged;
    float Value() const { return value; }
    /// Clamps the value to the range. Calls OnValueChanged if the value changes.
    void SetValue(float value);
    void SetValueWithoutNotice(float value);
    /// The value's position in the range, from 0 to 1.
    float NormalizedValue() const;
    void SetNormalizedValue(float value);
    float MinValue() const { return minValue; }
    float MaxValue() const { return maxValue; }
    void SetRange(float min, float max);
    void SetWholeNumbers(bool value);
    bool Vertical() const { return vertical; }
    /// Puts the smallest value on the right instead of the left.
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
    /// Areas in which the fill and the handle move. Null if the layout provides its own fill and handle.
    Ref<RectTransform> track, range;
};

/// Lets the player choose one of several options from a list that opens next to the control.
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
    /// Index of the chosen option.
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

/// A text field for the player to type in, with one line or several.
class InputField : public Control, public IPointerClick, public IKeyFocus {
public:
    InputField() { style = "input"; }

    enum class Content : uint8_t { Standard, WholeNumber, DecimalNumber, Alphanumeric, Name, Email, Password };

    Event<const std::string&> OnValueChanged;
    /// Called when the player presses Enter or the focus moves elsewhere.
    Event<const std::string&> OnEndEdit;
    /// Called when the player presses Enter in a field with a single line.
    Event<const std::string&> OnSubmit;

    const std::string& GetText() const { return text; }
    /// Cuts the text to the character limit. Calls OnValueChanged if the text changes.
    void SetText(std::string value);
    void SetTextWithoutNotice(std::string value);
    /// Maximum length in UTF-16 units, of which an emoji has two or more. 0 for no limit.
    void SetCharacterLimit(int value);
    void SetContent(Content value);
    void SetMultiline(bool value);
    void SetReadOnly(bool value) { readOnly = value; }
    /// Text that is shown while the field is empty.
    void SetPlaceholder(std::string value);

    bool IsFocused() const { return focused; }
    void Focus();

    void MakeParts() override;
    void Describe(Fields& fields) override;
    void OnPointerClick(const PointerData& pointer) override;
    void OnFocus() override;
    void OnFocusLost() override;
    bool OnKey(const KeyEvent& key) override;
    std::optional<Rect> Caret() const override;
    void OnFrame() override;

protected:
    void ShowState() override;
    bool ShowsSelected() const override { return focused; }

private:
    bool Accepts(char32_t letter, size_t place) const;
    void Insert(std::string_view typed);
    /// Moves the caret and ends the selection.
    void MoveCaret(size_t place);
    /// Deletes the selected text or, if nothing is selected, the text between the caret and the given place.
    void DeleteUpTo(size_t place);
    void Copy() const;
    void Paste();
    void FocusNext(int step);
    void Show();

    std::string text, placeholder;
    int characterLimit = 0;
    Content content = Content::Standard;
    bool multiline = false, readOnly = false, focused = false, allSelected = false;
    size_t caret = 0;
    /// Text at the caret that an input method may still change.
    std::string composed;
    float blink = 0;
    Ref<Text> shown, hint;
    Ref<Image> caretImage;
};

}  // namespace Engine
