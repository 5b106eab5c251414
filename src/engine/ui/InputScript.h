#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/Random.h"
#include "engine/input/InputEvents.h"

namespace Engine {

class World;

/// Simulates a player's input at given frames, for example to take screenshots of a game that nobody is playing. Frames
/// are numbered from 1. "W@30" presses a key for one frame, "W@30-90" until frame 90; this works for all inputs.
/// Mistakes in the script throw std::invalid_argument with a message for the user; Play throws std::runtime_error if a
/// widget isn't there. The script continues when the game restarts itself.
class InputScript {
public:
    /// Presses a key, which also types its character, or a button: "Escape@30", "Mouse/Right@30", "Gamepad/South@30".
    void Press(std::string_view what);
    /// Clicks with the left mouse button on a widget, by its name in the layout file, or on a point in pixels from the
    /// upper left corner: "startButton@30", "640,360@30".
    void Click(std::string_view what);
    /// Moves the gamepad's left stick or, with its name, the right one: "0.5,1@30-90", "RightStick/0,1@30".
    void Tilt(std::string_view what);
    /// Adds random input to find bugs that no planned test would: clicks on visible widgets, Escape, gamepad buttons,
    /// and switching away from the game. The log lists each action. The same seed repeats the same actions.
    void Improvise(uint64_t seed) { improvising.emplace(seed); }

    /// Sends the input for this frame. Call it before each frame.
    void Play(World& world, int frame);

private:
    struct Step {
        int frame;
        std::vector<InputEvent> events;
        /// Name of a widget, or a point, to click on. Empty if the step has no click.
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
