#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Engine {

class Entity;
class Text;
class World;

/// Returns the text for a localization key in the player's language.
using TextSource = std::function<std::string(std::string_view key)>;
/// Sets the source for the current world. Without one, the keys themselves are shown.
void SetTextSource(TextSource source);
/// Resolves a text from a content file: "@settings" gives the text with the key "settings". Other texts are returned
/// unchanged.
std::string ReadText(std::string text);
/// Shows a text from a content file in a widget. If it is a key, it follows later changes of the language.
void WriteText(Text& widget, const std::string& text);
/// Returns true if the player's language is written from right to left. Views are then mirrored.
bool ReadsFromRight(World& world);
/// Mirrors the entity if the player's language is written from right to left, so that pictures with a direction point
/// the same way as the text. Call it again for texts and pictures inside a mirrored entity, to make them readable.
void MirrorForReading(Entity& entity);
/// Updates all texts that show a key. Call it after the language has changed.
void ReadTextsAgain();

}  // namespace Engine
