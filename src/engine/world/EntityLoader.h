#pragma once

#include <string_view>

#include "engine/world/Entity.h"

namespace Engine {

/// Creates entities from the JSON of a scene or template:
///     {"name", "active", "layer", "position", "rotation", "scale", "template": "views/LapTimer",
///      "components": [{"type": "LapTimerView", …its described fields}], "children": […]}
/// All members are optional. If there is a "template", the other members override its values. Mistakes are logged with
/// file and line, and the rest is created anyway. OnCreate runs after the fields of all components are set.
Entity& MakeEntity(const Json& description, Scene& scene, Entity* parent, std::string_view file);

/// Creates the entity that content/<path>.json describes. Throws if the file doesn't exist or isn't JSON.
Entity& MakeFromTemplate(std::string_view path, Entity* parent = nullptr);
bool TemplateExists(std::string_view path);

/// Returns the text of a file in the world's content folder. Throws if the file doesn't exist, or if the path leads out
/// of the folder.
std::string ReadContentFile(std::string_view path);
/// Returns the parsed content/<path>.json. The document is cached until the world ends.
const Json& ContentJson(std::string_view path);
/// Returns file and line of a part of a cached document, such as "views/Menu.json:12", for error messages.
std::string ContentPlace(std::string_view path, const Json* part);

}  // namespace Engine
