#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Engine {

class Text;
class World;

/// Finds the texts of keys in the current world. Without a source the key is shown.
using TextSource = std::function<std::string(std::string_view key)>;
void SetTextSource(TextSource source);
/// What a content file's text says: "@settings" stands for the text of a key, in the player's language.
std::string ReadText(std::string text);
/// Lets a widget say it.
void WriteText(Text& widget, const std::string& text);
/// Whether the player's language is written from right to left: then views are made the other way round.
bool ReadsFromRight(World& world);
/// Whoever changes the language calls it: all texts of keys that are still shown change too.
void ReadTextsAgain();

}  // namespace Engine
