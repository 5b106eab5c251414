#pragma once

#include "engine/world/Component.h"

namespace Engine {

/// Marks a button that only leads on, such as the one that continues a dialogue. After the screen has changed, it
/// ignores presses for half a second and no longer. All other widgets ignore them until a player who clicks on and on
/// has paused.
class OnlyLeadsOn final : public Component {};

}  // namespace Engine
