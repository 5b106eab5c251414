/*
 * Loads the dialog characters from JSON on construction and looks them up by type, with Describe
 * tying the names in the JSON to the fields.
 */
#include "screens/onboarding/DialogCharacters.h"

#include <algorithm>

#include "engine/world/EntityLoader.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

void DialogCharacter::Describe(Engine::Fields& fields) {
    fields("CharacterType", characterType)("CharacterLocalizationString", characterLocalizationString);
    fields("CharacterPortrait", characterPortrait);
}

DialogCharactersScriptable::DialogCharactersScriptable() {
    Engine::ReadJson(Engine::ContentJson("collections/dialog-characters"), *this);
}

DialogCharacter DialogCharactersScriptable::GetDialogCharacterByType(DialogCharacterType type) const {
    // If a type is listed twice, the first entry wins.
    auto found = std::ranges::find(dialogCharacters, type, &DialogCharacter::characterType);
    if (found != dialogCharacters.end()) return *found;
    Logger::LogError("Dialog Character not defined in CharactersScriptable!");
    // Its type is still AdmiralX, the field's default, so a failed lookup shows in the empty name.
    return {};
}

void DialogCharactersScriptable::Describe(Engine::Fields& fields) {
    fields("DialogCharacters", dialogCharacters);
}

}  // namespace Stratolance
