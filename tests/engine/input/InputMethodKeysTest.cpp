#include "engine/input/InputMethodKeys.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Engine;

namespace {

/// A key and what the input method makes of it, as IBus reports it: "(하)" is text that is being composed, "()" ends
/// it, and other answers are completed text.
struct Stroke {
    /// A character that the key types. Enter is "\n" and Backspace "\b".
    char key;
    std::vector<std::string> answers;
    bool isUsed = true;
    bool holdsShift = false;
};

/// Adds what arrives in the game to a text: completed text, and the characters of Stroke::key.
Subscription Listen(World& world, std::string& heard) {
    return Input::Of(world).OnEvent.Subscribe([&heard](const InputEvent& event) {
        if (auto* text = std::get_if<TypedText>(&event)) heard += text->text;
        const auto* key = std::get_if<KeyChange>(&event);
        if (key && key->down && key->key == Key::Enter) heard += '\n';
        if (key && key->down && key->key == Key::Backspace) heard += '\b';
    });
}

struct Typing {
    /// True if the input method takes keys that it doesn't use.
    bool takesAll = false;
    /// True if all keys are pressed in a single frame.
    bool isOneFrame = false;

    /// Returns what arrives in the game.
    std::string Play(const std::vector<Stroke>& strokes) const {
        World world;
        InputMethodKeys keys(Input::Of(world));
        std::string heard;
        const Subscription events = Listen(world, heard);
        std::vector<std::string> answers;
        for (const Stroke& stroke : strokes) {
            Press(keys, stroke);
            answers.insert(answers.end(), stroke.answers.begin(), stroke.answers.end());
            if (isOneFrame && &stroke != &strokes.back()) continue;
            for (const std::string& answer : std::exchange(answers, {})) {
                if (answer.starts_with("(")) {
                    keys.Push(ComposedText{answer.substr(1, answer.size() - 2)});
                } else {
                    keys.Push(TypedText{answer}, true);  // Ctrl doesn't matter, because no key types this text
                }
            }
            keys.Flush();
            world.RunFrame();
        }
        return heard;
    }

private:
    void Press(InputMethodKeys& keys, const Stroke& stroke) const {
        RawPress raw{.holdsShift = stroke.holdsShift};
        if (stroke.key == '\n') raw.key = Key::Enter;
        if (stroke.key == '\b') raw.key = Key::Backspace;
        if (!raw.key) raw.text = stroke.key;
        keys.Press(raw);
        if (stroke.isUsed || takesAll) return;
        keys.NotTaken();
        keys.Push(KeyChange{raw.key.value_or(Key::Space), true});
        if (!raw.key) keys.Push(TypedText{raw.text});
    }
};

constexpr bool Unused = false;

}  // namespace

TEST(InputMethodKeys, KoreanSentencesArriveAsTheyAreTyped) {
    const std::vector<Stroke> sentence{{'g', {"(ㅎ)"}},
                                       {'k', {"(하)"}},
                                       {'s', {"(한)"}},
                                       {' ', {"()", "한", "()", "()"}, Unused},
                                       {'1', {"()", "()"}, Unused},
                                       {'\b', {"()"}, Unused},
                                       {'g', {"(ㅎ)"}},
                                       {'\b', {"()"}},  // deletes a part of the syllable
                                       {'\b', {"()"}, Unused},
                                       {'r', {"(ㄱ)"}},
                                       {'k', {"(가)"}},
                                       {'s', {"(간)"}},
                                       {'k', {"()", "가", "(나)"}},
                                       {'?', {"()", "나", "()", "()"}, Unused, true},
                                       {'k', {"(ㅏ)"}},
                                       {'\n', {"()", "ㅏ", "()", "()"}, Unused}};
    for (const bool takesAll : {true, false}) {
        for (const bool isOneFrame : {true, false}) {
            EXPECT_EQ((Typing{takesAll, isOneFrame}).Play(sentence), "한 1\b\b가나?ㅏ\n") << takesAll << isOneFrame;
        }
    }
}

TEST(InputMethodKeys, KeysThatChooseAWordTypeNothing) {
    const std::vector<Stroke> chinese{{'n', {"(年)"}}, {'i', {"(你)"}},     {' ', {"你", "()"}}, {',', {"，"}},
                                      {'n', {"(年)"}}, {'2', {"女", "()"}}, {'\n', {}, Unused},  {'!', {"！"}},
                                      {'n', {"(年)"}}, {'\b', {"()"}},      {'\n', {}, Unused}};
    for (const bool isOneFrame : {true, false}) {
        EXPECT_EQ((Typing{false, isOneFrame}).Play(chinese), "你，女\n！\n") << isOneFrame;
    }
    const std::vector<Stroke> signOfAKoreanWord{{'g', {"(한)"}}, {'2', {"()", "漢", "()"}}};
    EXPECT_EQ((Typing{true}).Play(signOfAKoreanWord), "漢");
    const std::vector<Stroke> toLatinLetters{{'k', {"(ㅏ)"}}, {' ', {"()", "ㅏ", "()"}, true, true}};
    EXPECT_EQ((Typing{true}).Play(toLatinLetters), "ㅏ");
}

TEST(InputMethodKeys, KeysThatAnInputMethodSendsBackCountOnce) {
    // SDL reports such a key again if the player has released it meanwhile.
    for (const bool isReportedAgain : {false, true}) {
        World world;
        InputMethodKeys keys(Input::Of(world));
        std::string heard;
        const Subscription events = Listen(world, heard);
        const auto endFrame = [&] {
            keys.Flush();
            world.RunFrame();
        };
        const auto sendBack = [&](Key key) {
            keys.Press({.key = key});
            if (!isReportedAgain) return;
            keys.NotTaken();
            keys.Push(KeyChange{key, true});
        };
        keys.Withhold({Key::Backspace, true});  // deletes a part of the syllable and isn't sent back
        endFrame();
        keys.Withhold({Key::Enter, true});
        endFrame();
        EXPECT_EQ(heard, "");
        keys.Press({});
        keys.Push(TypedText{"한"});
        sendBack(Key::Enter);
        endFrame();
        EXPECT_EQ(heard, "한\n");
        for (int i = 0; i < 2; ++i) {
            keys.Withhold({Key::Backspace, true});
            endFrame();
            sendBack(Key::Backspace);
            endFrame();
        }
        EXPECT_EQ(heard, "한\n\b\b");
    }
}

TEST(InputMethodKeys, ControlStaysHeldIfAnotherKeyFollowsInTheSameFrame) {
    World world;
    Input& input = Input::Of(world);
    InputMethodKeys keys(input);
    for (const Key key : {Key::LeftControl, Key::W}) {
        keys.Press({.holdsControl = key == Key::W});
        keys.NotTaken();
        keys.Push(KeyChange{key, true});
    }
    keys.Flush();
    world.RunFrame();
    EXPECT_TRUE(input.Held(Key::LeftControl)) << "the aircraft would stop braking";
}
