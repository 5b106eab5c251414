#pragma once

#include "engine/world/Component.h"

namespace Engine {

class Control;

/// Marks a button that takes money or the game's currencies. It never gets the focus automatically and loses it after
/// each press, so that nobody buys by pressing repeatedly.
class TakesPayment final : public Component {
public:
    /// Sets the mark for a button that takes payment only sometimes.
    static void Set(const Control& button, bool value);
    static bool Is(const Control& button);
};

}  // namespace Engine
