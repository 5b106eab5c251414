#pragma once

#include <string_view>

#include "engine/world/Entity.h"

namespace Engine {

/// Makes entities from the JSON of scenes and templates:
///     {"name", "active", "layer", "position", "rotation", "scale", "template": "views/LapTimer",
///      "components": [{"type": "LapTimerView", …its described fields}], "children": […]}
/// Everything may be left out. What stands beside "template" overrides the template's own. Problems are logged with the
/// file and line; what can be made is made. Components are filled before any of them is created or enabled.
Entity& MakeEntity(const Json& description, Scene& scene, Entity* parent, std::string_view file);

/// An instance of content/<path>.json, as active as the file says. Throws when there is no such file.
Entity& MakeFromTemplate(std::string_view path, Entity* parent = nullptr);
bool TemplateExists(std::string_view path);

/// A read-only file of the world's content folder; throws when it is not there or its path leaves the folder.
std::string ReadContentFile(std::string_view path);
/// The parsed JSON of a content file, kept for the next time.
const Json& ContentJson(std::string_view path);
/// Names a part of such a JSON for messages: "views/Menu.json:12".
std::string ContentPlace(std::string_view path, const Json* part);

}  // namespace Engine
