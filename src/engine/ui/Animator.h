#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/ui/AnimationClip.h"

namespace Engine {

/// States that an object can be in, each with a clip that plays when it is entered, and triggers that lead from one to
/// another. Described by a content file, animations/<Name>.json:
///     {"states": {"Idle": {}, "In": {"clip": …, "next": "Idle"}}, "transitions": [{"on": "Start", "to": "In"}]}
/// Without one, every trigger leads to the state of its name, and names that tell what they do ("In", "Show", "Out",
/// "Hide"…) move and fade the object accordingly.
class Animator final : public Component {
public:
    Event<const std::string&> OnStateEntered;

    void SetTrigger(std::string_view name);
    void ResetTrigger(std::string_view name);
    void SetBool(std::string_view name, bool value);
    void SetFloat(std::string_view name, float value);
    void SetInteger(std::string_view name, int value) { SetFloat(name, float(value)); }
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    float GetFloat(std::string_view name) const;

    /// Enters a state at once.
    void Play(std::string_view state);
    const std::string& State() const { return state; }
    bool IsInState(std::string_view name) const { return state == name; }
    /// How far its clip has run, from 0 to 1.
    float Progress() const;
    float speed = 1;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    struct Transition {
        std::string from, on, to;
        std::optional<float> is;
        void Describe(Fields& fields) { fields("from", from)("on", on)("to", to)("is", is); }
    };
    struct StateClip {
        AnimationClip clip;
        std::string next;
        void Describe(Fields& fields) { fields("clip", clip)("next", next); }
    };
    struct Machine {
        OrderedMap<std::string, StateClip> states;
        std::vector<Transition> transitions;
        std::string start;
        void Describe(Fields& fields) { fields("states", states)("transitions", transitions)("start", start); }
    };

    void Load();
    bool Follow();

    std::string animation;
    std::shared_ptr<const Machine> machine;
    OrderedMap<std::string, float> parameters;
    std::vector<std::string> triggers;
    std::string state;
    ClipPlayer player;
    float time = 0;
};

}  // namespace Engine
