#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

/// How a view affects the screens below it.
enum class CompositionMode : uint8_t {
    Fullscreen,  // hides the screens below, once it is fully visible
    Popup,       // leaves the screens below visible
    Overlay      // floats above the screens, which stay visible and still react to keys
};

/// What a screen looks like: the component on the top entity that MakeView creates. It holds the widgets, and a
/// ViewController decides what they do. Derive from RegularView instead of this class.
///
/// The view's canvas is on a child entity, and views presented on top are further children. So hiding a screen's canvas
/// leaves the screens above it visible.
class View : public Engine::Component {
public:
    virtual CompositionMode GetCompositionMode() const = 0;
    /// Names of the onboarding steps and the reminders for this screen.
    virtual std::vector<std::string> OnboardingSteps() const { return {}; }
    virtual std::vector<std::string> Reminders() const { return {}; }

    /// Null if the view was added to no other view.
    virtual View* Parent() const = 0;
    virtual void AddAsSubview(View* parent) = 0;
    /// Drawing order: views with a higher depth are in front.
    virtual float GetDepth() const = 0;
    /// Called once, when the view is complete, long before it is shown.
    virtual void OnInstantiate() = 0;

    /// present is called whenever the view has become fully visible, dismiss when it was hidden.
    void SetCallbacks(std::function<void()> present, std::function<void()> dismiss);

protected:
    // Subclasses call these to run the callbacks.
    void FinishPresenting();
    void FinishDismissing();

private:
    std::function<void()> finishedPresentingCallback, finishedDismissingCallback;
};

}  // namespace Stratolance
