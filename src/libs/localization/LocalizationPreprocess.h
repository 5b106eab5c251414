#pragma once

namespace Dravo {

/// How the letters of a text are changed before it is shown, by the rules of the player's language.
enum class LocalizationPreprocess { None, AllUpperCase, AllLowerCase, FirstUpperCase, CamelCase };

}  // namespace Dravo
