#pragma once

#include <string>

#include "engine/ui/text/Text.h"
#include "engine/world/Routine.h"

namespace Stratolance::TextUtils {

/// Counts from one number to another in a text, in about timeInterval seconds. Start it with Component::StartRoutine.
Engine::Routine AnimateNumericText(Engine::Ref<Engine::Text> textElement, int64_t from, int64_t to, std::string prefix,
                                   std::string suffix, float timeInterval);

}  // namespace Stratolance::TextUtils
