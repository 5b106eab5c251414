/*
 * Edits UTF-8 text with a caret that is a byte offset into it. Typed and pasted text goes through
 * Insert, deletions through DeleteUpTo, and text set by code through SetTextWithoutNotice; a
 * change then reaches Show, which derives the visible text, the caret and the scrolling from the
 * fields. The selection is all or nothing. Text that is still being composed stays apart in
 * `composed` and enters `text` only once it is typed or the focus is lost. Before MakeParts has
 * created the children, Show updates nothing but the control's state.
 */
#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <memory>

#include "engine/base/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Style.h"
#include "engine/ui/text/ContentText.h"
#include "engine/ui/text/TextLines.h"
#include "engine/world/Desktop.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<InputField> registered;
constexpr float BlinkSeconds = 0.53f, CaretWidth = 3, SelectionAlpha = 0.35f;

const uint8_t* Bytes(std::string_view text) {
    return reinterpret_cast<const uint8_t*>(text.data());
}
// Moves by one code point and stays put at the end; `at` must lie on the border of a character. In
// "é", which takes two bytes, 0 leads to 2.
size_t Next(std::string_view text, size_t at) {
    if (at < text.size()) U8_FWD_1(Bytes(text), at, text.size());
    return at;
}
size_t Previous(std::string_view text, size_t at) {
    if (at > 0) U8_BACK_1(Bytes(text), 0, at);
    return at;
}
// Counts code points, so an emoji with a skin tone counts as two.
int CountLetters(std::string_view text) {
    int count = 0;
    for (size_t at = 0; at < text.size(); at = Next(text, at)) ++count;
    return count;
}
// `at` must be less than the text's size, because U8_NEXT reads a byte before it checks anything.
// Malformed bytes give a negative result, which becomes the replacement character.
char32_t LetterAt(std::string_view text, size_t at) {
    UChar32 letter = 0;
    U8_NEXT(Bytes(text), at, text.size(), letter);
    return letter < 0 ? 0xFFFD : char32_t(letter);
}
bool IsAsciiLetterOrDigit(char32_t letter) {
    // The comparison comes first, because isalnum is undefined for values that don't fit into an
    // unsigned char.
    return letter < 128 && std::isalnum(int(letter));
}

/// Returns the next place at which the caret may stand: behind one more letter, or behind a whole emoji, even if that
/// consists of several characters. `step` is 1 for the next place, -1 for the previous one.
size_t Step(std::string_view text, size_t at, int step) {
    const size_t letter = step > 0 ? Next(text, at) : Previous(text, at);
    UErrorCode status = U_ZERO_ERROR;
    // ICU reads the UTF-8 directly here, so the boundaries it finds are byte offsets, like the
    // caret, and not UTF-16 indices.
    const icu::LocalUTextPointer bytes(utext_openUTF8(nullptr, text.data(), int64_t(text.size()), &status));
    const std::unique_ptr<icu::BreakIterator> symbols(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    // At either end of the text there is nowhere to go. If ICU fails, single characters must do,
    // and `symbols` may be null.
    if (U_FAILURE(status) || letter == at) return letter;
    symbols->setText(bytes.getAlias(), status);
    const size_t symbol = size_t(step > 0 ? symbols->following(int32_t(at)) : symbols->preceding(int32_t(at)));
    // Only a cluster that begins with an emoji is crossed as a whole: a thumbs up with a skin tone
    // is one step of 8 bytes. An "e" with a combining accent takes two steps, so Backspace can
    // remove the accent alone.
    return u_hasBinaryProperty(UChar32(LetterAt(text, std::min(at, symbol))), UCHAR_EMOJI) ? symbol : letter;
}

/// Shortens the text to the given number of UTF-16 units. Leaves out an emoji that only partly fits, even if it
/// consists of several characters.
std::string Shortened(const std::string& text, int longest) {
    if (int(Utf16Length(text)) <= longest) return text;
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::BreakIterator> symbols(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    if (!symbols) return Utf16Substring(text, 0, size_t(longest));
    const icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
    symbols->setText(units);
    // Goes to the first boundary behind the limit, then one back, which gives the last boundary
    // that is not beyond it. With a limit of 3, "ab" and a two-unit emoji have boundaries at 0, 1,
    // 2 and 4, so 4 is found first and then 2, and "ab" remains.
    symbols->following(longest);
    return Utf16Substring(text, 0, size_t(symbols->previous()));
}
}  // namespace

// Decides about a single letter that is to be inserted at the byte offset `place`, given the text
// so far. Only Insert asks, so text that code sets isn't filtered.
bool InputField::Accepts(char32_t letter, size_t place) const {
    switch (content) {
        case Content::WholeNumber:
            return (letter >= '0' && letter <= '9') || (letter == '-' && place == 0 && !text.starts_with('-'));
        case Content::DecimalNumber:
            if (letter == '.') return text.find('.') == std::string::npos;
            return (letter >= '0' && letter <= '9') || (letter == '-' && place == 0 && !text.starts_with('-'));
        case Content::Alphanumeric:
            return IsAsciiLetterOrDigit(letter);
        case Content::Name:
            // A space must follow something other than a space, so names can't begin with one or
            // contain two in a row.
            return u_isalpha(UChar32(letter)) || letter == '\'' ||
                   (letter == ' ' && place > 0 && text[place - 1] != ' ');
        case Content::Email:
            if (letter == '@') return text.find('@') == std::string::npos;
            // The range is checked before the cast to char, which would otherwise turn U+0121 into
            // "!".
            return IsAsciiLetterOrDigit(letter) ||
                   (letter < 128 &&
                    std::string_view("!#$%&'*+-/=?^_`{|}~.").find(char(letter)) != std::string_view::npos);
        default:
            return letter == '\n' ? multiline : letter >= ' ' && letter != 0x7F;
    }
}

// Text

void InputField::SetText(std::string value) {
    std::string before = text;
    SetTextWithoutNotice(std::move(value));
    // Compares the text after it was shortened: if the limit cuts the new value back to the old
    // text, there is no notice.
    if (text != before) OnValueChanged(text);
}

void InputField::SetTextWithoutNotice(std::string value) {
    std::string before = std::exchange(text, ValidUtf8(value));
    if (characterLimit > 0) text = Shortened(text, characterLimit);
    if (text == before) return;
    // Keeps the caret's distance from the end, in case code corrects the text while the player is typing.
    const int lettersBehind = CountLetters(std::string_view(before).substr(std::min(caret, before.size())));
    // If "1234" with the caret before "34" becomes "1,234", the caret goes two letters back from
    // the end, from 5 to 3, and is still before "34".
    caret = text.size();
    for (int i = 0; i < lettersBehind; ++i) caret = Previous(text, caret);
    allSelected = false;
    Show();
}

void InputField::SetCharacterLimit(int value) {
    characterLimit = value;
    // Setting the text again shortens it to the new limit and reports that if it made a
    // difference.
    SetText(text);
}
void InputField::SetContent(Content value) {
    content = value;
    Show();
}
void InputField::SetMultiline(bool value) {
    multiline = value;
    if (shown) shown->SetWraps(value);
    Show();
}
void InputField::SetPlaceholder(std::string value) {
    placeholder = std::move(value);
    Show();
}

void InputField::MoveCaret(size_t place) {
    caret = place;
    allSelected = false;
    Show();
}

// Deletes what lies between the caret and `place`, in either direction: in "abc", with the caret
// at 2, place 1 removes the "b". If everything is selected, `place` doesn't matter and the whole
// text goes. DeleteUpTo(caret) therefore deletes the selection, or nothing.
void InputField::DeleteUpTo(size_t place) {
    if (readOnly) return;
    const std::string before = text;
    if (allSelected) {
        caret = 0;
        place = text.size();
    }
    const size_t from = std::min(caret, place);
    text.erase(from, std::max(caret, place) - from);
    MoveCaret(from);
    // Comes last, so that a handler that sets the text again finds the caret already in place.
    if (text != before) OnValueChanged(text);
}

/// Calls OnValueChanged only once, however much text is pasted.
void InputField::Insert(std::string_view typed) {
    const std::string before = text;
    const size_t caretBefore = caret;
    const bool replacesAll = std::exchange(allSelected, false);
    if (replacesAll) {
        text.clear();
        caret = 0;
    }
    const size_t begin = caret;
    // Counted after the selection has been removed, because its letters make room for the new
    // ones.
    const int room = characterLimit > 0 ? characterLimit - int(Utf16Length(text)) : INT32_MAX;
    int length = 0;
    // Continues until the letters exceed the room, rather than just fill it. With room for 2
    // units, a thumbs up fits exactly, but a skin tone may follow; only with both at hand can
    // Shortened leave out the whole emoji. Stopping there also limits the work for a long text.
    for (size_t at = 0, next; at < typed.size() && length <= room; at = next) {
        next = Next(typed, at);
        // Judges each letter against the text that already contains the previous ones: "1.2.3"
        // pasted into an empty decimal field becomes "1.23".
        if (!Accepts(LetterAt(typed, at), caret)) continue;
        const std::string_view letter = typed.substr(at, next - at);
        text.insert(caret, letter);
        caret += letter.size();
        length += int(Utf16Length(letter));
    }
    if (length > room) {
        const std::string fitting = Shortened(text.substr(begin, caret - begin), room);
        text.replace(begin, caret - begin, fitting);
        caret = begin + fitting.size();
    }
    if (replacesAll && text.empty()) {  // the clipboard is empty, or the field doesn't accept the letter
        text = before;
        caret = caretBefore;
        allSelected = true;
    }
    Show();
    if (text != before) OnValueChanged(text);
}

void InputField::Copy() const {
    if (Desktop::Current() && content != Content::Password) Desktop::Current()->SetClipboard(text);
}

void InputField::Paste() {
    if (!Desktop::Current()) return;
    constexpr size_t MostBytes = 1 << 16;  // the clipboard may contain a huge text
    // ValidUtf8 comes after the cut, which can fall into the middle of a character.
    std::string pasted = ValidUtf8(Desktop::Current()->Clipboard().substr(0, MostBytes));
    // Insert would drop the line breaks and so join the words on either side of them.
    if (!multiline) std::ranges::replace(pasted, '\n', ' ');
    Insert(pasted);
}

// Focus and keys

void InputField::Focus() {
    InterfaceInput::Of(GetWorld()).Select(&Owner());
}

/// Moves the focus to another field of the same screen, in layout order. `step` is 1 for the next field, -1 for the
/// previous one.
void InputField::FocusNext(int step) {
    auto fields = GetRect().GetCanvas()->Outermost().Owner().GetAllInChildren<InputField>();
    // Fields that can't be used are passed over. If this field is one of them, it has no place in
    // the list and the focus stays.
    std::erase_if(fields, [](const InputField* one) { return !one->CanInteract(); });
    const auto place = std::ranges::find(fields, this);
    if (place == fields.end()) return;
    // Adding the size keeps the sum from falling below zero: from the first of three fields, step
    // -1 gives (0 + 3 - 1) % 3 = 2, the last one.
    const size_t next = (size_t(place - fields.begin()) + fields.size() + size_t(step)) % fields.size();
    fields[next]->Focus();
}

void InputField::OnPointerClick(const PointerData& pointer) {
    if (!CanInteract() || !focused || !shown) return;
    Vector2 point = shown->GetRect().FromScreen(pointer.position);
    Rect area = shown->GetRect().LocalRect();
    // The layout measures from the top left corner downwards, the rectangle upwards. A password's
    // dots have other byte offsets than its letters, so the caret goes to the end. The result is
    // limited because the shown text can also contain composed letters, which `text` lacks.
    MoveCaret(content == Content::Password
                  ? text.size()
                  : std::min(shown->Layout().PlaceAt({point.x - area.x, area.Top() - point.y}), text.size()));
}

void InputField::OnFocus() {
    if (!CanInteract()) return;
    focused = true;
    caret = text.size();
    blink = 0;
    Show();
}

void InputField::OnFocusLost() {
    // A field that couldn't take the focus doesn't report the end of an edit either.
    if (!focused) return;
    if (!composed.empty()) {
        InterfaceInput::Of(GetWorld()).EndComposing(composed);
        // Empties `composed` before Insert calls Show, which would otherwise display these letters
        // twice.
        Insert(std::exchange(composed, {}));
    }
    focused = allSelected = false;
    Show();
    OnEndEdit(text);
}

bool InputField::OnKey(const KeyEvent& key) {
    using Key = KeyEvent::Key;
    if (!focused) return false;
    // Restarts the blinking, so that the caret is visible while keys are being pressed.
    blink = 0;
    Key pressed = key.key;
    // In a text that runs from right to left, the next letter is on the left.
    if (shown && shown->Layout().Lines().Lines().front().turned) {
        pressed = pressed == Key::Left ? Key::Right : pressed == Key::Right ? Key::Left : pressed;
    }
    switch (pressed) {
        case Key::Text:
            // The typed text replaces what was being composed.
            composed.clear();
            if (!readOnly) Insert(key.text);
            return true;
        case Key::Composing:
            if (readOnly) return true;
            composed = key.text;
            // Composing replaces the selection; without one, this deletes nothing.
            if (!composed.empty()) DeleteUpTo(caret);
            break;
        case Key::Backspace:
            DeleteUpTo(Step(text, caret, -1));
            return true;
        case Key::Delete:
            DeleteUpTo(Step(text, caret, 1));
            return true;
        case Key::Left:
            MoveCaret(allSelected ? 0 : Step(text, caret, -1));
            return true;
        case Key::Right:
            MoveCaret(allSelected ? text.size() : Step(text, caret, 1));
            return true;
        case Key::Home:
            MoveCaret(0);
            return true;
        case Key::End:
            MoveCaret(text.size());
            return true;
        case Key::SelectAll:
            allSelected = !text.empty();
            break;
        case Key::Copy:
            if (allSelected) Copy();
            return true;
        case Key::Cut:
            if (allSelected) Copy();
            DeleteUpTo(caret);
            return true;
        case Key::Paste:
            if (!readOnly) Paste();
            return true;
        case Key::Tab:
        case Key::BackTab:
            FocusNext(key.key == Key::Tab ? 1 : -1);
            return true;
        case Key::Enter:
            if (multiline) {
                if (!readOnly) Insert("\n");
                return true;
            }
            InterfaceInput::Of(GetWorld()).Select(nullptr);  // first, because the handler may focus the field again
            OnSubmit(text);
            return true;
        case Key::Back:
            InterfaceInput::Of(GetWorld()).Select(nullptr);
            return !text.empty();  // if the field is empty, the screen handles the key too
        default:
            return false;
    }
    // Only Composing and SelectAll get here, as the other cases return by themselves.
    Show();
    return true;
}

// Look

void InputField::MakeParts() {
    Control::MakeParts();
    // The parts are made once; later calls only refresh them.
    if (!shown) {
        const ControlStyle& look = Look();
        Entity& window = Entity::Create("Window", &Owner());
        RectTransform::Of(window).Fill(look.padding.left, look.padding.top, look.padding.right, look.padding.bottom);
        // Show scrolls by moving the text within this window, and the mask hides what sticks out.
        window.Add<Mask>();
        auto text = [&](const char* name) -> Text& {
            Text& made = LabelPart(name, multiline ? Side::TopLeft : Side::Left);
            made.Owner().SetParent(&window, false);
            made.GetRect().Fill();
            made.SetWraps(multiline);
            made.SetSmallestSize(0);
            return made;
        };
        hint = &text("Hint");
        hint->SetStyle("hint");
        shown = &text("Text");
        shown->SetOverflow(TextOverflow::Overflow);
        shown->SetTags(false);
        caretImage = &Entity::Create("Caret", &window).Add<Image>();
        caretImage->SetRaycastTarget(false);
        caretImage->SetColor(Style::Of(GetWorld()).GetColor("accent"));
    }
    Show();
}

void InputField::Show() {
    ShowState();
    if (!shown) return;
    // One dot for each code point. The caret's place is then measured in the dots, not in the
    // text: behind two letters, it is at byte 6, since a dot takes three bytes.
    const auto asShown = [this](std::string_view part) {
        if (content != Content::Password) return std::string(part);
        std::string dots;
        for (int i = CountLetters(part); i > 0; --i) dots += "•";
        return dots;
    };
    const std::string before = asShown(std::string_view(text).substr(0, caret)), written = asShown(composed);
    const std::string visible = before + written + asShown(std::string_view(text).substr(caret));
    shown->SetText(visible);
    if (hint) {
        WriteText(*hint, placeholder);
        // Composed letters hide the hint too, although `text` may still be empty.
        hint->SetEnabled(visible.empty());
    }
    if (!caretImage) return;
    caretImage->SetEnabled(focused);
    if (!focused) {
        // Without focus, the text returns to its beginning.
        shown->GetRect().Fill();
        return;
    }
    const Rect at = shown->Layout().CaretAt(before.size() + written.size());
    // Scrolls a line that is longer than the field, so that the caret stays visible.
    RectTransform& window = *shown->GetRect().ParentRect();
    const float beyond = std::max(at.x + CaretWidth - window.Width(), 0.0f);
    // In a window 200 wide, a caret at 250 gives 250 + 3 - 200 = 53: the text moves 53 to the left
    // and the caret ends at the right edge. A negative position, as in text that runs from right
    // to left, moves the text to the right instead. Multiline text wraps, so it stays.
    const float shift = multiline ? 0 : beyond > 0 ? beyond : std::min(at.x, 0.0f);
    shown->GetRect().Fill(-shift, 0, shift, 0);
    // The caret's image doubles as the highlight behind the selection and covers the whole text.
    if (allSelected) {
        const Vector2 size{shown->PreferredWidth(), shown->PreferredHeight(window.Width())};
        return caretImage->GetRect().Dock(Side::TopLeft, size, {-shift, shown->Layout().CaretAt(0).y});
    }
    // Marks the composed text, or its last line.
    const Rect begin = written.empty() ? at : shown->Layout().CaretAt(before.size());
    // If composing began at 40 and the caret is at 70, the mark is 30 wide. If it began on an
    // earlier line, the mark starts at the left edge. With nothing composed, both places coincide
    // and the usual width of 3 remains.
    const float left = begin.y == at.y ? std::min(begin.x, at.x) : 0;
    const float width = std::max(std::max(begin.x, at.x) - left, CaretWidth);
    caretImage->GetRect().Dock(Side::TopLeft, {width, at.height}, {left - shift, at.y});
}

std::optional<Rect> InputField::Caret() const {
    if (!focused || readOnly || !caretImage) return {};
    // Corners 0 and 2 lie opposite each other and span the rectangle.
    const auto corners = caretImage->GetRect().WorldCorners();
    return Rect{corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

void InputField::ShowState() {
    Control::ShowState();
    if (shown) Shade(*shown, ContentShade());
}

void InputField::OnFrame() {
    if (!focused || !caretImage) return;
    blink += GetWorld().Time().UnscaledDelta();
    // Lit during the first 0.53 of every 1.06 seconds, so at 0.6 it is dark and at 1.1 lit again.
    // Unscaled time keeps it blinking when the game's time is slowed down.
    const bool isLit = std::fmod(blink, 2 * BlinkSeconds) < BlinkSeconds;
    caretImage->SetAlpha(allSelected || !composed.empty() ? SelectionAlpha : isLit ? 1 : 0);
}

void InputField::Describe(Fields& fields) {
    Control::Describe(fields);
    fields("text", text)("placeholder", placeholder)("characterLimit", characterLimit)("content", content);
    fields("multiline", multiline)("readOnly", readOnly)("shown", shown)("hint", hint)("caretImage", caretImage);
}

}  // namespace Engine
