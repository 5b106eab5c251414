#pragma once

#include <string>
#include <vector>

#include "engine/ui/Sprite.h"

namespace Stratolance {

/// Who speaks to the player.
enum class DialogCharacterType : int32_t {
    AdmiralX = 0,
    ViperUnknown = 1,
    ViperKnownWithHelmet = 2,
    ViperKnownWithoutHelmet = 3,
};

struct DialogCharacter {
    DialogCharacterType characterType = DialogCharacterType::AdmiralX;
    /// Key of the name.
    std::string characterLocalizationString;
    Engine::Sprite characterPortrait;

    void Describe(Engine::Fields& fields);
};

/// All of them, from content/collections/dialog-characters.json.
class DialogCharactersScriptable {
public:
    DialogCharactersScriptable();
    /// An empty one, and an error in the log, when nobody is like that.
    DialogCharacter GetDialogCharacterByType(DialogCharacterType type) const;
    void Describe(Engine::Fields& fields);

private:
    std::vector<DialogCharacter> dialogCharacters;
};

}  // namespace Stratolance
