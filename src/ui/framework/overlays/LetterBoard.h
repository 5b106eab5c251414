#pragma once

#include <vector>

#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

/// On-screen keyboard for players with only a gamepad. Directions choose a key, and a button types it. A second page
/// has the letters of the player's language and symbols. It appears at the top or bottom, away from the text field,
/// which keeps the focus.
class LetterBoard final : public Engine::Component {
public:
    void Open();
    void Close() { Owner().SetActive(false); }
    bool IsOpen() const { return Owner().ActiveSelf(); }

    void Move(Engine::Vector2 direction);
    /// Moves with the stick. While it stays tilted, the choice keeps moving.
    void Follow(Engine::Vector2 stick, float seconds);
    void WriteChosen();
    /// Returns true if the delete key is chosen, which repeats while it is held.
    bool ChoosesDelete() { return Chosen().does == Engine::KeyEvent::Key::Backspace; }
    void OnFrame() override;

private:
    struct Key {
        /// What the key types on each page. Empty for keys with another function.
        std::string letters[2];
        Engine::KeyEvent::Key does;
        int row, column, columns;
        Engine::Ref<Engine::Graphic> face;
    };
    void MakeKeys();
    Key& Chosen();
    /// Returns what the key types now.
    std::string LetterOf(const Key& key) const;
    void Show();

    std::vector<Key> keys;
    /// The text field for which the keyboard was opened.
    Engine::Ref<Engine::Control> field;
    int row = 0, column = 0;
    /// capitals: the keyboard types capital letters. isFirstLetter: it stops doing so after the next letter.
    bool capitals = false, isFirstLetter = false;
    /// The page that is shown. Kept when the keyboard is closed.
    int page = 0;
    /// Seconds until the stick moves the choice again.
    float wait = 0;
};

}  // namespace Stratolance
