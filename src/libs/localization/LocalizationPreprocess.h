#pragma once

namespace Dravo {

/// Changes of letter case that are applied to a text, by the rules of the player's language.
enum class LocalizationPreprocess { None, AllUpperCase, AllLowerCase, FirstUpperCase, CamelCase };

}  // namespace Dravo
