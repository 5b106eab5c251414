#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/input/Input.h"

namespace Engine {

/// A key press as the system reports it, before an input method can take it.
struct RawPress {
    /// Only set for keys that edit text, such as Enter.
    std::optional<Key> key;
    /// What the key types without an input method.
    std::string text;
    bool holdsControl = false, holdsShift = false;
    /// True for Shift, Ctrl and the like.
    bool isModifier = false;

    /// Returns whether this can be a press of the given key.
    bool CanBe(Key pressed) const;
};

/// Puts the events of keyboard and input method in the right order. An input method answers only after all keys of a
/// frame, so the space behind a Korean syllable would come before it. The input method for Korean also takes keys that
/// it doesn't use, such as digits and Enter. They are passed on here.
class InputMethodKeys {
public:
    explicit InputMethodKeys(Input& input) : input(input) {}

    /// Announces a key. Its own events, if it has any, and the answers of the input method follow in the same frame.
    void Press(RawPress press);
    /// Reports that the input method hasn't taken the last key.
    void NotTaken();
    /// Keeps a key back that was pressed without being announced: an input method that works through the X server has
    /// it. If the input method doesn't use the key, it sends it back. The key is announced then, and counts.
    void Withhold(KeyChange press);
    /// Adds an event. Passes it on at once if no key was announced in this frame.
    void Push(KeyChange change);
    void Push(ComposedText text);
    /// Ignores text that a key types while Ctrl is held, but not text that the input method has completed.
    void Push(TypedText text, bool holdsControl = false);
    /// Passes on all events. Call it after the last event of a frame.
    void Flush();

private:
    struct Pressed {
        RawPress raw;
        bool isTaken = true, hasText = false;
        /// Set if the input method has sent back this key, which was withheld before.
        std::optional<KeyChange> sentBack;
        std::vector<InputEvent> events;
    };
    /// Returns whether the input method has taken the key without using it.
    bool IsUnused(const Pressed& press) const;
    void PassOn(const InputEvent& event);
    void PassOn(const Pressed& press);
    /// Passes on what the input method has made of the next key that it uses.
    void PassOnAnswer();
    /// Passes on the text that was being composed, if a key has completed it.
    void PassOnCompletedText();
    /// Returns the next text that the input method has completed. Null if there is none.
    const TypedText* NextCompletedText() const;

    Input& input;
    std::vector<Pressed> presses;
    /// The last key that was withheld.
    std::optional<KeyChange> withheld;
    /// Events from the input method. The first ones were passed on already.
    std::vector<InputEvent> answers;
    size_t passedOn = 0;
    /// Text that the player is composing, according to the events that were passed on.
    std::string composed;
    /// True if the last composed text was Korean.
    bool isKorean = false;
    /// True if the player has pressed Ctrl in this frame and still holds it. Input doesn't know that yet.
    bool pressesControl = false;
};

}  // namespace Engine
