#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/Random.h"
#include "engine/input/InputEvents.h"

namespace Engine {

class World;

/// What a player does in which frame, for pictures and other looks at a game that nobody plays. Frames count from 1.
/// Everything can last: "W@30" is a frame long, "W@30-90" ends after frame 90. Mistakes throw std::invalid_argument
/// with a sentence for the user. A script goes on where it was when the game restarts from inside.
class InputScript {
public:
    /// A key, also as typed text, or a button: "Escape@30", "Mouse/Right@30", "Gamepad/South@30".
    void Press(std::string_view what);
    /// Left click on a widget, named as in its layout file, or on a point in pixels from the upper left corner:
    /// "startButton@30", "640,360@30".
    void Click(std::string_view what);
    /// The left stick, or the right one: "0.5,1@30-90", "RightStick/0,1@30".
    void Tilt(std::string_view what);
    /// Every now and then it also clicks on something that is shown, presses Escape or a gamepad's button, or leaves
    /// the game for a moment: players do things that nobody thought of. The log tells what; the same seed does the
    /// same.
    void Improvise(uint64_t seed) { improvising.emplace(seed); }

    /// Does what is due. Call it before each frame.
    void Play(World& world, int frame);

private:
    struct Step {
        int frame;
        std::vector<InputEvent> events;
        /// A widget or point.
        std::string clicked;
    };

    void Improvise(World& world, int frame);
    void Add(int frame, std::vector<InputEvent> events) { steps.push_back({frame, std::move(events), {}}); }

    std::vector<Step> steps;
    bool usesGamepad = false, hasGamepad = false;
    std::optional<Random> improvising;
    int nextImprovisation = 1;
};

}  // namespace Engine
