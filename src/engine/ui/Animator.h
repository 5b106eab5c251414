#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/ui/AnimationClip.h"

namespace Engine {

/// The states of an Animator and the transitions between them, from a content file animations/<Name>.json:
///     {"start": "Idle",
///      "states": {"Idle": {}, "In": {"clip": {"tracks": […]}, "next": "Idle"}},
///      "transitions": [{"on": "StartResult", "when": {"Winner": 1}, "to": "Victory"}]}
struct AnimatorStates {
    struct State {
        AnimationClip clip;
        bool loops = false;
        /// State to enter when the clip has ended. If empty, the animator stays at the clip's end.
        std::string next;
        void Describe(Fields& fields) { fields("clip", clip)("loops", loops)("next", next); }
    };
    struct Transition {
        /// State in which the transition is possible; empty for any state.
        std::string from;
        /// Trigger that causes the transition. If empty, it happens as soon as the parameters match.
        std::string on;
        /// Values that parameters must have; 0 or 1 for a bool.
        OrderedMap<std::string, float> when;
        std::string to;
        void Describe(Fields& fields) { fields("from", from)("on", on)("when", when)("to", to); }
    };
    std::string start;
    OrderedMap<std::string, State> states;
    std::vector<Transition> transitions;

    void Describe(Fields& fields) { fields("start", start)("states", states)("transitions", transitions); }
};

/// A state machine that animates its entity and everything below it. Each state has a clip that plays when the state is
/// entered. Triggers and parameters take effect in the next frame. A trigger stays set until one of its transitions is
/// possible. If no transition uses the trigger, the animator enters the state with the trigger's name, even if that
/// state isn't defined.
class Animator final : public Component {
public:
    Event<const std::string&> OnStateEntered;

    void SetTrigger(std::string_view name);
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1 : 0); }
    void SetFloat(std::string_view name, float value);
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    float GetFloat(std::string_view name) const;

    /// Enters a state at once, without a transition.
    void Play(std::string_view state);
    const std::string& State() const { return state; }
    bool IsInState(std::string_view name) const { return state == name; }
    /// Returns how much of the state's clip has been played, from 0 to 1.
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
