#pragma once

#include <string>
#include <vector>

#include "engine/ui/Sprite.h"

namespace Stratolance {

/// Characters who speak to the player in dialogs.
enum class DialogCharacterType : int32_t {
    AdmiralX = 0,
    ViperUnknown = 1,
    ViperKnownWithHelmet = 2,
    ViperKnownWithoutHelmet = 3,
};

struct DialogCharacter {
    DialogCharacterType characterType = DialogCharacterType::AdmiralX;
    /// Localization key of the name.
    std::string characterLocalizationString;
    Engine::Sprite characterPortrait;

    void Describe(Engine::Fields& fields);
};

/// All characters, read from content/collections/dialog-characters.json.
class DialogCharactersScriptable {
public:
    DialogCharactersScriptable();
    /// Logs an error and returns an empty character if the type is unknown.
    DialogCharacter GetDialogCharacterByType(DialogCharacterType type) const;
    void Describe(Engine::Fields& fields);

private:
    std::vector<DialogCharacter> dialogCharacters;
};

}  // namespace Stratolance
