#pragma once

#include <vector>

#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// Letters for players who have nothing to write with but a gamepad: directions choose one, a button writes it. Those
/// of the player's own language, and signs, stand on a second page. It stands where the field isn't that is being
/// written in, which keeps the focus.
class LetterBoard final : public Engine::Component {
public:
    void Open();
    void Close() { Owner().SetActive(false); }
    bool IsOpen() const { return Owner().ActiveSelf(); }

    void Move(Engine::Vector2 direction);
    /// A stick that stays tilted goes on from letter to letter.
    void Follow(Engine::Vector2 stick, float seconds);
    void WriteChosen();
    /// Its key goes on while it is held.
    bool ChoosesDelete() { return Chosen().does == Engine::KeyEvent::Key::Backspace; }
    void OnFrame() override;

private:
    struct Key {
        /// What it writes on each page; empty for those that do something else.
        std::string letters[2];
        Engine::KeyEvent::Key does;
        int row, column, columns;
        Engine::Ref<Engine::Graphic> face;
    };
    void MakeKeys();
    Key& Chosen();
    void Show();

    std::vector<Key> keys;
    /// That it was opened for.
    Engine::Ref<Engine::Control> field;
    int row = 0, column = 0;
    /// Only the first letter of a text is one by itself.
    bool capitals = false, isFirstLetter = false;
    /// Stays as the player left it.
    int page = 0;
    /// Seconds until the stick's next step.
    float wait = 0;
};

}  // namespace Stratolance
