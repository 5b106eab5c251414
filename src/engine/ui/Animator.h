#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/ui/AnimationClip.h"

namespace Engine {

/// What an animator can do, from a content file animations/<Name>.json:
///     {"start": "Idle",
///      "states": {"Idle": {}, "In": {"clip": {"tracks": […]}, "next": "Idle"}},
///      "transitions": [{"on": "StartResult", "when": {"Winner": 1}, "to": "Victory"}]}
struct AnimatorStates {
    struct State {
        AnimationClip clip;
        bool loops = false;
        /// Entered when the clip is over; empty stays at its end.
        std::string next;
        void Describe(Fields& fields) { fields("clip", clip)("loops", loops)("next", next); }
    };
    struct Transition {
        /// The state that it leads out of; empty means any.
        std::string from;
        /// The trigger that it waits for; empty follows the parameters alone.
        std::string on;
        /// Values that parameters must have; true is 1.
        OrderedMap<std::string, float> when;
        std::string to;
        void Describe(Fields& fields) { fields("from", from)("on", on)("when", when)("to", to); }
    };
    std::string start;
    OrderedMap<std::string, State> states;
    std::vector<Transition> transitions;

    void Describe(Fields& fields) { fields("start", start)("states", states)("transitions", transitions); }
};

/// Moves its object and everything below it from state to state, each with a clip that plays when it is entered. Code
/// sets triggers and parameters; they act in the next frame. A trigger without a transition leads to the state of its
/// name, also when nothing is known of that state.
class Animator final : public Component {
public:
    Event<const std::string&> OnStateEntered;

    void SetTrigger(std::string_view name);
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1 : 0); }
    void SetFloat(std::string_view name, float value);
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    float GetFloat(std::string_view name) const;

    /// Enters a state at once.
    void Play(std::string_view state);
    const std::string& State() const { return state; }
    bool IsInState(std::string_view name) const { return state == name; }
    /// How far the state's clip has run, from 0 to 1.
    float Progress() const;

    float speed = 1;
    void SetStates(AnimatorStates value);

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Load();
    void FollowTriggers();
    bool Allows(const AnimatorStates::Transition& transition) const;

    std::string animation;
    std::shared_ptr<const AnimatorStates> states;
    OrderedMap<std::string, float> parameters;
    std::vector<std::string> triggers;
    std::string state;
    const AnimatorStates::State* current = nullptr;
    ClipPlayer player;
    float time = 0;
};

}  // namespace Engine
