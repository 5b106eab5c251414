/*
 * Sorts the events of one frame so that the answers of an input method land at the keys that
 * caused them. Press opens an entry in `presses`, and the Push overloads file what follows with
 * the last entry or in `answers`; without an entry it goes straight to the input queue. Flush
 * walks the entries in order, takes from `answers` what fits each key and queues the key's own
 * events behind it. PassOn updates `composed` and `isKorean` with each queued event, and this
 * matching depends on both.
 */
#include "engine/input/InputMethodKeys.h"

#include "engine/base/Expression.h"

namespace Engine {
namespace {

// Setting bit 0x20 turns 'A' (0x41) into 'a' (0x61), so one range covers both cases. Text of
// several bytes gives '\0' and doesn't count.
bool IsLetter(const std::string& text) {
    const char letter = text.size() == 1 ? char(text[0] | 0x20) : '\0';
    return letter >= 'a' && letter <= 'z';
}

bool EndsComposing(const InputEvent& event) {
    const auto* composed = std::get_if<ComposedText>(&event);
    return composed && composed->text.empty();
}

// Depends on the order of Key: the modifiers must stand together from LeftShift to RightAlt.
bool IsModifier(Key key) {
    return key >= Key::LeftShift && key <= Key::RightAlt;
}

}  // namespace

bool RawPress::CanBe(Key pressed) const {
    // Without an editing key, only the kind can be compared: the press of a letter can be any key
    // that isn't a modifier.
    return key ? key == pressed : isModifier == IsModifier(pressed);
}

void InputMethodKeys::Press(RawPress press) {
    // Must be worked out before `press` is moved from. An editing key has to equal the withheld
    // one; other keys count as sent back only with Ctrl.
    const bool isSentBack = withheld && (press.key ? press.key == withheld->key : press.holdsControl);
    presses.push_back({.raw = std::move(press), .sentBack = isSentBack ? withheld : std::nullopt});
}

void InputMethodKeys::NotTaken() {
    if (!presses.empty()) presses.back().isTaken = false;
}

void InputMethodKeys::Withhold(KeyChange press) {
    if (IsModifier(press.key)) Push(press);
    withheld = IsModifier(press.key) ? std::nullopt : std::optional(press);
}

void InputMethodKeys::Push(KeyChange change) {
    presses.empty() ? PassOn(change) : presses.back().events.push_back(change);
}

void InputMethodKeys::Push(ComposedText text) {
    presses.empty() ? PassOn(text) : answers.push_back(std::move(text));
}

void InputMethodKeys::Push(TypedText text, bool holdsControl) {
    Pressed* last = presses.empty() ? nullptr : &presses.back();
    // The text of a key follows it directly.
    const bool isAnswer = last && (!answers.empty() || last->isTaken || last->hasText || last->raw.key);
    // An editing key types no text itself, and a second text can't be the key's own either, so
    // both count as answers. This comes before the check for Ctrl, which would drop completed
    // text.
    if (isAnswer) return answers.push_back(std::move(text));
    if (last) last->hasText = true;
    if (holdsControl) return;
    last ? last->events.push_back(std::move(text)) : PassOn(text);
}

void InputMethodKeys::Flush() {
    pressesControl = false;
    for (Pressed& press : presses) {
        // The press of a withheld key hasn't reached the queue yet, so it is added here with its
        // release, ahead of the entry's other events.
        if (press.isTaken && press.sentBack) {
            press.isTaken = false;
            press.events.insert(press.events.begin(), {*press.sentBack, KeyChange{press.sentBack->key, false}});
        }
        const bool isUsed = press.isTaken && !IsUnused(press);
        if (isUsed) {
            PassOnAnswer();
        } else if (press.raw.key || press.raw.holdsControl || !press.raw.text.empty()) {
            // If "한" is being composed and a space is taken, the answer is "한". The syllable goes
            // out here, and the space follows below as typed text.
            PassOnCompletedText();
        }
        if (press.isTaken && !isUsed) {
            if (press.raw.key) {
                PassOn(KeyChange{*press.raw.key, true});
                PassOn(KeyChange{*press.raw.key, false});
            } else {
                PassOn(TypedText{press.raw.text});
            }
        }
        PassOn(press);
    }
    while (passedOn < answers.size()) PassOn(answers[passedOn++]);
    presses.clear();
    answers.clear();
    passedOn = 0;
}

bool InputMethodKeys::IsUnused(const Pressed& press) const {
    const RawPress& raw = press.raw;
    const bool switchesToLatin = raw.text == " " && raw.holdsShift;
    if (IsLetter(raw.text) || switchesToLatin || (!raw.key && raw.text.empty())) return false;
    if (!composed.empty()) {
        // In Chinese and Japanese, such keys choose among several words. In Korean, they complete the syllable as it
        // is, except for Backspace, which deletes a part of it.
        const TypedText* completed = NextCompletedText();
        return isKorean && raw.key != Key::Backspace && completed && completed->text == composed;
    }
    // If several keys were pressed in this frame, the next answer may belong to another one.
    const bool isAlone = presses.size() == 1;
    // Outside Korean, a missing answer counts only for a lone editing key. A character then stays
    // with the input method.
    if (passedOn == answers.size()) return isKorean || (isAlone && raw.key);
    return EndsComposing(answers[passedOn]) || (isKorean && !isAlone);
}

void InputMethodKeys::PassOn(const InputEvent& event) {
    if (const auto* text = std::get_if<ComposedText>(&event)) {
        static const Expression notKorean(R"(\P{Hangul})");
        composed = text->text;
        // Keeps its value when composing ends, because IsUnused still asks for it when nothing is
        // composed.
        if (!composed.empty()) isKorean = !notKorean.Fits(composed);
    } else if (std::holds_alternative<TypedText>(event)) {
        composed.clear();
    }
    input.Queue().Push(event);
}

void InputMethodKeys::PassOn(const Pressed& press) {
    // The input method for Korean also takes Ctrl.
    const bool lacksControl = press.raw.holdsControl && !press.isTaken && !pressesControl &&
                              !input.Held(Key::LeftControl) && !input.Held(Key::RightControl);
    if (lacksControl) PassOn(KeyChange{Key::LeftControl, true});
    for (const InputEvent& event : press.events) {
        const auto* change = std::get_if<KeyChange>(&event);
        if (change && (change->key == Key::LeftControl || change->key == Key::RightControl)) {
            pressesControl = change->down;
        }
        PassOn(event);
    }
    if (lacksControl) PassOn(KeyChange{Key::LeftControl, false});
}

void InputMethodKeys::PassOnAnswer() {
    // These belong to earlier keys.
    while (composed.empty() && passedOn < answers.size() && EndsComposing(answers[passedOn])) ++passedOn;
    const bool wasComposing = !composed.empty();
    bool hasCompleted = false;
    while (passedOn < answers.size()) {
        const InputEvent& event = answers[passedOn++];
        PassOn(event);
        const InputEvent* next = passedOn < answers.size() ? &answers[passedOn] : nullptr;
        if (std::holds_alternative<TypedText>(event)) {
            hasCompleted = true;
            // Text that comes without composing is a whole answer, and what follows belongs to the
            // next key. After composing, one key can cause two events: it completes "한" and starts
            // "ㄱ".
            const bool isSign = !wasComposing && next && !EndsComposing(*next);
            if (isSign) return;
        } else {
            const bool completesText = EndsComposing(event) && next && std::holds_alternative<TypedText>(*next);
            if (hasCompleted || !completesText) return;
        }
    }
}

void InputMethodKeys::PassOnCompletedText() {
    const TypedText* text = composed.empty() ? nullptr : NextCompletedText();
    while (text && passedOn < answers.size()) {
        const InputEvent& event = answers[passedOn++];
        PassOn(event);
        // Compares addresses, not content. They stay valid because `answers` doesn't change while
        // events are passed on.
        if (std::get_if<TypedText>(&event) == text) return;
    }
}

const TypedText* InputMethodKeys::NextCompletedText() const {
    for (size_t i = passedOn; i < answers.size(); ++i) {
        if (const auto* text = std::get_if<TypedText>(&answers[i])) return text;
    }
    return nullptr;
}

}  // namespace Engine
